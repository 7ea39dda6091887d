/*
 * A detached thread reads standard input into one shared queue, and the other methods look at that
 * queue under the same mutex. Call listen() first: without it nothing fills the queue or marks the
 * end, and await() would wait for ever.
 */
#include "platform/commands.h"

#include <condition_variable>
#include <cstdio>
#include <deque>
#include <iostream>
#include <mutex>
#include <thread>

namespace quennary {
namespace {

struct Lines {
  std::mutex mutex;
  std::condition_variable changed;
  std::deque<std::string> waiting;
  bool ended = false;
};

Lines& lines() {
  static Lines* const all = new Lines;  // the reading thread may outlive everything else
  return *all;
}

}  // namespace

void CommandLine::listen() {
  std::thread([] {
    std::string line;
    while (std::getline(std::cin, line)) {
      const std::lock_guard lock(lines().mutex);
      lines().waiting.push_back(line);
      lines().changed.notify_one();
    }
    const std::lock_guard lock(lines().mutex);
    lines().ended = true;
    lines().changed.notify_one();
  }).detach();
}

std::optional<std::string> CommandLine::next() {
  const std::lock_guard lock(lines().mutex);
  if (lines().waiting.empty()) return std::nullopt;
  std::string line = std::move(lines().waiting.front());
  lines().waiting.pop_front();
  return line;
}

std::optional<std::string> CommandLine::await() {
  {
    std::unique_lock lock(lines().mutex);
    // The condition is checked under the lock before any waiting, so a line or an end that came
    // earlier isn't missed.
    lines().changed.wait(lock, [] { return lines().ended || !lines().waiting.empty(); });
  }
  // The lock is released by now; next() takes the same mutex, which one thread can't lock twice.
  return next();
}

bool CommandLine::ended() {
  const std::lock_guard lock(lines().mutex);
  // Lines still waiting put the end off, so the last ones aren't lost.
  return lines().ended && lines().waiting.empty();
}

void CommandLine::answer(std::string_view text, bool good) {
  if (text.empty()) return;
  std::fprintf(good ? stdout : stderr, "%.*s\n", int(text.size()), text.data());
  std::fflush(good ? stdout : stderr);
}

}  // namespace quennary
