#pragma once

#include "game/windows/ui_element.h"

namespace quennary {

class Sector;

/// The tile by which group windows show a sector: its name, level, holder, what stands in it and what can be
/// gained there. Its origin is in its middle, so it is simply added to a holder.
class GroupSectorPreview final : public UIElementGpu {
 public:
  struct Options {
    bool smallMaterials = false;  ///< the material's icon doesn't grow with the amount
    bool credits = true;          ///< where nothing is mined, pirates yield credits
  };
  GroupSectorPreview(const Sector& sector, Options options);

 private:
  void showIcon(std::string_view holder, const std::string& picture);
  void showMaterial(const Sector& sector, Options options);
  void showStorm();
};

}  // namespace quennary
