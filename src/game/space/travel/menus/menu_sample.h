#pragma once

#include "game/space/displays/entity_display_gpu.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// Shows a menu of the world in the middle of the screen, for samples: wherever the ship is.
class WorldMenuSample final : public UIWindow {
 public:
  WorldMenuSample() : UIWindow({.name = "world-menu", .modal = false, .group = SCALEGROUP_HUD}) {}
  void show(std::shared_ptr<IGameUIDisplay> menu) {
    menu_ = std::move(menu);
    open();
  }

 private:
  void build() override {
    menu_->show();
    add(menu_->getDisplay());
  }
  void closed() override { menu_ = nullptr; }
  /// It unfolds.
  Rect contentArea() override { return menu_->getDisplay()->boundsIn(this); }

  std::shared_ptr<IGameUIDisplay> menu_;
};

}  // namespace quennary
