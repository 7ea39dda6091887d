/*
 * Draws two sides over the whole screen, one above the other, and cuts the upper one along a
 * slanted border. The constructor builds both sides and asks for their pictures, which callbacks
 * put into holders that are already waiting. From then on choose, point and setLeaving only set
 * goals. Once per frame pass eases the border, the light of each side and the view towards these
 * goals, then lays out both sides and redraws mask, line and shade from the result.
 */
#include "game/account/inside/faction_scene.h"

#include <fmt/format.h>

#include <cmath>

#include "controls/theme.h"
#include "display/engine.h"
#include "display/picture_brush.h"
#include "game/assets/models/clip_sprite.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kHeight = 700;                // of the pictures' places, in units
constexpr float kChosen = 0.58f, kLean = 46;  // the chosen side's part of the width; slant of the border
constexpr float kDark = 0.42f, kPointed = 0.7f;
constexpr Rgb kColors[] = {theme::kFaction1, theme::kFaction2};
constexpr Rgb kGrounds[] = {0x1C0C0A, 0x06181C};

/// Moves a value towards another, at the same pace whatever the frame rate.
void approach(float& value, float goal, double seconds, double pace = 8) {
  // The rest of the way shrinks by a factor that depends on time alone. At pace 8, one step of 0.1
  // s covers about 55 percent, and two steps of 0.05 s cover 33 percent each of what is left,
  // which gives the same 55. The part lies between 0 and 1, so a long frame can't overshoot the
  // goal.
  value += (goal - value) * float(1 - std::exp(-seconds * pace));
}

TexturePtr spark() {
  Picture picture(32, 32);
  PictureBrush(picture).radial({16, 16}, 16, {{0, kWhite, 1}, {0.25f, kWhite, 0.5f}, {1, kWhite, 0}});
  return Texture::whole(std::move(picture));
}

ParticleStyle sparkStyle(int faction) {
  const ParticleStyle::Color color(kColors[faction - 1]);
  ParticleStyle style;
  style.most = 34;
  style.adds = true;
  style.lifespan = {6, 3};
  style.startSize = {2, 1};
  style.endSize = {9, 5};
  style.startColor = color;
  style.endColor = color;
  // Only alpha differs from the start colour, so a spark fades out without changing its hue.
  style.endColor.alpha = 0;
  // Embers rise from one side, light drifts through the other.
  style.angle = {faction == 1 ? -1.3f : 0.3f, 0.5f};
  style.speed = {faction == 1 ? 26.f : 14.f, 10};
  return style;
}

}  // namespace

FactionScene::FactionScene() {
  name = "scene";
  mask_ = make<Shape>();
  for (const int faction : {1, 2}) build(faction);
  // The second side was added last and lies above the first. Masking it alone is enough: where the
  // mask leaves it out, the first side shows through.
  sides_[1].all->setMask(mask_);
  line_ = add(make<Shape>());
  line_->blend = Blend::add;
  line_->touchable = false;
  shade_ = add(make<Shape>());
  shade_->touchable = false;
  onFrame(scope_, [this](double seconds) { pass(seconds); });
}

void FactionScene::build(int faction) {
  Side& side = sides_[size_t(faction - 1)];
  side.all = add(make<Container>());
  // The ground has to stay the first child, because place() casts the front child to Quad and
  // stretches it from this 1 by 1 size to the screen.
  side.all->add(make<Quad>(1.f, 1.f, kGrounds[faction - 1]))->name = "ground";
  load(fmt::format("side{}_sky", faction), [this, faction](const std::shared_ptr<Image>& image) {
    Side& its = sides_[size_t(faction - 1)];
    // Index 1 is just above the ground and below all holders, however late the sky arrives.
    its.all->insert(image, 1);
    its.sky = image;
  });

  const auto clip = Global::classloader->getClip(fmt::format("UI_FACTION_SCENE{}", faction));
  // Depth grows with the order in the clip and ends at 1: four parts get 0.25, 0.5, 0.75 and 1. An
  // empty clip gives a count of 0, but then the loop doesn't divide by it.
  const float count = float(clip->children().size());
  for (const DisplayObjectPtr& part : clip->children()) {
    const Rect place = part->boundsIn(clip.get());
    // The holder is added before its picture is there, so the order from far to near doesn't
    // depend on which picture loads first.
    const auto holder = side.all->add(make<Container>());
    side.parts.push_back({place, float(side.parts.size() + 1) / count, holder});
    load(fmt::format("side{}_{}", faction, part->name.text()),
         [holder, place](const std::shared_ptr<Image>& image) {
           // The picture is fitted to the width of its place and shifted by half of it, so that
           // the holder's origin is the centre and place() scales around that. For a place 200
           // wide and a texture 400 wide, the scale is 0.5 and x is -100.
           image->setScale(place.width / image->texture()->width());
           image->moveTo(-place.width / 2, -place.height / 2);
           holder->add(image);
         });
  }

  side.sparks = side.all->add(make<Particles>(spark(), sparkStyle(faction)));
  Global::engine->motion.add(side.sparks);
  side.sparks->start();
}

void FactionScene::load(const std::string& picture,
                        std::function<void(const std::shared_ptr<Image>&)> shown) {
  const std::string file = "/scenes/" + picture + ".png";
  Global::assets->loadAssets(scope_, {file}, [this, file, picture, shown] {
    // Without the picture the callback isn't called: a part keeps an empty holder, and a sky stays
    // null, which place() checks.
    if (!Global::assets->haveAssets(picture)) return;
    const auto image = make<Image>(Global::assets->getTexture(picture));
    Global::assets->removeAssets({file});  // it lives as long as the image
    image->touchable = false;
    shown(image);
    Global::engine->stage->motion().tween(scope_, image, 0.6).from("alpha", 0);
  });
}

void FactionScene::choose(int faction) {
  // The first time there is nothing to move away from.
  if (chosen_ == 0) {
    // The first choice sets border and lights straight to their goals, 0.58 for side 1 or 0.42 for
    // side 2. Later choices change only chosen_, and pass() moves the rest.
    border_ = faction == 1 ? kChosen : 1 - kChosen;
    for (size_t i = 0; i < 2; ++i) sides_[i].light = int(i) + 1 == faction ? 1 : kDark;
  }
  chosen_ = faction;
}

void FactionScene::point(int faction) { pointed_ = faction; }

// The border leans to the right at the top. On a screen of 1000 by 700 with border_ at 0.58 it
// runs from 626 at the top through 580 to 534 at the bottom. The size is that of the last frame,
// since pass() sets it.
float FactionScene::borderAt(float y) const {
  const float unit = size_.y / kHeight;
  return border_ * size_.x + kLean * unit * (1 - 2 * y / size_.y);
}

int FactionScene::sideAt(Point place) const { return place.x < borderAt(place.y) ? 1 : 2; }

float FactionScene::middleOf(int faction) const {
  // While leaving, border_ runs beyond 0 to 1. The clamp stops the middle of the remaining side at
  // the middle of the screen.
  const float border = std::clamp(border_, 0.f, 1.f);
  return size_.x * (faction == 1 ? border / 2 : (1 + border) / 2);
}

void FactionScene::pass(double seconds) {
  const Stage& stage = *Global::engine->stage;
  size_ = {stage.stageWidth(), stage.stageHeight()};
  time_ += seconds;
  // While leaving, the goal lies outside the screen, 1.25 for side 1 and -0.25 for side 2, so that
  // the slanted line goes out as well. At a width of 1000 and a height of 700 it ends between 1204
  // and 1296.
  const float share = leaving_ ? 1.25f : kChosen;
  approach(border_, chosen_ == 1 ? share : 1 - share, seconds, leaving_ ? 4 : 8);
  // On touch devices the middle of the screen stands in for the pointer, which brings look_ to
  // zero.
  const Point pointer = Device::current().touch ? size_ * 0.5f : stage.pointer();
  approach(look_.x, pointer.x / size_.x - 0.5f, seconds, 3);
  approach(look_.y, pointer.y / size_.y - 0.5f, seconds, 3);
  for (const int faction : {1, 2}) {
    Side& side = sides_[size_t(faction - 1)];
    approach(side.light, faction == chosen_ ? 1 : faction == pointed_ ? kPointed : kDark, seconds);
    place(side, faction);
  }
  drawBorder();
}

void FactionScene::place(const Side& side, int faction) {
  const float unit = size_.y / kHeight, middle = middleOf(faction);
  side.all->brightness = side.light;
  static_cast<Quad&>(*side.all->children().front()).setSize(size_.x, size_.y);
  if (side.sky) {
    // It covers its half wherever the border may go, and a little more, to have room for drifting.
    const Texture& texture = *side.sky->texture();
    // The larger of the two scales covers both width and height. On 1000 by 700, a texture of 1000
    // by 1000 needs 0.64 and 0.7, so it gets 0.7 * 1.06 = 0.742. Two percent of its width, about
    // 15, then hang over the outer edge, more than the 6 units by which a pointer on the stage can
    // shift it.
    const float scale =
        1.06f * std::max(size_.x * (kChosen + 0.06f) / texture.width(), size_.y / texture.height());
    const float width = texture.width() * scale, height = texture.height() * scale;
    side.sky->setScale(scale);
    side.sky->moveTo((faction == 1 ? -0.02f * width : size_.x - width * 0.98f) - look_.x * 12 * unit,
                     (size_.y - height) / 2 - look_.y * 12 * unit);
  }
  for (const Part& part : side.parts) {
    // It is 0 in the dark and reaches the part's depth in full light. A near part of depth 1 thus
    // grows by 7 percent and moves 26 units towards the border, while one of depth 0.25 moves only
    // 6.5.
    const float forward = (side.light - kDark) / (1 - kDark) * part.depth;
    const float towards = faction == 1 ? 1.f : -1.f;
    const Point centre = part.place.centre();
    // The phase comes from the part's own place, so that parts don't all swing in step.
    const float sway = part.depth * 5, phase = part.place.x * 0.02f + float(faction);
    part.holder->setScale(unit * (1 + 0.07f * forward));
    part.holder->moveTo(
        middle + (centre.x + towards * (forward - 1) * 26 - look_.x * 46 * part.depth +
                  sway * std::sin(float(time_) * 0.5f + phase)) *
                     unit,
        (centre.y - look_.y * 30 * part.depth + sway * std::cos(float(time_) * 0.7f + phase)) * unit);
  }
  side.sparks->emitter = {middle, size_.y * 0.55f};
  side.sparks->style.placeSpread = {size_.x * 0.3f, size_.y * 0.5f};
}

void FactionScene::drawBorder() {
  const Point top{borderAt(0), 0}, bottom{borderAt(size_.y), size_.y};
  mask_->clear().fill(kWhite).polygon({top, {size_.x, 0}, {size_.x, size_.y}, bottom});
  const Rgb color = kColors[chosen_ == 2];
  const float unit = size_.y / kHeight;
  line_->clear();
  // Three wide, faint strokes lie on top of each other and add up to a glow that is brightest in
  // the middle; the thin line drawn after them is its core.
  for (const auto& [width, alpha] : {std::pair(34.f, 0.05f), {16.f, 0.1f}, {7.f, 0.25f}})
    line_->outline(width * unit, color, alpha).line(top, bottom);
  line_->outline(2 * unit, theme::mixed(color, kWhite, 0.7f)).line(top, bottom);
  // Words stand at the top and at the bottom.
  const Tone clear{0x04070C, 0}, half{0x04070C, 0.8f}, dark{0x04070C, 0.92f};
  // Both lower bands use the same rounded edge and the same tone there, so they meet without a gap
  // or a step. At a height of 700 they begin at 350 and 504.
  const float begin = std::round(size_.y * 0.5f), middle = std::round(size_.y * 0.72f);
  shade_->clear().fillDown(half, clear).rect({0, 0, size_.x, size_.y * 0.27f});
  shade_->fillDown(clear, half).rect({0, begin, size_.x, middle - begin});
  shade_->fillDown(half, dark).rect({0, middle, size_.x, size_.y - middle});
}

}  // namespace quennary
