#pragma once

#include <functional>
#include <string>

#include "game/windows/ui_element.h"

namespace quennary {

/// One of the two places that a new group can go to: a sector, which is picked on the world map, or the raid,
/// which is locked for beginners.
class FightgroupSelectLocationIconSector final : public UIElementGpu {
 public:
  enum class Kind { sector, raid };
  /// The objective is empty for a sector in which nothing is to be done.
  using Chosen = std::function<void(const std::string& sector, const std::string& objective)>;

  /// `leave` closes the window around the tile before the map opens; false means that it was closed already.
  /// `chosen` runs after that, so it must not need the window.
  FightgroupSelectLocationIconSector(Kind kind, const std::string& sector, std::function<bool()> leave,
                                     Chosen chosen);

  /// Puts both tiles into the art "UI_FIGHTGROUP_SELECT_LOCATION".
  static void addBoth(ClipSprite& art, const std::string& sector, const std::function<bool()>& leave,
                      const Chosen& chosen);
};

}  // namespace quennary
