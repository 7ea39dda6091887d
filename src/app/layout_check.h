#pragma once

#include <functional>
#include <string>
#include <vector>

#include "display/display_object.h"

namespace quennary {

/// Something on screen that a player can't read, can't see whole or can't press.
struct LayoutFault {
  std::string kind;  ///< "small", "cut", "outside", "key", "overlap", "touch", "covered" or "dead"
  std::string path;  ///< the names of the object and of what it stands in
  std::string text;  ///< what it says
  std::string what;  ///< by how much it is wrong, in units of the 1024 x 700 layout
  float amount = 0;  ///< the same for comparing: more is worse
};

/// Looks at everything that can be seen and that `concerns` this check: whether texts are large enough to be
/// read on a phone, fit their fields, stay on the screen and off each other, and whether buttons are large
/// enough for a finger and do something. What a list has scrolled out of sight is left alone.
std::vector<LayoutFault> findLayoutFaults(Stage& stage,
                                          const std::function<bool(const DisplayObject&)>& concerns);

}  // namespace quennary
