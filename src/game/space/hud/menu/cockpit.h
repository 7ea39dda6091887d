#pragma once

#include <vector>

#include "game/windows/gamepad/navigation.h"
#include "game/windows/ui_element.h"

namespace quennary {

/// The menu at the top of the screen. Its panel slides down over the chat, just as far as its entries need,
/// and leaves again when one of them is chosen. The entries are the installed CockpitEntry rows.
class UICockpit final : public UIElementGpu {
 public:
  UICockpit();
  void setOpen(bool open);

 private:
  /// Returns where the open panel stands.
  float layOut();
  void showGamepadOptions();
  void showChat(bool shown);

  const std::shared_ptr<ClipSprite> menu_;
  std::vector<std::shared_ptr<ClipSprite>> shown_;
  GamePadNavigationHelper navigation_;
  bool opened_ = false;
  size_t place_ = 0;  // among the elements of the HUD
  Scope sliding_;
};

}  // namespace quennary
