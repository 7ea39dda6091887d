#include "platform/desktop/memory.h"

#include <fstream>
#include <limits>
#include <string>

namespace quennary {

bool memoryIsShort() {
  std::ifstream file("/proc/meminfo");
  double total = 0, available = std::numeric_limits<double>::infinity(), amount = 0;
  for (std::string name; file >> name >> amount; file.ignore(100, '\n')) {
    if (name == "MemTotal:") total = amount;
    if (name != "MemAvailable:") continue;
    available = amount;
    break;
  }
  return available < total * 0.04;
}

}  // namespace quennary
