#pragma once

#include "game/player/ship_object.h"
#include "game/station/frame/basic_station_screen.h"

namespace quennary {

class Button;
class PagedList;
class TextField;

/// What the hangar remembers until the player is back on the main screen: `screenOptions.of<HangarMemory>()`.
struct HangarMemory {
  /// The page that was shown last. With 0 the hangar opens at the active ship, wherever that stands.
  size_t cachedIndex = 0;
};

/// The player's ships, one on each page, and behind them the next free place of the hangar or the word that
/// there is none. From here the player fits, upgrades, activates and sells them.
class HangarScreenUI : public BasicStationScreen {
 public:
  HangarScreenUI();

  void tutorialEvent(const TutorialStep& step) override;

 private:
  DisplayObjectPtr makePage(size_t index);
  void addPlacesPanel();
  void select(size_t index);
  void showShips();

  std::vector<ShipObject> ships_;
  int places_;
  enum class Hint { none, wanted, shown } repairKitHint_ = Hint::none;  // wanted until its page is made
  std::shared_ptr<PagedList> list_;
  std::shared_ptr<TextField> count_;
  std::shared_ptr<Button> addPlace_;
  Scope scope_;
};

}  // namespace quennary
