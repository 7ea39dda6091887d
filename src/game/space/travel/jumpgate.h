#pragma once

#include <algorithm>

#include "game/space/world/entity.h"

namespace quennary {

class GateLock;
class UIJumpGateMenu;

/// The server's record of a gate. Only gates of PvP matches name the sector that they stand in.
struct JumpgateModel {
  static constexpr int kLargestShip = 3;
  Value data;

  std::string toSectorName() const { return data["toSectorName"].text(); }
  int toSectorId() const { return data["toSectorId"].number(); }
  std::string fromSectorName() const { return data["fromSectorName"].text(); }
  int fromSectorId() const { return data["fromSectorId"].number(); }
  int maxShipSize() const { return std::min(data["maxShipSize"].number(), kLargestShip); }
  int teamId() const { return data["teamId"].number(); }
};

/// The way into other sectors. It shows its menu while the own ship is near, and in the sector of an
/// alliance's battlestar the state of its lock.
class Jumpgate final : public Entity {
 public:
  static constexpr std::string_view kArt = "jumgate_still", kIdleArt = "jumpgate_animation_";
  /// The light that plays over the gate, centred; somebody has to advance it.
  static std::shared_ptr<FrameClip> makeIdleClip(const FrameClip::Frames& frames);

  Jumpgate(Engine& engine, Value data);
  ~Jumpgate() override;

  const JumpgateModel model;
  const bool isPvPJumpgate;

  UIJumpGateMenu& getMenu() const { return *menu_; }
  void enableMenu();
  void update(bool slow) override;
  void onTargeted() override {}

  // No caller in the game.
  /// Closes the menu and keeps it closed until enableMenu().
  void hideMenu();

 private:
  void checkJumpgateNearing();

  const std::shared_ptr<UIJumpGateMenu> menu_;
  const std::unique_ptr<GateLock> lock_;
  Scope nearing_;
};

}  // namespace quennary
