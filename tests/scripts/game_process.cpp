#include "tests/scripts/game_process.h"

#include <fmt/format.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <utility>

namespace quennary {
namespace {

/// Beside this program, as both come from one build.
std::string gameProgram() {
  return std::filesystem::read_symlink("/proc/self/exe").replace_filename("quennary").string();
}

}  // namespace

GameProcess::GameProcess(const std::string& settings, const std::string& files,
                         const std::vector<std::string>& words) {
  int in[2], out[2];
  if (pipe(in) != 0 || pipe(out) != 0) std::abort();
  process_ = fork();
  if (process_ == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // it never outlives a test that crashed
    dup2(in[0], 0);
    dup2(out[1], 1);
    dup2(out[1], 2);
    for (const int end : {in[0], in[1], out[0], out[1]}) close(end);
    std::vector<std::string> all{gameProgram(), "--headless", "--console", "--server",
                                 settings,      "--files",    files};
    for (const std::string& word : words) {
      if (const size_t equals = word.find('='); equals != word.npos)
        setenv(word.substr(0, equals).c_str(), word.substr(equals + 1).c_str(), 1);
      else
        all.push_back(word);
    }
    std::vector<char*> arguments;
    for (std::string& word : all) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    execv(arguments[0], arguments.data());
    _exit(127);
  }
  close(in[0]);
  close(out[1]);
  input_ = in[1];
  output_ = out[0];
}

GameProcess::~GameProcess() {
  // A server that was started meanwhile holds its input open too, so closing that wouldn't end it.
  // After kill() there is nobody left, and process 0 would mean everybody here.
  if (process_ > 0 && !failed_ && write(input_, "quit\n", 5) != 5) ::kill(process_, SIGKILL);
  close(std::exchange(input_, -1));
  finish();
}

void GameProcess::kill() {
  if (process_ > 0) ::kill(process_, SIGKILL);
  finish();
}

void GameProcess::finish() {
  char rest[4096];
  for (ssize_t count; (count = read(output_, rest, sizeof rest)) > 0;) heard_.append(rest, size_t(count));
  if (process_) waitpid(std::exchange(process_, 0), nullptr, 0);
  if (output_ >= 0) close(std::exchange(output_, -1));
}

std::string GameProcess::run(const std::string& line) {
  const std::string mark = fmt::format("line {} is done\n", ++lines_);
  const std::string sent = line + "\nsay " + mark;
  failed_ = write(input_, sent.data(), sent.size()) != ssize_t(sent.size());
  heard_.clear();
  size_t end = heard_.npos;
  char part[4096];
  while (!failed_ && (end = heard_.find(mark)) == heard_.npos) {
    const ssize_t count = read(output_, part, sizeof part);
    if (count > 0)
      heard_.append(part, size_t(count));
    else
      failed_ = true;
  }
  return heard_.substr(0, end);
}

}  // namespace quennary
