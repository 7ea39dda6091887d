#pragma once

#include "game/windows/popups/popup_base.h"

namespace quennary {

class UILevelUpAlert;

/// The game goes on around these, but on a phone they are as large as other windows, to be read. Whom a pause
/// or a lost line interrupts is told of the level once more.
class LevelWindow : public UIWindow {
 protected:
  using Announce = void (UILevelUpAlert::*)(int level);
  LevelWindow(Options wanted, Announce announce) : UIWindow(std::move(wanted)), announce_(announce) {}

  void closed() override;
  float wantedScale() const override;

  int level_ = 0;

 private:
  const Announce announce_;
};

/// What a new experience level brings: the items that it opens, one after the other. Closing it leads to the
/// offer of certain levels. The HUD around it stays usable.
class UILevelUPComplete final : public LevelWindow {
 public:
  UILevelUPComplete();
  void show(int level = 1);

 private:
  void build() override;
  void dismissed() override;
};

/// The same as a pop-up, above everything else and wherever the player is.
class LevelUPCompletePopup final : public PopupBase {
 public:
  explicit LevelUPCompletePopup(int level = 1);

 private:
  void initPopup() override;
  void dismissed() override;

  const int level_;
};

/// The leader of the player's faction tells of a new domination level and the bonus of the fight group.
class UILevelUPDPComplete final : public LevelWindow {
 public:
  UILevelUPDPComplete();
  void show(int level);

 private:
  void build() override;
};

}  // namespace quennary
