/*
 * Offers the bots of the chosen tab that have a blueprint and aren't in use, and sends the one
 * that is activated. updateSlots is handed to follow and also runs on a change of tab; it builds
 * the cards through createCard, whose button calls send. A request fades the cards, and a failure
 * brings them back. The MINING_BOTS_ADD_PROCESS event leads on to the bay, whichever card was
 * pressed.
 */
#include "game/station/bots/select_screen.h"

#include <fmt/format.h>

#include "base/log.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/player/mining_bots.h"
#include "game/station/factory/products.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/ship_card.h"
#include "game/windows/pay/server_request.h"

namespace quennary {

SelectMiningBotsUI::SelectMiningBotsUI() {
  setHeading("miningbot_selection.title", "miningbot_selection.desc");
  tabs_ = addTabs({{"material", "material_miningbot.name"}, {"special", "special_miningbot.name"}});
  follow(scope_, [this] { updateSlots(); });
  tabs_->onChanged(scope_, [this] {
    rewind();
    // True brings the cards back, as after a failed request; send passes false.
    fadeCards(true);
    updateSlots();
  });
  stationData.addEventListener(scope_, StationDataEvents::MINING_BOTS_ADD_PROCESS, [this] {
    goTo(ScreenId::MINING_BOTS);
    clearNavigationToStep(ScreenId::MAIN);
  });
}

void SelectMiningBotsUI::updateSlots() {
  std::vector<DisplayObjectPtr> bots;
  for (const ItemType* bot :
       player.getItemTypesByCategory("special", tabs_->selected() == 0 ? "miningbot" : "miningbotspecial")) {
    const MiningBotBlueprint blueprint = stationData.getMiningBotBlueprint().getBlueprint(bot->id);
    // Two ids are at work here: levels and upgrades go by the item type, while being in use and
    // being sent go by the blueprint.
    if (!blueprint || player.part<MiningBotStatus>().isInUse(blueprint.getId())) continue;
    const int level = player.part<MasteryLevelingStatus>().getItemLevel(bot->id);
    // The key joins the values that change a card's looks, so a bot 7 that rises from level 2 to 3
    // turns "7 2 0" into "7 3 0" and no longer matches its old card. The lambda captures by
    // reference, so it must run before this pass of the loop ends.
    bots.push_back(cardOf(fmt::format("{} {} {}", bot->id, level, missingLevel(bot->id)),
                          [&] { return createCard(*bot, blueprint.getId(), level); }));
  }
  setCards(bots, "miningbot_selection.empty");
}

DisplayObjectPtr SelectMiningBotsUI::createCard(const ItemType& bot, int blueprintId, int level) {
  const UpgradeBlueprint values = stationData.getUpgradeBlueprintForLevel(bot.id, level);
  const auto card = make<LayoutGroup>();
  card->name = fmt::format("item{}", bot.id).c_str();
  dressCard(*card, "factory_product_item_bg");
  card->add(cardTitle(bot.name + ".name"));
  const auto stage = addCardStage(*card, bot.id, kUpgradeButton.y * 0.75f);
  const auto upgrade = stage->add(makeUpgradeButton(), {.top = 0, .right = 0});
  // 0 means that the upgrade is open; otherwise this is the level shown beside the lock.
  if (const int opensAt = missingLevel(bot.id)) {
    upgrade->setEnabled(false);
    upgrade->alpha = 0.4f;
    const auto lock =
        stage->add(make<LayoutGroup>(row(6, {8, 1, 8, 1}, Vertical::middle)), {.bottom = 0, .across = 0});
    lock->setBackground(stationGround());
    lock->add(icon(Icon::lock, 18, theme::kWarning));
    // The bot itself can be sent.
    const std::string opens = fmt::format("{} {}", Global::_ln("level.text"), opensAt);
    lock->add(
        theme::label(labelled(Global::_ln("upgrade_button.text"), opens), theme::text(18, theme::kWarning)));
  }
  upgrade->onTriggered(scope_, [this, id = bot.id] {
    // Set before goTo, so that the upgrade screen finds its item when it opens.
    screenOptions.transitionData = {.type = "QUEST_BOTS", .itemTypeId = id};
    goTo(ScreenId::ITEM_UPGRADE);
  });
  card->add(cardFact("level.text", std::to_string(level)));
  card->add(
      cardFact("station.miningbot_capacity.text", Utils::numberFormat(values.getValue1()), theme::kGold));
  // The blueprint holds seconds and the countdown takes milliseconds: 90 becomes 90000.
  card->add(cardFact("station.miningbot_duration.text", Utils::timeToCountDown(values.getValue2() * 1000.0)));
  card->add(stationButton("activate", "station.activate_miningbot_button.text", theme::Role::choice,
                          kCardInside, 60))
      ->onTriggered(scope_, [this, blueprintId] { send(blueprintId); });
  return card;
}

void SelectMiningBotsUI::send(int blueprintId) {
  const int slotId = player.part<MiningBotStatus>().getFreeSlotId();
  // 0 stands for no free slot, as real slots count from 1. Nothing is sent then, and the cards
  // stay as they are.
  if (slotId == 0) return logWarning("bots", "** WARNING! ** No free slot! cannot send mining bot!");
  sendRequest(scope_, {.send =
                           [=, this] {
                             // Fading belongs to the sending itself, so the cards dim when the
                             // request runs this callback and not before; failed undoes it.
                             fadeCards(false);
                             stationController.sendMiningBot(slotId, blueprintId);
                           },
                       .answer = "onMiningBotProcessStarted",
                       .about = blueprintId,
                       .failed = [this] { fadeCards(true); }});
}

}  // namespace quennary
