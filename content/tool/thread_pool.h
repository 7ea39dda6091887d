#pragma once

#include <algorithm>
#include <condition_variable>
#include <exception>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

namespace quennary {

/// The threads of a run, shared by all jobs. A job calls inParallel() for its frames or rows; the calling
/// thread works too, and threads that have no job of their own help whoever has work left. So a single large
/// picture uses the whole machine, and many small ones do not get in each other's way.
class ThreadPool {
 public:
  explicit ThreadPool(int threads);
  ~ThreadPool();
  ThreadPool(const ThreadPool&) = delete;

  /// Calls step(0) to step(count - 1), in any order and at the same time. The first exception is thrown on.
  void each(int count, const std::function<void(int)>& step);
  /// Helps others until the condition holds. It is asked under the pool's lock; call changed() after
  /// changing what it looks at.
  void until(const std::function<bool()>& condition);
  void changed();

  static ThreadPool& shared();          ///< the pool of this process
  static void setThreads(int threads);  ///< how many threads shared() gets; before its first use

 private:
  struct Loop;
  /// Does one step of a loop that stands in at least that many others, if there is one. Whoever waits inside
  /// a loop takes nothing from it or from those around it: a whole job would keep it long after its wait is
  /// over.
  bool help(int least, std::unique_lock<std::mutex>& lock);
  void work(Loop& loop, std::unique_lock<std::mutex>& lock);

  std::mutex mutex_;
  std::condition_variable wake_;
  std::vector<Loop*> loops_;
  std::vector<std::thread> threads_;
  bool ending_ = false;
};

/// Rows of a picture take no time, so they are handed out in groups: threads would else mostly wait for the
/// pool's lock.
inline void inParallel(int count, const std::function<void(int)>& step) {
  const int group = count / 64 + 1;
  ThreadPool::shared().each((count + group - 1) / group, [&](int i) {
    for (int k = i * group; k < std::min(count, (i + 1) * group); ++k) step(k);
  });
}

}  // namespace quennary
