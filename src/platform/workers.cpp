#include "platform/workers.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <exception>
#include <mutex>
#include <thread>

#include "platform/window.h"

namespace quennary {
namespace {

/// One job on its way: waiting, at work, or ready to be delivered. It is made and destroyed in the frame's
/// thread, as is all it holds; a worker only runs it in between.
class Job final : public Scope::Link {
 public:
  Job(Scope& scope, std::function<Workers::Follow()> work) : Link(scope), work_(std::move(work)) {}

  void run() noexcept {
    if (!wanted_) return;
    try {
      follow_ = work_();
    } catch (...) {
      failure_ = std::current_exception();
    }
  }
  void deliver() {
    if (!live()) return;
    leave();
    guarded("worker", [&] {
      if (failure_) std::rethrow_exception(failure_);
      if (follow_) follow_();
    });
  }

 private:
  void cancelled() noexcept override { wanted_ = false; }

  std::function<Workers::Follow()> work_;
  Workers::Follow follow_;
  std::exception_ptr failure_;
  std::atomic<bool> wanted_ = true;
};
using JobPtr = std::unique_ptr<Job>;

int fittingThreads() { return std::clamp(int(std::thread::hardware_concurrency()) - 1, 1, 4); }

}  // namespace

class Workers::Pool {
 public:
  explicit Pool(int threads) {
    try {
      for (int i = 0; i < threads; ++i) threads_.emplace_back([this] { work(); });
    } catch (const std::system_error&) {
      // The browser build has no threads; there deliver() runs the jobs.
    }
  }
  ~Pool() { stop(); }

  void stop() {
    {
      const std::lock_guard lock(mutex_);
      stopping_ = true;
    }
    wake_.notify_all();
    for (std::thread& thread : threads_) thread.join();
    threads_.clear();
  }

  void add(JobPtr job) {
    ++open_;
    {
      const std::lock_guard lock(mutex_);
      waiting_.push_back(std::move(job));
    }
    wake_.notify_one();
  }

  /// The next finished job; without threads, done here and now.
  JobPtr next() {
    std::unique_lock lock(mutex_);
    std::deque<JobPtr>& source = threads_.empty() ? waiting_ : finished_;
    if (stopping_ || source.empty()) return nullptr;
    JobPtr job = std::move(source.front());
    source.pop_front();
    lock.unlock();
    if (threads_.empty()) job->run();
    --open_;
    return job;
  }

  bool idle() const { return open_ == 0; }

 private:
  void work() {
    std::unique_lock lock(mutex_);
    for (;;) {
      wake_.wait(lock, [&] { return stopping_ || !waiting_.empty(); });
      if (stopping_) return;
      JobPtr job = std::move(waiting_.front());
      waiting_.pop_front();
      lock.unlock();
      job->run();
      lock.lock();
      finished_.push_back(std::move(job));
    }
  }

  std::mutex mutex_;
  std::condition_variable wake_;
  std::deque<JobPtr> waiting_, finished_;
  bool stopping_ = false;
  std::vector<std::thread> threads_;
  int open_ = 0;  // neither delivered nor dropped; of the frame's thread
};

Workers::Workers(int threads) : pool_(std::make_shared<Pool>(threads < 0 ? fittingThreads() : threads)) {}

Workers::~Workers() { pool_->stop(); }

void Workers::run(Scope& scope, std::function<Follow()> job) {
  pool_->add(std::make_unique<Job>(scope, std::move(job)));
}

void Workers::deliver(double budget) {
  const auto pool = pool_;  // what follows a job may destroy these workers
  const double end = runningSeconds() + budget;
  do {
    const JobPtr job = pool->next();
    if (!job) return;
    job->deliver();
  } while (runningSeconds() < end);
}

bool Workers::idle() const { return pool_->idle(); }

}  // namespace quennary
