#pragma once

#include "game/station/factory/slots/card_screen.h"

namespace quennary {

struct ItemType;

/// The choice of a mining bot, in a tab each for material and special bots: a card for every kind that isn't
/// out, which sends it from the lowest free slot or leads to its upgrade. Once the server has sent one, it
/// leads to the bay.
class SelectMiningBotsUI : public CardScreen {
 public:
  SelectMiningBotsUI();

 private:
  void updateSlots();
  DisplayObjectPtr createCard(const ItemType& bot, int blueprintId, int level);
  void send(int blueprintId);

  std::shared_ptr<TabBar> tabs_;
  Scope scope_;
};

}  // namespace quennary
