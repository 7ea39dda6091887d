#include "game/space/hud/shared/hud_widgets.h"

#include <algorithm>

#include "display/engine.h"
#include "display/image.h"
#include "game/assets/language/localization.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/loop.h"
#include "game/windows/arrows/pointer_arrow.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr Rgb kSecondGrade = 0xFBCA48;

void collectPieces(const DisplayObject& object, std::vector<Rect>& pieces) {
  if (!object.visible || object.alpha == 0) return;
  if (const auto* const container = dynamic_cast<const Container*>(&object)) {
    for (const DisplayObjectPtr& child : container->children()) collectPieces(*child, pieces);
  } else if (object.kind() == "image" && object.rotation == 0) {
    pieces.push_back(object.boundsIn(nullptr));
  }
}

}  // namespace

void widenForFingers(Container& control, Point align) {
  if (!Device::current().touch) return;
  const Rect art = control.localBounds();
  const Point more{std::max(0.f, kFingertipSide - art.width), std::max(0.f, kFingertipSide - art.height)};
  const auto area = make<Quad>(art.width + more.x, art.height + more.y, kWhite, 0.f);
  area->moveTo(art.x - more.x * align.x, art.y - more.y * align.y);
  control.insert(area, 0);
}

void glow(Scope& scope, const DisplayObjectPtr& control) {
  Global::engine->motion.tween(scope, control)
      .from(&DisplayObject::brightness, 3)
      .to(&DisplayObject::brightness, 1)
      .ease(Ease::linear);
}

std::vector<Rect> piecesOf(const DisplayObject& object) {
  std::vector<Rect> pieces;
  collectPieces(object, pieces);
  return pieces;
}

void keepClearOfHud(TutorialUIArrowGpu& arrow) {
  arrow.above = [] { return piecesOf(Global::gpuUI->layer(UILayer::hud)); };
}

void writeTwoLines(const ClipSprite& art, const std::string& stem, const std::string& text) {
  // The language file may hold the break as it is written, or as the character.
  const std::string lines = replaced(text, "\\n", "\n");
  const size_t end = std::min(lines.find('\n'), lines.size());
  art.text(stem + "1")->setText(lines.substr(0, end));
  art.text(stem + "2")->setText(lines.substr(std::min(end + 1, lines.size())));
}

void colourByGrade(TextField& count, int grade) { count.setColor(grade == 2 ? kSecondGrade : kWhite); }

void runCountdown(Scope& scope, double milliseconds, std::function<void(float)> show,
                  std::function<void()> done) {
  scope.reset();
  const double end = Global::server->getServerTime() + milliseconds;
  const auto step = [&scope, milliseconds, end, show = std::move(show), done = std::move(done)] {
    const double left = end - Global::server->getServerTime();
    if (left > 0) return show(float(std::min(1.0, left / milliseconds)));
    const auto finish = done;  // the reset ends this function's own life
    show(0);
    scope.reset();
    if (finish) finish();
  };
  Global::loop->add(scope, step);
  step();
}

void TutorialHint::show(Container& bar, std::string_view key, Point place) {
  if (box_) return;
  const auto box = Global::models->getClip("UI_TUTORIAL_HELP");
  box->text("label")->setText(Global::_ln(key));
  box_ = bar.add(box);
  box_->name = "hint";
  box_->touchable = false;
  box_->moveTo(place.x, place.y);
  box_->visible = false;
  reappear();
}

void TutorialHint::remove() {
  fade_.reset();
  if (box_) std::exchange(box_, nullptr)->removeFromParent();
}

void TutorialHint::setVisible(bool visible) {
  if (box_) box_->visible = visible;
}

void TutorialHint::reappear() {
  if (!box_ || std::exchange(box_->visible, true)) return;
  Global::engine->motion.tween(fade_, box_).delay(1).from("alpha", 0).to("alpha", 1);
}

}  // namespace quennary
