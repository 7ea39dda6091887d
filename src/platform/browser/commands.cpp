#include "platform/commands.h"

#include <emscripten.h>

#include <deque>

// In page.js.
extern "C" void web_page_answer(const char* text, bool good);

namespace quennary {
namespace {

std::deque<std::string>& waiting() {
  static std::deque<std::string> lines;
  return lines;
}

}  // namespace

void CommandLine::listen() {}

std::optional<std::string> CommandLine::next() {
  if (waiting().empty()) return std::nullopt;
  std::string line = std::move(waiting().front());
  waiting().pop_front();
  return line;
}

std::optional<std::string> CommandLine::await() { return next(); }

bool CommandLine::ended() { return false; }

void CommandLine::answer(std::string_view text, bool good) {
  web_page_answer(std::string(text).c_str(), good);
}

}  // namespace quennary

extern "C" EMSCRIPTEN_KEEPALIVE void quennary_console(const char* line) {
  quennary::waiting().emplace_back(line);
}
