#include "platform/one_shot_timer.h"

#include <signal.h>
#include <sys/time.h>

#include <atomic>

namespace {

std::atomic<bool> rang{false};
static_assert(std::atomic<bool>::is_always_lock_free, "a signal handler may touch nothing that locks");

void Ring(int) { rang.store(true, std::memory_order_relaxed); }

}  // namespace

void StartOneShotTimer() {
  struct sigaction action = {};
  action.sa_handler = Ring;
  action.sa_flags = SA_RESTART;  // a file being read when it rings must not come up short
  sigaction(SIGALRM, &action, nullptr);
  rang.store(false, std::memory_order_relaxed);
  const itimerval oneSecond = {{0, 0}, {1, 0}};
  setitimer(ITIMER_REAL, &oneSecond, nullptr);
}

bool OneShotTimerRang() { return rang.exchange(false, std::memory_order_relaxed); }
