#include "engine/alpha/database/endings.h"

#include <algorithm>

#include "engine/alpha/database/image.h"

// Tags are coded as steps from the one before; a step that the upper bits of a byte can't hold takes a second byte.
bool LdbTagReader::next() {
  if (at >= pairs.size()) return false;
  const uint32_t byte = pairs.u8(at++);
  tagClass = byte & ((1u << classWidth) - 1);
  uint32_t step = byte >> classWidth;
  if (step >= threshold) step += ((256u >> classWidth) - threshold) * pairs.u8(at++);
  tag += step;
  return true;
}

LdbTagReader _RN5AWLdbTags(const RN5AWLingInfo* ling, uint32_t list, uint32_t word) {
  const RN5AWLdbEndings& endings = ling->lingCmnInfo->ldb.endings;
  const RN5AWLdbTagTable& table = endings.tags[list];
  const Bytes image = _RN5AWLdbImage(ling);
  LdbTagReader reader;
  reader.classWidth = endings.classWidth;
  reader.threshold = endings.threshold;
  if (!endings.present || word >= table.count) return reader;
  const uint32_t begin = word == 0 ? 0 : image.be24(table.offsets + 3 * size_t{word - 1});
  const uint32_t end = std::min(image.be24(table.offsets + 3 * size_t{word}), table.size);
  if (begin < end) reader.pairs = image.part(size_t{table.base} + begin, end - begin);
  return reader;
}

uint32_t _RN5AWLdbSharedClass(const RN5AWLingInfo* ling, uint32_t stem, uint32_t ending) {
  LdbTagReader a = _RN5AWLdbTags(ling, kLdbMainList, stem);
  LdbTagReader b = _RN5AWLdbTags(ling, kLdbEndingList, ending);
  uint32_t best = kNoSharedTag;
  bool more = a.next() && b.next();
  while (more) {
    if (a.tag == b.tag) {
      const uint32_t sum = a.tagClass + b.tagClass;
      if (best == kNoSharedTag || sum > best) best = std::min(sum, kNoSharedTag - 1);
    }
    more = a.tag <= b.tag ? a.next() : b.next();
  }
  return best;
}

bool _RN5AWLdbStandsAlone(const RN5AWLingInfo* ling, uint32_t stem) {
  LdbTagReader tags = _RN5AWLdbTags(ling, kLdbMainList, stem);
  return tags.next() && tags.tag == 0 && tags.tagClass < kNoSharedTag;
}
