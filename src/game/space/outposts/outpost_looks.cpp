#include "game/space/outposts/outpost_looks.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/words.h"
#include "game/core/global.h"
#include "game/space/outposts/outpost_model.h"
#include "rules/factions.h"

namespace quennary {
namespace {

/// The server names the builders that are no players in English.
std::string builderOf(const OutpostModel& outpost) {
  std::string key = "outpost_builder." + lowerCase(outpost.getBuilderName());
  std::ranges::replace(key, ' ', '_');
  return Global::_lnCheck(key) ? Global::_ln(key) : outpost.getBuilderName();
}

std::string outpostName(const OutpostModel& outpost) {
  const OutpostCondition condition = conditionOf(outpost);
  const auto owned = [&](std::string_view what) {
    return fmt::format(fmt::runtime(Global::_ln("outpost_of.name")), builderOf(outpost), what);
  };
  const std::string level = fmt::format("{} {}", Global::_ln("level.text"), outpost.getLevel());
  const std::string standing = owned(Global::_ln("space.outpost_options.text") + " " + level);
  const bool site = condition == OutpostCondition::construction;
  const bool ruins = condition == OutpostCondition::destroyed || outpost.getOwnerFaction() == faction::kNone;
  switch (outpost.getType()) {
    case OutpostModel::PIRATE:
      return Global::_ln("pirate_outpost.name");
    case OutpostModel::MODEL_HIVESPAWN_REFINERY:
      return Global::_ln("hivespawn_refinery.name");
    case OutpostModel::TRANSFER:
      return builderOf(outpost);
    case OutpostModel::PIRATE_PLAYER:
      return condition == OutpostCondition::destroyed ? owned(Global::_ln("abandonedoutpost.name"))
                                                      : standing;
    case OutpostModel::BATTLESTAR:
      if (ruins && !site) return Global::_ln("destroyedbattlestar.text");
      return Global::_ln("battlestar.text") + " " + (site ? Global::_ln("constructionside.name") : level);
    default:
      if (site) return owned(Global::_ln("constructionside.name"));
      return ruins ? Global::_ln("destroyedoutpost.name") : standing;
  }
}

ShipInfoDisplay::Style outpostPlateStyle(const OutpostModel& outpost) {
  if (outpost.getType() == OutpostModel::PIRATE) return ShipInfoDisplay::PIRATE_OUTPOST;
  if (outpost.getType() == OutpostModel::MODEL_HIVESPAWN_REFINERY) return ShipInfoDisplay::HIVESPAWN_REFINERY;
  if (outpost.getOwnerFaction() == faction::kVerarid) return ShipInfoDisplay::FACTION_OUTPOST_RED;
  if (outpost.getOwnerFaction() == faction::kRodadu) return ShipInfoDisplay::FACTION_OUTPOST_GREEN;
  return ShipInfoDisplay::FACTION_OUTPOST_OWN;
}

}  // namespace

OutpostCondition conditionOf(const OutpostModel& outpost) {
  const bool site = !outpost.isHostile() && outpost.isUnderConstruction();
  if (outpost.getShield() <= 0 && !(site && outpost.isSmall())) return OutpostCondition::destroyed;
  if (site) return OutpostCondition::construction;
  const bool burns =
      outpost.getType() == OutpostModel::PIRATE && outpost.getShield() * 2 < outpost.getMaxShield();
  return burns ? OutpostCondition::burning : OutpostCondition::standing;
}

std::string outpostArt(const OutpostModel& outpost, int level, int sectorMaxSize) {
  const OutpostCondition condition = conditionOf(outpost);
  const bool ruins = condition == OutpostCondition::destroyed,
             site = condition == OutpostCondition::construction;
  // Ruins belong to nobody, and keep the colours of those who have lost them.
  const int owner = outpost.getOwnerFaction();
  const bool red = (owner == faction::kNone ? outpost.getPreviousClaimFaction() : owner) == faction::kVerarid;
  const char* const colour = red ? "red" : "green";
  switch (outpost.getType()) {
    case OutpostModel::PIRATE:
      if (ruins) return "pirateoutpost_broken";
      return condition == OutpostCondition::burning ? "pirateoutpost_burning" : "pirateoutpost_ok";
    case OutpostModel::MODEL_HIVESPAWN_REFINERY:
      return ruins ? "refinery_broken" : "refinery_clean";
    case OutpostModel::TRANSFER:
    case OutpostModel::PIRATE_PLAYER:
      if (ruins || site) return fmt::format("outpost_{}_{}", site ? "construction" : "broken", colour);
      return fmt::format("simple_outpost-{}_{}", std::clamp(level, 1, 2), colour);
    case OutpostModel::BATTLESTAR: {
      const std::string form = ruins  ? "Destroyed"
                               : site ? "Construct"
                                      : fmt::format("0{}", std::clamp(level, 1, 4));
      return fmt::format("{}_Star{}_{}", sectorMaxSize == 2 ? 'B' : 'A', form, red ? 'R' : 'G');
    }
    default:
      if (ruins) return fmt::format("factionoutpost_broken_{}", colour);
      return fmt::format("factionoutpost_level{}_{}", site ? 0 : std::clamp(level, 1, 3), colour);
  }
}

std::string outpostMarker(const OutpostModel& outpost) {
  if (outpost.isHostile()) return "pirate_outpost";
  const bool star = outpost.getType() == OutpostModel::BATTLESTAR;
  const int owner = outpost.getOwnerFaction();
  if (!faction::playable(owner)) return star ? "blue_battlestar" : "outpost_blue";
  return fmt::format("{}_{}", owner == faction::kVerarid ? "red" : "green", star ? "battlestar" : "outpost");
}

ShipInfoDisplay::Words outpostPlate(const OutpostModel& outpost) {
  ShipInfoDisplay::Words words;
  words.name = outpostName(outpost);
  words.style = outpostPlateStyle(outpost);
  if (!outpost.isSmall() && !outpost.isHostile()) words.alliance = outpost.data["alliance_name"].text();
  return words;
}

}  // namespace quennary
