#include "game/progress/levels/celebration.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/windows/toolkit/rotators.h"
#include "game/windows/toolkit/star_bursts.h"

namespace quennary {
namespace {

/// Takes no room, so that what flies out of a window doesn't move it.
class Sparks final : public Container {
 public:
  Rect localBounds() const override { return {0, 0, 1, 1}; }
};

}  // namespace

void burstAt(Scope& scope, Container& parent, Point where, int stars, int power) {
  constexpr double kLongest = 2;
  const auto sparks = parent.add(make<Sparks>());
  sparks->touchable = false;
  sparks->moveTo(where.x, where.y);
  const auto burst = sparks->add(make<StarBurst2Gpu>());
  burst->particle_max_size = 110;
  burst->brightness = 1.4f;
  burst->particle_lifetime = 0.012;
  burst->friction = 0.965;
  burst->explosion(0, 0, stars, 0, power);
  const auto ring = sparks->add(Global::models->getClip("UI_FX_CIRCLE_ANIMATION"));
  FrameClock& motion = Global::engine->motion;
  motion.tween(scope, ring, 0.7).from("scale", 0.2).to("scale", power * 0.35).to("alpha", 0);
  motion.after(scope, kLongest, [sparks] { sparks->removeFromParent(); });
}

Tween springIn(Scope& scope, const DisplayObjectPtr& object, double fromScale, double seconds, double delay) {
  FrameClock& motion = Global::engine->motion;
  motion.tween(scope, object, seconds / 4).from("alpha", 0).to("alpha", 1).delay(delay);
  return motion.tween(scope, object, seconds).from("scale", fromScale).ease(Ease::elasticOut).delay(delay);
}

void springOpen(Scope& scope, const std::shared_ptr<ClipSprite>& art, double seconds) {
  const Rect ground = art->part("ground")->boundsIn(art->parent());
  const Point middle{ground.x + ground.width / 2, ground.y + ground.height / 2}, origin{art->x, art->y};
  const auto grow = [=](double scale) {
    const Point at = middle + (origin - middle) * float(scale);
    art->setScale(float(scale));
    art->moveTo(at.x, at.y);
  };
  // The window measures its art at full size first.
  Global::engine->motion.after(scope, 0, [&scope, grow, seconds] {
    Global::engine->motion.tween(scope, seconds).change(0.8, 1, grow).ease(Ease::elasticOut);
  });
}

void showRays(Container& holder, Rgb tint, float scale) {
  holder.clear();
  holder.add(make<SunRotator>(tint))->setScale(scale);
}

void showItem(Container& holder, int itemTypeId, Point size) {
  holder.clear();
  if (!Global::basePlayer->getItems().find(itemTypeId)) return;
  const auto picture = holder.add(make<ItemPicture>(ItemPicture::NORMAL, itemTypeId));
  picture->setSize(size.x, size.y);
  picture->moveTo(-size.x / 2, -size.y / 2);
}

void showStars(const ClipSprite& art, int count, std::string_view stem) {
  for (int place = 1; const DisplayObjectPtr star = art.find(fmt::format("{}{}", stem, place)); ++place)
    star->visible = place <= count;
}

void fillBar(ClipSprite& bar, double reached, double most) {
  if (bar.data.isNone()) bar.data = double(bar.width());
  bar.setClipWidth(float(bar.data.real() * (most > 0 ? std::clamp(reached / most, 0.0, 1.0) : 1)));
}

std::string amountOf(double number) {
  const std::string padded = Utils::numberFormat(number);
  return padded.substr(padded.find_first_not_of(' '));
}

std::string countOf(double reached, double most) { return amountOf(reached) + " / " + amountOf(most); }

std::string itemName(int itemTypeId) {
  const ItemType* const type = Global::basePlayer->getItems().find(itemTypeId);
  return type ? Global::_ln(type->name + ".name") : "";
}

}  // namespace quennary
