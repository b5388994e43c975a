// The phone's log, as far as it is used here.
#pragma once

enum { ANDROID_LOG_INFO };

extern "C" int __android_log_print(int priority, const char* tag, const char* format, ...)
    __attribute__((format(printf, 3, 4)));
