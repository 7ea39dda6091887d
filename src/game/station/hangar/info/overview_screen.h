#pragma once

#include "game/station/frame/basic_station_screen.h"

namespace quennary {

class InfoPage;

/// The base of the info screens of ships and weapons: one page, whose record is replaced by the buttons
/// "previous" and "next" at the edges. The page is built when the screen gets its size, and again when that
/// changes.
class OverviewScreen : public BasicStationScreen {
 protected:
  OverviewScreen();

  /// Sets what is browsed and where that begins. An item type outside the list stands before its first.
  void browse(std::vector<int> itemTypeIds, int first);
  void showRecord();

  virtual std::shared_ptr<InfoPage> buildPage(float width) = 0;
  virtual void fillPage(InfoPage& page) = 0;
  void arrange() override;

  int currentId_ = 0;
  size_t startWeaponsIndex_ = 0;  ///< of the first tile in its list
  Scope scope_;

 private:
  int currentIndex() const;
  void step(int direction);

  std::vector<int> itemTypeIds_;
  std::shared_ptr<LayoutGroup> area_;
  std::shared_ptr<InfoPage> page_;
  DisplayObjectPtr previous_, next_;
  float builtWidth_ = 0;
};

}  // namespace quennary
