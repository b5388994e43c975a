#include <android/log.h>

#include <cstdarg>
#include <cstdio>

int __android_log_print(int, const char* tag, const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  std::fprintf(stderr, "I/%s: ", tag);
  const int written = std::vfprintf(stderr, format, arguments);
  std::fputc('\n', stderr);
  va_end(arguments);
  return written;
}
