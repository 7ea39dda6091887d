#pragma once

#include <string>

#include "game/assets/models/clip_sprite.h"
#include "game/core/vector2d.h"

namespace quennary {

class Engine;

/// A small menu in space, beside what it belongs to. It unfolds when the own ship comes near, and folds when
/// it leaves.
class WorldMenu {
 public:
  WorldMenu(Engine& engine, std::string_view model, Vector2D place);
  virtual ~WorldMenu();

  /// Each frame.
  void update();
  /// Folds it, and keeps it so for a while: what was pressed takes its time.
  void block(double seconds = 5);

 protected:
  void onPressed(std::string_view button, std::function<void()> action);
  void setWords(std::string_view text, std::string_view key);

  Engine& engine_;
  const std::shared_ptr<ClipSprite> art_;
  const Vector2D place_;
  Scope scope_;

 private:
  void unfold(bool open);
  void stand();

  bool open_ = false;
  Scope folding_, blocked_;
};

/// Beside a station: docks, and brings the cargo into its storage.
class UIStationMenu final : public WorldMenu {
 public:
  UIStationMenu(Engine& engine, Vector2D place);

 private:
  void enter();
  void unload();
  int room() const;  ///< left in the storage of raw materials
};

/// Beside a gate: opens the map to jump.
class UIJumpGateMenu final : public WorldMenu {
 public:
  UIJumpGateMenu(Engine& engine, Vector2D place);

 private:
  void use();
};

}  // namespace quennary
