#include "bridge/trace_keyboard.h"

namespace {

struct {
  uint32_t keyboard;
  RN5WordSymbInfo* input;
  BuildCandidates build;
  bool keypad;
  uint16_t width, height;
} traceData;

}  // namespace

void setTraceInfo(uint32_t keyboard, RN5WordSymbInfo* input, BuildCandidates build, bool keypad) {
  traceData.keyboard = keyboard;
  traceData.input = input;
  traceData.build = build;
  traceData.keypad = keypad;
}

void setKBDSize(uint16_t width, uint16_t height) {
  traceData.width = width;
  traceData.height = height;
}
