#include <android/log.h>

#include <cstdarg>

#include "platform/log.h"

void LogInfo(const char* tag, const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  __android_log_vprint(ANDROID_LOG_INFO, tag, format, arguments);
  va_end(arguments);
}
