// Adds probabilities that are held as natural logarithms.
#pragma once

constexpr float kLogZero = -1e10f;
constexpr float kLogDead = -5e9f;  // what lies below stands for no score at all

void InitMath();
// log(e^a + e^b) from a table of steps of 20 / 2048.
float LogAddFast(float a, float b);
double LogAdd(double a, double b);
