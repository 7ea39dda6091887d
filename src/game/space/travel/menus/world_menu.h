#pragma once

#include <functional>

#include "game/assets/models/clip_sprite.h"
#include "game/space/displays/entity_display_gpu.h"

namespace quennary {

class Entity;

/// A small menu in space beside a station or a gate. It unfolds and folds, keeps its size whatever the camera
/// does, and stays on the screen. Its art has a ground of three pieces, so that it can grow.
class WorldMenu : public IGameUIDisplay {
 public:
  void hide() override;
  DisplayObjectPtr getDisplay() const override { return holder_; }
  Point getOffset() const override { return offset_; }
  /// For the tutorial's arrows, which point at "btn1".
  const std::shared_ptr<ClipSprite>& getContent() const { return art_; }
  /// Whether the own ship is within reach.
  bool isShipNear() const;
  /// Each frame, after the entity's display has placed it.
  void keepOnScreen();
  /// Gives something that stands in the world the scale of the HUD.
  static void scaleLikeHud(DisplayObject& holder);
  /// The same for a menu of that size, which its entity has placed. It is held on the screen, beside the
  /// controls.
  static void placeOnScreen(DisplayObject& holder, Point size);

 protected:
  WorldMenu(Entity& entity, std::string_view model, Point offset);

  /// False if it is open already.
  bool unfold();
  bool isHidden() const { return hidden_; }
  void onPressed(std::string_view button, std::string_view label, std::function<void()> action);
  void setLabel(std::string_view text, std::string_view key);
  /// Lets the ground reach down to the end of a part.
  void fitGroundTo(std::string_view part);

  Entity& entity_;
  const std::shared_ptr<ClipSprite> art_;
  Scope whileOpen_, scope_;

 private:
  const std::shared_ptr<Container> holder_ = make<Container>();
  const Point offset_;
  bool hidden_ = true;
  Scope folding_;
};

}  // namespace quennary
