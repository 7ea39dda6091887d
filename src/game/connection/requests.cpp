#include "game/connection/requests.h"

#include "base/log.h"

namespace quennary {
namespace {

std::string orZero(const std::string& text) { return text.empty() ? "0" : text; }

}  // namespace

void SFSExtensionSender::zone(std::string_view command, Values values) {
  server_.send(command, server_.arrayToSFSObject(values));
}

void SFSExtensionSender::room(std::string_view command, Values values) {
  if (const Place place = place_(); place.world)
    server_.send(command, server_.arrayToSFSObject(values), place.room);
}

void SFSExtensionSender::joined(std::string_view command, Values values) {
  if (place_().room >= 0) room(command, values);
}

void SFSExtensionSender::moveShipTo(int x, int y, double t, int isStop, Text sector) {
  const Place place = place_();
  if (place.world && place.room >= 0)
    server_.send("moveShipTo", server_.arrayToSFSObject({x, y, t, isStop, sector}, false), place.room);
}

void SFSExtensionSender::dropShipCargo(const Value& cargo, int cargoBoxId) {
  Value amounts = Value::object();
  for (const auto& [item, amount] : cargo.entries())
    if (amount.number() != 0) amounts.add(item, amount.number());
  if (const Place place = place_(); place.world)
    server_.send("destroyShipCargo", Value::object({{"id", cargoBoxId}, {"cargo", amounts}}), place.room);
}

void SFSExtensionSender::encashInvite(const std::vector<std::string>& ids) {
  Value list = Value::list();
  for (const std::string& id : ids) list.push(id);
  zone("encashInvite", {list});
}

void SFSExtensionSender::createFightgroup(const NewFightgroup& group) {
  fightgroupCreated(group, false);
  zone("createFightgroup", {group.name, group.goal, orZero(group.location), int(group.isPrivate),
                            group.maxPlayers, group.minTanks, group.minSupports, group.minFighters,
                            orZero(group.pvpType), int(group.isBeginner), group.goalType});
}

void SFSExtensionSender::createInstanceFightgroup(const NewFightgroup& group, int instanceDifficulty) {
  fightgroupCreated(group, true);
  zone("createInstanceFightgroup",
       {group.name, group.goal, orZero(group.location), int(group.isPrivate), group.maxPlayers,
        group.minTanks, group.minSupports, group.minFighters, group.goalType, instanceDifficulty});
}

void SFSExtensionSender::updateServerName(Text serverName) {
  logInfo("connection", "updateServerName {}", serverName.view());
  zone("updateServerName", {serverName});
}

void SFSExtensionSender::setNotificationSettings(const NotificationSwitches& on) {
  zone("setNotificationSettings",
       {int(on.factionAlert), int(on.factionAlertSound), int(on.recharge), int(on.rechargeSound),
        int(on.repair), int(on.repairSound), int(on.refining), int(on.refiningSound), int(on.production),
        int(on.productionSound), int(on.outpost), int(on.outpostSound), int(on.memberOnline),
        int(on.transfer), int(on.transferSound)});
}

}  // namespace quennary
