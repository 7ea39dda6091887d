#pragma once

#include <string>

#include "game/social/groups/creation/crew.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// Follows the choice of an objective: a sector or the raid. What happens in the picked sector may change the
/// objective.
class UIFightGroupSelectLocation final : public UIWindow {
 public:
  UIFightGroupSelectLocation();
  /// Unless `fresh`, it shows the sector that was picked before.
  void show(std::string objective = {}, bool fresh = false);

  std::string sector;  ///< the last one picked, until a group has been created

 private:
  void build() override;

  std::string objective_;
};

/// The last step after the choice of an objective. Unlike the pop-up it recommends a size by the sector's
/// level, keeps the wanted ships from one opening to the next, and offers private and beginners' groups.
class UIFightGroupCreate final : public UIWindow {
 public:
  UIFightGroupCreate();
  /// A match has no sector.
  void show(std::string sector, std::string objective);

 private:
  void build() override;
  void proposeCrew();
  void goBack();

  std::string sector_, objective_;
  GroupCrew crew_{.flexible = true};
};

}  // namespace quennary
