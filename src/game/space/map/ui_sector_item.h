#pragma once

#include "game/assets/models/clip_sprite.h"
#include "game/space/world/sector.h"

namespace quennary {

/// One sector on the world map: whose it is, how dangerous, what can be mined there, who is in it. Sectors
/// that can't be picked are dimmed.
class UISectorItem : public Container {
 public:
  UISectorItem(SectorPtr sector, int playerFaction, bool open);

  const SectorPtr& sector() const { return sector_; }
  bool open() const { return open_; }
  void setCurrent(bool current);
  /// What the server counts in each sector, from "onSectorInfo".
  void updatePlayerCount(const Value& count);
  /// Storms, locks, outposts: whatever has changed since.
  void refresh();

 private:
  void showFaction();
  void showIcons();
  void showLock();

  const SectorPtr sector_;
  const int playerFaction_;
  const bool open_;
  std::shared_ptr<Container> ground_;
  std::shared_ptr<ClipSprite> art_;
  DisplayObjectPtr here_;
};

}  // namespace quennary
