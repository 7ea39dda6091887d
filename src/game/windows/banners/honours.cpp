#include "game/windows/banners/honours.h"

#include <fmt/format.h>

#include <cmath>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/pictures/pictures.h"
#include "game/assets/textures/texture_library.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/windows/toolkit/rotators.h"
#include "game/windows/toolkit/star_bursts.h"

namespace quennary {
namespace {

constexpr const char* kHonourNames[] = {"level", "domination", "victory", "defeat"};
constexpr float kFromAbove = 0.8f;  // how the world's view flattens what lies on the ground
constexpr double kEmblemFalls = 0.22, kCounting = 0.6;

/// Takes no room, so that what flies out of a window doesn't move it.
class Sparks final : public Container {
 public:
  Rect localBounds() const override { return {0, 0, 1, 1}; }
};

/// A flash that a lens would draw out to both sides.
void flashAcross(Scope& scope, Container& light, Rgb colour, float reach) {
  Global::textures->createAtlas(
      scope, "light_streak", [&scope, &light, colour, reach](const FramesPtr& frames) {
        const auto streak = light.add(make<Image>(frames->front()));
        streak->centrePivot();
        streak->tint = colour;
        streak->touchable = false;
        FrameClock& motion = Global::engine->motion;
        motion.tween(scope, streak, 0.18).from("scaleX", 0.1).to("scaleX", 1.2 * reach).from("scaleY", 1.6);
        motion.tween(scope, streak, 0.9).delay(0.18).to("alpha", 0).to("scaleY", 0.3).then([streak] {
          streak->removeFromParent();
        });
      });
}

}  // namespace

void showWorldPicture(Scope& scope, Container& holder, std::string_view picture, float width, bool upright) {
  holder.clear();
  Global::textures->createAtlas(scope, picture, [&holder, width, upright](const FramesPtr& frames) {
    holder.clear();
    const auto image = holder.add(make<Image>(frames->front()));
    image->centrePivot();
    image->setScale(width / std::max(1.f, image->localBounds().width));
    if (upright) image->scaleY /= kFromAbove;
    image->touchable = false;
  });
}

void showScene(const ClipSprite& art, Scene scene) {
  const auto holder = art.clip("scene");
  const Rect room = holder->localBounds();
  addScene(*holder, scene, {room.width, room.height});
}

DisplayObjectPtr addScene(Container& holder, Scene scene, Point size) {
  constexpr const char* kNames[] = {"glory_2.jpg",  "loss.jpg",    "hive_won.jpg", "hive_lost.jpg",
                                    "treasure.jpg", "fleet_p.jpg", "fleet_1.jpg",  "fleet_2.jpg"};
  const bool red = scene == Scene::glory && Global::basePlayer->getFactionId() == 1;
  const auto picture =
      holder.add(make<LoaderImage>("celebrations", red ? "glory_1.jpg" : kNames[size_t(scene)]));
  picture->setFit(ImageLoader::Fit::cover);
  picture->setSize(size.x, size.y);
  picture->touchable = false;
  return picture;
}

void showHonour(Scope& scope, Container& holder, Honour honour, float width, int faction) {
  if (faction == 0) faction = Global::basePlayer->getFactionId();
  showWorldPicture(scope, holder,
                   fmt::format("honour_{}_{}", kHonourNames[size_t(honour)], faction == 1 ? "red" : "green"),
                   width);
}

void landEmblem(Scope& scope, const DisplayObjectPtr& emblem, Container& light, Rgb colour, float reach,
                double delay) {
  FrameClock& motion = Global::engine->motion;
  light.clear();
  light.touchable = false;
  motion.tween(scope, emblem, kEmblemFalls).from("alpha", 0).to("alpha", 1).delay(delay);
  motion.tween(scope, emblem, kEmblemFalls)
      .from("scale", emblem->scaleX * 1.7)
      .ease(Ease::quadIn)
      .delay(delay)
      .then([&scope, &light, emblem, colour, reach] {
        FrameClock& clock = Global::engine->motion;
        clock.tween(scope, emblem, 0.5)
            .from(&DisplayObject::brightness, 1.9)
            .to(&DisplayObject::brightness, 1);
        showRays(light, colour, reach);
        clock.tween(scope, light.children().front(), 0.35).from("alpha", 0).from("scale", 0.4 * reach);
        flashAcross(scope, light, colour, reach);
        burstAt(scope, light, {});
      });
}

void showRays(Container& holder, Rgb colour, float scale) {
  holder.clear();
  holder.add(make<SunRotator>(colour))->setScale(scale);
}

void burstAt(Scope& scope, Container& parent, Point where, int sparks, int power) {
  constexpr double kLongest = 2;
  const auto burst = parent.add(make<Sparks>());
  burst->touchable = false;
  burst->moveTo(where.x, where.y);
  const auto stars = burst->add(make<StarBurst2Gpu>());
  stars->particle_max_size = 80;
  stars->particle_lifetime = 0.014;
  stars->friction = 0.955;
  stars->explosion(0, 0, sparks, 0, power);
  const auto ring = burst->add(Global::models->getClip("UI_FX_CIRCLE_ANIMATION"));
  FrameClock& motion = Global::engine->motion;
  motion.tween(scope, ring, 0.6)
      .from("scale", 0.2)
      .to("scale", power * 0.35)
      .from("alpha", 0.7)
      .to("alpha", 0);
  motion.after(scope, kLongest, [burst] { burst->removeFromParent(); });
}

Tween springIn(Scope& scope, const DisplayObjectPtr& object, double fromScale, double seconds, double delay) {
  FrameClock& motion = Global::engine->motion;
  motion.tween(scope, object, seconds / 4).from("alpha", 0).to("alpha", 1).delay(delay);
  return motion.tween(scope, object, seconds).from("scale", fromScale).ease(Ease::backOut).delay(delay);
}

void slideIn(Scope& scope, const DisplayObjectPtr& object, double delay, double from) {
  FrameClock& motion = Global::engine->motion;
  motion.tween(scope, object, 0.25).from("alpha", 0).delay(delay);
  motion.tween(scope, object, 0.25).from("x", object->x + from).delay(delay);
}

void countUp(Scope& scope, double number, std::function<void(double)> write, double delay) {
  write(0);
  Global::engine->motion.tween(scope, kCounting)
      .change(0, number, [write = std::move(write)](double counted) { write(std::round(counted)); })
      .delay(delay);
}

}  // namespace quennary
