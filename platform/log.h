// The phone's log.
#pragma once

void LogInfo(const char* tag, const char* format, ...) __attribute__((format(printf, 2, 3)));
