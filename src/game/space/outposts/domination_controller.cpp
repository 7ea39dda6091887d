#include "game/space/outposts/domination_controller.h"

#include <fmt/format.h>

#include "game/connection/smartfox_manager.h"
#include "game/core/debug.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/notifications.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/world/sector_controller.h"
#include "rules/factions.h"

namespace quennary {
namespace {

SectorPtr sectorOfNews(const Value& news) {
  return Global::getSector() ? Global::getSector()->getSectorByID(news["sector_id"].number(-1)) : nullptr;
}

void reportUnknownSector(std::string_view event, const Value& news, const Value& outpostId) {
  Debug::callErrorLog(fmt::format("{}No sector found with id:{}, outpostid:{}", event,
                                  news["sector_id"].text(), outpostId.text()));
}

/// False for an unknown sector. A refusal names none.
bool takeOutpostRecord(const Value& news, Notice<OutpostEvent> notice) {
  const SectorPtr sector = sectorOfNews(news);
  if (!sector) return false;
  sector->updateOutpost(news["outpost"]);
  if (const auto outpost = sector->getOutpost())
    Global::dispatcher->dispatch(notice, {news["outpost"]["id"].number(), outpost.get()});
  return true;
}

}  // namespace

DominationController* Global::getDomination() {
  return basePlayer ? &basePlayer->part<DominationController>() : nullptr;
}

DominationController::DominationController(BasePlayer& player) : player_(player) {
  SmartfoxManager& server = *Global::server;
  server.addExtensionListener(scope_, "onOutpostUnderAttack",
                              [this](const Value& news) { onUnderAttack(news); });
  server.addExtensionListener(scope_, "onOutpostDestroyed",
                              [](const Value& news) { takeOutpostRecord(news, OutpostEvent::DESTROYED); });
  server.addExtensionListener(scope_, "onOutpostConstructionStarted", [](const Value& news) {
    takeOutpostRecord(news, OutpostEvent::CONSTRUCTION_STARTED);
  });
  server.addExtensionListener(scope_, "onOutpostConstructionFinished", [](const Value& news) {
    if (!takeOutpostRecord(news, OutpostEvent::CONSTRUCTION_FINISHED))
      reportUnknownSector("", news, news["outpost"]["id"]);
  });
  server.addExtensionListener(scope_, "onOutpostUpgradeFinished", [](const Value& news) {
    const SectorPtr sector = sectorOfNews(news);
    if (!sector) return reportUnknownSector("__onOutpostUpgradeFinished ", news, news["id"]);
    if (sector->hasOutpost()) sector->getOutpost()->endUpgrading(news["level"].number());
  });
}

void DominationController::onUnderAttack(const Value& news) const {
  const GroupPtr& group = player_.part<FightGroupController>().getCurrentGroup();
  if (group && news["attacker_fightgroup_name"].view() == group->getName())
    Global::dispatcher->dispatch(FightGroupEvent::FIGHTGROUP_ATTACKS_OUTPOST,
                                 {.name = news["attacker_nick"].text()});
  const SectorPtr sector = sectorOfNews(news);
  if (!sector || !sector->hasOutpost()) return;
  OutpostModel& outpost = *sector->getOutpost();
  if (news["notice"].flag(true))
    Global::dispatcher->dispatch(OutpostEvent::UNDER_ATTACK, {.outpost = &outpost});
  const bool own = outpost.getBuilderName() == player_.getName() ||
                   (outpost.getAllianceId() != 0 && outpost.getAllianceId() == player_.getAllianceId());
  // Whoever is there sees it.
  if (own && !outpost.getEntity())
    player_.part<NotificationController>().tellIfAsked(news, "settings.checkbox.outpost",
                                                       sector->getDisplayName(), "Notifications_01");
}

std::array<int, 2> DominationController::getSectorStatus() const {
  std::array<int, 2> held{};
  if (!Global::getSector()) return held;
  for (const SectorPtr& sector : Global::getSector()->getPVPSectors())
    if (const int owner = sector->getOutpost()->getOwnerFaction(); faction::playable(owner))
      ++held[size_t(owner - 1)];
  return held;
}

}  // namespace quennary
