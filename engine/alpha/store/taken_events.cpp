/*
 * Walks a byte sequence of events, turns each readable one into a record and applies it to the
 * store. The public function checks sizes, completes the language, blocks sending, makes room, and
 * then hands the record to ApplyEvent, which picks a helper by the event's type. An envelope leads
 * back into the public function with its inner bytes, so the handling is recursive. Count, link
 * and rejection events name their word by hash and do nothing when it isn't found. The first
 * status other than kRn5Ok ends the walk, and what was applied before it stays.
 */
#include "engine/alpha/store/taken_events.h"

#include <algorithm>

#include "base/bytes.h"
#include "engine/alpha/store/categories.h"
#include "engine/alpha/store/learning.h"
#include "engine/alpha/store/room.h"
#include "engine/alpha/store/store.h"
#include "engine/alpha/store/word_shapes.h"
#include "engine/core/events/sync_event.h"

namespace {

constexpr uint32_t kLastContextKind = 7;

// While events are applied none are sent; nested ones too.
class Applying {
 public:
  // The earlier value is kept because guards nest: the inner events of an envelope build a second
  // guard while the first one lives, and its end has to leave 1 in place, not 0.
  explicit Applying(RN5AWStoreState* state) : state_(state), before_(state->applying) { state->applying = 1; }
  ~Applying() { state_->applying = before_; }
  Applying(const Applying&) = delete;
  Applying& operator=(const Applying&) = delete;

 private:
  RN5AWStoreState* state_;
  uint8_t before_;
};

uint32_t TakeCategory(RN5AWLingInfo* ling, const RN5SyncEventRecord& event) {
  if (IsBuiltIn(event.category)) return kRn5Ok;  // every store has these
  return RN5AWDLMAddCategoryInfoFull(ling, event.category, event.weights[0], event.setting, event.weights[1],
                                     event.flags, event.state, event.text, event.textLength, event.second,
                                     event.secondLength);
}

void _RN5AW_DLM_ApplyWordEvent(RN5AWLingInfo* ling, const RN5SyncEventRecord& event) {
  int kind = static_cast<int8_t>(event.kind);
  // The cast reads the byte as signed, so 0xFF is -1. For the host's categories a kind outside
  // this range is moved to its nearer end; built-in ones keep the kind as sent.
  if (!IsBuiltIn(event.category)) kind = std::clamp<int>(kind, kUnconfirmedWord, kKnownElsewhere);
  if (!MayHaveLanguage(kind, event.language) || !MayBeRecord(event.text, event.textLength)) return;
  EnterWord(ling, {event.text, event.textLength, event.category, event.language, event.count, kind},
            event.type == kSyncWordSet);
}

// The id must come from a lookup that succeeded, since the word is used without a null test.
void _RN5AW_DLM_ApplyLinkEvent(RN5AWLingInfo* ling, const RN5SyncEventRecord& event, uint16_t id) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // For the host's categories the number is a total, even when the event's type says that it is
  // added.
  const bool set = event.type == kSyncCountSet || !IsBuiltIn(event.category);
  if (event.flag) {
    // With a total only the difference is added: 3 stored and 5 sent gives 2. With 5 stored and 3
    // sent it is -2, which is skipped, so a count doesn't sink here.
    const int32_t more = set ? event.count - WordOfId(StoreOf(cmn), id)->count : event.count;
    if (more > 0) _RN5AW_DLM_AddToCount(ling, id, more, false);
    _RN5AW_DLM_PromoteRecord(cmn, id);
  }
  if (event.contextKind < 1 || event.contextKind > kLastContextKind) return;
  LearnLink(ling, id, event.contextKind, event.contextHash, event.count, set);
}

void TakeLowered(RN5AWLingInfo* ling, const RN5SyncEventRecord& event, uint16_t id) {
  if (!IsBuiltIn(event.category)) return;
  // The count is widened to a signed number before the minus, so 5 becomes -5 and doesn't wrap. On
  // a false result the contexts are pruned and the link is left alone.
  if (event.flag && !_RN5AW_DLM_AddToCount(ling, id, -int32_t{event.count}, true)) {
    _RN5AW_DLM_PruneAllContexts(ling->lingCmnInfo);
    return;
  }
  if (event.contextKind < 1 || event.contextKind > kLastContextKind) return;
  LearnLink(ling, id, event.contextKind, event.contextHash, -int32_t{event.count}, false);
}

void TakeKind(RN5AWLingInfo* ling, const RN5SyncEventRecord& event, uint16_t id) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  StoreBuffer& store = StoreOf(cmn);
  const int kind = static_cast<int8_t>(event.kind);
  if (!MayHaveLanguage(kind, event.language)) return;
  if (id == kNone && kind >= kUnconfirmedWord) {
    // The word was deleted here and written again there.
    id = _RN5AW_DLM_FindWordByHash(cmn, event.wordHash, event.category, kAnyLanguage);
    if (id == kNone || WordOfId(store, id)->kind != kDeletedWord) return;
    // DeleteWordText files its record under kAnyLanguage, which is why the second lookup asks for
    // that. The record taken over gets the language of the event before its kind is raised.
    WordOfId(store, id)->language = event.language;
  }
  StoredWord* word = WordOfId(store, id);
  // Kinds only rise here; an equal or lower one changes nothing. The null test also covers an id
  // that is still kNone because the kind was below kUnconfirmedWord.
  if (!word || word->kind >= kind) return;
  word->kind = static_cast<int8_t>(kind);
  _RN5AW_DLM_PromoteRecord(cmn, id);
}

uint32_t ApplyEvent(RN5AWLingInfo* ling, const RN5SyncEventRecord& event) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const auto find = [&] { return _RN5AW_DLM_FindWordByHash(cmn, event.wordHash, event.category, event.language); };
  switch (event.type) {
    case kSyncEnvelope:
      // The inner function tests its pointer before the length, so an empty envelope without bytes
      // would come back as kRn5NullArgument if it weren't answered here.
      return event.byteCount == 0 ? kRn5Ok : RN5AWDLMHandleEvents(ling, event.bytes, event.byteCount);
    case kSyncCategory:
      return TakeCategory(ling, event);
    case kSyncWordAdded:
    case kSyncWordSet:
      _RN5AW_DLM_ApplyWordEvent(ling, event);
      return kRn5Ok;
    case kSyncWordDeleted:
      return _RN5AW_DLM_DeleteWordText(ling, event.text, event.textLength);
    case kSyncCountAdded:
    case kSyncCountSet:
    case kSyncFirstApplicationLink:
      if (const uint16_t id = find(); id != kNone) _RN5AW_DLM_ApplyLinkEvent(ling, event, id);
      return kRn5Ok;
    case kSyncCountLowered:
      if (const uint16_t id = find(); id != kNone) TakeLowered(ling, event, id);
      return kRn5Ok;
    case kSyncWordRejected:
      // For a word that was found, false means that its record was deleted, so the contexts are
      // pruned of it.
      if (const uint16_t id = find(); id != kNone && IsBuiltIn(event.category) && !_RN5AW_DLM_DemoteWord(ling, id)) {
        _RN5AW_DLM_PruneAllContexts(cmn);
      }
      return kRn5Ok;
    case kSyncKindRaised:
      TakeKind(ling, event, find());
      return kRn5Ok;
    case kSyncStoreReset:
      return RN5AWDLMReset(ling);
    case kSyncCategoryDeleted:
      return RN5AWDLMDeleteCategory(ling, event.category);
    case kSyncLanguageDeleted:
      DeleteWords(cmn, [&event](const StoredWord& word) {
        return !IsBuiltIn(word.category) && word.language == event.language;
      });
      return kRn5Ok;
    case kSyncCategoryLanguageDeleted:
      return RN5AWDLMDeleteCategoryLanguage(ling, event.category, event.language);
    case kSyncTextSeen:
      _RN5AW_DLM_NoteSeenText(ling, event.wordHash);
      return kRn5Ok;
    default:
      return kRn5Ok;  // for others
  }
}

}  // namespace

uint32_t RN5AWDLMHandleEvents(RN5AWLingInfo* ling, const uint8_t* events, uint32_t length) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  if (!events) return kRn5NullArgument;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // The second byte of an event is its whole size, head included, and leads to the next one: with
  // sizes 20 and 30 the walk stands at 0, then 20, and ends at 50.
  for (Bytes left(events, length); !left.empty(); left = left.from(left.u8(1))) {
    const uint32_t size = left.u8(1);
    // A size of 0 would keep the loop in place, so too small a size is refused like one that runs
    // past the end.
    if (size < kSyncHead || size > left.size()) return kRn5OutOfRange;
    RN5SyncEventRecord event = {};
    if (RN5_SYNC_ConvertEventToStruct(left.data(), size, &event) != kRn5Ok) continue;
    if (event.language != 0) event.language = static_cast<uint16_t>(WithVariant(event.language));
    const Applying applying(&cmn->store);
    _RN5AW_DLM_MakeRoom(cmn, 1);
    const uint32_t status = ApplyEvent(ling, event);
    // Stands before the test of the status, so that an event that failed halfway is noted as a
    // change too.
    _RN5AW_DLM_NoteChange(cmn);
    if (status != kRn5Ok) return status;
  }
  return kRn5Ok;
}
