#pragma once

#include <memory>
#include <string>

#include "base/signal.h"
#include "display/frame_clip.h"
#include "game/assets/textures/texture_library.h"
#include "game/core/vector2d.h"
#include "game/space/displays/presence.h"
#include "game/space/displays/ship_info_display.h"

namespace quennary {

class Engine;

/// What somebody or something in a sector looks like: its art in the middle, and around it whatever belongs
/// to it, in five layers that move along. It knows nothing of the entity it stands for.
class EntityDisplayGpu {
 public:
  // The layers, from the lowest. The art is in the third; names and hits are above it.
  enum Layer { ZERO_LAYER = 1, BOTTOM_LAYER, SHIP_LAYER, TOP_LAYER, EXTRA_LAYER };

  explicit EntityDisplayGpu(Engine& engine);
  virtual ~EntityDisplayGpu();

  /// Its art by the picture's name; it plays if that has several frames.
  void setDisplay(const std::string& name);
  const std::string& currentDisplay() const { return name_; }
  /// Its art has come, for the first time.
  Signal<> ready;

  /// All of it, to be put into the world.
  const std::shared_ptr<Container>& getLayerContainer() const { return root_; }
  Container& getLayer(Layer layer) const { return *layers_[layer - 1]; }
  virtual const DisplayObjectPtr& getCanvas() const { return canvas_; }
  ShipInfoDisplay& getInfoHud() { return info_; }

  /// Around its middle; empty before its art is there. Areas, which draw their own art, set it.
  const Rect& rect() const { return rect_; }
  void setRect(const Rect& rect);

  virtual void setPosition(Vector2D position);
  void scaleOffset(float scale) { root_->setScale(scale); }
  void setFramerate(double perSecond);

  /// The one way to hide, fade or blink it; the entity calls it.
  virtual void setPresence(const Presence& presence, bool animate);

  // TODO(space/displays): the target mark.
  virtual void showTarget() {}
  virtual void hideTarget() {}
  /// A hit at a point, from its middle. `generator` is the GeneratorType that takes it, or 0, and `color` the
  /// colour of that generator's level.
  virtual void shieldImpact(Point hit, int generator, Rgb color);

  /// What is far from the screen neither moves nor is drawn.
  virtual void onInView();
  virtual void onOutOfView();

 protected:
  /// Shows the art that has come.
  virtual void onLoad(const FramesPtr& frames);
  void setCanvas(DisplayObjectPtr canvas);

  Engine& engine_;
  Scope scope_;

 private:
  const std::shared_ptr<Container> root_ = make<Container>();
  std::shared_ptr<Container> layers_[EXTRA_LAYER];
  ShipInfoDisplay info_;
  DisplayObjectPtr canvas_;
  std::shared_ptr<FrameClip> clip_;
  std::string name_;
  Rect rect_;
  double framerate_ = 30;
  bool ready_ = false;
  Scope loading_, fading_, blinking_;
};

}  // namespace quennary
