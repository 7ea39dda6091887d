/*
 * Works out where the desktop program keeps its saved files and downloads, and where its shipped
 * files lie. The environment is asked first, then the user's home folder, with /tmp as the last
 * resort.
 */
#include "platform/storage.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

namespace quennary {
namespace {

std::string homeFolder() {
  if (const char* home = std::getenv("HOME"); home && *home == '/') return home;
  const passwd* user = getpwuid(getuid());
  return user && user->pw_dir ? user->pw_dir : "/tmp";
}

std::string userFolder(const char* variable, const char* usual) {
  // A relative path counts as unset. With HOME=/home/u and no XDG_DATA_HOME, saved files go to
  // /home/u/.local/share/quennary.
  const char* set = std::getenv(variable);
  return set && *set == '/' ? set : homeFolder() + usual;
}

}  // namespace

Places filePlaces() {
  std::error_code problem;
  const auto program = std::filesystem::read_symlink("/proc/self/exe", problem).parent_path();
  auto shipped = program / "shipped";
  // A program in /usr/bin without a shipped folder beside it uses /usr/share/quennary if that
  // exists.
  if (const auto installed = program.parent_path() / "share/quennary";
      !std::filesystem::exists(shipped, problem) && std::filesystem::exists(installed, problem))
    shipped = installed;
  // A folder of its own below the common one, as other things of this project lie there too.
  return {userFolder("XDG_DATA_HOME", "/.local/share") + "/quennary",
          userFolder("XDG_CACHE_HOME", "/.cache") + "/quennary/downloads", shipped};
}

void fileNeeded(const std::string&) {}
bool fileChanged(const std::string&) { return true; }

}  // namespace quennary
