#pragma once

#include <memory>
#include <string>

#include "base/scope.h"
#include "display/image.h"
#include "game/space/displays/name_plates.h"

namespace quennary {

class ClipSprite;
class FrameClock;

/// The plate under whatever has a name in space: who it is, and a bar whose full length stands for the
/// undamaged shield, its orange part for what the shield can hold at present, and its green part for what it
/// holds. The style chooses the model and the colour of the name.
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
  /// Where a pilot's picture comes from: the first of these that is set. Entity::pilotPicture() fills it.
  struct PilotPicture {
    bool withheld = false;  ///< there is one, but the player wants to see no pictures
    std::string facebookId, zarnessaId, address;
    friend bool operator==(const PilotPicture&, const PilotPicture&) = default;
  };
  struct Words {
    std::string name, alliance, group;
    Style style = NONE;
    int level = 0;
    bool admin = false;
    PilotPicture picture;
  };

  explicit ShipInfoDisplay(FrameClock& motion);

  const std::shared_ptr<NamePlate> container;

  void setName(Words words);
  const Words& words() const { return words_; }
  void setLevel(int level);
  /// What there is, what there can be at present, and what there could be undamaged. A change flashes.
  void setShield(int shield, int most, int full, bool critical = false);
  /// How dangerous it is, up to five.
  void showStars(int count);

  void show();
  /// Fades it out after two seconds, unless at once.
  void hide(bool atOnce = false);
  /// While suppressed it is not seen, whatever show() and hide() say.
  void setSuppressed(bool suppressed);
  /// `lowerEdge` is that of the art above it, from the middle.
  void updatePosition(float lowerEdge);

  void advance(double seconds);
  void endFlash();

  // No caller in the game.
  void hideUserName() { showName(false); }
  void showUserName() { showName(true); }

 private:
  void build();
  void fill();
  void loadPicture();
  void showName(bool shown);
  void fitBars();

  FrameClock& motion_;
  std::shared_ptr<ClipSprite> plate_;
  DisplayObjectPtr green_, orange_;
  std::shared_ptr<Quad> flash_;
  Words words_;
  int shield_ = -1, most_ = 0, full_ = 0, stars_ = 0;
  float bar_ = 0, lowerEdge_ = 0;  // the bar's full length
  bool shown_ = true;
  Scope fading_, picture_;
};

}  // namespace quennary
