#pragma once

#include "base/signal.h"
#include "game/station/frame/screen_options.h"
#include "game/station/hangar/widgets/hangar_ship_data.h"
#include "game/station/hangar/widgets/ship_stars.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

class Button;
class ShieldContainer;
class ShipCard;

/// What all pages of the hangar have: at the left the stars, the card and the shield, at the right a name
/// plate over the panel of slots.
class HangarEntry : public LayoutGroup {
 protected:
  /// `aside` is the room that the name plate leaves at its right.
  HangarEntry(float width, float aside);
  /// The two lines of the name plate, which keep `margin` free at both ends.
  void setTitle(std::string_view first, std::string_view second, float margin);

  const float panelWidth_, plateWidth_;
  std::shared_ptr<LayoutGroup> plate_, slots_;
  std::shared_ptr<ShipStars> stars_;
  std::shared_ptr<ShipCard> card_;
  std::shared_ptr<ShieldContainer> shield_;
  Scope scope_;
};

/// The page of an owned ship. It activates and sells its ship, and follows the model by itself.
class HangarShipsListItemRendererRegular : public HangarEntry {
 public:
  HangarShipsListItemRendererRegular(const HangarShipData& ship, float width);

  /// How many cells a kind of slot has; "weapon" counts the repair kit and both weapons.
  static int getSlotsQuantityByType(std::string_view kind, const ShipBlueprint& blueprint);
  /// Shows the tutorial's arrow at the repair kit, once.
  void markRepairKit();

  /// The player wants to go on to this screen, with these arguments.
  Signal<const char*, TransitionData> triggered;

 private:
  void addHeader();
  void addSign(std::string_view icon, std::string_view label, LayoutWish place);
  void open(const char* screen);
  void setActive(bool active);
  void updateSlots();
  void activate();
  void askToSell();
  std::string priceKey() const;

  const HangarShipData ship_;
  std::shared_ptr<Button> sell_;
  std::vector<std::shared_ptr<Container>> lines_;
  TutorialUIArrowGpu upgradeHint_, repairKitHint_;
  Scope slotScope_;
};

/// The last page: a dimmed frame with the word that a place is free, or that none is.
class HangarShipsListItemRendererEmpty : public HangarEntry {
 public:
  HangarShipsListItemRendererEmpty(bool isFull, float width);

  Signal<> produceTriggered;
};

}  // namespace quennary
