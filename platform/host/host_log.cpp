#include <cstdarg>
#include <cstdio>

#include "platform/log.h"

void LogInfo(const char* tag, const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  std::fprintf(stderr, "I/%s: ", tag);
  std::vfprintf(stderr, format, arguments);
  std::fputc('\n', stderr);
  va_end(arguments);
}
