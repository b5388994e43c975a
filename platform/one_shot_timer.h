// One timer that rings once, a second after it was started.
//
// It interrupts whatever the thread is doing, so all that the interruption does is to leave a mark. The caller
// asks for the mark when it is ready to act on it.
#pragma once

// Starts the second anew; a mark not yet asked for is taken back.
void StartOneShotTimer();

// True once after the timer rang.
bool OneShotTimerRang();
