// The word dictionaries: letters, look-ups, pairs, and the two ways to correct a word.
#include "handwriting/hmm/dictionary/dictionary.h"

#include <map>

#include "handwriting/hmm/dictionary/closest_words.h"
#include "handwriting/hmm/dictionary/letter_codes.h"
#include "handwriting/hmm/dictionary/word_correction.h"
#include "tests/stages/stages.h"

namespace {

// Each number is read in base 16 and kept in 16 bits, so the text "41 62" gives the units 0x41 and
// 0x62.
std::vector<uint16_t> Units(const std::string& text) {
  std::vector<uint16_t> units;
  for (int unit : StageNumbers(text, 16)) units.push_back(static_cast<uint16_t>(unit));
  return units;
}

void Print(const char* key, const std::vector<uint16_t>& units) {
  printf("%s", key);
  for (uint16_t unit : units) printf(" %X", unit);
  printf("\n");
}

// The dictionary that a case names.
template <typename Dictionary>
struct Bound {
  std::vector<uint8_t> image;
  Dictionary dict;
  int32_t result;
};
template <typename Dictionary>
const Bound<Dictionary>& Named(const StageCase& c, int32_t (*bind)(Dictionary*, Bytes)) {
  // There is one map for each Dictionary type, shared by the cases of a run. A std::map leaves its
  // entries in place when others are added, so the reference handed out stays good.
  static std::map<std::string, Bound<Dictionary>> known;
  const std::string name = c.text("dictionary");
  auto [found, isNew] = known.try_emplace(name);
  Bound<Dictionary>& bound = found->second;
  // A dictionary is bound the first time a case names it. Later cases get the same entry with the
  // result kept from that first binding.
  if (isNew) {
    // The image goes into the entry before the binding, which is given a pointer to those bytes.
    // They then live as long as the dictionary built on them.
    bound.image = StageImage(name);
    bound.result = bind(&bound.dict, Bytes(bound.image.data(), bound.image.size()));
  }
  return bound;
}
const HcrDictStruct& Letters8(const StageCase& c) { return Named(c, InitDictStruct).dict; }
const HcrDictStructW& Letters16(const StageCase& c) { return Named(c, InitDictStructW).dict; }

const Stage bind8("dictionary", "InitDictStruct",
                  [](const StageCase& c) { printf("result %d\n", Named(c, InitDictStruct).result); });
const Stage bind16("dictionary", "InitDictStructW",
                   [](const StageCase& c) { printf("result %d\n", Named(c, InitDictStructW).result); });

const Stage letters("dictionary", "CharSetMap", [](const StageCase& c) {
  const std::vector<uint16_t> units = Units(c.text("letters"));
  printf("codes");
  for (uint16_t letter : units) {
    uint8_t code;
    // The third argument sets the direction: 1 turns a letter into a code, 0 a code into a letter.
    // The output is read only after a result above zero; otherwise a dash is printed.
    CharSetMap(&letter, &code, 1, 0) > 0 ? printf(" %X", code) : printf(" -");
  }
  printf("\n");
  // The way back takes one-byte codes. The last unit alone is tested, which covers the whole list
  // when its units ascend.
  if (units.empty() || units.back() > 0xFF) return;
  for (int latin : {1, 0}) {
    printf(latin ? "latin" : "cyrillic");
    for (uint16_t unit : units) {
      uint8_t code = static_cast<uint8_t>(unit);
      uint16_t letter;
      // In the Latin pass the codes 0x5B to 0x60, between 'Z' and 'a', print a question mark
      // without a call.
      const bool open = latin && code > 'Z' && code < 'a';
      open ? printf(" ?") : CharSetMap(&letter, &code, 0, latin) > 0 ? printf(" %X", letter) : printf(" -");
    }
    printf("\n");
  }
});

const Stage valid("dictionary", "CheckValidStrForDicSearch", [](const StageCase& c) {
  std::vector<uint16_t> text = Units(c.text("text"));
  // The calls get no length, so the text needs a closing zero. It is taken off again before
  // printing, and the length is printed before the text is lowered in place.
  text.push_back(0);
  printf("length %d\n", CheckValidStrForDicSearch(text.data()));
  StrToLowerW(text.data());
  text.pop_back();
  Print("lower", text);
});

const Stage insertion("dictionary", "GetInsertPosEx", [](const StageCase& c) {
  const std::vector<int> values = c.numbers("values");
  printf("position %d\n", GetInsertPosEx(values.data(), static_cast<int32_t>(values.size()), c.number("value")));
});

const Stage lookup8("dictionary", "DictLookupEx2", [](const StageCase& c) {
  const std::vector<uint16_t> word = Units(c.text("word"));
  const int32_t n = static_cast<int32_t>(word.size());
  int32_t index, value;
  const int32_t matched = DictLookupEx2(Letters8(c), word.data(), n, c.number("mode"), &index, &value);
  printf("matched %d\n", matched);
  // index and value start without a value, so they are printed only after a match of the whole
  // word. An empty word would pass 0 == 0, hence the test of n.
  if (n > 0 && matched == n) printf("index %d\nvalue %d\n", index, value);
});

const Stage lookup16("dictionary", "DictLookupWEx2", [](const StageCase& c) {
  const HcrDictStructW& dict = Letters16(c);
  const std::vector<uint16_t> word = Units(c.text("word"));
  const int32_t n = static_cast<int32_t>(word.size());
  int32_t index, value;
  const int32_t matched = DictLookupWEx2(dict, word.data(), n, c.number("mode"), &index, &value);
  printf("matched %d\n", matched);
  if (n > 0 && matched == n) printf("index %d\nvalue %d\n", index, value);
  printf("wordIndex %d\nunigramIndex %u\n", DictGetWordIndexW(dict, word.data(), n),
         DictGetUnigramIndexW(dict, word.data(), n));
});

const Stage pairs("dictionary", "LookUpBiGramModelByIndexW", [](const StageCase& c) {
  const HcrDictStructW& dict = Letters16(c);
  const std::vector<int> pair = c.numbers("pair");
  uint16_t score = 0;
  // A return of 0 means that the pair is listed. Printing -1 otherwise keeps a missing pair apart
  // from one with score 0.
  const bool listed =
      LookUpBiGramModelByIndexW(dict, static_cast<uint32_t>(pair[0]), static_cast<uint32_t>(pair[1]), &score) == 0;
  printf("score %d\nlargest %d\n", listed ? score : -1, GetMaxBiGramFreqW(dict));
});

template <typename Dictionary, typename Correct>
void Correction(const StageCase& c, const Dictionary& dict, Correct correct) {
  const int stride = c.number("stride");
  std::vector<uint16_t> candidates;
  std::vector<int16_t> counts;
  for (const auto& [key, value] : c.lines) {
    if (key != "letters") continue;
    const std::vector<uint16_t> list = Units(value);
    counts.push_back(static_cast<int16_t>(list.size()));
    candidates.insert(candidates.end(), list.begin(), list.end());
    // Position p has its letters from p * stride on, and the rest of its row is zero. With stride
    // 4, lists of 2 and 3 letters grow the table to 4 and then 8 units. A list may hold at most
    // stride letters, because its count is stored uncut.
    candidates.resize(counts.size() * static_cast<size_t>(stride));
  }
  const int32_t n = static_cast<int32_t>(counts.size());
  // Goes in as the room for choices and comes back as the number found.
  int32_t found = c.number("capacity");
  const uint32_t size = static_cast<uint32_t>(c.number("work"));
  // size / 4 + 1 integers cover size bytes even when it is no multiple of 4: 10 bytes get 3
  // integers. chosen has room for one row of n entries per choice.
  std::vector<int32_t> work(size / 4 + 1), values(static_cast<size_t>(found)), chosen(values.size() * counts.size());
  printf("result %d\n", correct(dict, candidates.data(), counts.data(), n, stride, chosen.data(), &found, values.data(),
                                work.data(), size));
  for (int32_t i = 0; i < found; ++i) {
    printf("choice %d :", values[static_cast<size_t>(i)]);
    for (int32_t p = 0; p < n; ++p) printf(" %d", chosen[static_cast<size_t>(i * n + p)]);
    printf("\n");
  }
}
const Stage correct8("dictionary", "hcrCorrectWordbyDict",
                     [](const StageCase& c) { Correction(c, Letters8(c), hcrCorrectWordbyDict); });
const Stage correct16("dictionary", "hcrCorrectWordbyDictW",
                      [](const StageCase& c) { Correction(c, Letters16(c), hcrCorrectWordbyDictW); });

const Stage closest("dictionary", "hcrDictDTW", [](const StageCase& c) {
  const std::vector<uint16_t> word = Units(c.text("word"));
  const auto start = static_cast<uint16_t>(c.number("fill")), capacity = static_cast<uint16_t>(c.number("capacity"));
  std::vector<uint16_t> buffer(capacity);
  // There is room for five words in the answer. fill goes in as the first free unit of the buffer
  // and is read back as the new end.
  uint16_t starts[5], distances[5], fill = start;
  const int32_t count = hcrDictDTW(Letters8(c), word.data(), static_cast<int32_t>(word.size()), c.number("tolerance"),
                                   starts, distances, buffer.data(), &fill, capacity);
  printf("result %d\n", count);
  for (int32_t i = 0; i < count; ++i) printf("word %d %d\n", starts[i], distances[i]);
  // Shows just the units between the old and the new end: a fill that goes from 10 to 16 prints
  // six.
  Print("buffer", {buffer.begin() + start, buffer.begin() + fill});
  printf("fill %d\n", fill);
});

}  // namespace
