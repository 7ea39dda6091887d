#include "content/tool/thread_pool.h"

#include <algorithm>
#include <utility>

namespace quennary {

struct ThreadPool::Loop {
  const std::function<void(int)>& step;
  int count;
  int depth;  ///< how many loops it stands in
  int next = 0;
  int running = 0;
  std::exception_ptr failure;
};

namespace {
int wantedThreads = 0;
thread_local int depth = 0;  ///< how many loops the thread's current step stands in
}  // namespace

ThreadPool& ThreadPool::shared() {
  static ThreadPool pool(wantedThreads > 0 ? wantedThreads
                                           : int(std::max(1u, std::thread::hardware_concurrency())));
  return pool;
}

void ThreadPool::setThreads(int threads) { wantedThreads = threads; }

ThreadPool::ThreadPool(int threads) {
  // The caller of each() is one of the workers.
  for (int i = 1; i < threads; ++i)
    threads_.emplace_back([this] {
      std::unique_lock lock(mutex_);
      while (!ending_)
        if (!help(depth, lock)) wake_.wait(lock);
    });
}

ThreadPool::~ThreadPool() {
  {
    const std::lock_guard lock(mutex_);
    ending_ = true;
  }
  wake_.notify_all();
  for (std::thread& thread : threads_) thread.join();
}

void ThreadPool::each(int count, const std::function<void(int)>& step) {
  Loop loop{step, count, depth};
  std::unique_lock lock(mutex_);
  loops_.push_back(&loop);
  wake_.notify_all();
  while (loop.next < loop.count) work(loop, lock);
  loops_.erase(std::find(loops_.begin(), loops_.end(), &loop));
  while (loop.running > 0)
    if (!help(depth + 1, lock)) wake_.wait(lock);
  if (loop.failure) std::rethrow_exception(loop.failure);
}

void ThreadPool::until(const std::function<bool()>& condition) {
  std::unique_lock lock(mutex_);
  while (!condition())
    if (!help(depth, lock)) wake_.wait(lock);
}

void ThreadPool::changed() {
  // Taking the lock makes sure that nobody is between asking and falling asleep.
  { const std::lock_guard lock(mutex_); }
  wake_.notify_all();
}

// The newest loop first: it is the innermost, and somebody waits for it.
bool ThreadPool::help(int least, std::unique_lock<std::mutex>& lock) {
  for (size_t i = loops_.size(); i-- > 0;)
    if (loops_[i]->depth >= least && loops_[i]->next < loops_[i]->count) {
      work(*loops_[i], lock);
      return true;
    }
  return false;
}

void ThreadPool::work(Loop& loop, std::unique_lock<std::mutex>& lock) {
  const int index = loop.next++;
  ++loop.running;
  lock.unlock();
  const int before = std::exchange(depth, loop.depth + 1);
  std::exception_ptr failure;
  try {
    loop.step(index);
  } catch (...) {
    failure = std::current_exception();
  }
  depth = before;
  lock.lock();
  if (failure) {
    loop.next = loop.count;
    if (!loop.failure) loop.failure = failure;
  }
  if (--loop.running == 0 && loop.next >= loop.count) wake_.notify_all();
}

}  // namespace quennary
