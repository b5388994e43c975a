// Variables that are never destroyed.
//
// A process ends by destroying its variables one after another, while other threads go on calling. Whatever such a call
// uses has no destructor, or lives here. (The end can't wait for the calls instead: one that needs Java may be waiting
// for the end.)
#pragma once

#include <pthread.h>

#include <utility>

template <typename Type>
Type& Lasting(Type value = {}) {
  return *new Type(std::move(value));
}

// A mutex that its thread may lock again.
class Lock {
 public:
  void lock() { pthread_mutex_lock(&mutex_); }
  void unlock() { pthread_mutex_unlock(&mutex_); }

 private:
  pthread_mutex_t mutex_ = PTHREAD_RECURSIVE_MUTEX_INITIALIZER_NP;
};
