#pragma once

#include <vector>

#include "game/windows/gamepad/navigation.h"
#include "game/windows/ui_element.h"

namespace quennary {

struct CockpitEntry;

/// The menu at the top of the screen. Its panel slides down over the chat, just as far as its entries need,
/// and leaves again when one of them is chosen. The entries are the installed CockpitEntry rows.
class UICockpit final : public UIElementGpu {
 public:
  UICockpit();
  void setOpen(bool open);

 private:
  void addEntry(const CockpitEntry& entry);
  void layOut();
  void showGamepadOptions();
  void showChat(bool shown);

  struct Entry {
    const CockpitEntry* row;
    std::shared_ptr<ClipSprite> art;
  };
  const std::shared_ptr<ClipSprite> menu_;
  const float belowTitle_;      // what the ground has from the title on
  std::vector<Entry> entries_;  // in their order
  GamePadNavigationHelper navigation_;
  bool opened_ = false;
  size_t place_ = 0;  // among the elements of the HUD
  Scope sliding_;
};

}  // namespace quennary
