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
class ShieldDisplayGpu;
class TargetMarkGpu;

/// A menu in the world that follows an entity: that of a station, a gate or an outpost.
class IGameUIDisplay {
 public:
  virtual ~IGameUIDisplay() = default;
  virtual void show() = 0;
  virtual void hide() = 0;
  /// What goes into the world's layer "gameui".
  virtual DisplayObjectPtr getDisplay() const = 0;
  /// Of the menu from the middle of the entity.
  virtual Point getOffset() const { return {}; }
};

/// What an entity looks like: its art in the middle, still or a looping clip, and in four layers around it
/// the target mark, the hits on its shield, its name plate and whatever the entity adds. It knows nothing of
/// the entity.
///
/// All of it moves by advance(), which the entity list calls only for entities in view. So a sector full of
/// ships costs what those on the screen cost, and nothing here allocates in a steady frame.
class EntityDisplayGpu {
 public:
  /// From the lowest. The art is in the second; hits and the name plate are in the third.
  enum Layer { BOTTOM_LAYER, SHIP_LAYER, TOP_LAYER, EXTRA_LAYER };

  explicit EntityDisplayGpu(Engine& engine);
  virtual ~EntityDisplayGpu();

  /// Sets the art by its name. It plays in a loop if it has several frames.
  void setDisplay(const std::string& name);
  const std::string& currentDisplay() const { return name_; }
  /// Raised once, when the first art is shown. That may be inside setDisplay(), so connect before.
  Signal<> ready;
  /// Lays a second picture over the art, as large as that is: the colours of a faction.
  void addShipColor(const std::string& name, Layer layer = TOP_LAYER);
  void setFramerate(double perSecond);

  /// All of it, to be put into the world.
  const std::shared_ptr<Container>& getLayerContainer() const { return root_; }
  /// In a layer of ships, each of these layers is drawn for all ships at once. Made when it is first asked
  /// for, as most ships need only some.
  Container& getLayer(Layer layer);
  ShipInfoDisplay& getInfoHud() { return info_; }
  ShieldDisplayGpu& shield();

  /// Around its middle; empty before its art is there. Areas, which draw their own art, set it.
  const Rect& rect() const { return rect_; }
  void setRect(const Rect& rect);
  void setPosition(Vector2D position);
  void scaleOffset(float scale);

  /// The menu follows the display from now on, and ends with it or with clearUI().
  void setUI(std::shared_ptr<IGameUIDisplay> menu);
  IGameUIDisplay* getUI() const { return menu_.get(); }
  void clearUI();

  /// The one way to hide, fade or blink it; the entity calls it.
  void setPresence(const Presence& presence, bool animate);
  float shownAlpha() const { return root_->alpha; }  ///< on its way to that of the presence

  virtual void showTarget();
  virtual void hideTarget();
  /// A hit at a point, from its middle. `generator` is the GeneratorType that takes it, or 0, and `color` the
  /// colour of that generator's level. Ships and clips light up too.
  void shieldImpact(Point hit, int generator, Rgb color);
  /// Shows sparks over the art until stopJam().
  void startJam();
  void stopJam();

  /// What is far from the screen neither moves nor is drawn.
  virtual void onInView();
  virtual void onOutOfView();
  /// Passes one frame of the world.
  virtual void advance(double seconds);

  // No caller in the game.
  /// The same as a clip, for all but ships.
  const std::shared_ptr<FrameClip>& animationmc() const { return clip_; }
  /// The art; none before it has come.
  const DisplayObjectPtr& getCanvas() const { return canvas_; }
  void hideCanvas() { getLayer(SHIP_LAYER).visible = false; }
  void showCanvas() { getLayer(SHIP_LAYER).visible = true; }

 protected:
  /// How the art lights up when it is hit.
  struct HitGlow {
    float brightness = 1;
    double seconds = 0;
  };

  void loadArt();
  /// Shows the art that has come.
  virtual void onLoad(const FramesPtr& frames);
  void setCanvas(DisplayObjectPtr canvas);
  /// Makes the canvas's size that of the display.
  void fitToCanvas();
  bool inView() const { return root_->visible; }
  bool isShow() const { return presence_.alpha > 0; }

  Engine& engine_;
  HitGlow hitGlow_;

 private:
  void fadeTo(float alpha, double seconds);
  void tintCanvas();
  void showOutline(const TexturePtr& art);

  const std::shared_ptr<Container> root_ = make<Container>();
  std::shared_ptr<Container> layers_[EXTRA_LAYER + 1];
  ShipInfoDisplay info_;
  std::unique_ptr<ShieldDisplayGpu> shield_;
  std::unique_ptr<TargetMarkGpu> mark_;
  std::shared_ptr<IGameUIDisplay> menu_;
  DisplayObjectPtr canvas_;
  std::shared_ptr<FrameClip> clip_, jam_;
  DisplayObjectPtr outline_;  // while the art is late
  std::string name_;
  Presence presence_;
  Rect rect_;
  double framerate_ = 30, glowLeft_ = 0;
  bool ready_ = false, revealed_ = false;
  Scope loading_, jamming_, fading_, blinking_, scope_;
};

}  // namespace quennary
