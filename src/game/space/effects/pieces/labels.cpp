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

namespace quennary {
namespace {

/// How a label rises and fades. It ends when it has faded.
struct Rise {
  double height, seconds;
  double fadesAt, fadeSeconds = 0.5;
  bool follows = true;  ///< its target; otherwise it starts at the targeter and stays behind
};
constexpr float kOutline = 1.5f;
constexpr Rise kBoosterRise{200, 4, 2, 2, false}, kCargoRise{160, 2, 1.3, 0.5, false};
constexpr Rise kShareRise{160, 2, 1.3}, kDominationRise{160, 3, 2.5}, kBubbleRise{0, 1, 2, 2};

/// Whatever `display` holds, rising over an entity.
class RisingLabel : public GroupEffect {
 public:
  RisingLabel(ActionEffect& owner, const Rise& rise)
      : GroupEffect(owner, EffectLayer::labels), rise_(rise), origin_(owner.startPosition()) {
    hasImpact = false;
  }

  bool endsWithTarget = false;

 protected:
  void step() override {
    if (faded() >= 1 || (endsWithTarget && !owner.target.get())) return impact();
    if (rise_.follows) origin_ = owner.target.position();
    moveTo(origin_ + offset_ + Vector2D{0, -rise_.height * partOf(0, rise_.seconds)});
    display->alpha = float(1 - faded());
  }
  double faded() const { return Ease::quadOut(partOf(rise_.fadesAt, rise_.fadeSeconds)); }
  Vector2D offset_;

 private:
  const Rise rise_;
  Vector2D origin_;
};

struct CombatTextLook {
  Rgb color;
  float size;
  double seconds;
  double startScale = 1.5;
  bool capitals = false;
  int spread = 0;  ///< to both sides, by chance
};
/// Of the screen's width, so that the longest notice keeps clear of the HUD at both sides.
constexpr float kWidestText = 0.63f;
/// What the own ship takes matters more than what others take.
constexpr float kDamageOfOthers = 0.7f;
/// By DText::Type, from the first.
constexpr CombatTextLook kCombatTexts[] = {
    {.color = theme::kFaction1, .size = 40, .seconds = 1, .spread = 40},
    {.color = theme::kFaction2, .size = 40, .seconds = 1.5},
    {.color = kWhite, .size = 26, .seconds = 2, .capitals = true},
    {.color = 0xFFFF00, .size = 46, .seconds = 1.5, .startScale = 2},
    {.color = 0xFFFF00, .size = 46, .seconds = 1.5},
    {.color = kWhite, .size = 30, .seconds = 2, .capitals = true},
};

/// A number or a notice. It pops up large, settles, and swells again while it fades.
class CombatText : public RisingLabel {
 public:
  CombatText(ActionEffect& owner, const CombatTextLook& look, std::string_view text, float scale)
      : RisingLabel(owner, {160, look.seconds, look.seconds - 0.5}),
        startScale_(look.startScale),
        scale_(scale) {
    offset_.x = Utils::rand(-look.spread, look.spread);
    TextStyle style = worldTextStyle(look.size, look.color);
    style.capitals = look.capitals;
    style.align = Align::centre;
    style.shrink = true;
    // Outlined, to be read on hulls and explosions of any colour.
    TextStyle edge = style;
    edge.color = 0;
    for (const float side : {-kOutline, kOutline}) addText(*edges_, text, edge, side);
    addText(group, text, style, 0);
  }

 private:
  void addText(Container& to, std::string_view text, const TextStyle& style, float x) {
    const Camera& camera = Global::world->camera;
    const float widest = kWidestText * camera.screen().x / camera.zoomScale();
    const auto field = to.add(make<TextField>(widest, 0.f, text, style));
    field->centrePivot();
    field->moveTo(x, 0);
  }
  void step() override {
    display->setScale(scale_ * float(std::lerp(startScale_, 1.0, partOf(0, 0.3)) + 0.5 * faded()));
    edges_->alpha = float(1 - std::min(1.0, 2 * faded()));  // they would darken the fading text
    RisingLabel::step();
  }
  const std::shared_ptr<Container> edges_ = group.add(make<Container>());
  const double startScale_;
  const float scale_;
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
  appendText(row, amount < 0 ? " " + std::to_string(amount) : gainText(amount - bonus), 36);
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
