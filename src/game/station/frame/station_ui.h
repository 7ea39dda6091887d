#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "controls/navigator.h"
#include "game/station/frame/lesson_lock.h"
#include "game/station/frame/screen_options.h"
#include "game/station/frame/station_controller.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

class BasicStationScreen;
class MainActiveMissionHolder;
class StationBackButton;
class StationBg;
class StationHUD;
class StorageFillBar;

/// Everything that a docked player sees, for one visit: the backdrop, one of the screens that the features
/// have installed, the top bar, the missions, the storage bar, and the button that leads back through the
/// history and at last into space. It follows the server from its construction and is empty until build().
///
/// Screens move on by BasicStationScreen::goTo(), which raises SCREEN_EVENT with `screen`, `newHistory` or
/// `back`. After each move this view raises SCREEN_CHANGE with `screeenID`.
class StationUI : public LayoutGroup {
 public:
  static constexpr const char* SCREEN_EVENT = "screen_event";
  static constexpr const char* SCREEN_CHANGE = "screen_change";
  static constexpr const char* CLEAR_NAVIGATION_TO_STEP = "CLEAR_NAVIGATION_TO_STEP";

  explicit StationUI(StationData& model);
  ~StationUI() override;
  /// That of the present visit; nullptr outside the station.
  static StationUI* current() { return current_; }

  StationData& stationData;
  GpuStationController stationController;
  ScreenOptions screenOptions;

  /// Shows the main screen. The station's art must be loaded.
  void build();
  /// Shows a screen from which "back" leads to the main screen; for callers that aren't screens.
  void openFromMain(std::string_view screen);
  /// Whether a feature has installed that screen.
  bool hasScreen(std::string_view screen) const { return navigator_->has(Name::known(screen)); }
  /// One step back through the history, or out of the station.
  void back();

  /// nullptr and an empty id before build().
  BasicStationScreen* getCurrentScreen() const;
  Name getCurrentScreenID() const { return navigator_->activeId(); }
  const std::shared_ptr<StationBackButton>& backButton() const { return backButton_; }
  StationHUD& hud() const { return *hud_; }
  const std::shared_ptr<MainActiveMissionHolder>& missions() const { return missions_; }
  /// What lies above every screen and would hide a hint there, as places on the display.
  std::vector<Rect> placesAbove() const;

  // For the tutorial.
  /// Points at the back button until the next step back, without a label as the way out of the station. An
  /// arrow that is there already stays as it is.
  void markLeaveStationBtn(std::string_view labelText = {});
  void unmarkBackBtn() { backArrow_.hide(); }
  /// The device's back key works either way.
  void enableBackBtn(bool value = false);

 private:
  void addScreens();
  void listen();
  void onScreenEvent(const Value& wish);
  void show(Name screen, bool forward);
  void leave();
  void launch();
  void fit();

  static inline StationUI* current_ = nullptr;
  std::shared_ptr<Navigator> navigator_ = make<Navigator>();
  std::shared_ptr<StationBg> backdrop_;
  std::shared_ptr<StationHUD> hud_;
  std::shared_ptr<StationBackButton> backButton_;
  std::shared_ptr<MainActiveMissionHolder> missions_;
  std::shared_ptr<StorageFillBar> storageFillBar_;
  /// What each screen of the history left for the next. It gets that back when the player returns, as the
  /// screens in between have written about other things.
  std::vector<TransitionData> leftWith_;
  bool backKeyDown_ = false;
  bool returning_ = false;  // the screen before is sliding in
  bool launching_ = false;  // the server has been asked to let the ship go
  TutorialUIArrowGpu backArrow_;
  LessonLock lessonLock_;
  Scope exitAlert_, scope_;
};

}  // namespace quennary
