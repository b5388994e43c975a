// Builds Chinese language databases:
//
//   Cdb().character(u'你', "ni3", 250).character(u'好', "hao34", 230).phrase(u"你好", 200).bytes()
//
// A reading is pinyin with the digits of its tones, the main one first. Frequencies go from 0 to 255 and are the
// logarithm of how often something is said. A phrase takes the main reading of each character unless it is told
// another. Everything else follows: ids, syllable lists, phrase records, one trie for each kind of spelling. What is
// said of characters without a reading is left out.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <map>
#include <set>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

#include "base/hash.h"
#include "engine/chinese/database/header.h"
#include "engine/chinese/spelling/spell.h"
#include "tests/support/byte_writer.h"
#include "tests/support/cdb_bopomofo.h"
#include "tests/support/cdb_english.h"
#include "tests/support/cdb_strokes.h"
#include "tests/support/cdb_trie.h"

// Collects characters, phrases and optional tables through chained calls and turns them into one
// database image in bytes(). That sorts the readings first, because the place of a reading in this
// order is the id by which the tables refer to it. Entries that can't be written are then dropped,
// and the tables are laid one after another behind a zeroed header while their offsets are noted.
// At the end the header is copied over the zeros and the checksum is put in. Ids and syllable
// lists are members that the table methods share, so none of these may run before orderReadings().
class Cdb {
 public:
  using Bytes = std::vector<uint8_t>;

  explicit Cdb(uint32_t ldbNumber = 225) : ldbNumber_(ldbNumber) {}

  // Another call for the same character adds another reading. The most frequent one becomes the
  // main reading, and on a tie the one with the lower id.
  Cdb& character(char16_t c, const std::string& reading, double frequency) { return add(c, reading, frequency, 0); }
  // `listed` orders it in lists, `frequency` tells how likely an input is meant so.
  Cdb& character(char16_t c, const std::string& reading, double frequency, double listed) {
    // Sets both values to `frequency`; the reading just added is the last one, so only its place
    // in lists is changed afterwards.
    character(c, reading, frequency);
    readings_.back().listed = listed;
    return *this;
  }
  // Readings that no spelling finds: alternate ones, and rare ones behind them.
  Cdb& alternate(char16_t c, const std::string& reading, double frequency) { return add(c, reading, frequency, 1); }
  Cdb& rare(char16_t c, const std::string& reading, double frequency) { return add(c, reading, frequency, 2); }

  // `reading` is the pinyin without tones, a blank between syllables.
  Cdb& phrase(const std::u16string& text, double frequency, const std::string& reading = "") {
    // Splits at blanks. An empty reading leaves the list empty, which pidsOf() takes as a wish for
    // the main readings.
    std::istringstream words(reading);
    std::vector<std::string> syllables;
    for (std::string word; words >> word;) syllables.push_back(word);
    phrases_.push_back({text, frequency, syllables});
    return *this;
  }

  // Adds a bopomofo table: its order replaces that of pinyin. `only` leaves pinyin out.
  Cdb& bopomofo(bool only = false) {
    bopomofo_ = true;
    // The last call decides: bopomofo() after bopomofo(true) brings pinyin back.
    pinyin_ = !only;
    return *this;
  }
  // Adds only a trie, no syllable table, so it has no effect together with withoutTries().
  Cdb& doublePinyin() {
    doublePinyin_ = true;
    return *this;
  }
  Cdb& withoutTries() {
    tries_ = false;
    return *this;
  }
  Cdb& category(uint16_t id, uint16_t version = 1) {
    category_ = {id, version};
    return *this;
  }
  Cdb& version(uint8_t a, uint8_t b, uint8_t c, uint8_t d) {
    version_ = {a, b, c, d};
    return *this;
  }
  // 106 leaves out everything behind the tries.
  Cdb& headerLength(uint16_t length) {
    // Changes only the length that the header states. The header still takes its full size in the
    // image and the tables stay where they are.
    headerLength_ = length;
    return *this;
  }
  Cdb& variant(char16_t simple, char16_t traditional) {
    toTraditional_[simple] = traditional;
    // Fills both directions, so toTraditional_ can't have entries while toSimplified_ is empty;
    // variantTable() relies on that.
    return simplified(traditional, simple);
  }
  // One way only: several traditional characters may have the same simple form.
  Cdb& simplified(char16_t traditional, char16_t simple) {
    toSimplified_[traditional] = simple;
    return *this;
  }
  Cdb& cangjie(char16_t c, const std::string& code) {
    cangjie_.push_back({code, c});
    return *this;
  }
  // How a character is written: 1 to 5. Once there are strokes, only characters that have them have Cangjie codes.
  Cdb& strokes(char16_t c, const std::string& strokes) {
    strokes_.character(c, strokes);
    return *this;
  }
  Cdb& component(char16_t c, const std::string& strokes, const std::u16string& characters) {
    strokes_.component(c, strokes, characters);
    return *this;
  }
  // Up to four marks that may follow a character, the likeliest first.
  Cdb& punctuation(char16_t after, const std::u16string& marks) {
    punctuation_[after] = marks;
    return *this;
  }
  // Characters that are frequent in names.
  Cdb& name(char16_t c, uint8_t frequency) {
    names_[c] = frequency;
    return *this;
  }
  // Offered when nothing is typed: after some text, and without any.
  Cdb& commonCharacters(const std::u16string& inContext, const std::u16string& alone) {
    common_ = {inContext, alone};
    return *this;
  }
  // From CdbNgrams.
  Cdb& ngrams(Bytes table) {
    ngrams_ = std::move(table);
    return *this;
  }
  // English words for the lattice: a trie of their own beside that of the syllables.
  Cdb& spelled(const std::string& word, double frequency) {
    // The trie takes the letters as they are, and the frequency in sixteenths: 200 becomes 3200.
    englishTrie_.push_back({{word.begin(), word.end()}, static_cast<uint32_t>(frequency * 16), 0, 0});
    return *this;
  }
  // An English word that may stand among the Chinese ones.
  Cdb& english(const std::string& word, uint8_t frequency) {
    // The word goes into the word table and into the trie; spelled() alone leaves it out of the
    // table.
    englishWords_.word(word, frequency);
    return spelled(word, frequency);
  }
  // The table of these words, as it lies in the image.
  Cdb& english(Bytes table) {
    // Used only as long as no single word was added, since bytes() prefers the table made from
    // words.
    english_ = std::move(table);
    return *this;
  }

  // Changes the builder: marks are added, and readings, codes and phrases that don't fit are gone
  // for a second call too. More can still be added in between, as ids are given out anew each
  // time.
  Bytes bytes() {
    orderReadings();
    // The tables for lists, names and punctuation look up main readings with at(), which throws
    // for a character that has none, so those characters must be gone by then.
    forgetUnreadCharacters();
    dropCrowdedPhrases();
    ByteWriter out;
    // Keeps the place of the header, so that out.size() is already the offset from the start of
    // the image.
    out.zeros(sizeof(CpLdbHeader));
    CpLdbHeader head = {};
    const auto table = [&](Be32& offset, const Bytes& content) {
      // A table without content writes nothing and keeps offset 0 in the header.
      if (content.empty()) return;
      offset = static_cast<uint32_t>(out.size());
      out.add(content);
    };
    if (pinyin_) table(head.pinyin, syllableTable(false));
    if (bopomofo_) table(head.bopomofo, syllableTable(true));
    table(head.phrase, phraseTable());
    // Has to run before nameTable(), which looks up the stroke ids that are given out here.
    writeStrokeIds(table, &head);
    ByteWriter chars;
    // Without marks the first number equals the count of readings, so the row of marks is empty.
    chars.be16(firstMark()).zeros(2).be16(static_cast<uint32_t>(readings_.size()));
    for (const Reading& reading : readings_) chars.be16(reading.character);
    table(head.pidToChar, chars.take());
    table(head.pidsByChar, pidsByCharacter());
    ByteWriter frequencies;
    frequencies.zeros(2);
    // Takes `listed`, not `frequency`: the latter goes into the tries and decides the order of
    // ids.
    for (const Reading& reading : readings_) frequencies.u8(static_cast<uint32_t>(reading.listed));
    table(head.frequency, frequencies.take());
    table(head.commonInContext, idList(common_.first));
    table(head.commonAlone, idList(common_.second));
    table(head.smartPunct, punctuationTable());
    table(head.names, nameTable());
    if (tries_) table(head.segmentation, segmentation());
    table(head.variants, variantTable());
    table(head.nlm, ngrams_);
    table(head.bilingual, englishWords_.empty() ? english_ : englishWords_.bytes());
    // The header goes in before the checksum, which covers it.
    return sealed(finish(out.take(), head));
  }

  // Puts the checksum right after somebody changed the bytes.
  static Bytes sealed(Bytes image) {
    // Bytes 38 and 39 hold the sum itself and are skipped: the hash of the first 38 bytes is the
    // start value for the bytes from 40 on. Only the low 16 bits are kept, high byte first, so
    // 0x12345678 is stored as 56 78.
    const uint32_t sum = Hash(image.data() + 40, image.size() - 40, Hash(image.data(), 38));
    image[38] = static_cast<uint8_t>(sum >> 8);
    image[39] = static_cast<uint8_t>(sum);
    return image;
  }

 private:
  struct Reading {
    char16_t character;
    std::string pinyin;
    // The upper three bits hold the main tone, the lower five have a bit for each tone that
    // occurs. "ni24" gives 2 << 5 | 2 | 8, which is 0x4A.
    uint8_t tones;
    double frequency;
    double listed;
    int rarity;                     // 0 ordinary, 1 alternate, 2 rare
    std::vector<uint8_t> codes[2];  // in pinyin and in bopomofo
    // The numbers of the syllable in both scripts. Readings with the same bin belong to the same
    // syllable; marks have zeros here.
    uint32_t bins[2];
  };
  struct Phrase {
    std::u16string text;
    double frequency;
    std::vector<std::string> syllables;
  };

  // Ends the whole process, so that no test goes on with a half-built image.
  [[noreturn]] static void fail(const char* what) {
    std::fprintf(stderr, "Cdb: %s\n", what);
    std::abort();
  }

  Cdb& add(char16_t c, const std::string& text, double frequency, int rarity) {
    // Cuts at the first tone digit: "hao34" has the pinyin "hao" and the tones "34". Without
    // digits `tones` stays 0.
    Reading reading = {c, text.substr(0, text.find_first_of("12345")), 0, frequency, frequency, rarity, {}, {}};
    for (char digit : text.substr(reading.pinyin.size())) {
      const uint32_t tone = static_cast<uint32_t>(digit - '0');
      // Only the first digit gets here, because the value isn't 0 any more after it.
      if (reading.tones == 0) reading.tones = static_cast<uint8_t>(tone << 5);
      reading.tones |= static_cast<uint8_t>(1u << (tone - 1));
    }
    for (char letter : reading.pinyin) reading.codes[0].push_back(static_cast<uint8_t>(letter));
    // A capital marks where a syllable begins. In a phrase "xi" and "an" become "XiAn", which
    // differs from the single syllable "Xian".
    reading.codes[0][0] = static_cast<uint8_t>(reading.codes[0][0] & ~0x20);
    for (uint8_t letter : BopomofoLetters(reading.pinyin)) {
      // The first letter counts from 0xC0 and the others from 0x80, again to show where a syllable
      // begins: "ni" has the letters 6 and 34 and becomes C6 A2.
      reading.codes[1].push_back(static_cast<uint8_t>(letter + (reading.codes[1].empty() ? 0xC0 : 0x80)));
    }
    reading.bins[0] = PinyinBin(reading.codes[0].data(), static_cast<uint32_t>(reading.codes[0].size())).value;
    reading.bins[1] = BopomofoBin(reading.codes[1].data(), static_cast<uint32_t>(reading.codes[1].size())).value;
    readings_.push_back(reading);
    return *this;
  }

  // Index into `codes`, `bins` and `syllables_` of the script that orders the readings. Bopomofo
  // wins as soon as it is in the database, even beside pinyin.
  int primary() const { return bopomofo_ ? 1 : 0; }

  // Punctuation marks are readings without a syllable, in a row of their own.
  static bool isMark(const Reading& reading) { return reading.pinyin.empty(); }
  void addMarks() {
    // Marks from an earlier call of bytes() are still there and must not be added twice.
    const bool added = std::any_of(readings_.begin(), readings_.end(), isMark);
    for (char16_t mark : added || punctuation_.empty() ? std::u16string() : std::u16string(kMarks)) {
      readings_.push_back({mark, "", 0, 0, 0, 1, {}, {}});
    }
  }
  uint32_t firstMark() const {
    return static_cast<uint32_t>(std::find_if(readings_.begin(), readings_.end(), isMark) - readings_.begin());
  }

  void orderReadings() {
    addMarks();
    // Only the script that orders the readings counts: with bopomofo, a syllable it can't write is
    // dropped although pinyin could spell it.
    const auto unwritten = [&](const Reading& reading) { return reading.bins[primary()] == kCpNoBin; };
    readings_.erase(std::remove_if(readings_.begin(), readings_.end(), unwritten), readings_.end());
    // The order is that of the ids: ordinary readings, marks, alternate ones, rare ones. The sort
    // is stable, so equal entries stay as they were added and the marks keep the order of kMarks.
    std::stable_sort(readings_.begin(), readings_.end(), [&](const Reading& a, const Reading& b) {
      if (a.rarity != b.rarity) return a.rarity < b.rarity;
      if (isMark(a) != isMark(b)) return isMark(a);
      // Keeps the readings of a syllable together, the most frequent first, so that
      // syllableTable() needs to store only where each syllable starts.
      if (a.rarity == 0 && a.bins[primary()] != b.bins[primary()]) return a.bins[primary()] < b.bins[primary()];
      return a.frequency > b.frequency;
    });
    regular_ = static_cast<uint32_t>(
        std::count_if(readings_.begin(), readings_.end(), [](const Reading& r) { return r.rarity == 0; }));
    // Ids are written in 16 bits, and idMap() needs 0xFFFF to say that there is none.
    if (readings_.size() > 0xFFF0) fail("too many readings");
    pids_.clear();
    mainPids_.clear();
    for (uint32_t pid = 0; pid < regular_; ++pid) {
      const Reading& reading = readings_[pid];
      // insert() keeps the first entry. When a character has the same pinyin twice, that is the
      // more frequent reading, because it was sorted to the front.
      pids_.insert({{reading.character, reading.pinyin}, pid});
      const auto [known, fresh] = mainPids_.insert({reading.character, pid});
      // Readings come by syllable here, not by frequency, so a later one may still win: 行 is first
      // met as "hang" with 150 and then gets "xing" with 190 as its main reading.
      if (!fresh && readings_[known->second].frequency < reading.frequency) known->second = pid;
    }
    for (int script : {0, 1}) {
      // The set sorts and removes duplicates, which gives each syllable an index and lets
      // indexOf() search by halves. Marks, alternate and rare readings stay out.
      std::set<uint32_t> bins;
      for (uint32_t pid = 0; pid < regular_; ++pid) bins.insert(readings_[pid].bins[script]);
      syllables_[script].assign(bins.begin(), bins.end());
    }
  }

  // The value has to be in the list; otherwise this is the place where it would be inserted.
  static uint32_t indexOf(const std::vector<uint32_t>& sorted, uint32_t value) {
    return static_cast<uint32_t>(std::lower_bound(sorted.begin(), sorted.end(), value) - sorted.begin());
  }

  // Only the table that orders the readings, written last, is followed by their starts.
  Bytes syllableTable(bool bopomofo) const {
    const int script = bopomofo ? 1 : 0;
    const bool both = pinyin_ && bopomofo_;
    std::map<uint32_t, uint32_t> counterpart;
    for (uint32_t pid = 0; pid < regular_; ++pid) {
      // Readings that share a syllable here share one entry, and the first reading decides which
      // syllable of the other script it points to.
      counterpart.insert(
          {readings_[pid].bins[script], indexOf(syllables_[1 - script], readings_[pid].bins[1 - script])});
    }
    ByteWriter out;
    // The second number is a placeholder. It gets the offset of the tones once the syllables are
    // written.
    out.be16(4).be16(0).be16(static_cast<uint32_t>(syllables_[script].size()));
    for (uint32_t bin : syllables_[script]) {
      // With both scripts a record also leads to the other one: the bin without its lowest bit,
      // then nine bits for the index there, which must stay below 512. Bin 10 with index 3 gives 5
      // << 9 | 3, which is 2563.
      const uint32_t record = both ? bin >> 1 << 9 | counterpart.at(bin) : bin;
      const int width = (bopomofo ? 2 : 3) + (both ? 1 : 0);
      for (int i = width - 1; i >= 0; --i) out.u8(record >> (8 * i) & 255);
    }
    // Writes one start more than there are syllables, so the readings of syllable i go from start
    // i up to start i + 1, for the last one too.
    if (script == primary()) {
      uint32_t pid = 0;
      for (uint32_t bin : syllables_[script]) {
        out.be16(pid);
        while (pid < regular_ && readings_[pid].bins[script] == bin) ++pid;
      }
      out.be16(pid);
    }
    out.setBe16(2, static_cast<uint32_t>(out.size()));
    // One byte for each id, so marks, alternate and rare readings have theirs as well.
    for (const Reading& reading : readings_) out.u8(reading.tones);
    return out.take();
  }

  std::vector<uint32_t> pidsOf(const Phrase& phrase) const {
    std::vector<uint32_t> pids;
    for (size_t i = 0; i < phrase.text.size(); ++i) {
      if (phrase.syllables.empty()) {
        const auto found = mainPids_.find(phrase.text[i]);
        if (found == mainPids_.end()) fail("a phrase has a character without reading");
        pids.push_back(found->second);
      } else {
        // Too few syllables fail like a wrong one. Alternate and rare readings aren't in pids_, so
        // a phrase can't use them.
        const auto found =
            i < phrase.syllables.size() ? pids_.find({phrase.text[i], phrase.syllables[i]}) : pids_.end();
        if (found == pids_.end()) fail("a phrase has a reading that its character lacks");
        pids.push_back(found->second);
      }
    }
    return pids;
  }

  void forgetUnreadCharacters() {
    // mainPids_ knows ordinary readings only, so a character with nothing but alternate or rare
    // ones counts as unread. Phrases aren't filtered here; pidsOf() fails for them.
    const auto isUnread = [this](char16_t c) { return !mainPids_.contains(c); };
    for (std::u16string* list : {&common_.first, &common_.second}) std::erase_if(*list, isUnread);
    std::erase_if(names_, [&](const auto& name) { return isUnread(name.first); });
    std::erase_if(punctuation_, [&](const auto& row) { return isUnread(row.first); });
  }

  // A byte counts the phrases of one length that begin with the same two readings: the most frequent ones stay.
  void dropCrowdedPhrases() {
    // The counter below lets the first 255 pass, so the most frequent must come first.
    std::stable_sort(phrases_.begin(), phrases_.end(),
                     [](const Phrase& a, const Phrase& b) { return a.frequency > b.frequency; });
    std::map<std::vector<uint32_t>, uint32_t> counts;
    std::vector<Phrase> kept;
    for (Phrase& phrase : phrases_) {
      const std::vector<uint32_t> pids = pidsOf(phrase);
      // Phrases of two characters have no count byte and aren't limited. Testing the length first
      // also keeps pids[1] from being read in a phrase of one character.
      const bool crowded = pids.size() > 2 && ++counts[{pids[0], pids[1], static_cast<uint32_t>(pids.size())}] > 255;
      if (!crowded) kept.push_back(std::move(phrase));
    }
    phrases_ = std::move(kept);
  }

  Bytes phraseTable() const {
    // First reading, second reading, length, then the other readings with the frequency.
    using Entries = std::map<std::vector<uint32_t>, uint32_t>;
    // Has a place for each ordinary reading, even one that begins no phrase, because the index is
    // looked up by the id of the first reading.
    std::vector<std::map<uint32_t, std::map<size_t, Entries>>> tree(regular_);
    for (const Phrase& phrase : phrases_) {
      const std::vector<uint32_t> pids = pidsOf(phrase);
      // The flags have bits for two to six characters only. Shorter and longer phrases are left to
      // the tries, which take any length.
      if (pids.size() < 2 || pids.size() > 6) continue;
      uint32_t& frequency = tree[pids[0]][pids[1]][pids.size()][{pids.begin() + 2, pids.end()}];
      // A phrase given twice keeps its higher frequency; a new entry starts at 0.
      frequency = std::max(frequency, static_cast<uint32_t>(phrase.frequency));
    }
    ByteWriter data;
    std::vector<uint32_t> index;
    std::vector<uint32_t> groupStarts;
    const auto startGroups = [&] {  // one reading may fill several
      // An index entry holds only the low 16 bits of an offset. Each time the data passes another
      // 65536 bytes, the reading about to be entered is noted as the start of a new group: offset
      // 70000 is stored as 4464 in group 1. This has to run before the entry is pushed.
      while (data.size() >= 65536 * (groupStarts.size() + 1))
        groupStarts.push_back(static_cast<uint32_t>(index.size()));
    };
    for (const auto& seconds : tree) {
      startGroups();
      index.push_back(static_cast<uint32_t>(data.size() & 0xFFFF));
      for (const auto& [second, lengths] : seconds) {
        // 0x80 stands for two characters, bits 0 to 3 for three to six. 中国 and 中国人 begin with the
        // same pair, so its flags are 0x81.
        uint32_t flags = lengths.count(2) != 0 ? 0x80 : 0;
        for (size_t n = 3; n <= 6; ++n) flags |= lengths.count(n) != 0 ? 1u << (n - 3) : 0;
        data.be16(second).u8(flags);
        for (const auto& [length, entries] : lengths) {
          // Two characters allow just one entry, a lone frequency. Longer ones need a count, which
          // dropCrowdedPhrases() has kept within a byte.
          if (length > 2) data.u8(static_cast<uint32_t>(entries.size()));
          for (const auto& [rest, frequency] : entries) {
            for (uint32_t pid : rest) data.be16(pid);
            data.u8(frequency);
          }
        }
      }
    }
    // One more entry marks the end of the last reading's phrases, and it may fall into a new group
    // too.
    startGroups();
    index.push_back(static_cast<uint32_t>(data.size() & 0xFFFF));
    ByteWriter out;
    // The four zeros are the offsets of index and data, set at 6 and 8 when they are known. The
    // first group has no start in the list, hence the + 1.
    out.zeros(6).zeros(4).u8(static_cast<uint32_t>(groupStarts.size() + 1));
    for (uint32_t pid : groupStarts) out.be16(pid);
    out.setBe16(6, static_cast<uint32_t>(out.size()));
    for (uint32_t start : index) out.be16(start);
    // The offset of the data is the size up to here and has to fit into 16 bits.
    if (out.size() > 0xFFFF) fail("too many readings for the phrase index");
    out.setBe16(8, static_cast<uint32_t>(out.size()));
    return out.add(data.bytes()).take();
  }

  Bytes pidsByCharacter() const {
    std::vector<uint32_t> order(readings_.size());
    for (uint32_t i = 0; i < order.size(); ++i) order[i] = i;
    // Puts the readings of a character side by side in the order of code points, so it can be
    // searched by halves. The first of them is the most frequent ordinary one, if there is any.
    std::stable_sort(order.begin(), order.end(), [&](uint32_t a, uint32_t b) {
      const Reading& x = readings_[a];
      const Reading& y = readings_[b];
      if (x.character != y.character) return x.character < y.character;
      return x.rarity != y.rarity ? x.rarity < y.rarity : x.frequency > y.frequency;
    });
    ByteWriter out;
    for (uint32_t pid : order) out.be16(pid);
    return out.take();
  }

  // Several ids under one: a list whose last id is marked.
  static Bytes idMap(const std::vector<std::vector<uint32_t>>& ids) {
    ByteWriter out;
    ByteWriter lists;
    out.be16(static_cast<uint32_t>(ids.size()));
    for (const std::vector<uint32_t>& list : ids) {
      // A list is stored only from two ids on; one id stands for itself and none is 0xFFFF. {5},
      // {} and {7, 9} give 0005 FFFF 8000, followed by the list 0007 8009.
      if (list.size() < 2) {
        out.be16(list.empty() ? 0xFFFF : list[0]);
        continue;
      }
      // The upper bit tells a place in the lists from an id; the place counts ids, not bytes.
      out.be16(0x8000 | static_cast<uint32_t>(lists.size() / 2));
      // Compares addresses, not values, so only the last element is marked even if an id occurs
      // twice.
      for (const uint32_t& id : list) lists.be16(id | (&id == &list.back() ? 0x8000 : 0));
    }
    return out.add(lists.bytes()).take();
  }

  // Characters are numbered by their strokes; without any, those with a Cangjie code by their code points.
  void numberCharacters() {
    strokeIds_.clear();
    std::set<char16_t> chars;
    for (const auto& [code, c] : cangjie_) chars.insert(c);
    for (char16_t c : strokes_.empty() ? chars : std::set<char16_t>()) {
      // The right side is evaluated before the new entry is inserted, so the ids begin at 0.
      strokeIds_[c] = {static_cast<uint32_t>(strokeIds_.size())};
    }
    strokes_.forEach([&](uint32_t id, char16_t c, bool isComponent) {
      // A character that is written in several ways collects several ids.
      if (!isComponent) strokeIds_[c].push_back(id);
    });
  }

  template <typename Table>
  void writeStrokeIds(const Table& table, CpLdbHeader* head) {
    numberCharacters();
    if (strokeIds_.empty()) return;
    // Components get ids behind the readings, one for each code point from the first to the last;
    // gaps in between map to nothing.
    const size_t components = strokes_.hasComponents() ? strokes_.lastComponent() - strokes_.firstComponent() + 1u : 0;
    std::vector<std::vector<uint32_t>> toStroke(readings_.size() + components);
    std::vector<std::vector<uint32_t>> toPid(std::max<size_t>(strokes_.count(), strokeIds_.size()));
    for (uint32_t pid = 0; pid < readings_.size(); ++pid) {
      const auto found = strokeIds_.find(readings_[pid].character);
      // The list stays empty, which idMap() writes as 0xFFFF.
      if (found == strokeIds_.end()) continue;
      toStroke[pid] = found->second;
      for (uint32_t id : found->second) toPid[id].push_back(pid);
    }
    strokes_.forEach([&](uint32_t id, char16_t c, bool isComponent) {
      if (!isComponent) return;
      // With 100 readings, the component two code points after the first one gets 102.
      const uint32_t pid = static_cast<uint32_t>(readings_.size()) + c - strokes_.firstComponent();
      toStroke[pid] = {id};
      toPid[id] = {pid};
    });
    for (std::vector<uint32_t>& pids : toPid) {  // the most frequent reading speaks for the character
      std::stable_sort(pids.begin(), pids.end(), [&](uint32_t a, uint32_t b) {
        return a < readings_.size() && readings_[a].frequency > readings_[b].frequency;
      });
    }
    if (!strokes_.empty()) table(head->stroke, strokes_.bytes());
    table(head->pidToStroke, idMap(toStroke));
    table(head->strokeToPid, idMap(toPid));

    // A code without a stroke id can't be written, since each record ends with that id.
    cangjie_.erase(std::remove_if(cangjie_.begin(), cangjie_.end(),
                                  [&](const auto& code) { return strokeIds_.count(code.second) == 0; }),
                   cangjie_.end());
    if (cangjie_.empty()) return;
    std::sort(cangjie_.begin(), cangjie_.end());
    ByteWriter out;
    out.zeros(4).be32(static_cast<uint32_t>(cangjie_.size()));
    // Tells for each letter how many codes begin with an earlier one, so its codes go from its own
    // number to the next. Codes A, AB and C give 0 for A, 2 for B and C, and 3 from D on. The
    // entry behind Z closes the last range.
    for (char letter = 'A'; letter <= 'Z' + 1; ++letter) {
      out.be16(static_cast<uint32_t>(
          std::count_if(cangjie_.begin(), cangjie_.end(), [&](const auto& code) { return code.first[0] < letter; })));
    }
    // Each record is seven bytes: the code filled up with zeros to five letters, then the first
    // stroke id of the character.
    for (const auto& [code, c] : cangjie_) out.text(code).zeros(5 - code.size()).be16(strokeIds_[c][0]);
    std::vector<uint32_t> order(cangjie_.size());
    for (uint32_t i = 0; i < order.size(); ++i) order[i] = i;
    // A second way in, from character to code: places in the list above, ordered by character.
    // Several codes of one character stay in alphabetical order.
    std::stable_sort(order.begin(), order.end(),
                     [&](uint32_t a, uint32_t b) { return cangjie_[a].second < cangjie_[b].second; });
    for (uint32_t i : order) out.be16(i);
    table(head->cangjie, out.take());
  }

  Bytes idList(const std::u16string& chars) const {
    if (chars.empty()) return {};
    ByteWriter out;
    out.be16(static_cast<uint32_t>(chars.size()));
    for (char16_t c : chars) out.be16(mainPids_.at(c));
    return out.take();
  }

  Bytes nameTable() const {
    if (names_.empty()) return {};
    // The maps sort by id, whereas names_ is sorted by character.
    std::map<uint32_t, uint8_t> byPid;
    std::map<uint32_t, uint8_t> byStrokeId;
    for (const auto& [c, frequency] : names_) {
      byPid[mainPids_.at(c)] = frequency;
      const auto found = strokeIds_.find(c);
      // A character with several stroke ids is entered under its first; one without any appears
      // only among the readings.
      if (found != strokeIds_.end()) byStrokeId[found->second[0]] = frequency;
    }
    ByteWriter out;
    for (const auto* set : {&byPid, &byStrokeId}) {
      out.be16(static_cast<uint32_t>(set->size()));
      for (const auto& [id, frequency] : *set) out.be16(id);
      for (const auto& [id, frequency] : *set) out.u8(frequency);
    }
    return out.take();
  }

  Bytes punctuationTable() const {
    if (punctuation_.empty()) return {};
    constexpr size_t kMost = 4;
    std::map<uint32_t, std::u16string> byPid;
    for (const auto& [c, marks] : punctuation_) byPid[mainPids_.at(c)] = marks;
    ByteWriter out;
    out.be16(static_cast<uint32_t>(byPid.size()));
    for (const auto& [pid, marks] : byPid) out.be16(pid);
    for (const auto& [pid, marks] : byPid) {
      uint32_t places = 0;
      for (size_t i = 0; i < kMost; ++i) {
        // The four places are packed into 16 bits, the first uppermost, with 15 for an empty one:
        // "，。" gives 0x01FF. A mark that isn't in kMarks is found at npos, which is above 15 and
        // fails.
        const size_t place = i < marks.size() ? std::u16string(kMarks).find(marks[i]) : 15;
        if (place > 15) fail("no such punctuation mark");
        places = places << 4 | static_cast<uint32_t>(place);
      }
      out.be16(places);
      // The marks get falling weights of 200, 180, 160 and 140, and empty places get 0.
      for (size_t i = 0; i < kMost; ++i) out.u8(i < marks.size() ? 200 - 20 * static_cast<uint32_t>(i) : 0);
    }
    return out.take();
  }

  Bytes variantTable() const {
    if (toSimplified_.empty()) return {};
    ByteWriter out;
    out.be16(static_cast<uint32_t>(toTraditional_.size())).be16(static_cast<uint32_t>(toSimplified_.size()));
    for (const auto* pairs : {&toTraditional_, &toSimplified_}) {
      for (const auto& [from, to] : *pairs) out.be16(from).be16(to);
    }
    return out.take();
  }

  // The codes of a phrase in one kind of trie; false when that kind can't spell it.
  bool trieEntry(const std::vector<uint32_t>& pids, double frequency, int kind, CdbTrieEntry* entry) const {
    *entry = {{}, std::min(static_cast<uint32_t>(frequency * 16), 4095u), 0, 1};
    // Start and length of the initial are overwritten with each syllable, so in the end they
    // describe the last one.
    for (uint32_t pid : pids) {
      std::vector<uint8_t> codes = readings_[pid].codes[kind == 1 ? 1 : 0];
      if (codes.empty()) return false;
      entry->initialCodes = kind == 0 && codes.size() > 1 && codes[1] == 'h' ? 2 : 1;
      if (kind == 1) {
        // Moves both ranges down without letting them meet: first letters become 81 to 117, others
        // 33 to 69. The codes C6 A2 of "ni" become 87 and 67.
        for (uint8_t& code : codes) code = static_cast<uint8_t>(code >= 0xC0 ? code - 0xC0 + 81 : code - 0x80 + 33);
      } else if (kind == 2) {
        RN5CPSpell keys;
        if (!RN5_CP_PinyinSpellToDoublePinyinSpell(codes.data(), static_cast<uint32_t>(codes.size()), &keys)) {
          return false;
        }
        codes.assign(keys.codes, keys.codes + keys.count);
      }
      entry->lastStart = static_cast<uint32_t>(entry->codes.size());
      entry->codes.insert(entry->codes.end(), codes.begin(), codes.end());
    }
    return true;
  }

  Bytes segmentation() const {
    std::vector<int> kinds;
    if (pinyin_) kinds.push_back(0);
    if (bopomofo_) kinds.push_back(1);
    if (doublePinyin_) kinds.push_back(2);
    if (!englishTrie_.empty()) kinds.push_back(kCsTrieAlphabetic);
    ByteWriter out;
    out.u8(static_cast<uint32_t>(kinds.size()));
    // Five bytes for each trie, its kind and an offset that is still 0. The offset of trie i
    // therefore lies at 2 + 5 * i: at 2 for the first, at 7 for the second.
    for (int kind : kinds) out.u8(static_cast<uint32_t>(kind)).be32(0);
    for (size_t i = 0; i < kinds.size(); ++i) {
      std::vector<CdbTrieEntry> entries;
      CdbTrieEntry entry;
      const bool english = kinds[i] == kCsTrieAlphabetic;
      if (english) entries = englishTrie_;
      // Stops at the ordinary readings, which is why no spelling finds the alternate and rare
      // ones.
      for (uint32_t pid = 0; pid < regular_ && !english; ++pid) {
        if (trieEntry({pid}, readings_[pid].frequency, kinds[i], &entry)) entries.push_back(entry);
      }
      for (const Phrase& phrase : phrases_) {
        if (!english && trieEntry(pidsOf(phrase), phrase.frequency, kinds[i], &entry)) entries.push_back(entry);
      }
      out.setBe32(2 + 5 * i, static_cast<uint32_t>(out.size()));
      out.add(CdbTrie(std::move(entries), static_cast<uint8_t>(kinds[i])).bytes());
    }
    return out.take();
  }

  Bytes finish(Bytes image, CpLdbHeader head) const {
    const auto count = [&](int rarity) {
      return static_cast<uint16_t>(std::count_if(readings_.begin(), readings_.end(),
                                                 [&](const Reading& reading) { return reading.rarity == rarity; }));
    };
    head.typeMinor = 1;
    head.type = kCpDatabaseType;
    head.layout = kCpDatabaseLayout;
    head.magic = kCpDatabaseMagic;
    head.ldbNumber = static_cast<uint16_t>(ldbNumber_);
    std::copy(version_.begin(), version_.end(), head.version);
    head.format = kCpDatabaseFormat;
    head.length = headerLength_;
    // The marks were added as alternate readings and are counted here too.
    head.alternatePids = static_cast<uint8_t>(count(1));
    head.rarePids = count(2);
    head.categoryId = category_.first;
    head.categoryVersion = category_.second;
    std::copy_n(reinterpret_cast<const uint8_t*>(&head), sizeof(head), image.begin());
    return image;
  }

  uint32_t ldbNumber_;
  std::vector<Reading> readings_;
  std::vector<Phrase> phrases_;
  bool pinyin_ = true;
  bool bopomofo_ = false;
  bool doublePinyin_ = false;
  bool tries_ = true;
  std::pair<uint16_t, uint16_t> category_{0, 0};
  std::vector<uint8_t> version_{1, 2, 3, 4};
  uint16_t headerLength_ = sizeof(CpLdbHeader);
  std::map<char16_t, char16_t> toTraditional_;
  std::map<char16_t, char16_t> toSimplified_;
  std::vector<std::pair<std::string, char16_t>> cangjie_;
  // The place in this string is the number of a mark in punctuationTable(). There are 15, which
  // leaves the number 15 free for an empty place.
  static constexpr const char16_t* kMarks = u"，。？！、；：…“”（）《》—";
  CdbStrokes strokes_;
  // Made anew by numberCharacters(); empty when there are neither strokes nor Cangjie codes.
  std::map<char16_t, std::vector<uint32_t>> strokeIds_;
  std::map<char16_t, std::u16string> punctuation_;
  CdbEnglish englishWords_;
  std::map<char16_t, uint8_t> names_;
  std::pair<std::u16string, std::u16string> common_;
  Bytes ngrams_;
  std::vector<CdbTrieEntry> englishTrie_;
  Bytes english_;

  // Number of ordinary readings. They have the ids below it, marks and other readings the ids from
  // it on.
  uint32_t regular_ = 0;
  std::map<std::pair<char16_t, std::string>, uint32_t> pids_;
  std::map<char16_t, uint32_t> mainPids_;
  std::vector<uint32_t> syllables_[2];
};

// A few characters and phrases that most tests can do with.
inline Cdb SmallCdb(uint32_t ldbNumber = 225) {
  Cdb cdb(ldbNumber);
  cdb.character(u'你', "ni3", 250).character(u'泥', "ni24", 120).character(u'好', "hao34", 235);
  // Two readings of different frequency: 行 is "xing" in a phrase unless the phrase says "hang", as
  // 银行 does below.
  cdb.character(u'号', "hao42", 180).character(u'行', "xing2", 190).character(u'行', "hang2", 150);
  cdb.character(u'一', "yi124", 252).character(u'是', "shi4", 254).character(u'时', "shi2", 200);
  cdb.character(u'世', "shi4", 170).character(u'界', "jie4", 160).character(u'中', "zhong14", 230);
  cdb.character(u'国', "guo2", 225).character(u'银', "yin2", 150).character(u'人', "ren2", 240);
  // 西安 and 先 are spelled with the same letters, "xian", so the tries hold both ways to split them.
  cdb.character(u'西', "xi1", 180).character(u'安', "an1", 170).character(u'先', "xian1", 200);
  cdb.phrase(u"你好", 200).phrase(u"世界", 180).phrase(u"中国", 220).phrase(u"中国人", 190);
  cdb.phrase(u"银行", 170, "yin hang").phrase(u"西安", 150);
  return cdb;
}
