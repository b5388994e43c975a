/*
 * Turns the candidates of each path into readings of the whole line by finding runs of letters,
 * asking the dictionary for words in them and adding up distances; smaller scores are better.
 * PathWords handles one path: findLetters fills the matrix, correctWord replaces a run by known
 * words or puts its letters back, and insertReadings offers the best line and others with one
 * change. Its tables lie in the handwriting block where hcrPostInitGlobalDs laid them out, so that
 * must come first. Afterwards PenaliseMixedWords reorders a scored list, and RestoreApostrophes
 * edits a finished text.
 */
#include "handwriting/post/lines/european_words.h"

#include <algorithm>
#include <string_view>

#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/dictionary/dictionary.h"
#include "handwriting/hmm/dictionary/word_correction.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"

namespace {

// The room for the answer, letterWork2, is laid out in line_records.cpp for 20 words; raising one
// number without the other overruns it.
constexpr int kMostFound = 20;
constexpr int32_t kUsedUp = 480000;  // no score reaches it

enum CharacterKind : int16_t {
  kNoLetter = -1,
  kFirstLetter = 0,
  kLetter = 1,
  kFirstKnown = 2,  // the same in a word that the dictionary knows
  kKnown = 3,
};

// For each character the candidates that may stand there. In a known word the n-th ones of all letters belong together,
// and the first letter has their scores.
struct WordMatrix {
  int32_t score[kMaxPathSegs][kMaxSegCands];
  int16_t count[kMaxPathSegs];
  int16_t kind[kMaxPathSegs];
  uint8_t choice[kMaxPathSegs][kMaxSegCands];
};
// 24 places of 15 * 4 + 2 + 2 + 15 = 79 bytes. The layout in line_records.cpp reserves the same
// number, so both must change together.
static_assert(sizeof(WordMatrix) == 1896);

// A letter that stands among the candidates in both cases: the dictionary is asked for one of them only.
struct CaseVariant {
  uint16_t dist;
  uint16_t place;
  uint16_t dropped, kept;
};
static_assert(sizeof(CaseVariant) == 8);

// One word that the dictionary knows.
struct Alternative {
  int32_t score;
  uint8_t choice[kMaxPathSegs];
};

struct Alternatives {
  Alternative best[kMaxSegCands];
  int count = 0;

  // Behind those of the same score. When there is no room, the worst one goes.
  void add(const Alternative& word) {
    // Scores 10, 20, 20 and a new 20 give place 3, behind its equals. In a full list a place at
    // the very end means that the word is no better than the worst, and it is left out.
    int place = count;
    while (place > 0 && word.score < best[place - 1].score) --place;
    if (place == kMaxSegCands) return;
    count = std::min(count + 1, kMaxSegCands);
    std::copy_backward(best + place, best + count - 1, best + count);
    best[place] = word;
  }
};

class PathWords {
 public:
  PathWords(const HcrPostInput& input, const HcrDictStruct& dict, int path)
      : state_(*input.engine),
        dict_(dict),
        path_(input.paths[path]),
        pathIndex_(path),
        block_(reinterpret_cast<uint8_t*>(input.engine)),
        memory_(*AreaOf<HcrPostState>(input.engine, kAreaPostState)),
        words_(*reinterpret_cast<WordMatrix*>(block_ + memory_.wordMatrix)),
        variants_(reinterpret_cast<CaseVariant*>(block_ + memory_.letterChain)),
        isCyrillic_(state_.language == kLanguageRussian) {}

  // Offers nothing for a path of one character or with an empty place, since the later steps read
  // candCode[0] without asking. The end of a word is found before correctWord runs, because that
  // call overwrites the kinds the loop goes by.
  void read(HcrWordCandList* list) {
    const HcrPathSeg* end = path_.segs + path_.segCount;
    if (path_.segCount < 2 || std::any_of(path_.segs, end, [](const HcrPathSeg& s) { return s.candCount == 0; }))
      return;
    findLetters();
    bool isKnown = false;
    for (int i = 0; i < path_.segCount;) {
      int next = i + 1;
      if (words_.kind[i] == kFirstLetter) {
        while (next < path_.segCount && words_.kind[next] == kLetter) ++next;
        isKnown |= correctWord(i, next - i);
      }
      i = next;
    }
    if (isKnown) insertReadings(list);
  }

 private:
  bool isLetter(uint16_t code) const { return LetterCaseIn(state_.language, code) != 0; }

  // The first candidate that makes a character a letter; -1: none does.
  int letterOf(const HcrPathSeg& seg) const {
    const uint16_t code = seg.candCode[0];
    if (isLetter(code)) return 0;
    if (seg.candCount < 2) return -1;
    if (IsDigit(code) && isLetter(seg.candCode[1])) return 1;
    if (isCyrillic_) return -1;
    // A sign is taken for a letter only when one of its look-alikes is among the other candidates.
    // What comes back is the first letter of them all, not the look-alike: for 0, 6, b, O it is 2,
    // the place of b.
    constexpr struct {
      uint16_t code;
      std::string_view letters;
    } kLookAlikes[] = {{'0', "Oo"}, {'1', "Il"}, {'2', "Zz"}, {'9', "gq"},
                       {'(', "Il"}, {')', "Il"}, {'/', "Il"}, {':', "i"}};
    const uint16_t *begin = seg.candCode + 1, *end = seg.candCode + seg.candCount;
    for (const auto& row : kLookAlikes) {
      if (row.code != code) continue;
      // Codes from 0x80 on are sorted out before the cast, which would cut 0x014F down to 0x4F, an
      // O.
      const bool isLike = std::any_of(begin, end, [&row](uint16_t other) {
        return other < 0x80 && row.letters.find(static_cast<char>(other)) != std::string_view::npos;
      });
      if (!isLike) return -1;
      return static_cast<int>(std::find_if(begin, end, [this](uint16_t c) { return isLetter(c); }) - seg.candCode);
    }
    return -1;
  }

  void findLetters() {
    int start = 0;  // of the word that is being read
    const auto closeWord = [&](int end) {
      if (end - start == 1) words_.kind[start] = kNoLetter;
    };
    for (int i = 0; i < path_.segCount; ++i) {
      const HcrPathSeg& seg = path_.segs[i];
      const int first = letterOf(seg);
      const bool takesLetters = first >= 0;
      if (takesLetters) {
        words_.kind[i] = i > start ? kLetter : kFirstLetter;
      } else {
        closeWord(i);
        words_.kind[i] = kNoLetter;
        start = i + 1;
      }
      words_.count[i] = 1;
      words_.choice[i][0] = static_cast<uint8_t>(std::max(first, 0));
      for (int k = words_.choice[i][0] + 1; k < seg.candCount; ++k) {
        if (isLetter(seg.candCode[k]) == takesLetters) addChoice(i, k);
      }
      for (int k = 0; k < words_.count[i]; ++k) words_.score[i][k] = seg.candDist[words_.choice[i][k]];
      // A space costs nothing, just as insertReadings leaves it out when it counts characters.
      if (seg.candCode[0] == ' ') words_.score[i][0] = 0;
    }
    closeWord(path_.segCount);
  }

  void addChoice(int i, int candidate) { words_.choice[i][words_.count[i]++] = static_cast<uint8_t>(candidate); }

  // False: the dictionary knows no such word, and the letters stay as they were recognised.
  bool correctWord(int start, int length) {
    auto* letters = reinterpret_cast<uint16_t*>(block_ + memory_.letterCands);
    variantCount_ = 0;
    for (int i = 0; i < length; ++i) listLetters(start + i, letters + kMaxSegCands * i);
    auto* chosen = reinterpret_cast<int32_t*>(block_ + memory_.letterWork2);
    int32_t found = kMostFound, values[kMostFound];
    const int32_t result = hcrCorrectWordbyDict(dict_, letters, words_.count + start, length, kMaxSegCands, chosen,
                                                &found, values, block_ + memory_.letterWork1, memory_.letterWork1Size);
    if (result < 1 || found < 1) {
      restoreLetters(start, length);
      return false;
    }
    Alternatives words;
    // The search answers with one number a letter, so word i starts at i * length. The words must
    // all be collected before the loop below overwrites choice, through which wordOf translates
    // these numbers.
    for (int32_t i = 0; i < found; ++i) words.add(wordOf(start, length, chosen + i * length));
    addCaseVariants(start, &words);
    for (int i = 0; i < length; ++i) {
      words_.kind[start + i] = i == 0 ? kFirstKnown : kKnown;
      words_.count[start + i] = static_cast<int16_t>(words.count);
      for (int k = 0; k < words.count; ++k) words_.choice[start + i][k] = words.best[k].choice[i];
    }
    for (int k = 0; k < words.count; ++k) words_.score[start][k] = words.best[k].score;
    return true;
  }

  uint16_t fold(uint16_t code) const {
    if (IsDigit(code)) return code;
    return isCyrillic_ ? hcrCyrillicToLower(code) : hcrLatinToLower(code);
  }

  // The letters of one place in small. With both cases allowed each is listed once.
  void listLetters(int place, uint16_t* letters) {
    const uint16_t* codes = path_.segs[place].candCode;
    const bool bothCases = (state_.rangeFlags & 0x41) && (state_.rangeFlags & 0x82);
    const int count = words_.count[place];
    bool isDropped[kMaxSegCands] = {};
    for (int k = 0; k < count && bothCases; ++k) {
      const int capital = words_.choice[place][k];
      const uint16_t code = fold(codes[capital]);
      if (code == codes[capital]) continue;
      const int before = static_cast<int>(std::find(codes, codes + capital, code) - codes);
      if (before < capital) {
        isDropped[k] = true;
        addVariant(place, capital, before);
        continue;
      }
      // No small form stands before this capital, so one further down gives way to it.
      for (int other = k + 1; other < count; ++other) {
        if (codes[words_.choice[place][other]] != code) continue;
        isDropped[other] = true;
        addVariant(place, words_.choice[place][other], capital);
        break;
      }
    }
    // The list is packed in place. Writing never overtakes reading, since at most k entries are
    // kept before entry k is looked at.
    words_.count[place] = 0;
    for (int k = 0; k < count; ++k) {
      if (isDropped[k]) continue;
      const int candidate = words_.choice[place][k];
      letters[words_.count[place]] = fold(codes[candidate]);
      addChoice(place, candidate);
    }
  }

  void addVariant(int place, int dropped, int kept) {
    // A variant beyond the capacity is not noted, so its letter stays out of this word's readings.
    if (variantCount_ == memory_.letterChainCap) return;
    variants_[variantCount_++] = {path_.segs[place].candDist[dropped], static_cast<uint16_t>(place),
                                  static_cast<uint16_t>(dropped), static_cast<uint16_t>(kept)};
  }

  // Dropped letters return at the end of their list, not at their old rank, so the scores are read
  // again to match the new order. The first entry is still the recogniser's first letter.
  void restoreLetters(int start, int length) {
    for (int i = 0; i < variantCount_; ++i) {
      const CaseVariant& variant = variants_[i];
      if (words_.count[variant.place] < kMaxSegCands) addChoice(variant.place, variant.dropped);
    }
    for (int i = start; i < start + length; ++i) {
      words_.kind[i] = kNoLetter;
      for (int k = 0; k < words_.count[i]; ++k) words_.score[i][k] = path_.segs[i].candDist[words_.choice[i][k]];
    }
  }

  // A long word that the dictionary knows is worth much.
  Alternative wordOf(int start, int length, const int32_t* chosen) const {
    // The bonus grows faster than the length: two letters take off 2 steps, four take off 12 and
    // six take off 30. The distances of the chosen candidates are then added, so a score may fall
    // below zero.
    Alternative word = {-length * (length - 1) * state_.rescoreSteps[10], {}};
    for (int i = 0; i < length; ++i) {
      word.choice[i] = words_.choice[start + i][chosen[i]];
      word.score += path_.segs[start + i].candDist[word.choice[i]];
    }
    return word;
  }

  // Adds each word once more with the other case of a letter, moving the score by the difference
  // of the two distances: 90 instead of 60 adds 30. Two variants in one word give up to four
  // spellings, because the second also works on what the first added.
  void addCaseVariants(int start, Alternatives* words) const {
    for (int i = 0; i < variantCount_; ++i) {
      const CaseVariant& variant = variants_[i];
      const int place = variant.place - start;
      // A copy is walked, since add() shifts the entries and would otherwise bring new words into
      // the same round.
      const Alternatives known = *words;
      for (int k = 0; k < known.count; ++k) {
        Alternative word = known.best[k];
        if (word.choice[place] != variant.kept) continue;
        word.choice[place] = static_cast<uint8_t>(variant.dropped);
        word.score += variant.dist - path_.segs[variant.place].candDist[variant.kept];
        words->add(word);
      }
    }
  }

  // The best words of all places, then readings that change one of them.
  void insertReadings(HcrWordCandList* list) {
    HcrWordCand best = {};
    best.length = static_cast<uint8_t>(path_.segCount);
    best.path = static_cast<uint8_t>(pathIndex_);
    best.origin = kOriginDictionary;
    int32_t sum = 0;
    int characters = 0;
    for (int i = 0; i < path_.segCount; ++i) {
      best.choice[i] = words_.choice[i][0];
      characters += path_.segs[i].candCode[0] != ' ';
      // Later letters of a known word are passed over: the score at its first letter already
      // covers the whole word.
      if (words_.kind[i] != kKnown) sum += words_.score[i][0];
    }
    best.score = sum / characters;
    *list->current = best;
    if (!hcrPostInsertCandWord(list)) return;
    // Each round takes the cheapest single change to the best reading that is still unused; two
    // changes are never combined. With a sum of 300, replacing 20 by 30 gives 310 and comes before
    // replacing 40 by 90, which gives 350. Nine rounds and the best one make at most ten readings
    // a path.
    for (int changes = 0; changes < 9; ++changes) {
      int32_t least = kUsedUp;
      int place = 0, entry = 0;
      for (int i = 0; i < path_.segCount; ++i) {
        if (words_.kind[i] == kKnown) continue;
        for (int k = 1; k < words_.count[i]; ++k) {
          if (words_.score[i][k] == kUsedUp) continue;
          const int32_t score = sum + words_.score[i][k] - words_.score[i][0];
          if (score >= least) continue;
          least = score;
          place = i;
          entry = k;
        }
      }
      if (least == kUsedUp) return;
      words_.score[place][entry] = kUsedUp;
      HcrWordCand* reading = list->current;
      *reading = best;
      reading->score = least / characters;
      int i = place;
      // A new entry at the first letter of a known word must carry on through its other letters,
      // or parts of two words would be mixed. Any other place changes alone.
      do {
        reading->choice[i] = words_.choice[i][entry];
      } while (++i < path_.segCount && words_.kind[i] == kKnown);
      if (!hcrPostInsertCandWord(list)) return;
    }
  }

  const HwrEngineState& state_;
  const HcrDictStruct& dict_;
  const HcrWordPath& path_;
  int pathIndex_;
  uint8_t* block_;
  const HcrPostState& memory_;
  // There is one matrix in the block for all paths, so a path must be read to its end before the
  // next one starts.
  WordMatrix& words_;
  CaseVariant* variants_;
  int variantCount_ = 0;
  bool isCyrillic_;
};

// How many characters of a reading stand in a word of the other kind.
int CountMixed(const HcrWordPath& path, const HcrWordCand& reading, uint16_t language) {
  int mixed = 0, digits = 0, letters = 0;
  for (int i = 0; i < path.segCount; ++i) {
    const uint8_t choice = reading.choice[i];
    // A choice may also stand for a character that is not among the candidates; it must not be
    // used as an index here.
    const uint16_t code = choice < kMaxSegCands ? path.segs[i].candCode[choice] : 0;
    if (IsDigit(code)) {
      ++digits;
    } else if (LetterCaseIn(language, code)) {
      ++letters;
    } else {
      mixed += std::min(digits, letters);
      digits = letters = 0;
    }
  }
  return mixed + std::min(digits, letters);
}

// Words without their apostrophe, in small letters, and where it belongs.
struct Contraction {
  std::string_view word;
  // The number of letters before it: dont with 3 becomes don't.
  int apostrophe;
};
constexpr Contraction kContractions[] = {
    {"id", 1},    {"im", 1},   {"ill", 1},   {"ive", 1},  {"hes", 2},   {"itll", 2}, {"lets", 3}, {"shes", 3},
    {"whats", 4}, {"whos", 3}, {"youre", 3}, {"isnt", 3}, {"arent", 4}, {"wont", 3}, {"dont", 3},
};

}  // namespace

void ReadDictionaryWords(const HcrPostInput& input, const HcrDictStruct& dict, HcrWordCandList* list) {
  for (int p = 0; p < input.pathCount; ++p) PathWords(input, dict, p).read(list);
}

// Expects the list in order of score. The flag marks readings already charged, so one that sinks
// is not charged again when the loop meets it further down.
void PenaliseMixedWords(const HcrPostInput& input, HcrWordCandList* list) {
  constexpr int kPrice = 800;
  for (int i = 0; i < list->count; ++i) list->at(i).flag = 0;
  for (int i = 0; i < list->count;) {
    HcrWordCand& reading = list->at(i);
    if (reading.flag) {
      ++i;
      continue;
    }
    reading.flag = 1;
    const HcrWordPath& path = input.paths[reading.path];
    const int characters = static_cast<int>(std::count_if(
        path.segs, path.segs + path.segCount, [](const HcrPathSeg& seg) { return seg.candCode[0] != ' '; }));
    const int mixed = CountMixed(path, reading, input.engine->language);
    // The index stays where it is: after a move another reading stands there, and without one the
    // flag lets the next round go on.
    if (mixed == 0 || characters == 0) continue;
    // Two mixed characters among four add 800 * 2 / 4 = 400. The reading then sinks behind those
    // with the same score too; only order entries are swapped, so the reference stays on its
    // record.
    reading.score += kPrice * mixed / characters;
    for (int k = i; k + 1 < list->count && list->at(k + 1).score <= reading.score; ++k) {
      std::swap(list->order[k], list->order[k + 1]);
    }
  }
}

void RestoreApostrophes(uint16_t* text) {
  constexpr int kLongest = 20;
  const int length = LengthOf(text);
  if (length > kLongest) return;
  const auto isWordPart = [](uint16_t code) { return code >= 'A' && code <= 'z'; };
  int now = length;
  // Words are looked for where the text ended before it grew.
  for (int p = 0; p < length && now < kMaxPathSegs; ++p) {
    if (p > 0 && isWordPart(text[p - 1])) continue;
    for (const Contraction& row : kContractions) {
      const int end = p + static_cast<int>(row.word.size());
      if (end > length || (end < length && isWordPart(text[end]))) continue;
      // Only the first letter may be a capital: Dont is changed, DONT is not.
      if ((text[p] != row.word[0] && text[p] != row.word[0] - 0x20) ||
          !std::equal(row.word.begin() + 1, row.word.end(), text + p + 1)) {
        continue;
      }
      uint16_t* place = text + p + row.apostrophe;
      // The closing mark moves along with the rest of the text.
      std::copy_backward(place, text + now + 1, text + now + 2);
      *place = '\'';
      ++now;
      break;
    }
  }
}
