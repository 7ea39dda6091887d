#pragma once

#include "game/station/factory/slots/card_screen.h"

namespace quennary {

class FactorySlotsUI;

/// The bay of the mining bots: a card for each bot that was sent, then the free slots, which lead to the
/// choice of a bot.
class MainMiningBotsUI : public CardScreen {
 public:
  MainMiningBotsUI();
  /// For trying out the layout from the console: appends a free card, or drops the last card.
  void changeRow(bool longer);

 private:
  DisplayObjectPtr createFreeSlot(int slotId);
  void initSlots();

  std::vector<int> shown_;  // slots, from left to right
  std::shared_ptr<FactorySlotsUI> counter_;
  Scope scope_;
};

}  // namespace quennary
