#include "game/space/outposts/outpost_menu_rules.h"

#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/space/outposts/outpost_model.h"

namespace quennary {
namespace {

using OutpostTypes = unsigned;  // one bit for each
constexpr OutpostTypes typeBit(int type) { return type > 0 && type < 32 ? 1u << type : 0; }
constexpr OutpostTypes kOfEnemies = typeBit(outpost_rules::kPirate) | typeBit(outpost_rules::kRefinery);
constexpr OutpostTypes kOfFactions = typeBit(outpost_rules::kTransfer) |
                                     typeBit(outpost_rules::kPiratePlayer) |
                                     typeBit(outpost_rules::kFaction) | typeBit(outpost_rules::kRoyal);
constexpr OutpostTypes kOfAlliances = typeBit(outpost_rules::kBattlestar);
constexpr OutpostTypes kOfPlayers = kOfFactions | kOfAlliances;

enum class MenuAudience { anyone, ownFaction, sameAlliance, managers };

bool belongsTo(const OutpostViewer& viewer, MenuAudience audience) {
  if (audience == MenuAudience::ownFaction) return viewer.ownFaction;
  if (audience == MenuAudience::sameAlliance) return viewer.sameAlliance;
  if (audience == MenuAudience::managers) return viewer.builder || viewer.officer;
  return true;
}

/// Whom no row names has no menu.
// clang-format off
constexpr struct {
  OutpostTypes types;
  OutpostCondition condition;
  MenuAudience audience;
  OutpostMenuChoice choice;
} kMenuPanels[] = {
    {kOfEnemies,   OutpostCondition::destroyed,    MenuAudience::anyone,       {OutpostPanelKind::build, true}},
    {kOfFactions,  OutpostCondition::destroyed,    MenuAudience::anyone,       {OutpostPanelKind::build}},
    {kOfFactions,  OutpostCondition::construction, MenuAudience::ownFaction,   {OutpostPanelKind::construction, true}},
    {kOfFactions,  OutpostCondition::standing,     MenuAudience::ownFaction,   {OutpostPanelKind::readyOptions}},
    {kOfAlliances, OutpostCondition::destroyed,    MenuAudience::anyone,       {OutpostPanelKind::buildBattlestar}},
    {kOfAlliances, OutpostCondition::construction, MenuAudience::sameAlliance, {OutpostPanelKind::construction, true}},
    {kOfAlliances, OutpostCondition::standing,     MenuAudience::sameAlliance, {OutpostPanelKind::readyOptions}},
};

enum class UpgradeState { any, possible, running, atTop };

constexpr struct {
  std::string_view part;
  OutpostTypes types;
  MenuAudience audience;
  UpgradeState upgrade;
} kMenuOptions[] = {
    {"upgrade",          kOfPlayers,  MenuAudience::managers, UpgradeState::possible},
    {"upgrade_progress", kOfPlayers,  MenuAudience::managers, UpgradeState::running},
    {"collect",          kOfFactions, MenuAudience::managers, UpgradeState::any},
    {"transfer",         kOfPlayers,  MenuAudience::anyone,   UpgradeState::any},
};
// clang-format on

}  // namespace

OutpostViewer OutpostViewer::of(const OutpostModel& outpost) {
  const BasePlayer& player = *Global::basePlayer;
  OutpostViewer viewer;
  viewer.ownFaction = outpost.getOwnerFaction() == player.getFactionId();
  viewer.sameAlliance = viewer.ownFaction && outpost.getAllianceId() == player.getAllianceId();
  viewer.builder = outpost.getBuilderName() == player.getName();
  viewer.officer = outpost.getType() == OutpostModel::BATTLESTAR && viewer.sameAlliance &&
                   AllianceController::get().isAdmin();
  return viewer;
}

OutpostMenuChoice outpostMenuChoice(int type, OutpostCondition condition, const OutpostViewer& viewer) {
  for (const auto& row : kMenuPanels)
    if ((row.types & typeBit(type)) && row.condition == condition && belongsTo(viewer, row.audience))
      return row.choice;
  return {};
}

std::vector<OutpostOption> outpostOptions(int type, int level, bool upgrading, const OutpostViewer& viewer) {
  const UpgradeState below =
      level < outpost_rules::topLevel(type) ? UpgradeState::possible : UpgradeState::atTop;
  const UpgradeState state = upgrading ? UpgradeState::running : below;
  std::vector<OutpostOption> options;
  for (const auto& row : kMenuOptions)
    options.push_back({row.part, (row.types & typeBit(type)) && belongsTo(viewer, row.audience) &&
                                     (row.upgrade == UpgradeState::any || row.upgrade == state)});
  return options;
}

}  // namespace quennary
