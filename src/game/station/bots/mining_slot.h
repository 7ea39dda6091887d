#pragma once

#include "game/player/mining_bots.h"
#include "game/station/factory/slots/slot_view.h"

namespace quennary {

struct ItemType;

/// The card of a mining bot that is out, back with its load, or damaged. Its capacity can be raised while it
/// works, and a load of material needs room in the storage.
class MiningSlotUI : public SlotView {
 public:
  explicit MiningSlotUI(const MiningBotSlot& slotData);

 private:
  Content content() const override;
  std::optional<Offer> offer() const override;
  std::optional<double> haltedTime() const override;
  std::string_view storage() const override;

  const MiningBotSlot slotData_;
  const ItemType &bot_, &load_;
};

}  // namespace quennary
