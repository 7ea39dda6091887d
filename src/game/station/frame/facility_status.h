#pragma once

#include <vector>

#include "controls/control.h"
#include "game/player/processes.h"

namespace quennary {

class BasePlayer;
class ProgressBar;
class StationData;
class TextField;

/// What is going on in a facility, in one line: a small bar for each job and the time until the next one is
/// done, or else how full the place is or whose it is.
class FacilityStatus : public Control {
 public:
  static constexpr float kHeight = 24;

  /// For a type of MainScreenButton. nullptr where there is nothing to tell.
  static std::shared_ptr<FacilityStatus> of(std::string_view type, const BasePlayer& player,
                                            const StationData& model, float width);

  FacilityStatus(std::vector<TimedProcess> jobs, float width);
  /// `full` is from 0 to 1; below 0 there is no bar.
  FacilityStatus(std::string_view text, double full, float width);

 private:
  std::shared_ptr<ProgressBar> addBar(float left, float width);
  void update();

  std::vector<TimedProcess> jobs_;
  std::vector<std::shared_ptr<ProgressBar>> bars_;
  std::shared_ptr<TextField> text_;
  Scope scope_;
};

}  // namespace quennary
