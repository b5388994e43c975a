#include "platform/log.h"

#include <android/log.h>

#include <cstdarg>
#include <cstdio>

void LogInfo(const char* tag, const char* format, ...) {
  char line[256];
  va_list arguments;
  va_start(arguments, format);
  std::vsnprintf(line, sizeof(line), format, arguments);
  va_end(arguments);
  __android_log_print(ANDROID_LOG_INFO, tag, "%s", line);
}
