#pragma once

#include "game/space/hud/boosters/base_booster.h"

namespace quennary {

class UINavigationPad;

/// What one thumb has in its lower corner of a touch screen: a pad, and around it boosters and one device.
/// The navigation wheel, `existing<UIMobileBooster>(0)`, steers and has the repair kit; the fire wheel, 1,
/// aims and has the mining laser with the cargo bar. While a thumb is on the pad, the wheel raises
/// "navigation_start" and "navigation_stop" with {isNav}.
class UIMobileBooster final : public UIBaseBooster {
 public:
  explicit UIMobileBooster(bool navigation);

  UINavigationPad& pad() const { return *pad_; }
  /// These only fade the pad; it goes on taking touches.
  void enableSteering();
  void disableSteering();
  DisplayObjectPtr getDevice() const { return ui->part("device"); }

  // What the tutorial has uncovered so far.
  void refreshMininglaser();
  void refreshRepairkit();
  void hideRepairkit();
  void showRepairkit();
  void showBooster();

  void showInfoForTutorial() override;
  void hideForTutorial() override;
  void showForTutorial() override;

 private:
  Parts partsOf(int slot, std::string_view name, bool installed) override;
  void uncover(const DisplayObjectPtr& part, bool uncovered);

  const bool navigation_;
  std::shared_ptr<UINavigationPad> pad_;
};

}  // namespace quennary
