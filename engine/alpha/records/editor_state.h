// The words of a finished text that are being checked, a batch at a time.
#pragma once

#include <cstdint>

constexpr uint32_t kEditorWords = 30;
constexpr uint32_t kEditorCandidates = 5;

enum RN5AWEditorMark : uint8_t {
  kEditorSubstituted = 2,  // the text of a shortcut
  kEditorRefused = 4,      // the source would rather not offer it
};

// What a word may have been meant to be.
struct RN5AWEditorCandidate {
  uint8_t mark;
  uint8_t kind;
  uint8_t source;
  uint8_t length;
  uint32_t wordIndex;  // of the language database, counted from 1
  float weight;
  uint16_t text[64];
};
struct RN5AWEditorWord {
  uint32_t start;
  uint16_t length;
  uint8_t count;
  uint8_t isError;
  uint32_t confidence;
  uint8_t order[kEditorCandidates];  // the chosen candidate first
  RN5AWEditorCandidate candidates[kEditorCandidates];
};

struct RN5AWEditorState {
  const uint16_t* text;  // the caller's; null before a check
  uint32_t length;
  uint8_t trustsShortcuts;  // whatever their score
  uint32_t position;        // behind the words that were read
  int32_t current;          // the error reported last, in the batch; -1 before the first
  uint32_t count;
  RN5AWEditorWord words[kEditorWords];
  RN5AWEditorWord before;  // the last one of the batch before; without candidates at the start of the text
};
