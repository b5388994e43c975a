// A timer that rings once, a second after it was started.
//
// It interrupts whatever the thread is doing, so all that the interruption does is to leave a mark. The caller
// asks for the mark when it is ready to act on it. Only one timer runs at a time.
#pragma once

#include <atomic>

struct OneShotTimer {
  std::atomic<bool> rang{false};
};

// Starts the second anew; a mark not yet asked for is taken back. Another timer that is running rings at once.
void StartOneShotTimer(OneShotTimer* timer);

// True once after the timer rang.
bool OneShotTimerRang(OneShotTimer* timer);
