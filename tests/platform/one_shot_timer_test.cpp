/*
 * Checks that a timer rings once and that asking takes the ring back. SIGALRM is raised by hand,
 * which runs the handler before raise returns, so nothing waits a second.
 */
#include "platform/one_shot_timer.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/time.h>

namespace {

TEST(OneShotTimer, RingsOnceASecondAfterItsStart) {
  OneShotTimer timer;
  StartOneShotTimer(&timer);
  itimerval left;
  getitimer(ITIMER_REAL, &left);
  EXPECT_LE(left.it_value.tv_sec, 1);
  EXPECT_TRUE(left.it_value.tv_sec || left.it_value.tv_usec);
  EXPECT_EQ(left.it_interval.tv_sec, 0);
  EXPECT_EQ(left.it_interval.tv_usec, 0);

  EXPECT_FALSE(OneShotTimerRang(&timer));
  raise(SIGALRM);
  EXPECT_TRUE(OneShotTimerRang(&timer));
  EXPECT_FALSE(OneShotTimerRang(&timer));

  raise(SIGALRM);
  StartOneShotTimer(&timer);
  EXPECT_FALSE(OneShotTimerRang(&timer)) << "a new start takes back the mark of the last one";

  // A process has a single ITIMER_REAL, so two timers can't run side by side: the later start ends
  // the earlier one.
  OneShotTimer other;
  StartOneShotTimer(&other);
  EXPECT_TRUE(OneShotTimerRang(&timer)) << "it makes way, and its second is over";
  EXPECT_FALSE(OneShotTimerRang(&other));
  raise(SIGALRM);
  EXPECT_FALSE(OneShotTimerRang(&timer));
  EXPECT_TRUE(OneShotTimerRang(&other));
}

}  // namespace
