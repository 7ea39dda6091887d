#pragma once

#include <memory>
#include <string>

#include "base/scope.h"
#include "game/assets/models/clip_sprite.h"

namespace quennary {

class FrameClock;

/// The plate under whatever has a name in space: who it is, and how much shield is left of what it could
/// have.
class ShipInfoDisplay {
 public:
  enum Style {
    NONE = 0,
    PLAYER_FRIEND = 1,  ///< the own ship
    NPC = 2,
    FACTION_OUTPOST_GREEN = 5,
    FACTION_OUTPOST_RED = 6,
    FACTION_OUTPOST_OWN = 7,
    PIRATE_OUTPOST = 8,
    HIVESPAWN_REFINERY = 9,
    PLAYER_GROUP = 10,  ///< in the own fight group
    PLAYER_RED = 11,
    PLAYER_GREEN = 12,
    PVP_STATION = 14,
  };
  struct Words {
    std::string name, alliance, group;
    Style style = NONE;
    int level = 0;
    bool admin = false;
  };

  explicit ShipInfoDisplay(FrameClock& motion) : motion_(motion) {}

  const std::shared_ptr<Container> container = make<Container>();

  void setName(Words words);
  void setLevel(int level);
  /// What there is, what there can be at present, and what there could be undamaged.
  void setShield(int shield, int most, int full, bool critical = false);
  /// How dangerous it is, up to five.
  void showStars(int count);

  void show();
  /// Softly after a while, unless at once.
  void hide(bool atOnce = false);
  /// Of the art above it, from the middle.
  void updatePosition(float lowerEdge);

 private:
  void build();
  void fill();
  void flash(int shield, int most, bool critical);

  FrameClock& motion_;
  std::shared_ptr<ClipSprite> plate_;
  std::shared_ptr<Quad> flash_;
  Words words_;
  Style built_ = NONE;
  int shield_ = -1, most_ = 0, full_ = 0, stars_ = 0;
  float bar_ = 0;  // how long it is when full
  Scope fading_, flashing_;
};

}  // namespace quennary
