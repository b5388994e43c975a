#include "bridge/touch/touch_model_file.h"

#include <fcntl.h>

#include <algorithm>
#include <cstdio>
#include <iterator>

#include "bridge/files/files.h"
#include "engine/core/buffer/touch_model.h"
#include "platform/device_paths.h"

namespace {

constexpr const char* kFile = "/data/data/com.varnok.inputmethod/KLN.kln";
constexpr RN5Status kNotOpened = 1, kLengthUnknown = 6, kNoMemory = 8;

HeapBlock& model = Lasting<HeapBlock>();
RN5WordSymbInfo* users[3];  // an input of each language family

void Detach() {
  for (RN5WordSymbInfo*& input : users) {
    if (input) RN5KeylearnInit(input, nullptr, 0);
    input = nullptr;
  }
}

// A file of another length is no model: the new one starts empty.
RN5Status Read(FILE* file) {
  const size_t size = RN5KeylearnGetDataSize();
  const long length = std::fseek(file, 0, SEEK_END) == 0 ? std::ftell(file) : -1;
  if (length < 0 || std::fseek(file, 0, SEEK_SET) != 0) return kLengthUnknown;
  model = NewBlock(size);
  if (!model) return kNoMemory;
  if (static_cast<size_t>(length) != size) return kRn5Ok;
  return std::fread(model.get(), 1, size, file) == size ? kRn5Ok : kNotOpened;
}

// Opens the file as it is, or makes one. Without a model nothing is written at the end: the file may only be out of
// reach.
RN5Status loadKLN() {
  FILE* file = fdopen(open(DevicePath(kFile).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666), "r+b");
  if (!file) return kNotOpened;
  const RN5Status status = Read(file);
  std::fclose(file);
  if (status != kRn5Ok) model.reset();
  return status;
}

}  // namespace

RN5Status PYM_Keylearn_Init() {
  PYM_Keylearn_Exit();  // keeps what a service learned that is started again without an end
  return model ? kRn5Ok : loadKLN();
}

void PYM_Keylearn_Exit() {
  Detach();
  if (model && WriteFile(DevicePath(kFile).c_str(), Bytes(model.get(), RN5KeylearnGetDataSize()))) model.reset();
}

void AttachTouchModel(RN5WordSymbInfo* input) {
  if (!input || !model || RN5KeylearnInit(input, model.get(), RN5KeylearnGetDataSize()) != kRn5Ok) return;
  RN5WordSymbInfo** const free = std::find(std::begin(users), std::end(users), nullptr);
  if (std::find(std::begin(users), std::end(users), input) == std::end(users) && free != std::end(users)) *free = input;
}
