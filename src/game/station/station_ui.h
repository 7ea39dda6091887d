#pragma once

#include <memory>

#include "controls/layout_group.h"

namespace quennary {

/// What a docked player sees. There is nothing to do in the station yet but to leave it.
class StationUI : public LayoutGroup {
 public:
  StationUI();

 private:
  Scope scope_;
};

}  // namespace quennary
