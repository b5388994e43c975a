#include "platform/one_shot_timer.h"

#include <signal.h>
#include <sys/time.h>

namespace {

std::atomic<OneShotTimer*> running{nullptr};
static_assert(std::atomic<bool>::is_always_lock_free && std::atomic<OneShotTimer*>::is_always_lock_free,
              "a signal handler may touch nothing that locks");

void RingRunning() {
  if (OneShotTimer* timer = running.exchange(nullptr)) timer->rang.store(true);
}

void OnAlarm(int) { RingRunning(); }

}  // namespace

void StartOneShotTimer(OneShotTimer* timer) {
  struct sigaction action = {};
  action.sa_handler = OnAlarm;
  action.sa_flags = SA_RESTART;  // a file being read when it rings must not come up short
  sigaction(SIGALRM, &action, nullptr);
  RingRunning();
  timer->rang.store(false);
  const itimerval oneSecond = {{0, 0}, {1, 0}};
  setitimer(ITIMER_REAL, &oneSecond, nullptr);
  running.store(timer);
}

bool OneShotTimerRang(OneShotTimer* timer) { return timer->rang.exchange(false); }
