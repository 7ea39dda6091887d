#pragma once

#include <string>
#include <vector>

#include "controls/control.h"
#include "game/station/frame/screen_ids.h"

namespace quennary {

class ItemPicture;

/// What a docked player looks at: the faction's deck in space, with the player's ship on the pad in its
/// middle and the six halls round it. The main screen's buttons lie on the halls. Behind any other screen it
/// comes near to the hall that the screen belongs to, and loses its detail. Its art must be loaded when it is
/// made.
class StationBg : public Control {
 public:
  StationBg();
  ~StationBg() override;
  void look(Name screen);

  /// The art of the player's faction that has to be loaded beside the atlases.
  static std::vector<std::string> sceneryFiles();
  /// How large one unit of the deck is on a screen of this size.
  static float deckScale(Point size);

 protected:
  void arrange() override;

 private:
  void addTraffic();
  void addShip();
  void addLights();

  std::shared_ptr<class Image> shade_;
  std::shared_ptr<Container> sky_, far_, traffic_, deck_, lights_;
  std::shared_ptr<ItemPicture> ship_;
  Point target_;        // on the deck, in the middle of the screen when near
  float nearness_ = 0;  // 0 for the main screen, 1 for all others
  Scope moving_, landing_, scope_;
};

}  // namespace quennary
