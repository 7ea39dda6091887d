/*
 * Keeps one Device record for the whole program: filled from the system at first use, given the
 * stored id, and then altered in place by playAs() and playOnScreen(). keepFilesUnder() must come
 * before that first use, or the id is taken from the usual folder.
 */
#include "platform/device.h"

#include <cmath>

#include "base/random.h"
#include "platform/device_facts.h"
#include "platform/files.h"

namespace quennary {
namespace {

std::string keptId() {
  constexpr const char* name = "device-id";
  // A missing, overlong or wrongly sized id is replaced. If the new one cannot be stored, it still
  // serves for this run.
  if (auto id = savedFiles().read(name, 100); id && id->size() == 32) return *id;
  std::string id = secretHex(16);
  savedFiles().write(name, id);
  return id;
}

Device& device() {
  static Device one = [] {
    Device found = readDevice();
    found.id = keptId();
    return found;
  }();
  return one;
}

}  // namespace

// 1920 by 1080 pixels at 96 per inch give about 22.9 inches.
double Device::inches() const { return std::hypot(screenWidth, screenHeight) / dotsPerInch; }

const Device& Device::current() {
  Device& known = device();
  // Some systems only tell about the screen once there is a window.
  if (known.screenWidth == 0) readScreen(known);
  return known;
}

bool Device::playAs(std::string_view kind) {
  constexpr std::pair<std::string_view, Kind> kinds[] = {
      {"web", Kind::web}, {"android", Kind::android}, {"iphone", Kind::iphone}, {"ipad", Kind::ipad}};
  for (const auto& [name, value] : kinds)
    if (name == kind) {
      device().kind = value;
      if (value != Kind::web) device().touch = true;
      return true;
    }
  return false;
}

void Device::playOnScreen(int width, int height) {
  // A width other than 0 also keeps current() from reading the real screen.
  device().screenWidth = width;
  device().screenHeight = height;
}

}  // namespace quennary
