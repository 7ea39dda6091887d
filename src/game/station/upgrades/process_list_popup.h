#pragma once

#include "game/windows/popups/popup_base.h"

namespace quennary {

class ScrollBox;
struct UpgradeProcess;

/// Every running upgrade with its countdown and speed-up. One that has finished leaves the list, and the
/// pop-up closes with the last.
class ActiveUpgradeProcessesPopup : public PopupBase {
 public:
  /// With `showInfo` its texts say that all slots are busy.
  explicit ActiveUpgradeProcessesPopup(bool showInfo = false);

 private:
  void initPopup() override;
  void addRow(const UpgradeProcess& process);
  void fitList();

  const bool showInfo_;
  std::shared_ptr<ScrollBox> list_;
  std::shared_ptr<LayoutGroup> rows_;
};

}  // namespace quennary
