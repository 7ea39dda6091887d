/*
 * Answers questions about one square of the map from the server's description, which is kept in
 * data_ and read when asked. The outpost, the storm flag and the storm material's name are held
 * beside it. parse() replaces the description and hands its outpost record to updateOutpost(),
 * while claim(), startDecode() and openGate() write into it, so that the getters see the change at
 * once. Gates and worms are judged against the server's clock.
 */
#include "game/space/world/sector.h"

#include <cctype>

#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/items.h"
#include "game/space/outposts/outpost_model.h"
#include "rules/factions.h"

namespace quennary {
namespace {

constexpr std::string_view kStormMaterial = "asteroid_storm_material";

double serverTime() { return Global::server ? Global::server->getServerTime() : 0; }

/// Calls back with the parts between two marks that aren't empty.
template <class Visit>
void eachPart(std::string_view text, char mark, Visit&& visit) {
  // For "a##b" the parts are "a", an empty one that is skipped, and "b". The last part has no mark
  // behind it, and min() keeps remove_prefix() within the text.
  while (!text.empty()) {
    const std::string_view part = text.substr(0, text.find(mark));
    text.remove_prefix(std::min(text.size(), part.size() + 1));
    if (!part.empty()) visit(part);
  }
}

/// "slow:1200:900:400:300:45:2" as its parts.
std::vector<Value> valuesOf(std::string_view text) {
  std::vector<Value> values;
  eachPart(text, ':', [&](std::string_view value) { values.emplace_back(value); });
  return values;
}

float at(const std::vector<Value>& values, size_t index) { return float(values[index].real()); }

}  // namespace

void Sector::parse(Value data) {
  data_ = std::move(data);
  hasStorm = data_["storm"].isObject();
  updateOutpost(data_["outpost"]);
}

void Sector::updateOutpost(Value record) {
  if (!record.has("id")) return;
  // The name comes from data_, so parse() has to store the description before it calls this.
  record.set("sector", getName());
  // The same outpost keeps its model, which windows hold and to which its entity is bound.
  if (outpost_ && outpost_->getId() == record["id"].number())
    outpost_->update(std::move(record));
  else
    outpost_ = std::make_shared<OutpostModel>(std::move(record));
}

int Sector::getOutpostType() const { return outpost_ ? outpost_->getType() : 0; }
int Sector::shownLevel() const {
  const int type = getOutpostType();
  // Danger level 4 with a built outpost of level 2 shows 2; with one of pirates or for transfer it
  // shows 4.
  const bool built = outpost_ && type != OutpostModel::TRANSFER && type != OutpostModel::PIRATE;
  return built ? outpost_->getLevel() : getDangerLevel();
}
bool Sector::isBattleStarSector() const { return getOutpostType() == OutpostModel::BATTLESTAR; }

bool Sector::isClaimedByPlayerFaction() const {
  // Only an entity's record has "faction".
  return outpost_ &&
         outpost_->data["faction"].number(outpost_->getOwnerFaction()) == Global::basePlayer->getFactionId();
}

SectorRefusal Sector::refusalOf(const Visitor& visitor) const {
  return quennary::refusalOf(data_, outpost_ ? outpost_->getAllianceId() : 0, visitor);
}

bool Sector::isHome() const {
  const std::string name = getName();
  return name == faction::homeSector(faction::kVerarid) || name == faction::homeSector(faction::kRodadu);
}

bool Sector::hasPirateOutpost() const {
  const std::string strategy = getNPCStrategy();
  return strategy == "pirate#" || strategy == "pirate#wave_time=-1";
}

bool Sector::isPVPAllowed() const {
  if (whole("pvp_allowed") == 1) return true;
  // Sectors of raids are called so, with a number.
  constexpr std::string_view kRaid = "pveinstance_";
  const std::string name = getName();
  // The size test makes sure of a character behind the prefix of 12: "PvEInstance_7" passes with
  // its '7', the bare prefix doesn't. The casts are needed as the cctype functions don't allow
  // negative chars.
  if (name.size() <= kRaid.size() || !std::isdigit(uint8_t(name[kRaid.size()]))) return false;
  return std::equal(kRaid.begin(), kRaid.end(), name.begin(),
                    [](char wanted, char is) { return wanted == std::tolower(uint8_t(is)); });
}

std::vector<int> Sector::getTransferableMaterials(bool withStorm) const {
  std::vector<int> materials;
  for (const Value::Entry& entry : data_["asteroids"].entries())
    if (entry.key != kStormMaterial || hasStorm || withStorm) materials.push_back(entry.value.number());
  return materials;
}

bool Sector::hasWorm() const { return double(getWormTime()) >= serverTime(); }

void Sector::claim(int faction, std::string_view claimer) {
  data_.set("claimed_by", faction);
  data_.set("claimer_name", claimer);
}

std::string Sector::stormMaterial() const {
  // A name that was set wins, even after the storm has gone; else it is looked up through the
  // player, who gives access to the item types.
  if (!stormMaterial_.empty() || !hasStorm || !Global::basePlayer) return stormMaterial_;
  const int type = data_["storm"]["1"]["item_type_id"].number();
  return type ? Global::basePlayer->getItemType(type).name : "";
}

std::vector<Sector::HidingSpot> Sector::getHidingSpots() const {
  std::vector<HidingSpot> spots;
  eachPart(data_["hiding_spots"].view(), '#', [&](std::string_view spot) {
    // "100:200:50#7:8" gives one spot at 100, 200 with radius 50; the second part is too short and
    // is dropped.
    if (const auto values = valuesOf(spot); values.size() >= 3)
      spots.push_back({{at(values, 0), at(values, 1)}, at(values, 2)});
  });
  return spots;
}

std::vector<Sector::EffectArea> Sector::getEffectEllipses(std::string_view spot) const {
  const std::string_view kind = spot.substr(0, spot.find("_spot"));
  std::vector<EffectArea> areas;
  eachPart(data_["effect_areas"].view(), '#', [&](std::string_view area) {
    const auto values = valuesOf(area);
    // "slow:1200:900:400:300:45:2" matches "slow_spot" and gives centre 1200, 900, width 400,
    // height 300, angle 45 and density 2.
    if (values.size() > 6 && values[0].view() == kind)
      areas.push_back(
          {{at(values, 1), at(values, 2)}, at(values, 3), at(values, 4), at(values, 5), at(values, 6)});
  });
  return areas;
}

bool Sector::isLocked(int decoder) const {
  const Value& lock = data_["lock"];
  if (!lock.isObject()) return false;
  // Just after setLock() the lock has no type yet, so it counts for 0 but for neither decoder.
  return decoder == 0 || ((decoder == 1 || decoder == 2) && lock["type"].number() == decoder);
}

bool Sector::isWaitingForUnlock(int decoder) const {
  return isLocked(decoder) && double(getStartTime()) > serverTime();
}

bool Sector::isUnlocked(int decoder) const {
  // The lock's record outlasts the closing time: a gate that is open until 400 is unlocked at 250,
  // and at 400 it is merely locked again.
  return isLocked(decoder) && double(getCloseTime()) > serverTime();
}

bool Sector::isUnlockedByAlliance(int alliance) const {
  // The -1 keeps a lock without an alliance from matching alliance 0.
  return isUnlocked() && data_["lock"]["opening_alliance"].number(-1) == alliance;
}

void Sector::startDecode(int alliance, int64_t opens, int64_t began, int decoder) {
  Value& lock = data_.entry("lock");
  lock.set("opening_alliance", alliance);
  lock.set("open_time", opens);
  lock.set("start_time", began);
  lock.set("type", decoder);
}

void Sector::openGate(int alliance, int64_t closes, int64_t began, int decoder) {
  // Passing began as the opening time ends the waiting: isWaitingForUnlock() is false once the
  // server's time reaches it.
  startDecode(alliance, began, began, decoder);
  data_.entry("lock").set("close_time", closes);
}

}  // namespace quennary
