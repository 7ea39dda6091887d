#include "game/tutorial/talks/npc_story_talk.h"

#include <fmt/format.h>

#include <numbers>
#include <span>

#include "base/log.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/textures/texture_library.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/missions/heads/mission_heads.h"
#include "game/space/hud/status/player_status.h"
#include "game/space/travel/jump_transition.h"
#include "game/space/world/game_world.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/toolkit/click_and_touch.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr double ANIMATION_SPEED = 0.6, kBubbleSeconds = 0.35 * ANIMATION_SPEED;
constexpr double kBubbleDelay = 0.8 * ANIMATION_SPEED, kSwitchDelay = 0.35;
constexpr double kFade = 0.2;
constexpr double kLongestEmpty = 1;  // a slow line must not hold back what the speaker says
constexpr float kTilt = 15 * std::numbers::pi_v<float> / 180;
constexpr float kLoweredBubble = -180;

/// How one picture of a speaker's scene comes in. Times are yet to be multiplied by ANIMATION_SPEED.
struct Entrance {
  const char* TalkCharacter::*picture;
  const char* extra;  // the picture where the character doesn't name it
  Point from, to;
  double seconds, delay;
  float scale = 1, rotation = 0;
};

// From the back to the front.
constexpr Entrance kFactionEntrance[] = {
    {&TalkCharacter::ship, nullptr, {-125, 0}, {175, -470}, 0.5, 0.2, 1, -kTilt},
    {&TalkCharacter::ship, nullptr, {-206, -51}, {236, -358}, 0.5, 0.1},
    {&TalkCharacter::tower, nullptr, {184, 1}, {274, -312}, 0.4, 0.1},
    {&TalkCharacter::station, nullptr, {-270, -214}, {0, -461}, 0.3, 0.1},
    {&TalkCharacter::figure, nullptr, {-527, -570}, {0, -570}, 0.3, 0}};
constexpr Entrance kPirateEntrance[] = {{nullptr, "ship2_p", {-300, 0}, {29, -530}, 0.6, 0.1},
                                        {nullptr, "ship2_p", {-276, 0}, {-6, -426}, 0.5, 0.3, 0.8f},
                                        {&TalkCharacter::ship, nullptr, {-193, 0}, {257, -473}, 0.5, 0.2},
                                        {nullptr, "tower_r_p", {133, 4}, {212, -313}, 0.4, 0.2},
                                        {&TalkCharacter::tower, nullptr, {-132, -57}, {0, -395}, 0.5, 0.2},
                                        {&TalkCharacter::station, nullptr, {-340, 7}, {0, -188}, 0.4, 0.1},
                                        {&TalkCharacter::figure, nullptr, {-520, -570}, {0, -570}, 0.4, 0}};

void addPicture(Scope& scope, Container& holder, std::string_view picture) {
  // What has to be waited for comes softly.
  const bool late = !Global::textures->getCollection(picture);
  Global::textures->createAtlas(scope, picture, [&scope, &holder, late](const FramesPtr& frames) {
    const auto image = holder.add(make<Image>(frames->front()));
    if (late) Global::engine->motion.tween(scope, image, kFade).from("alpha", 0);
  });
}

}  // namespace

UINpcStoryTalk::UINpcStoryTalk()
    : UIWindow({.name = "talk",
                .closable = false,
                .layer = UILayer::highlight,
                .blackout = 0.6f,
                .fullScreen = true}) {}

void UINpcStoryTalk::startTalk(std::string_view id, Callback complete, int tapBlock) {
  if (!hasDialog(id)) {
    hide();
    logDebug("talk", "nothing to talk about");
    if (complete) complete();
    return;
  }
  play(linesOfTalk(id), std::move(complete), Taps::afterFirstBubble, "UI_TALKER_LEFT");
  clickBlock_ = tapBlock > 0;
  if (!clickBlock_) return;
  Global::engine->motion.after(whileOpen_, tapBlock / 1000.0, [this] {
    clickBlock_ = false;
    takeTaps();
  });
}

void UINpcStoryTalk::play(std::vector<TalkLine> lines, Callback complete, Taps taps,
                          std::string_view leftModel) {
  hide();
  currentTalk = std::move(lines);
  completeCallback = std::move(complete);
  taps_ = taps;
  leftDisplayType = leftModel;
  open();
}

void UINpcStoryTalk::build() {
  next_ = 0;
  clickBlock_ = bubbleShown_ = false;
  currentSideClip = nullptr;
  if (Global::world) Global::world->part<JumpTransition>().hideLabel();
  anywhere_ = make<Quad>(1.f, 1.f, kWhite, 0.f);
  anywhere_->name = "anywhere";
  ClickAndTouchGpu::add(whileOpen_, *anywhere_, ON_DOWN, [this] { tap(); });
  takeTaps();
  advanceStep();
}

void UINpcStoryTalk::place() {
  UIWindow::place();
  const Point screen = screenSize();
  anywhere_->setSize(screen.x, screen.y);
  if (currentSideClip) currentSideClip->moveTo(isRight() ? screen.x : 0, screen.y);
}

void UINpcStoryTalk::closed() {
  speaker_.reset();
  bubble_.reset();
  completeCallback = nullptr;
  currentSideClip = nullptr;
  if (UIMissionHeads* heads = UIMissionHeads::current()) heads->setVisible(true);
  if (auto* const status = Global::gpuUI->existing<UIPlayerStatus>()) status->removeHighlight();
  Global::gpuUI->revertHighlightDisplay();
}

void UINpcStoryTalk::tap() {
  if (anywhere_->parent()) advanceStep();
}

/// Until they count, the window takes them.
void UINpcStoryTalk::takeTaps() {
  const bool counts = taps_ == Taps::atOnce || (taps_ == Taps::afterFirstBubble && bubbleShown_);
  if (counts && !clickBlock_ && !anywhere_->parent()) insert(anywhere_, 0);
}

bool UINpcStoryTalk::pressed(const KeyInput& key) {
  if (taps_ == Taps::never) return UIWindow::pressed(key);
  if (key.key != Key::enter && key.key != Key::space && key.key != Key::escape) return false;
  if (key.down && !key.repeated) tap();
  return true;
}

void UINpcStoryTalk::advanceStep() {
  if (!isOpen()) return;
  if (next_ == currentTalk.size()) {
    const Callback complete = completeCallback;
    hide();
    if (complete) complete();
    return;
  }
  const TalkLine* const previous = next_ > 0 ? &line() : nullptr;
  ++next_;
  bubble_.reset();
  if (!previous || previous->position != line().position || previous->speaker != line().speaker)
    return showSpeaker();
  FrameClock& motion = Global::engine->motion;
  motion.tween(bubble_, currentSideClip->part("bubble"), kBubbleSeconds)
      .to("scale", 0)
      .to("rotation", isRight() ? -kTilt : kTilt)
      .ease(Ease::backIn);
  motion.after(bubble_, kSwitchDelay, [this] { showBubble(); });
}

void UINpcStoryTalk::showSpeaker() {
  speaker_.reset();
  if (currentSideClip) currentSideClip->removeFromParent();
  currentSideClip = add(Global::models->getClip(isRight() ? "UI_TALKER_RIGHT" : leftDisplayType));
  currentSideClip->touchable = taps_ == Taps::never;  // otherwise all touches are for `anywhere_`
  currentSideClip->part("bubble")->visible = false;
  currentSideClip->part("nametag")->visible = false;
  const TalkCharacter& character = characterOf(line().speaker);
  const auto enterOnce = [this, &character, entered = std::make_shared<bool>(false)] {
    if (!std::exchange(*entered, true)) enter(character);
  };
  Global::textures->createAtlas(speaker_, character.figure, [enterOnce](const FramesPtr&) { enterOnce(); });
  Global::engine->motion.after(speaker_, kLongestEmpty, enterOnce);
}

void UINpcStoryTalk::enter(const TalkCharacter& character) {
  FrameClock& motion = Global::engine->motion;
  const auto scene = currentSideClip->clip("char");
  scene->scaleX = isRight() ? -1 : 1;
  for (const Entrance& step :
       character.isPirate() ? std::span<const Entrance>(kPirateEntrance) : kFactionEntrance) {
    const auto picture = scene->add(make<Container>());
    addPicture(speaker_, *picture, step.picture ? character.*step.picture : step.extra);
    picture->setScale(step.scale);
    picture->rotation = step.rotation;
    picture->moveTo(step.to.x, step.to.y);
    motion.tween(speaker_, picture, step.seconds * ANIMATION_SPEED)
        .from("x", step.from.x)
        .from("y", step.from.y)
        .delay(step.delay * ANIMATION_SPEED);
  }
  const auto tag = currentSideClip->clip("nametag");
  addPicture(speaker_, *tag->clip("tagbg"), character.tag);
  fillNameTag(*tag, character);
  tag->visible = true;
  motion.tween(speaker_, tag, 0.5 * ANIMATION_SPEED)
      .from("x", isRight() ? 0 : -tag->width())
      .delay(0.3 * ANIMATION_SPEED);
  motion.after(bubble_, kBubbleDelay, [this] { showBubble(); });
}

void UINpcStoryTalk::showText() const {
  if (line().text.empty()) return;
  currentSideClip->text("bubble/label")->setText(Global::_ln(Global::basePlayer->factionKey(line().text)));
}

void UINpcStoryTalk::showBubble() {
  bubbleShown_ = true;
  takeTaps();
  showText();
  const DisplayObjectPtr bubble = currentSideClip->part("bubble");
  bubble->visible = true;
  if (line().pushDownMobile && Device::current().kind != Device::Kind::web) bubble->y = kLoweredBubble;
  Global::engine->motion.tween(bubble_, bubble, kBubbleSeconds)
      .from("scaleX", 0.215)
      .from("scaleY", 0.079)
      .from("rotation", isRight() ? -kTilt : kTilt)
      .to("scaleX", 1)
      .to("scaleY", 1)
      .to("rotation", 0)
      .ease(Ease::backOut);
}

}  // namespace quennary
