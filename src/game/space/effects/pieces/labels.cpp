#include <optional>
#include <span>

#include "base/words.h"
#include "display/ease.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/space/effects/combat_text_manager.h"
#include "game/space/effects/pieces/builders.h"
#include "game/space/effects/pieces/effect_gpu.h"
#include "game/space/effects/pieces/world_text.h"
#include "game/space/world/game_world.h"
#include "game/windows/layout/hud_room.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

/// How a label rises and fades. It ends when it has faded.
struct Rise {
  double height, seconds;
  double fadesAt, fadeSeconds = 0.5;
  bool follows = true;  ///< its target; otherwise it starts at the targeter and stays behind
};
constexpr float kOutline = 1.5f, kGroundAlpha = 0.6f;
constexpr Point kGroundMargin{14, 3};
constexpr float kNarrow = 120;  // two such labels fit side by side over a ship
constexpr Rise kBoosterRise{200, 4, 2, 2, false}, kCargoRise{160, 2, 1.3, 0.5, false};
constexpr Rise kShareRise{160, 2, 1.3}, kDominationRise{160, 3, 2.5}, kBubbleRise{0, 1, 2, 2};

/// Whatever `display` holds, rising over an entity.
class RisingLabel : public GroupEffect {
 public:
  RisingLabel(ActionEffect& owner, const Rise& rise)
      : GroupEffect(owner, EffectLayer::labels),
        rise_(rise),
        origin_(owner.startPosition()),
        fadesAt_(rise.fadesAt) {
    hasImpact = false;
  }

  bool endsWithTarget = false;

 protected:
  /// What comes faster than it rises begins beside or below whatever is in its way.
  void start() override {
    step();
    if (rise_.height == 0) return;
    const Container& layer = *display->parent();
    const Rect own = display->boundsIn(&layer);
    constexpr int kRows = 4, kColumns[] = {0, 1, -1, 2, -2};
    for (int row = 0; row < kRows; ++row)
      for (const int column : std::span(kColumns).first(own.width < kNarrow ? std::size(kColumns) : 1)) {
        offset_ = {double(column * own.width), double(row * own.height)};
        const Rect place{own.x + float(offset_.x), own.y + float(offset_.y), own.width, own.height};
        if (isFree(place, layer)) return;
      }
  }
  void step() override {
    if (faded() >= 1 || (endsWithTarget && !owner.target.get())) return impact();
    if (rise_.follows) origin_ = owner.target.position();
    moveTo(origin_ + offset_ + Vector2D{0, -rise_.height * partOf(0, rise_.seconds)});
    display->alpha = float(1 - faded());
  }
  double faded() const { return Ease::quadOut(partOf(fadesAt_, rise_.fadeSeconds)); }
  /// Now, but not before that age.
  void fadeEarly(double soonest) { fadesAt_ = std::min(fadesAt_, std::max(age(), soonest)); }

 private:
  bool isFree(const Rect& place, const Container& layer) const {
    return std::ranges::none_of(layer.children(), [&](const DisplayObjectPtr& other) {
      return other != display && other->visible && !place.common(other->boundsIn(&layer)).empty();
    });
  }
  const Rise rise_;
  Vector2D origin_, offset_;
  double fadesAt_;
};

struct CombatTextLook {
  Rgb color;
  float size;
  double seconds;
  double startScale = 1.5;
  bool capitals = false;
};
constexpr float kLeastWords = 20;                         // of the letters, on the HUD's scale
constexpr double kReadNotice = 1;                         // seconds
constexpr float kWidestWords = 560, kWidestShare = 0.5f;  // of a line, and of the screen's width
/// What the own ship takes matters more than what others take.
constexpr float kDamageOfOthers = 0.7f;
/// By DText::Type, from the first.
constexpr CombatTextLook kCombatTexts[] = {
    {.color = theme::kFaction1, .size = 40, .seconds = 1},
    {.color = theme::kFaction2, .size = 40, .seconds = 1.5},
    {.color = kWhite, .size = 26, .seconds = 2, .capitals = true},
    {.color = 0xFFFF00, .size = 46, .seconds = 1.5, .startScale = 2},
    {.color = 0xFFFF00, .size = 46, .seconds = 1.5},
    {.color = kWhite, .size = 30, .seconds = 2, .capitals = true},
};

/// How many notices have risen over an entity.
struct NoticesSoFar {
  int count = 0;
};

/// A number or a notice. It pops up large, settles, and swells again while it fades. Of the notices over one
/// entity the newest counts, and those before it go as soon as they have been read.
class CombatText : public RisingLabel {
 public:
  CombatText(ActionEffect& owner, const CombatTextLook& look, std::string_view text, float scale)
      : RisingLabel(owner, {160, look.seconds, look.seconds - 0.5}),
        startScale_(look.startScale),
        scale_(scale),
        least_(look.capitals ? kLeastWords / look.size : 0) {
    TextStyle style = worldTextStyle(look.size, look.color);
    if (look.capitals) {  // words, which a bright hull would hide
      style.capitals = style.wrap = true;
      style.align = Align::centre;
      size_ = measureText(text, style, kWidestWords) + Point{1, 0};
      const Point around = size_ + kGroundMargin * 2;
      const auto ground = edges_->add(make<Quad>(around.x, around.y, theme::kGround));
      ground->centrePivot();
      ground->alpha = kGroundAlpha;
    }
    // Outlined, to be read on hulls and explosions of any colour.
    TextStyle edge = style;
    edge.color = 0;
    for (const float side : {-kOutline, kOutline}) addText(*edges_, text, edge, side);
    addText(group, text, style, 0);
  }

 private:
  void addText(Container& to, std::string_view text, const TextStyle& style, float x) {
    const auto field = to.add(make<TextField>(size_.x, size_.y, text, style));
    field->centrePivot();
    field->moveTo(x, 0);
  }
  /// The HUD would cover the words, so they stay below what stands over the ship.
  void start() override {
    int* const notices = noticesSoFar();
    if (notices) turn_ = ++*notices;
    RisingLabel::start();
  }
  void step() override {
    float scale = scale_;
    if (size_.x > 0) {
      if (const int* const notices = noticesSoFar(); notices && *notices != turn_) fadeEarly(kReadNotice);
      // Words stay large enough to be read while the view reaches far, and on the screen while it is near.
      const double zoom = Global::world->camera.zoomScale();
      const double least = least_ * Global::resizer->globalScale() / zoom;
      const double most = kWidestShare * Global::engine->stage->stageWidth() / zoom / size_.x;
      scale = float(std::min(std::max<double>(scale_, least), most));
    }
    display->setScale(scale * float(std::lerp(startScale_, 1.0, partOf(0, 0.3)) + 0.5 * faded()));
    edges_->alpha = float(1 - std::min(1.0, 2 * faded()));  // they would darken the fading text
    RisingLabel::step();
  }
  /// None for numbers, and when the target has gone.
  int* noticesSoFar() const {
    const Entity* const target = size_.x > 0 ? owner.target.get() : nullptr;
    return target ? &target->display().getLayerContainer()->companion<NoticesSoFar>().count : nullptr;
  }
  const std::shared_ptr<Container> edges_ = group.add(make<Container>());
  const double startScale_;
  const float scale_, least_;
  Point size_;    ///< of words; numbers take what they need
  int turn_ = 0;  ///< among the notices over its target
};

std::string plus(const Value& amount) { return gainText(amount.real()); }

/// Items without a picture of their own show none.
void addItemPicture(Container& row, std::string_view itemName) {
  const std::string model = "big_" + lowerCase(itemName);
  if (Global::models->has(model)) row.add(Global::models->getDisplay(model))->centrePivot();
}

}  // namespace

void buildBooster(ActionEffect& effect, const BoosterLook& look) {
  if (targetIsConcealed(effect)) return showNothing(effect);
  RisingLabel& label = effect.add<RisingLabel>(kBoosterRise);
  Global::textures->createAtlas(label.scope, look.icon, [&label](const FramesPtr& frames) {
    label.group.add(make<Image>(frames->front()))->centrePivot();
  });
  if (look.sound) playSpawnSound(effect, look.sound);
}

void buildCombatText(ActionEffect& effect) {
  const Value& alert = effect.action->target["alert"];
  const int type = alert["type"].number();
  if (type == DText::NOTIFICATION_ADD_CARGO) {
    Container& row = effect.add<RisingLabel>(kCargoRise).group;
    addItemPicture(row, alert["image"].view());
    appendText(row, alert["value"].text(), 30);
    return;
  }
  const auto place = size_t(type - DText::DAMAGE);
  if (place >= std::size(kCombatTexts)) return;
  const Entity* const target = effect.target.get();
  const bool ofOthers =
      (type == DText::DAMAGE || type == DText::CRITICAL_DAMAGE) && target && !target->isPlayer();
  effect.add<CombatText>(kCombatTexts[place], alert["value"].text(), ofOthers ? kDamageOfOthers : 1.f);
}

void buildCargoText(ActionEffect& effect) {
  const Value& entry = effect.action->target["loadlist"].at(0);
  if (!entry.isObject()) return;
  Container& row = effect.add<RisingLabel>(kCargoRise).group;
  addItemPicture(row, entry["name"].view());
  const int amount = entry["amount"].number();
  const bool hasBonus =
      amount >= 0 && Global::basePlayer->part<RentController>().isActive(Rentables::PRODUCTION_HERO);
  const int bonus = hasBonus ? int(std::ceil(amount * 0.33)) : 0;
  appendText(row, gainText(amount - bonus), 36);
  if (hasBonus) appendText(row, plus(bonus), 30, Rentables::PREMIUM_COLOR);
}

void buildTalkBubble(ActionEffect& effect) {
  RisingLabel& bubble = effect.add<RisingLabel>(kBubbleRise);
  bubble.endsWithTarget = true;
  const auto form = bubble.group.add(Global::models->getClip("FX_TALKBUBBLE"));
  form->text("message")->setText(effect.action->targeter["message"].text());
}

void buildGroupShare(ActionEffect& effect) {
  constexpr const char* kIcons[] = {"ICON_ziduvivari", "ICON_xp", "ICON_dp"};
  const Value& values = effect.action->target;
  Container& row = effect.add<RisingLabel>(kShareRise).group;
  const auto name = appendText(row, values["nick"].text(), 20, 0x6694B6);
  name->x = -20 - name->textWidth();
  if (const size_t type = size_t(values["type"].number() - 1); type < std::size(kIcons))
    row.add(Global::models->getDisplay(kIcons[type]))->setScale(0.7f);
  appendText(row, plus(values["amount"]), 21, 0xCCFFCC);
}

void buildGroupFullShare(ActionEffect& effect) {
  const Value& values = effect.action->target;
  const bool withDP = Value(effect.row.id).number() == EffectId::groupFullShareWithDP;
  const auto form = Global::models->getClip(withDP ? "UI_GROUPREWARD2" : "UI_GROUPREWARD");
  form->text("nickname")->setText(values["nick"].text());
  for (const char* amount : {"xpamount", "creditsamount"})
    form->text(amount)->setText(plus(values[amount].number()));
  if (withDP) form->text("dpamount")->setText(plus(values["dpamount"].number()));
  effect.add<RisingLabel>(kShareRise).group.add(form);
}

void buildDominationReward(ActionEffect& effect) {
  const Value& values = effect.action->target;
  const auto form = Global::models->getClip("UI_DPREWARD");
  if (const int type = values["type"].number(); type == 2 || type == 3)
    form->text("typelabel")
        ->setText(Global::_ln(type == 2 ? "space.dp_reward_outpost.text" : "space.dp_reward_sector.text"));
  form->text("amount")->setText(plus(values["amount"]));
  effect.add<RisingLabel>(kDominationRise).group.add(form);
}

}  // namespace quennary
