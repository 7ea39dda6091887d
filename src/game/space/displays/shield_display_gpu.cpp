#include "game/space/displays/shield_display_gpu.h"

#include <algorithm>

#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/core/loop.h"
#include "game/core/performance_settings.h"
#include "rules/combat.h"

namespace quennary {
namespace {

/// How a hit looks on a shield with a generator. Its art replaces the wave and lasts as long.
struct ImpactLook {
  int type;
  const char* art;
  Blend blend;
  float degrees;  ///< from the direction of the hit
  float scale;    ///< of the art, against the wave's scale
  float size = 1;
};

constexpr ImpactLook kWave{0, "shield_wave01", Blend::normal, 90, 1};
constexpr ImpactLook kImpactLooks[] = {
    {GeneratorType::SHIELDGENERATOR_ITEM_TYPE, "2_shield_hex2", Blend::screen, 45, 2.5f},
    {GeneratorType::ENERGYDEFLECTOR_ITEM_TYPE, "energy_deflector", Blend::screen, 90, 2},
    {GeneratorType::MISSILEDEFLECTOR_ITEM_TYPE, "deflector_bar", Blend::screen, 90, 2, 1.2f},
    {GeneratorType::EMPSHIELD_ITEM_TYPE, "shield_emp", Blend::screen, 90, 1.3f},
    {GeneratorType::NUCLEARSHIELD_ITEM_TYPE, "shiekld_nuclear", Blend::screen, 90, 2},
    {GeneratorType::RADIOJAMMER_ITEM_TYPE, "radio_jam_fx", Blend::normal, -90, 3.5f},
};

constexpr Rgb kUnknownGeneratorColor = 0x0000FF, kSlugRolloffColor = 0x8A01BA;
constexpr double kImpactRate = 30, kBubbleSeconds = 0.5;
constexpr float kShieldMargin = 15, kBubbleStartScale = 0.4f, kBubbleAlpha = 0.65f;

/// Shows the frame at a position that counts in frames, and nothing after the last.
void showFrame(Image& image, const FramesPtr& frames, double position) {
  image.visible = frames && position < double(frames->size());
  if (!image.visible || image.texture() == (*frames)[size_t(position)]) return;
  image.setTexture((*frames)[size_t(position)]);
  image.centrePivot();
}

}  // namespace

bool ShieldDisplayGpu::impact(Point hit, int type, Rgb color) {
  const auto free = std::ranges::find_if(impacts_, [](const auto& one) { return one.passed >= one.length; });
  const FramesPtr wave = Global::textures->getCollection(kWave.art);
  if (free == impacts_.end() || !wave) return false;
  if (!free->wave) {
    free->wave = make<Image>(wave->front());
    free->wave->name = "impact";
    free->flash = make<Image>(wave->front());
    free->flash->blend = Blend::screen;
    // Below the name plate.
    above_.insert(free->flash, 0);
    above_.insert(free->wave, 0);
  }

  const ImpactLook* look = std::ranges::find(kImpactLooks, type, &ImpactLook::type);
  const bool known = look != std::end(kImpactLooks);
  free->waveFrames = known ? Global::textures->getCollection(look->art) : nullptr;
  if (!free->waveFrames) {
    look = &kWave;
    free->waveFrames = wave;
  }
  const float direction = std::atan2(hit.y, hit.x);
  Image &image = *free->wave, &flash = *free->flash;
  image.blend = look->blend;
  image.tint = flash.tint = known ? color : type == 0 ? kWhite : kUnknownGeneratorColor;
  image.rotation = direction + look->degrees * float(MathUtils::DEG_TO_RAD);
  image.setScale((std::floor(width_ * look->size) + kShieldMargin) / wave->front()->width() * look->scale);

  const bool flashes =
      Global::performanceSettings->current->shieldImpactExplosion && Global::loop->frameRateFactor() < 2;
  free->flashFrames = flashes ? Global::textures->getCollection("flash01") : nullptr;
  flash.moveTo(hit.x, hit.y);
  flash.rotation = direction + kWave.degrees * float(MathUtils::DEG_TO_RAD);

  free->passed = 0;
  free->length = double(wave->size()) / kImpactRate;
  showImpact(*free);
  return true;
}

void ShieldDisplayGpu::showImpact(ShieldImpact& impact) {
  showFrame(*impact.wave, impact.waveFrames,
            impact.passed / impact.length * double(impact.waveFrames->size()));
  showFrame(*impact.flash, impact.wave->visible ? impact.flashFrames : nullptr, impact.passed * kImpactRate);
}

int ShieldDisplayGpu::playing() const {
  return int(std::ranges::count_if(impacts_, [](const auto& one) { return one.passed < one.length; }));
}

void ShieldDisplayGpu::endImpacts() {
  for (ShieldImpact& impact : impacts_)
    if (std::exchange(impact.passed, impact.length) < impact.length) showImpact(impact);
}

void ShieldDisplayGpu::shieldBoost(bool on, Rgb color) {
  boostColor_ = color;
  switchBubble(on);
}

void ShieldDisplayGpu::slugRolloffBoost(bool on) {
  slugRolloff_ = on;
  switchBubble(on);
}

void ShieldDisplayGpu::switchBubble(bool open) {
  if (!std::exchange(open_, open) && !open) return;
  bubbleLeft_ = kBubbleSeconds;
  if (!bubble_ && loading_.empty())
    Global::textures->createAtlas(loading_, "shield01", [this](const FramesPtr& frames) {
      bubble_ = below_.add(make<Image>(frames->front()));
      bubble_->name = "bubble";
      bubble_->blend = Blend::add;
      bubble_->centrePivot();
      showBubble();
    });
  showBubble();
}

void ShieldDisplayGpu::showBubble() {
  if (!bubble_) return;
  const double part = 1 - bubbleLeft_ / kBubbleSeconds;
  const float full = (width_ + kShieldMargin) / bubble_->localBounds().width;
  const float there = float(open_ ? Ease::quadOut(part) : 1 - Ease::quadIn(part));
  if (open_) bubble_->tint = slugRolloff_ ? kSlugRolloffColor : boostColor_;
  bubble_->visible = open_ || there > 0;
  bubble_->alpha = there * kBubbleAlpha;
  bubble_->setScale(std::lerp(open_ ? kBubbleStartScale : 0, full, there));
}

void ShieldDisplayGpu::updateScale(float width) {
  width_ = width;
  showBubble();
}

void ShieldDisplayGpu::advance(double seconds) {
  for (ShieldImpact& impact : impacts_) {
    if (impact.passed >= impact.length) continue;
    impact.passed += seconds;
    showImpact(impact);
  }
  if (bubbleLeft_ <= 0) return;
  bubbleLeft_ = std::max(0.0, bubbleLeft_ - seconds);
  showBubble();
}

}  // namespace quennary
