// Builds the image of the European decoder: letters, words, what follows what, and the tables that know the letters.
//
//   DecoderImage image;
//   image.letter(u'a', {0, 1}).letter(u'b', {2});       // with the shared states that each goes through
//   image.word(u"ab", -2).word(u"b", -3);               // with the logarithm of its probability
//   std::vector<uint8_t> bytes = image.bytes(GaussImage().pose(0, 0).pose(1, 1).pose(2, 2));
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <map>
#include <string>
#include <vector>

#include "handwriting/hmm/decoder/gauss_tables.h"
#include "tests/support/byte_writer.h"

using DecoderFrame = std::array<float, kFrameFeatures>;

// Copies the bytes of the float unchanged, so that it can be written with le32(); a conversion
// would round it to an integer.
inline uint32_t FloatBits(float value) {
  uint32_t bits;
  std::memcpy(&bits, &value, sizeof bits);
  return bits;
}

// Holds three tables that refer to each other: the levels of each feature, the logarithmic density
// of each shared Gaussian at each level, and the components of each state, which name one Gaussian
// a feature. States share the densities, so changing an entry changes each state that names that
// Gaussian.
class GaussImage {
 public:
  struct Component {
    int32_t constant = 0;
    std::array<uint8_t, kFrameFeatures> gaussians{};
  };

  // Levels 1 apart from 0 on, and every entry 0.
  GaussImage() : densities_(kFrameFeatures * kGaussLevels * kGaussians), levels_(kFrameFeatures * kGaussLevels) {
    for (int d = 0; d < kFrameFeatures; ++d) {
      for (int q = 0; q < kGaussLevels; ++q) level(d, q, static_cast<float>(q));
    }
  }
  GaussImage& level(int feature, int q, float value) {
    // Kept in ten-thousandths: 0.5 becomes 5000.
    levels_[feature * kGaussLevels + q] = static_cast<int32_t>(std::lround(value * 10000));
    return *this;
  }
  // Entries lie by feature, then level, then Gaussian. A value above 0 is stored as 0, and one
  // below the range of 16 bits as the lowest that fits.
  GaussImage& density(int feature, int q, int gaussian, int32_t value) {
    densities_[(feature * kGaussLevels + q) * kGaussians + gaussian] =
        static_cast<int16_t>(std::clamp<int32_t>(value, INT16_MIN, 0));
    return *this;
  }
  GaussImage& component(size_t state, const Component& component) {
    // A number beyond the end creates the states before it too, without components until they get
    // some.
    if (states_.size() <= state) states_.resize(state + 1);
    states_[state].push_back(component);
    return *this;
  }
  // A state that is sure of frames in which `feature` alone is 1: each other value costs `price`.
  GaussImage& pose(size_t state, int feature, int32_t price = 2000) {
    Component c;
    c.gaussians.fill(1);
    c.gaussians[feature] = 2;
    for (int d = 0; d < kFrameFeatures; ++d) {
      // Gaussian 1 dislikes level 1 and Gaussian 2 dislikes level 0. The frame of another pose
      // therefore misses twice, 4000 at the default price, and the pose's own frame costs nothing.
      // The poses share both Gaussians, so the price given last holds for them all.
      density(d, 1, 1, -price).density(d, 0, 2, -price);
    }
    return component(state, c);
  }
  static DecoderFrame poseFrame(int feature) {
    DecoderFrame frame{};
    frame[feature] = 1;
    return frame;
  }

  size_t stateCount() const { return states_.size(); }

  std::vector<uint8_t> bytes() const {
    ByteWriter constants, gaussians, starts, counts;
    uint32_t total = 0;
    for (const std::vector<Component>& components : states_) {
      // The start is the number of components before this state: states with 2 and 1 components
      // get starts 0 and 2, and the total is 3. Starts have 16 bits, which limits how many
      // components can come before a state.
      starts.le16(total);
      counts.u8(static_cast<uint32_t>(components.size()));
      total += static_cast<uint32_t>(components.size());
      for (const Component& c : components) {
        constants.le32(static_cast<uint32_t>(c.constant));
        for (uint8_t gaussian : c.gaussians) gaussians.u8(gaussian);
      }
    }
    ByteWriter out;
    out.le32(total).add(constants.take());
    for (int16_t density : densities_) out.le16(static_cast<uint16_t>(density));
    for (int32_t value : levels_) out.le32(static_cast<uint32_t>(value));
    // The length in front of the starts is in bytes, two for each state.
    out.add(gaussians.take()).le32(static_cast<uint32_t>(starts.size())).add(starts.take()).le32(0);
    return out.add(counts.take()).take();
  }

 private:
  std::vector<int16_t> densities_;
  std::vector<int32_t> levels_;
  std::vector<std::vector<Component>> states_;
};

// Gathers letters, words and pairs, and turns them into sections when bytes() is called. Words may
// be added before their letters, because letters are looked up only then; a letter that is still
// unknown makes at() throw. pair() and backOff() look words up at once, so these must already be
// there.
class DecoderImage {
 public:
  static constexpr int kZeroCode = 250;
  static constexpr float kCodeStep = 0.1f;
  // Steps of 0.1 below code 250: -2 becomes 230. The result stays within 2 to 255, or -24.8 to
  // 0.5, because nGram() gives codes 0 and 1 fixed values of their own.
  static uint8_t codeOf(float logProbability) {
    return static_cast<uint8_t>(std::clamp<long>(kZeroCode + std::lround(logProbability / kCodeStep), 2, 255));
  }

  // `stay` is the logarithm of the probability of remaining in a state and must be below 0, or
  // hmmSet() has no probability left for moving on. The letter's place in the list is its model
  // number.
  DecoderImage& letter(char16_t code, std::vector<uint16_t> states, float stay = -0.7f) {
    hmmOf_[code] = static_cast<int>(letters_.size());
    letters_.push_back({code, std::move(states), stay});
    return *this;
  }
  DecoderImage& word(std::u16string text, float logProbability) {
    ids_[text] = static_cast<int>(kFirstWord + words_.size());
    words_.push_back({std::move(text), logProbability, {}, 0});
    return *this;
  }
  // After `first`, `second` has this probability. Words that aren't named back off.
  DecoderImage& pair(const std::u16string& first, const std::u16string& second, float logProbability) {
    words_[ids_.at(first) - kFirstWord].successors[ids_.at(second)] = codeOf(logProbability);
    hasPairs_ = true;
    return *this;
  }
  // Shows in the image only once a pair has been named, since nGram() leaves out the histories
  // otherwise.
  DecoderImage& backOff(const std::u16string& first, float logProbability) {
    words_[ids_.at(first) - kFirstWord].backOff = logProbability;
    return *this;
  }
  // Words that begin with these letters may follow another word without a gap.
  DecoderImage& mayFollow(std::u16string letters) {
    mayFollow_ = std::move(letters);
    return *this;
  }

  std::vector<uint8_t> bytes() const {
    std::vector<uint8_t> lookAhead;
    // Has to come before the look-ahead section is written, because it fills the codes for it.
    const std::vector<uint8_t> tree = lexTree(&lookAhead);
    return ByteWriter().le32(0).add(hmmSet()).add(tree).add(nGram()).add(lookAheadSection(lookAhead)).take();
  }
  std::vector<uint8_t> bytes(const GaussImage& tables) const {
    return ByteWriter().add(bytes()).add(tables.bytes()).take();
  }

 private:
  // Words are numbered after the two line marks, and the same numbers serve as the tree's nodes
  // for the line's start, its end and the word ends.
  static constexpr uint32_t kLineStart = 0, kLineEnd = 1, kFirstWord = 2;
  static constexpr uint32_t kNone = 0xFFFFFFFF;

  struct DrawnLetter {
    char16_t code;
    std::vector<uint16_t> states;
    float stay;
  };
  struct Word {
    std::u16string text;
    float logProbability;
    std::map<int, uint8_t> successors;
    float backOff;
  };
  // A beginning that words share. `word` is set where a word ends, which may be in the middle of
  // longer ones.
  struct Branch {
    int hmm = 0;
    uint8_t best = 0;  // code of the likeliest word
    uint32_t word = kNone;
    std::map<char16_t, size_t> next;
  };

  // Puts the section's size in front.
  static std::vector<uint8_t> sized(ByteWriter section) {
    // The section must begin with four bytes to spare, which are overwritten here.
    section.setLe32(0, static_cast<uint32_t>(section.size()));
    return section.take();
  }

  std::vector<uint8_t> hmmSet() const {
    constexpr uint32_t kHead = 28;
    ByteWriter records, offsets;
    size_t states = 0, most = 0;
    for (const DrawnLetter& letter : letters_) {
      const size_t emitting = letter.states.size();
      most = std::max(most, emitting + 2);
      // Counted from the start of the section, and taken before the record is written. With two
      // letters of two states each, the first record is at 28 + 8 = 36 and takes 38 bytes, so the
      // second is at 74.
      offsets.le32(static_cast<uint32_t>(kHead + 4 * letters_.size() + records.size()));
      records.zeros(3).u8(static_cast<uint32_t>(emitting + 2)).le16(letter.code);
      records.le16(static_cast<uint32_t>(emitting + 1)).le16(0);
      for (uint16_t state : letter.states) {
        records.le16(state);
        states = std::max<size_t>(states, state + 1u);
      }
      records.le32(0);
      const float go = std::log(1 - std::exp(letter.stay));
      // From the last state back to the first: its stay, then the step into it, which is certain
      // for the first. The way out of the last state follows after the loop, so two states give
      // stay, go, stay, 0, go.
      for (size_t j = emitting; j >= 1; --j) records.le32(FloatBits(letter.stay)).le32(FloatBits(j > 1 ? go : 0));
      records.le32(FloatBits(go));
    }
    ByteWriter out;
    out.le32(0).le32(0).le32(static_cast<uint32_t>(states)).le32(0xFFFFFFFF);
    out.le32(static_cast<uint32_t>(letters_.size())).le32(kHead).le32(static_cast<uint32_t>(most));
    return sized(out.add(offsets.take()).add(records.take()));
  }

  // Nodes: the line's start and end, the word ends, the word start, the letters level by level, the gap.
  std::vector<uint8_t> lexTree(std::vector<uint8_t>* lookAhead) const {
    std::vector<Branch> branches(1);
    for (size_t i = 0; i < words_.size(); ++i) {
      size_t at = 0;
      const uint8_t code = codeOf(words_[i].logProbability);
      branches[0].best = std::max(branches[0].best, code);
      for (char16_t letter : words_[i].text) {
        auto [next, isNew] = branches[at].next.try_emplace(letter, branches.size());
        // Read before the vector grows, since `next` points into a map that belongs to one of its
        // elements.
        at = next->second;
        if (isNew) branches.emplace_back().hmm = hmmOf_.at(letter);
        // Each branch keeps the best code of the words that pass through it: with "ab" at -2 and
        // "b" at -3, the root and both letters of "ab" get 230, the other b 220.
        branches[at].best = std::max(branches[at].best, code);
      }
      branches[at].word = static_cast<uint32_t>(kFirstWord + i);
    }
    std::vector<size_t> order = {0};
    // The list grows while it is walked, which yields the letters level by level. For "ab" and "b"
    // the order is root, a, b, then the b after a, and these become nodes 4 to 7, with the gap at
    // 8.
    for (size_t i = 0; i < order.size(); ++i) {
      for (const auto& [letter, next] : branches[order[i]].next) order.push_back(next);
    }
    // What follows a word without a gap begins at a node of its own: where paths meet, the search would take the one
    // that went through the gap.
    const size_t following = branches.size();
    for (char16_t letter : mayFollow_) {
      // The copies are added after the walk, so what comes behind them isn't listed twice: they
      // lead to the same nodes as their originals. A letter that begins no word makes at() throw.
      order.push_back(branches.size());
      branches.push_back(Branch(branches[branches[0].next.at(letter)]));
    }
    const uint32_t wordStart = static_cast<uint32_t>(kFirstWord + words_.size());
    std::vector<uint32_t> nodeOf(branches.size());
    for (size_t i = 0; i < order.size(); ++i) nodeOf[order[i]] = static_cast<uint32_t>(wordStart + i);
    const uint32_t separator = static_cast<uint32_t>(wordStart + branches.size());

    ByteWriter nodes, successors;
    const auto node = [&](uint32_t lowByte, const std::vector<uint32_t>& next, bool asList = false) {
      if (next.size() == 1 && !asList) {
        // A single successor stands in the node itself, marked by bit 8: node 5 after model 1
        // gives 0xB01. Otherwise the upper bits hold the place of a list, whose first entry has
        // the count in its top byte. Model numbers must fit the low 8 bits.
        nodes.le32(next[0] << 9 | 0x100 | lowByte);
        return;
      }
      nodes.le32(static_cast<uint32_t>(successors.size() / 4) << 9 | lowByte);
      successors.le32(static_cast<uint32_t>(next.size()) << 24 | (next.empty() ? 0 : next[0]));
      for (size_t i = 1; i < next.size(); ++i) successors.le32(next[i]);
    };
    // The gap comes last: it closes the written word for all that stand behind it in the list.
    std::vector<uint32_t> behindWord;
    for (size_t i = following; i < branches.size(); ++i) behindWord.push_back(nodeOf[i]);
    behindWord.push_back(separator);
    // The order of these calls makes the node numbers, so it must match the ids and nodeOf: line
    // start, line end, word ends, branches, gap.
    node(kZeroCode, {wordStart});
    node(kZeroCode, {});
    for (size_t i = 0; i < words_.size(); ++i) node(kZeroCode, behindWord);
    for (size_t at : order) {
      std::vector<uint32_t> next;
      if (branches[at].word != kNone) next.push_back(branches[at].word);
      for (const auto& [letter, branch] : branches[at].next) next.push_back(nodeOf[branch]);
      // The root stands for no letter, so it carries the neutral code in place of a model, and its
      // successors are a list even if there is just one.
      node(at == 0 ? kZeroCode : static_cast<uint32_t>(branches[at].hmm), next, at == 0);
      lookAhead->push_back(branches[at].best);
    }
    node(kZeroCode, {wordStart, kLineEnd});

    constexpr uint32_t kHead = 40;
    ByteWriter out;
    out.le32(0).le32(kLineStart).le32(kLineEnd).le32(wordStart).le32(separator).le32(separator + 1).le32(kHead);
    // Taken before the parts are handed over. "ab" and "b" make 9 nodes, so the successors begin
    // at 40 + 36 = 76, and with their 5 entries the table of words begins at 96.
    out.le32(static_cast<uint32_t>(kHead + nodes.size())).le32(wordStart);
    out.le32(static_cast<uint32_t>(kHead + nodes.size() + successors.size()));
    out.add(nodes.take()).add(successors.take());
    for (uint32_t n = 0; n <= separator; ++n) out.le16(n < wordStart ? n : 0);
    return sized(out);
  }

  std::vector<uint8_t> nGram() const {
    // Twelve fields, 254 probabilities and 8 more bytes: 48 + 1016 + 8.
    constexpr uint32_t kHead = 1072;
    const uint32_t vocabulary = static_cast<uint32_t>(kFirstWord + words_.size());
    ByteWriter histories, successors, successorCodes, codes;
    histories.le32(0xFFFFFFFF).u8(0).u8(0).u8(0).u8(kZeroCode).le32(0xFFFFFFFF).u8(0).u8(0).u8(0).u8(kZeroCode);
    // The line's start gets code 0, which stands for -1e10, so it is practically ruled out as a
    // word; the end costs nothing.
    codes.u8(0).u8(kZeroCode);
    for (const Word& word : words_) {
      codes.u8(codeOf(word.logProbability));
      // Where the word's successors begin, counted in entries of two bytes. The map keeps them in
      // ascending order of id, and the codes run parallel to them.
      histories.le32(static_cast<uint32_t>(successors.size() / 2));
      histories.le24(static_cast<uint32_t>(word.successors.size())).u8(codeOf(word.backOff));
      for (const auto& [id, code] : word.successors) {
        successors.le16(static_cast<uint32_t>(id));
        successorCodes.u8(code);
      }
    }
    const uint32_t successorCount = static_cast<uint32_t>(successorCodes.size());
    // Histories take 8 bytes each and are left out without pairs. With 3 words and 2 pairs the
    // vocabulary is 5, so successors begin at 1112, their codes at 1116 and the words' own codes
    // at 1118.
    const uint32_t successorsAt = hasPairs_ ? kHead + 8 * vocabulary : kHead,
                   codesAt = successorsAt + 2 * successorCount;
    ByteWriter out;
    out.le32(0).le32(kLineStart).le32(0).le32(hasPairs_ ? vocabulary : 0).le32(kHead);
    out.le32(successorCount).le32(successorsAt).le32(codesAt).le32(vocabulary).le32(codesAt + successorCount);
    out.le32(FloatBits(-1e10f)).le32(FloatBits(-25));
    // The reverse of codeOf(): 230 becomes -2 again. The two values before the loop are those of
    // codes 0 and 1.
    for (int code = 2; code < 256; ++code) out.le32(FloatBits(static_cast<float>(code - kZeroCode) * kCodeStep));
    out.le32(0).u8(kZeroCode).zeros(3);
    if (hasPairs_) out.add(histories.take());
    return sized(out.add(successors.take()).add(successorCodes.take()).add(codes.take()));
  }

  static std::vector<uint8_t> lookAheadSection(const std::vector<uint8_t>& codes) {
    ByteWriter out;
    // Seven fields make the 28 bytes after which the codes begin. There is one code for each node
    // from the word start on, except the gap.
    out.le32(0).le32(0).le32(0xFFFFFFFF).le32(0).le32(0xFFFFFFFF).le32(static_cast<uint32_t>(codes.size())).le32(28);
    return sized(out.add(codes));
  }

  std::vector<DrawnLetter> letters_;
  std::map<char16_t, int> hmmOf_;
  std::vector<Word> words_;
  std::map<std::u16string, int> ids_;
  std::u16string mayFollow_;
  bool hasPairs_ = false;
};
