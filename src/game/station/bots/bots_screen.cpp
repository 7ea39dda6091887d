/*
 * Shows one card for each mining bot that is out and a free card for each remaining slot that the
 * player owns. initSlots, handed to follow in the constructor, gathers the slot ids, sorts them by
 * their former places in shown_, and makes a new card just where cardOf has none to give. The
 * footer counter is updated last, with the number of extra slots and the call that buys another.
 */
#include "game/station/bots/bots_screen.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/player/base_player.h"
#include "game/station/bots/mining_slot.h"
#include "game/station/factory/slots/slot_counter.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/station_data.h"

namespace quennary {

MainMiningBotsUI::MainMiningBotsUI() : counter_(add(make<FactorySlotsUI>(), kFooter)) {
  setHeading("station.miningbot.title", "station.miningbot.desc");
  follow(scope_, [this] { initSlots(); });
}

DisplayObjectPtr MainMiningBotsUI::createFreeSlot(int slotId) {
  const auto free = make<FactoryEmptySlot>("station_bots_slot_robo_icon", "empty_mininbotslot.text", false,
                                           RingsAnimationUI::Manner::searching);
  free->name = fmt::format("free{}", slotId).c_str();
  free->onTriggered(scope_, [this] { goTo(ScreenId::MINING_BOTS_SELECT); });
  return free;
}

void MainMiningBotsUI::changeRow(bool longer) {
  std::vector<DisplayObjectPtr> views = cards();
  if (longer)
    views.push_back(createFreeSlot(int(views.size()) + 1));
  else if (!views.empty())
    views.pop_back();
  setCards(views);
}

void MainMiningBotsUI::initSlots() {
  const auto& status = player.part<MiningBotStatus>();
  const int extras = player.getExtraMiningbotSlots();
  std::vector<int> slots;
  for (const MiningBotSlot& bot : status.getSlots())
    if (bot) slots.push_back(bot.getSlotId());
  // Slot ids start at 1. The slots with a bot were pushed by the loop above, so this one adds just
  // those without.
  for (int id = 1; id <= BasePlayer::kBaseSlots + extras; ++id)
    if (!status.getSlot(id)) slots.push_back(id);
  // What is on the screen keeps its place, for whoever is about to press the next one.
  std::ranges::stable_sort(slots, {}, [this](int id) { return std::ranges::find(shown_, id); });
  // Replaced after the sort, which reads the old order. An id that shown_ lacks is found at its
  // end and so goes last: with {3, 1} shown and {1, 2, 3} gathered, the row becomes {3, 1, 2}.
  shown_ = slots;

  std::vector<DisplayObjectPtr> views;
  for (const int id : slots) {
    const MiningBotSlot bot = status.getSlot(id);
    if (!bot) {
      views.push_back(cardOf(fmt::format("free{}", id), [this, id] { return createFreeSlot(id); }));
      continue;
    }
    const DisplayObjectPtr shown = cardOf(bot);
    views.push_back(shown ? shown : make<MiningSlotUI>(bot));
  }
  setCards(views);
  counter_->update({"miningbot", "available_miningbots_slots.text", "add_extra_mininbotslot.title", extras,
                    BasePlayer::kMostExtraSlots, [this] { stationController.buyExtraSlotMiningBot(); },
                    "onExtraMiningBotSlotBought"});
}

}  // namespace quennary
