#include "engine/core/gestures/key_map.h"

#include <algorithm>
#include <iterator>

#include "base/numbers.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint16_t kReturn = 0x000D;
constexpr uint16_t kDoubleKey = 0x0FE4;  // stands on several keys; the leftmost one has it
constexpr uint16_t kCapitalSigma = 0x03A3, kSigma = 0x03C3;

bool IsOrdinary(const RN5KDBKey& key) { return IsLiveKey(&key) && key.kind != kKeyString && key.kind != kKeyFunction; }
bool IsReturn(const RN5KDBKey& key) {
  return IsLiveKey(&key) && key.kind == kKeyFunction && key.chars.units[0] == kReturn;
}

class MapMaker {
 public:
  MapMaker(VkKeyMap* map, const RN5KDBPage& page) : map_(map), page_(page) {}

  bool make() {
    for (const auto& belongs : {IsOrdinary, IsReturn}) {
      for (uint32_t i = 0; i < page_.keyCount; ++i) {
        if (belongs(page_.keys[i])) keys_[map_->keyCount++] = &page_.keys[i];
      }
    }
    if (map_->keyCount == 0 || !registerSymbols()) return false;
    setScale();
    for (uint32_t k = 0; k < map_->keyCount; ++k) {
      const RN5KDBKey& key = *keys_[k];
      map_->centres[k] = ToTraceUnits(*map_, static_cast<float>(key.centreX), static_cast<float>(key.centreY));
      map_->vowels[k] = _VkCSearchDB_isVowelKey(key);
    }
    measurePairs();
    return true;
  }

 private:
  // Capitals come last: a key that shows one itself has it.
  bool registerSymbols() {
    for (bool capitals : {false, true}) {
      for (uint32_t k = 0; k < map_->keyCount; ++k) {
        for (const RN5KDBChars* chars : {&keys_[k]->chars, &keys_[k]->shiftedChars}) {
          if (chars->count == 0) continue;
          for (const uint16_t symbol : *chars) {
            const uint16_t other = capitals ? RN5SymToUpper(symbol, map_->locale) : symbol;
            if (capitals && other == symbol) continue;
            if (!_RN5AWTraceAddKeySymbol(other, static_cast<uint8_t>(k))) return false;
          }
        }
      }
    }
    return true;
  }

  bool beginsWith(uint32_t key, uint16_t symbol) const {
    const uint16_t first = keys_[key]->chars.units[0];
    return first == symbol || first == RN5SymToLower(symbol, map_->locale) ||
           first == RN5SymToUpper(symbol, map_->locale);
  }

  bool _RN5AWTraceAddKeySymbol(uint16_t symbol, uint8_t key) {
    uint16_t* const end = map_->symbols + map_->symbolCount;
    uint16_t* const place = std::lower_bound(map_->symbols, end, symbol);
    uint8_t* const owner = map_->keyOf + (place - map_->symbols);
    if (place != end && *place == symbol) return *owner == key || settle(symbol, key, owner);
    if (map_->symbolCount == kMaxMapSymbols) return false;
    std::copy_backward(place, end, end + 1);
    std::copy_backward(owner, map_->keyOf + map_->symbolCount, map_->keyOf + map_->symbolCount + 1);
    *place = symbol;
    *owner = key;
    ++map_->symbolCount;
    return true;
  }

  // Two keys carry one symbol: it belongs to the key that shows it first.
  bool settle(uint16_t symbol, uint8_t key, uint8_t* owner) const {
    if (symbol == kCapitalSigma) {  // two small letters have this capital
      const auto isSigma = [this](uint8_t k) { return keys_[k]->chars.units[0] == kSigma; };
      if (isSigma(key)) *owner = key;
      return isSigma(*owner);
    }
    const bool known = beginsWith(*owner, symbol);
    const bool added = beginsWith(key, symbol);
    if (known != added) {
      if (added) *owner = key;
    } else if (symbol == kDoubleKey && keys_[key]->rect.left < keys_[*owner]->rect.left) {
      *owner = key;
    }
    return true;
  }

  bool _VkCSearchDB_isVowelKey(const RN5KDBKey& key) const {
    constexpr char16_t kVowels[] = {'a', 'e', 'i', 'o', 'u'};
    const uint16_t first = key.chars.count == 0 ? uint16_t{0} : RN5SymToLower(key.chars.units[0], map_->locale);
    return std::find(std::begin(kVowels), std::end(kVowels), first) != std::end(kVowels);
  }

  // Both ways alike, or the angles of a path would change.
  void setScale() {
    const uint16_t letters = TopOfLetters(page_);
    uint32_t left = 0xFFFF, top = 0xFFFF, right = 0;
    for (uint32_t i = 0; i < page_.keyCount; ++i) {
      const RN5KDBRect& rect = page_.keys[i].rect;
      if (rect.bottom < letters) continue;
      left = std::min<uint32_t>(left, rect.left);
      top = std::min<uint32_t>(top, rect.top);
      right = std::max<uint32_t>(right, rect.right);
    }
    map_->left = static_cast<float>(left);
    map_->top = static_cast<float>(top);
    map_->scale = kKeyAreaWidth / static_cast<float>(right + 1 - left);
    map_->keyWidth = std::max(static_cast<float>(page_.medianKeyWidth) * map_->scale, 1.0f);
    map_->keyHeight = std::max(static_cast<float>(page_.medianKeyHeight) * map_->scale, 1.0f);
  }

  void measurePairs() {
    for (uint32_t from = 0; from < map_->keyCount; ++from) {
      for (uint32_t to = 0; to < map_->keyCount; ++to) {
        const VkVector way = _RN5Vk_SegmentDirection(map_->centres[from], map_->centres[to]);
        map_->pairs[from][to] = {Clamp<uint8_t>(way.length / 2), static_cast<int8_t>(way.x),
                                 static_cast<int8_t>(way.y)};
      }
    }
  }

  VkKeyMap* map_;
  const RN5KDBPage& page_;
  const RN5KDBKey* keys_[kMaxKeys];  // in the map's order
};

}  // namespace

bool SetUpKeyMap(VkKeyMap* map, const RN5WordSymbInfo* info, uint32_t primaryLanguage, uint32_t secondaryLanguage) {
  if (!info->pageCopy.valid) return false;
  const RN5KDBPage& page = info->pageCopy.page;
  const bool same = map->made && map->languages[0] == primaryLanguage && map->languages[1] == secondaryLanguage &&
                    map->locale == info->locale && map->keyboard == page.number && map->page == page.page &&
                    map->keysHash == page.keysHash;
  if (same) return map->valid != 0;
  *map = {};
  map->made = 1;
  map->languages[0] = primaryLanguage;
  map->languages[1] = secondaryLanguage;
  map->locale = info->locale;
  map->keyboard = page.number;
  map->page = page.page;
  map->keysHash = page.keysHash;
  map->valid = MapMaker(map, page).make();
  return map->valid != 0;
}

namespace {

uint32_t FindSymbol(const VkKeyMap& map, uint16_t symbol) {
  const uint16_t* const end = map.symbols + map.symbolCount;
  const uint16_t* const found = std::lower_bound(map.symbols, end, symbol);
  return found != end && *found == symbol ? map.keyOf[found - map.symbols] : kNoMapKey;
}

}  // namespace

uint32_t _VkKeyboard_KeyOfChar(const VkKeyMap& map, uint16_t symbol) {
  symbol = WithoutSyllableMark(symbol, map.locale);
  const uint32_t key = FindSymbol(map, symbol);
  return key != kNoMapKey ? key : FindSymbol(map, RN5SymToUpper(symbol, map.locale));  // keys may show capitals alone
}

VkPoint ToTraceUnits(const VkKeyMap& map, float x, float y) {
  const auto convert = [&map](float value, float origin) {
    const float units = (value - origin) * map.scale;
    return Saturate<int16_t>(units < 0 ? units - 0.5f : units + 0.5f);
  };
  return {convert(x, map.left), convert(y, map.top)};
}
