#pragma once

#include <memory>

#include "base/clock.h"

namespace quennary {

class Engine;
class UIWindow;

/// Counts what the system says about its memory: it tells again and again as long as that is short, and a
/// single warning means nothing.
class MemoryWarnings {
 public:
  /// Counts a warning. True when too many have come in a row.
  bool add(Duration now);

 private:
  int count_ = 0;
  Duration last_{0};
};

/// Tells the player, once, when the device has been short of memory for a while. Only the debug panel reports
/// that.
class MemoryWatch {
 public:
  explicit MemoryWatch(Engine& engine);
  ~MemoryWatch();

  /// The system is short of memory now.
  void onReceiveMemoryWarning();

 private:
  void display();

  Engine& engine_;
  MemoryWarnings warnings_;
  bool told_ = false;
  std::shared_ptr<UIWindow> window_;
};

}  // namespace quennary
