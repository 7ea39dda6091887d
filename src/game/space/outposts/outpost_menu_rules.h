#pragma once

#include <string_view>
#include <vector>

#include "game/space/outposts/outpost_looks.h"

// The tables of the outpost's menu: which panel a viewer gets, and which rows the ready options have.
namespace quennary {

/// What the player is to an outpost.
struct OutpostViewer {
  bool ownFaction = false, sameAlliance = false, builder = false;
  bool officer = false;  ///< leads the alliance that owns it

  static OutpostViewer of(const OutpostModel& outpost);
};

enum class OutpostPanelKind { none, build, buildBattlestar, construction, readyOptions };

struct OutpostMenuChoice {
  OutpostPanelKind panel = OutpostPanelKind::none;
  bool opens = false;  ///< without a press on the opener
};
OutpostMenuChoice outpostMenuChoice(int type, OutpostCondition condition, const OutpostViewer& viewer);

struct OutpostOption {
  std::string_view part;  ///< of "ready_options"
  bool shown;
};
/// All rows, from top to bottom.
std::vector<OutpostOption> outpostOptions(int type, int level, bool upgrading, const OutpostViewer& viewer);

}  // namespace quennary
