#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "display/display_object.h"
#include "display/motion.h"

namespace quennary {

class Engine;
class NamePlates;

/// What stands where in space: one layer for each kind of thing. From the lowest to the highest:
///
/// "background"; then those that the camera moves: "static", "sectorbox", "station", "jumpgate",
/// "battlestar", "tower", "asteroid", "floating", "ships", "missionnpc", "player", "overlay", "plates",
/// "effects", "gameui"; above them "ui", which stands still. "ships" and "effects" are SortedContainers.
class WorldScene {
 public:
  explicit WorldScene(Engine& engine);
  ~WorldScene();

  /// Puts it there, once. A layer that nobody knows is "static".
  void addGameSprite(const DisplayObjectPtr& sprite, std::string_view layer = "static");
  /// Ships that share an atlas stand together, so that they are drawn in one go.
  void addGameShip(const DisplayObjectPtr& ship, std::string_view atlas);

  const std::shared_ptr<Container>& layer(std::string_view name) const;
  /// The layer "plates".
  const std::shared_ptr<NamePlates> plates;
  /// All that the camera moves.
  const std::shared_ptr<Container>& cameraScene() const { return cameraScene_; }

  /// While something fills the screen, nobody sees space.
  void enableBackgroundMode() { showSpace(false); }
  void disableBackgroundMode() { showSpace(true); }

  // No caller in the game.
  /// Particles and clips, which move from now on.
  template <class Effect>
  void addParticleEffect(const std::shared_ptr<Effect>& effect, std::string_view layer = "overlay") {
    addGameSprite(effect, layer);
    motion_.add(effect);
  }
  void removeGameShip(const DisplayObject& ship, std::string_view atlas);
  void removeGameSprite(const DisplayObject& sprite, std::string_view layer = "static");

 private:
  void showSpace(bool shown);

  FrameClock& motion_;
  std::shared_ptr<Container> root_, cameraScene_;
  std::map<std::string, std::shared_ptr<Container>, std::less<>> layers_, shipGroups_;
};

}  // namespace quennary
