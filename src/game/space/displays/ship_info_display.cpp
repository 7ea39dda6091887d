#include "game/space/displays/ship_info_display.h"

#include <cmath>

#include "controls/theme.h"
#include "display/motion.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"

namespace quennary {
namespace {

using Style = ShipInfoDisplay::Style;

constexpr int kMostStars = 5;
constexpr float kUnderOutposts = 120;

struct Dress {
  const char* model;
  Rgb name;
  float lower = 0;
};

Dress lookOf(Style style) {
  switch (style) {
    case Style::PLAYER_FRIEND:
      return {"PLAYER_SHIELD_HUD", 0xFFFFFF};
    case Style::PLAYER_GROUP:
      return {"PLAYER_SHIELD_HUD", 0x4DB8FF};
    case Style::PLAYER_RED:
      return {"PLAYER_SHIELD_HUD", theme::kFaction1};
    case Style::PLAYER_GREEN:
      return {"PLAYER_SHIELD_HUD", theme::kFaction2};
    case Style::NPC:
      return {"NPC_BAR_HUD", 0xFFC98A};
    case Style::FACTION_OUTPOST_GREEN:
      return {"GENERAL_OUTPOST_HUD", theme::kFaction2, 50};
    case Style::FACTION_OUTPOST_RED:
      return {"GENERAL_OUTPOST_HUD", theme::kFaction1, 50};
    case Style::FACTION_OUTPOST_OWN:
      return {"GENERAL_OUTPOST_HUD", 0xFFFFFF, 50};
    case Style::PIRATE_OUTPOST:
    case Style::HIVESPAWN_REFINERY:
      return {"GENERAL_OUTPOST_HUD", 0xF77CFF, 50};
    case Style::PVP_STATION:
      return {"GENERAL_OUTPOST_HUD", 0xFFFFFF, 150};
    case Style::NONE:
      break;
  }
  return {nullptr, 0};
}

bool isOutpost(Style style) {
  return style >= Style::FACTION_OUTPOST_GREEN && style <= Style::HIVESPAWN_REFINERY;
}

void colour(TextField& text, Rgb color) {
  TextStyle style = text.style();
  style.color = color;
  text.setStyle(style);
}

}  // namespace

void ShipInfoDisplay::setName(Words words) {
  words_ = std::move(words);
  if (!plate_ || built_ != words_.style) build();
  if (plate_) fill();
}

void ShipInfoDisplay::build() {
  built_ = words_.style;
  container->clear();
  plate_ = nullptr;
  flash_ = nullptr;
  const Dress look = lookOf(built_);
  if (!look.model) return;
  plate_ = container->add(Global::models->getClip(look.model));
  plate_->y += look.lower;
  const auto green = plate_->find("green");
  if (!green) return;
  bar_ = green->width();
  flash_ = make<Quad>(bar_, green->height());
  flash_->alpha = 0;
  flash_->moveTo(green->x, green->y);
  green->parent()->add(flash_);
  if (shield_ >= 0) setShield(std::exchange(shield_, -1), most_, std::exchange(full_, 0));
  if (built_ == NPC) showStars(stars_);
}

void ShipInfoDisplay::fill() {
  const auto name = plate_->text("username");
  name->setText(words_.name);
  colour(*name, words_.admin ? 0x0FFFF0 : lookOf(built_).name);
  if (built_ == NPC) return;
  plate_->text("username2")
      ->setText(built_ == FACTION_OUTPOST_OWN ? Global::_ln("your_outpost.text")
                : words_.alliance.empty()     ? ""
                                              : "[" + words_.alliance + "]");
  if (const auto group = plate_->find("fg")) group->visible = !words_.group.empty();
  if (plate_->find("level")) setLevel(words_.level);
}

void ShipInfoDisplay::setLevel(int level) {
  words_.level = level;
  if (!plate_ || !plate_->find("level")) return;
  plate_->text("level")->setText(level > 0 ? std::to_string(level) : "");
}

void ShipInfoDisplay::setShield(int shield, int most, int full, bool critical) {
  if (full <= 0) full = most;
  const bool hit = full == full_ && shield != shield_ && shield_ >= 0;
  shield_ = shield, most_ = most, full_ = full;
  if (!flash_ || full <= 0) return;
  const auto length = [&](int points) { return bar_ * float(std::clamp(points, 0, full)) / float(full); };
  const auto fit = [&](const char* bar, int points) {
    if (const auto found = plate_->find(bar)) {
      found->visible = points > 0;
      if (points > 0) found->setWidth(length(points));
    }
  };
  fit("orange", most);
  fit("green", shield);
  flashing_.reset();
  flash_->alpha = 0;
  if (!hit) return;
  flash_->tint = critical ? 0x04BA04 : kWhite;
  flash_->setSize(std::max(1.f, length(shield)), flash_->localBounds().height);
  motion_.tween(flashing_, flash_, 0.3).from("alpha", 1).to("alpha", 0).ease(Ease::linear);
}

void ShipInfoDisplay::showStars(int count) {
  stars_ = std::clamp(count, 0, kMostStars);
  const auto stars = plate_ ? std::dynamic_pointer_cast<Container>(plate_->find("stars")) : nullptr;
  if (!stars) return;
  for (int i = 1; i <= kMostStars; ++i)
    if (const auto star = stars->child(Name("star" + std::to_string(i)))) star->visible = i <= stars_;
}

void ShipInfoDisplay::show() {
  fading_.reset();
  container->visible = true;
  container->alpha = 1;
}

void ShipInfoDisplay::hide(bool atOnce) {
  fading_.reset();
  if (atOnce)
    container->visible = false;
  else
    motion_.tween(fading_, container, 0.5).to("alpha", 0).delay(2).then([this] {
      container->visible = false;
    });
}

void ShipInfoDisplay::updatePosition(float lowerEdge) {
  container->y = isOutpost(built_) ? kUnderOutposts : std::ceil(lowerEdge);
}

}  // namespace quennary
