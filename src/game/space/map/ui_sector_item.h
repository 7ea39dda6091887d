#pragma once

#include <map>

#include "game/assets/models/clip_sprite.h"
#include "game/space/map/map_rules.h"
#include "game/space/world/sector.h"

namespace quennary {

/// One sector on the world map: whose it is, how dangerous, what can be mined there, who is in it, and its
/// storm, alert and lock. Its origin is its middle.
class UISectorItem : public Container {
 public:
  /// The territory's colour goes into `grounds`, which lies below all cells and roads.
  UISectorItem(SectorPtr sector, Point place, Container& grounds);

  const Sector& sector() const { return *sector_; }
  MapBlock block() const { return block_; }
  /// Shows the sector as it is now. Parts that are right already stay, so this may run every second.
  void setup(const MapOpening& opening, const MapPilot& pilot);
  void isCurrentPosition(bool current);
  /// This sector's record of "onSectorInfo".
  void updatePlayerCount(const Value& count);

 private:
  bool isConcealed() const { return block_ == MapBlock::foreign || block_ == MapBlock::beforeMining; }
  void showModel(const char* holder, const std::string& model);
  void showSite();
  void showClip(const char* holder, const char* atlas, double perSecond, bool shown);
  void checkLock();
  void pulse(const char* part, double alpha);

  const SectorPtr sector_;
  const std::shared_ptr<ClipSprite> art_;
  DisplayObjectPtr ground_;
  MapBlock block_ = MapBlock::none;
  std::map<std::string, std::string> shown_;  ///< what each holder shows
  Scope siteLoading_, scope_;
};

}  // namespace quennary
