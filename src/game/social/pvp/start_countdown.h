#pragma once

#include <functional>

#include "game/windows/popups/popup_base.h"

namespace quennary {

/// Counts from `time` - 1 down to 1 before a match, and takes all touches meanwhile. It starts no jump.
class PVPCountDownStartPopup final : public PopupBase {
 public:
  explicit PVPCountDownStartPopup(int time, std::function<void()> callBack = {});

 private:
  void initPopup() override;
  void nextStep();

  int time_;
  std::function<void()> callBack_;
};

}  // namespace quennary
