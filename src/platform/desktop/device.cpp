/*
 * Gathers facts about the machine from SDL, uname and files under /sys and /proc, and passes a few
 * wishes on to the desktop, such as opening an address. What can't be found out leaves a default
 * or an empty text. The screen is read apart from the rest, since that needs SDL's video to be
 * running.
 */
#include "platform/device.h"

#include <SDL.h>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>

#include <algorithm>
#include <csignal>
#include <cstring>
#include <fstream>
#include <memory>
#include <thread>

#include "base/log.h"
#include "platform/addresses.h"
#include "platform/desktop/memory.h"
#include "platform/device_facts.h"

extern char** environ;

namespace quennary {
namespace {

struct SdlFree {
  void operator()(void* memory) const noexcept { SDL_free(memory); }
};

std::string firstLine(const char* path) {
  std::string line;
  std::getline(std::ifstream(path) >> std::ws, line);
  // An unreadable file gives an empty text, and a long line is cut to 100 bytes.
  return line.substr(0, 100);
}

std::string systemLanguage() {
  const std::unique_ptr<SDL_Locale, SdlFree> locales(SDL_GetPreferredLocales());
  // SDL ends the list with an entry that has no language. The first two-letter code wins: of "fil"
  // and "de" it is "de".
  for (const SDL_Locale* locale = locales.get(); locale && locale->language; ++locale)
    if (std::strlen(locale->language) == 2) return locale->language;
  return "en";
}

}  // namespace

Device readDevice() {
  Device device;
  device.language = systemLanguage();
  utsname system{};
  if (uname(&system) == 0) {
    const std::string_view release = system.release;
    const size_t dot = release.find('.');
    // In "6.8.0-45-generic" the first dot is at 1 and the next character that is no digit at 3,
    // which leaves "6.8". Without a dot the whole release stays.
    const size_t end = dot == release.npos ? dot : release.find_first_not_of("0123456789", dot + 1);
    device.system = fmt::format("{} {}", system.sysname, release.substr(0, end));
  }
  device.maker = firstLine("/sys/class/dmi/id/sys_vendor");
  device.model = firstLine("/sys/class/dmi/id/product_name");
  return device;
}

void readScreen(Device& device) {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  SDL_DisplayMode mode;
  if (SDL_GetDesktopDisplayMode(0, &mode) == 0) {
    device.screenWidth = mode.w;
    device.screenHeight = mode.h;
  }
  float dots = 0;
  // A density of 20 or less isn't believed; the device keeps the value it had.
  if (SDL_GetDisplayDPI(0, &dots, nullptr, nullptr) == 0 && dots > 20) device.dotsPerInch = dots;
}

bool openAddress(const std::string& address) {
  if (!mayOpen(address)) {
    logWarning("device", "refused to open '{}'", address);
    return false;
  }
  const char* const driver = SDL_GetCurrentVideoDriver();
  if (driver && std::string_view(driver) == "offscreen") return true;  // nobody would see it
  std::string program = "xdg-open", argument = address;
  char* const arguments[] = {program.data(), argument.data(), nullptr};
  pid_t child = 0;
  if (const int problem = posix_spawnp(&child, "xdg-open", nullptr, nullptr, arguments, environ);
      problem != 0) {
    logWarning("device", "cannot open the browser: {}", std::strerror(problem));
    return false;
  }
  // It may take as long as the browser runs, and somebody has to hear of its end.
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();
  return true;
}

void keepAwake(bool awake) {
  if (awake)
    SDL_DisableScreenSaver();
  else
    SDL_EnableScreenSaver();
}

bool memoryIsShort() {
  // Lines such as "MemAvailable:   20411648 kB", in an order that is always the same.
  std::ifstream facts("/proc/meminfo");
  double total = 0, left = 0;
  std::string name;
  // Each round reads a name and a number; getline then drops the rest of the line, such as " kB".
  for (double size; facts >> name >> size; std::getline(facts, name)) {
    if (name == "MemTotal:") total = size;
    if (name == "MemAvailable:") {
      left = size;
      break;
    }
  }
  // Of 16000000 kB in total, less than 480000 kB is short. If MemAvailable wasn't found, left is 0
  // and the answer is no.
  return left > 0 && left < total * 0.03;
}

std::string clipboardText() {
  const std::unique_ptr<char, SdlFree> text(SDL_GetClipboardText());
  return text ? text.get() : "";
}

void setClipboardText(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

}  // namespace quennary
