#include "platform/one_shot_timer.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/time.h>

namespace {

TEST(OneShotTimer, RingsOnceASecondAfterItsStart) {
  StartOneShotTimer();
  itimerval left;
  getitimer(ITIMER_REAL, &left);
  EXPECT_LE(left.it_value.tv_sec, 1);
  EXPECT_TRUE(left.it_value.tv_sec || left.it_value.tv_usec);
  EXPECT_EQ(left.it_interval.tv_sec, 0);
  EXPECT_EQ(left.it_interval.tv_usec, 0);

  EXPECT_FALSE(OneShotTimerRang());
  raise(SIGALRM);
  EXPECT_TRUE(OneShotTimerRang());
  EXPECT_FALSE(OneShotTimerRang());

  raise(SIGALRM);
  StartOneShotTimer();
  EXPECT_FALSE(OneShotTimerRang()) << "a new start takes back the mark of the last one";
}

}  // namespace
