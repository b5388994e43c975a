// What the engine keeps of the learning word store beside its buffer: who is told of changes, what the user was asked,
// and what makes look-ups quick. Worthless once another buffer is bound.
#pragma once

#include <cstdint>

struct RN5AWLingInfo;

constexpr uint32_t kStoreWordLength = 64;

// Gets each change of the store as a sync event.
using RN5AWEventCallback = uint32_t (*)(void* data, const uint8_t* event, uint32_t size);

enum RN5AWStoreQuestion : uint32_t {
  kAskTooManyCategoryWords = 0,  // the callback may delete some
  kAskLearnWord = 1,
};
struct RN5AWStoreRequest {
  uint32_t type;  // RN5AWStoreQuestion
  uint16_t category;
  uint16_t language;
  uint16_t length;
  uint16_t text[kStoreWordLength];
  uint32_t sequence;
  uint32_t answer;  // not 0 for yes
};
using RN5AWRequestCallback = uint32_t (*)(void* data, RN5AWStoreRequest* request, struct RN5AWStoreState* state);

// Gives the other written form of a word, if it has one, and that form's language.
using RN5AWWordFormCallback = uint32_t (*)(void* data, const uint16_t* word, uint16_t length, uint32_t language,
                                           uint16_t* form, uint16_t* formLength, uint32_t* formLanguage);

struct RN5AWWordForm {
  uint16_t length;
  uint16_t text[kStoreWordLength];
  uint32_t language;
};

// A word that the user was asked about.
struct RN5AWExplicitAdd {
  uint8_t learned;
  uint16_t category;
  uint16_t language;
  uint32_t sequence;
  uint32_t hash;
  uint16_t length;  // 0 for an unused entry
  uint16_t text[kStoreWordLength];
};
constexpr uint32_t kDeniedWords = 256;
constexpr uint32_t kExplicitAdds = 32;

// The user's words in alphabetical order, for who lists them one by one.
constexpr uint32_t kListedWords = 10000;
struct RN5AWWordListing {
  uint8_t built;
  uint8_t walked;  // somebody is at `position`
  uint32_t count;
  uint32_t position;
  uint16_t words[kListedWords];  // ids
  // What it was built for.
  uint32_t wordCount;
  uint32_t changes;
  uint32_t languages[2];
};

// Where contexts were found, until the next change.
constexpr uint32_t kCachedContextKinds = 8;
constexpr uint32_t kCachedContexts = 8;  // of each kind
struct RN5AWCachedContext {
  uint8_t filled;
  uint16_t index;
  uint32_t hash;
  uint32_t changes;
};

// How many contexts may have a hash. Where it says none, the long table need not be searched.
constexpr uint32_t kContextCounters = 1u << 18;

struct RN5AWStoreState {
  RN5AWEventCallback sendEvent;
  void* eventData;
  uint32_t eventDepth;  // not 0 while the callback runs
  RN5AWRequestCallback ask;
  void* askData;
  uint32_t askDepth;  // while that callback runs the store stays bound
  uint8_t applying;   // events come in: none go out, and no other form is learned
  RN5AWWordFormCallback wordForm;
  void* wordFormData;

  uint32_t denied[kDeniedWords];  // hashes
  uint32_t nextDenied;
  RN5AWExplicitAdd explicitAdds[kExplicitAdds];
  uint32_t nextExplicitAdd;
  uint32_t lastSequence;

  RN5AWWordListing listing;
  uint32_t markers;  // of deleted words, as last counted

  uint32_t firstFreeId;     // no id below is free
  uint32_t firstFreeBlock;  // no block below is free
  uint32_t firstDirect;     // all contexts before it have blocks
  RN5AWCachedContext contexts[kCachedContextKinds][kCachedContexts];
  uint8_t contextCounters[kContextCounters];

  uint8_t maturityKnown;
  uint32_t maturity;
  uint32_t maturityContexts;  // of the store when it was counted
  uint32_t maturityLanguages[2];
};
