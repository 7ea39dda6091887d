#pragma once

#include <memory>
#include <vector>

#include "game/assets/textures/texture_library.h"
#include "game/space/hud/radar/minimap_marker.h"

namespace quennary {

class GameWorld;

/// A whirl that grows a lump of material and shows how far that has come. It is no entity. While the own ship
/// is inside, it tells the server so once a second.
class StormEye {
 public:
  explicit StormEye(const Value& record);
  ~StormEye();

  /// Ends the damage and leaves the minimap at once; the whirl bursts and fades.
  void finish();
  bool isFinished() const { return finished_; }
  bool isGone() const { return gone_; }
  int percent() const;

  const int id;

 private:
  std::shared_ptr<FrameClip> addClip(const FrameClip::Frames& frames, bool loops, float scale);
  void build(int itemType);
  void addPercent();
  void addLightning(const TexturePtr& picture);

  const Vector2D centre_;
  const double spawnTime_, duration_;  // milliseconds
  const std::shared_ptr<Container> sprite_ = make<Container>();
  MinimapMarker minimapMarker_;
  FramesPtr burst_;  // kept for the end, which can't wait for it
  bool finished_ = false, gone_ = false;
  Scope growing_, scope_;
};

/// The storm eyes of the sector, from the server's word until they have faded.
class StormEyes {
 public:
  explicit StormEyes(GameWorld& world);
  /// For the console: how many are growing, and how far the newest is.
  Value describe() const;

 private:
  std::vector<std::unique_ptr<StormEye>> eyes_;
  Scope scope_;
};

}  // namespace quennary
