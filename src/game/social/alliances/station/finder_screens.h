#pragma once

#include "game/station/frame/basic_station_screen.h"
#include "game/windows/layout/keyboard_room.h"

namespace quennary {

class AllianceCreateSubUI;
class AllianceSubUI;
class TabBar;

/// The name of the alliance that the details screen shows.
struct AllianceChoice {
  std::string overviewId;
};

/// What the three alliance screens share: tabs above their views, and the way on to another screen
/// when the player's membership changes.
class AllianceScreen : public BasicStationScreen {
 protected:
  AllianceScreen();

  /// Each tab is named by its stem, and labelled with the text of "alliance.", the stem and `keyTail`.
  std::shared_ptr<TabBar> addTabs(const std::vector<std::string>& stems, std::string_view keyTail);
  /// The first one is shown.
  template <class View>
  std::shared_ptr<View> addView(std::shared_ptr<View> view) {
    placeView(view);
    return view;
  }
  void showView(const AllianceSubUI& wanted);
  /// Goes to that screen, from which "back" leads to the main screen.
  void handOver(const char* screen);

  Scope scope_;

 private:
  /// Moves up while the soft keyboard would cover the field that is written in.
  void liftAboveKeyboard();
  void placeView(const std::shared_ptr<AllianceSubUI>& view);

  std::vector<std::shared_ptr<AllianceSubUI>> views_;
  float viewTop_ = kTop, lift_ = 0;
  KeyboardRoom keyboardRoom_;
  Scope fading_;
};

/// For a player without an alliance: the list of all, and the form to found one.
class AllianceListOverviewUI final : public AllianceScreen {
 public:
  AllianceListOverviewUI();

 private:
  /// Moves a view that many screen widths to the right of the middle; it is only shown at 0.
  void slide(const std::shared_ptr<AllianceSubUI>& view, int screens);
  void create(AllianceCreateSubUI& form);
};

/// One alliance of that list, with the button to join it or to ask for that.
class AllianceDetailsOverviewUI final : public AllianceScreen {
 public:
  AllianceDetailsOverviewUI();
};

}  // namespace quennary
