#pragma once

#include <vector>

#include "controls/control.h"
#include "game/player/processes.h"

namespace quennary {

class BasePlayer;
class StationData;

/// What is going on in a facility, in one line: a small bar for each job and the time until the next one is
/// done, or else how full the place is or whose it is.
class FacilityStatus : public Control {
 public:
  /// For a type of MainScreenButton. nullptr where there is nothing to tell.
  static std::shared_ptr<FacilityStatus> of(std::string_view type, const BasePlayer& player,
                                            const StationData& model, float width);

  FacilityStatus(std::vector<TimedProcess> jobs, float width);
  /// `full` is from 0 to 1; below 0 there is no bar.
  FacilityStatus(std::string_view text, double full, float width);

 private:
  void update();

  std::vector<TimedProcess> jobs_;
  std::vector<std::shared_ptr<class ProgressBar>> bars_;
  std::shared_ptr<class TextField> text_;
  Scope scope_;
};

}  // namespace quennary
