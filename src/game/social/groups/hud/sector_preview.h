#pragma once

#include "game/windows/ui_element.h"

namespace quennary {

class Group;
class Sector;

/// The tile by which group windows show a sector: its name, level, holder, what stands in it and what can be
/// gained there. Its origin is in its middle, so it is simply added to a holder.
class GroupSectorPreview final : public UIElementGpu {
 public:
  struct Options {
    bool smallMaterials = false;  ///< the material's icon doesn't grow with the amount
    bool credits = true;          ///< where nothing is mined, pirates yield credits
    bool primaryFirst = false;    ///< a storm shows only where nothing else is mined
    bool bothMaterials = false;   ///< the storm's material stands beside the sector's own
  };
  GroupSectorPreview(const Sector& sector, Options options);

  /// The name of a model, which may not exist; empty where nothing is gained.
  static std::string materialIconOf(const Sector& sector, Options options);

 private:
  /// Null where there is no such picture.
  DisplayObjectPtr showIcon(std::string_view holder, const std::string& picture);
  void showMaterials(const Sector& sector, Options options);
  void showStorm();
};

/// Shows the size of a raid's ships and its difficulty, in the art of a tile or a head.
void showRaidMarks(const ClipSprite& art, const Group& raid);

/// Stands in for that tile where a group raids: its size, ships, difficulty and the classes that it lacks.
class GroupRaidPreview final : public UIElementGpu {
 public:
  explicit GroupRaidPreview(const Group& group);
};

}  // namespace quennary
