#pragma once

#include <functional>

#include "game/assets/models/clip_sprite.h"
#include "game/space/displays/entity_display_gpu.h"
#include "game/space/outposts/outpost_menu_rules.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

class OutPost;

/// The small menu in space beside an outpost. Closed it is one button; open it shows the panel that the
/// outpost has chosen: building on ruins, the progress of a construction, or the options of a finished
/// outpost (outpost_menu_options.cpp). Choosing a panel closes the menu and enables it.
class UIOutpostMenu final : public IGameUIDisplay {
 public:
  explicit UIOutpostMenu(OutPost& outpost);

  void show() override;
  void hide() override;
  DisplayObjectPtr getDisplay() const override { return holder_; }
  Point getOffset() const override { return {100, 80}; }
  /// Each frame, after the entity's display has placed it.
  void place(bool near);

  void disable();
  void clear();
  void open();
  void close();
  bool isOpen() const { return isOpen_; }

  /// A choice without a panel disables the menu.
  void showChoice(const OutpostMenuChoice& choice);
  /// Changes the rows of the ready options, if they are shown, while the menu stays as it is.
  void updateReadyOptions();
  /// Moves the bar and the countdown of a construction or an upgrade to where the model says they are.
  void showProgress();

  // For the tutorial, whose arrows point at "opener" and "ready_options/transfer".
  const std::shared_ptr<ClipSprite>& getContent() const { return art_; }
  void openWithoutCloser() { willOpenWithoutCloser_ = true; }
  void showHelp();
  void hideHelp();

  // No caller in the game.
  void enable();

 private:
  void onPressed(std::string_view button, std::function<void()> action);
  void choosePanel(std::string_view name);
  /// The panel's ground is as high as what is shown on it.
  void endGroundAt(float y);
  void showBuildMenu();
  void showBuildMenuBattlestar();
  void showBuildProcess();
  void showReadyOptions();
  void build();
  void speedUpConstruction();
  /// `part` holds "bar" and "time_label". The bar keeps the length that the work has now as its scale.
  void startProgress(std::string_view part, int64_t start, int64_t end);

  void prepareReadyOptions();
  void showFees();
  void showFeesCollected();
  void collectFees();
  void openUpgrade();
  void speedUpUpgrade();

  OutPost& outpost_;
  const std::shared_ptr<Container> holder_ = make<Container>();
  const std::shared_ptr<ClipSprite> art_;
  std::shared_ptr<ClipSprite> currentDisplay_, progress_;
  double progressLength_ = 0;
  float barWidth_ = 0, feeBarWidth_ = 0, firstRow_ = 0, siteHeight_ = 0;
  bool isVisible_ = false, isDisabled_ = false, isOpen_ = false, willOpenWithoutCloser_ = false;
  TutorialUIArrowGpu tutorialArrow_, tutorialArrowOpen_;
  Scope ticking_, gliding_, unfolding_, collected_, scope_;
};

}  // namespace quennary
