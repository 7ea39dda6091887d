#pragma once

#include "game/assets/models/clip_sprite.h"
#include "game/space/hud/sector_marks.h"

namespace quennary {

/// The current sector in the middle of the screen, with names and larger marks.
class UISectorMap final : public Container {
 public:
  UISectorMap();
  void setOpen(bool open);
  bool isOpen() const { return open_; }

 private:
  const std::shared_ptr<ClipSprite> art_;
  const std::shared_ptr<SectorMarks> marks_;
  bool open_ = false;
  Scope moving_, scope_;
};

/// The radar in the corner, with the sector's name and what state its outpost is in. A press on it, or tab,
/// opens the sector's map; then the legend slides out of the radar, with the way to the map of all sectors.
class UIMiniMap final : public Container {
 public:
  explicit UIMiniMap(std::shared_ptr<UISectorMap> map);
  /// The legend doesn't count, or the radar would move when it slides.
  Rect localBounds() const override { return bounds_; }

 private:
  void showSector();
  void showOutpost();
  void toggle();
  void showLegend(bool shown);

  const std::shared_ptr<UISectorMap> map_;
  const std::shared_ptr<ClipSprite> art_;
  const std::shared_ptr<SectorMarks> marks_;
  Rect bounds_;
  float folded_ = 0;  // where the legend is then
  Scope sliding_, scope_;
};

}  // namespace quennary
