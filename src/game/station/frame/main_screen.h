#pragma once

#include <vector>

#include "controls/navigator.h"

namespace quennary {

class Button;

/// The plan of the station, with a button for each of its facilities. Those that can't be entered yet are
/// shown, but locked. Raises "screen_event" with the screen that a button opens.
class MainScreenUI : public Screen {
 public:
  MainScreenUI();
  void arrived() override;

 private:
  std::vector<std::shared_ptr<Button>> buttons_;
  Scope scope_;
};

}  // namespace quennary
