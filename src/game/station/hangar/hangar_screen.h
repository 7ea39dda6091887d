#pragma once

#include <vector>

#include "controls/navigator.h"
#include "controls/scroll_box.h"

namespace quennary {

class SoundedButton;
class ShipPage;

/// The player's ships, one on each page, and behind them the next free place of the hangar or the word that
/// there is none. Choosing a ship asks the server; the pages follow its answer.
class HangarScreenUI : public Screen {
 public:
  HangarScreenUI();
  void arriving() override;

 protected:
  void arrange() override;

 private:
  void addPages();
  void addLastPage(bool full);
  void addButtons();
  void addPlaces(int places);
  void turn(int pages);
  void pageTurned();

  std::shared_ptr<ScrollBox> list_ = make<ScrollBox>(ScrollBox::Ways::across);
  std::shared_ptr<LayoutGroup> pages_ = make<LayoutGroup>(row());
  std::vector<std::shared_ptr<ShipPage>> ships_;
  std::shared_ptr<SoundedButton> previous_, next_;
  Scope scope_;
};

}  // namespace quennary
