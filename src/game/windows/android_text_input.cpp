#include "game/windows/android_text_input.h"

#include "base/utf8.h"
#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/ui_element.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kMirrorTop = 10, kCursorGap = 5;

}  // namespace

void AndroidTextInput::attach(InputField& field, std::string heading, bool password) {
  if (Device::current().kind != Device::Kind::android) return;
  AndroidTextInput& self = field.companion<AndroidTextInput>();
  self.heading_ = std::move(heading);
  self.password_ = password;
  field.on(self.scope_, "focusIn", [&self, &field](Event&) {
    Global::engine->layout.connect(self.focused_, [&self, &field] { self.follow(field); });
  });
  field.on(self.scope_, "focusOut", [&self](Event&) {
    self.focused_.reset();
    self.hide();
  });
}

AndroidTextInput::~AndroidTextInput() { hide(); }

void AndroidTextInput::follow(const InputField& field) {
  if (!field.onStage() || Global::engine->window->keyboardHeight() <= 0) return hide();
  if (!overlay_) show();
  setText(password_ ? std::string(countCharacters(field.text()), '*') : field.text());
}

void AndroidTextInput::show() {
  Stage& stage = *Global::engine->stage;
  overlay_ = stage.overlay()->add(make<Container>());
  overlay_->name = "android-input";
  overlay_->touchable = false;
  overlay_->add(make<Quad>(stage.stageWidth(), stage.stageHeight(), theme::kGround, 0.6f));
  art_ = overlay_->add(Global::classloader->getClip("AndroidInputOverlay"));
  art_->setScale(Global::resizer->globalScale());
  art_->moveTo((stage.stageWidth() - art_->width()) / 2, kMirrorTop);
  art_->text("header")->setText(textOf(heading_));
  cursor_ = art_->clip("box")->add(make<Quad>(3.f, 30.f, theme::kAccent));
}

void AndroidTextInput::hide() {
  if (overlay_) std::exchange(overlay_, nullptr)->removeFromParent();
}

void AndroidTextInput::setText(const std::string& text) {
  const auto mirror = art_->text("box/tf");
  mirror->setText(text);
  const Rect room = mirror->localBounds();
  const float end =
      text.empty() ? room.width / 2 : mirror->characterBounds(countCharacters(text) - 1).right() + kCursorGap;
  cursor_->moveTo(mirror->x + end, mirror->y + (room.height - cursor_->height()) / 2);
}

}  // namespace quennary
