#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>

#include "controls/navigator.h"
#include "game/station/frame/screen_ids.h"
#include "game/station/frame/screen_options.h"

namespace quennary {

class BasePlayer;
class GpuStationController;
class StationData;
struct Sample;

/// A step of the tutorial for the screen with that id: "markFactoryBtn", "clearTutorialArrow".
struct TutorialStep {
  std::string_view nameScreen, data;
};

/// The base of every station screen. A screen is made anew each time it is shown and builds itself in its
/// constructor, where the four shared objects can be used already. It is as large as the station, at least
/// 1024 x 700 units, and lays its children out by their wishes; kContent is the room that the frame leaves.
///
/// To move on it writes the next screen's arguments into `screenOptions` and calls goTo().
class BasicStationScreen : public Screen {
 public:
  /// The back button and the balances cover the corners above this line.
  static constexpr float kTop = 118;
  static inline const LayoutWish kContent{.left = 0, .top = kTop, .right = 0, .bottom = 0};

  explicit BasicStationScreen(LayoutPtr layout = anchored());

  StationData& stationData;
  GpuStationController& stationController;
  BasePlayer& player;
  ScreenOptions& screenOptions;

  // These do nothing once the screen is on its way out, or before its constructor is through.
  void goTo(std::string_view screen);
  /// With another way back: `goTo(ScreenId::FACTORY, {ScreenId::MAIN})`.
  void goTo(std::string_view screen, std::initializer_list<std::string_view> newHistory);
  void goBack();
  /// Right after goTo(): "back" then leads to the last place where that screen stands in the history.
  void clearNavigationToStep(std::string_view screen);

  virtual void onTransitionStartHandler() {}     ///< it has its size and begins to slide in
  virtual void onTransitionCompleteHandler() {}  ///< it stands still
  virtual void tutorialEvent(const TutorialStep&) {}

  /// Shows a list now, and again after every change of what the station shows. It keeps the rows that stay as
  /// they are.
  void follow(Scope& scope, std::function<void()> show);

  ScreenTransition inTransition = slideLeft();    ///< when the player goes on to this screen
  ScreenTransition outTransition = slideRight();  ///< when the player comes back to it

 private:
  void arriving() final { onTransitionStartHandler(); }
  void arrived() final { onTransitionCompleteHandler(); }
};

/// The row by which a feature installs a screen:
/// `features.add(stationScreen<HangarScreenUI>(ScreenId::HANGAR));`
struct StationScreen {
  std::string id;
  std::function<std::shared_ptr<BasicStationScreen>()> make;
};

template <class Kind>
StationScreen stationScreen(std::string id) {
  return {std::move(id), [] { return make<Kind>(); }};
}

/// The row for the console's `open`: it shows a screen, after `prepare` has written its arguments.
Sample stationSample(std::string name, std::string screen,
                     std::function<void(ScreenOptions&, StationData&)> prepare = {});

}  // namespace quennary
