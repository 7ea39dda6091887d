#include "game/account/inside/account_window.h"

#include "controls/control.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/toolkit/click_and_touch.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr double kAppear = 0.18;
constexpr float kFrom = 0.96f, kMargin = 8, kReadable = 0.85f;

}  // namespace

AccountWindow::AccountWindow(AccountAuthentication& account, const DisplayObjectPtr& content)
    : account_(account), ui(std::dynamic_pointer_cast<ClipSprite>(content)), content_(content) {
  add(content);
  Global::engine->layout.connect(scope_, [this] { place(); });
  onFrame(scope_, [this](double seconds) { stayInSight(seconds); });
}

AccountWindow::AccountWindow(AccountAuthentication& account, std::string_view clip)
    : AccountWindow(account, DisplayObjectPtr(Global::classloader->getClip(clip))) {
  name = clip;
}

void AccountWindow::opened() {
  place();
  Stage& stage = *Global::engine->stage;
  stage.setFocus(shared_from_this());
  // On touch devices the soft keyboard waits until somebody wants to write.
  if (!Device::current().touch) stage.moveFocus(false);

  const Point middle{stage.stageWidth() / 2, stage.stageHeight() / 2};
  pivotX = middle.x, pivotY = middle.y;
  moveTo(middle.x, middle.y);
  setFadesWhole(true);
  stage.motion().tween(scope_, shared_from_this(), kAppear).from("scale", kFrom).from("alpha", 0);
}

void AccountWindow::leave() {
  touchable = false;
  Stage& stage = *Global::engine->stage;
  if (const DisplayObjectPtr focused = stage.focus(); focused && focused->isInside(*this))
    stage.setFocus(nullptr);
  scope_.reset();
}

void AccountWindow::place() {
  const Stage& stage = *Global::engine->stage;
  // The ground of a clip is the window itself, without its shadow and what hangs out.
  const DisplayObjectPtr ground = ui ? ui->find("ground") : nullptr;
  const Point size = ground ? Point{ground->width(), ground->height()} : layoutSize(*content_);
  const Point corner = ground ? Point{ground->x, ground->y} : Point{};
  // On small screens it takes what room there is, or its words get too small.
  const float room =
      std::min((stage.stageWidth() - 2 * kMargin) / size.x, (stage.stageHeight() - 2 * kMargin) / size.y);
  const float scale = std::max(Global::resizer->windowScale(), std::min(room, kReadable));
  content_->setScale(scale);
  // On whole units, or letters and lines get blurred.
  const Point at = anchor();
  content_->moveTo(std::round((stage.stageWidth() - size.x * scale) * at.x - corner.x * scale),
                   std::round((stage.stageHeight() - size.y * scale) * at.y - corner.y * scale));
  area_ = {content_->x + corner.x * scale, content_->y + corner.y * scale, size.x * scale, size.y * scale};
}

DisplayObject* AccountWindow::hit(Point local) {
  if (DisplayObject* const part = Container::hit(local)) return part;
  return visible && touchable && area_.contains(local) ? this : nullptr;
}

void AccountWindow::stayInSight(double seconds) {
  const Stage& stage = *Global::engine->stage;
  const float free = stage.stageHeight() - Global::engine->window->keyboardHeight();
  float wanted = 0;
  if (const DisplayObjectPtr written = stage.focus();
      free < stage.stageHeight() && written && written->isInside(*this) && written->kind() == "input") {
    float bottom = written->boundsIn(this).bottom();
    // With a bubble that hangs below the field.
    const float near = bottom + kMargin;
    if (ui)
      for (const DisplayObjectPtr& part : ui->children())
        if (const Rect place = part->boundsIn(this);
            part->visible && part->name.text().starts_with("error_") && place.y < near)
          bottom = std::max(bottom, place.bottom());
    wanted = std::max(0.f, bottom + kMargin - free);
  }
  const float part = float(1 - std::exp(-seconds * 14));
  y += (pivotY - wanted - y) * part;
}

bool AccountWindow::pressed(const KeyInput& key) {
  if (key.key == Key::tab || (key.key >= Key::f1 && key.key <= Key::f12)) return false;
  if ((key.key == Key::escape || key.key == Key::back) && key.down && escape) {
    const auto act = escape;
    act();
  }
  // Nothing that is pressed here steers a ship; but one that is let go may have been held for that before.
  return key.down;
}

void AccountWindow::button(const ClipSprite& clip, std::string_view path, std::function<void()> press) {
  const auto button = clip.button(path);
  button->setTabIndex(++buttons_);
  onPress(scope_, *button, std::move(press));
}

void AccountWindow::goTo(const DisplayObjectPtr& part) { Global::engine->stage->setFocus(part); }

void AccountWindow::leadOn(const std::shared_ptr<InputField>& from, const std::shared_ptr<InputField>& to) {
  from->on(scope_, "entered", [this, to](Event&) {
    // There the key of the soft keyboard says that one is done with it.
    goTo(Device::current().kind == Device::Kind::android ? shared_from_this() : to);
  });
}

void AccountWindow::sendFrom(const std::shared_ptr<InputField>& last, std::function<void()> submit) {
  last->on(scope_, "entered", [this, submit = std::move(submit)](Event&) {
    // The soft keyboard makes room for what comes of it.
    if (Device::current().touch) goTo(shared_from_this());
    submit();
  });
}

void AccountWindow::showWaiting(std::string_view animation, std::initializer_list<const char*> instead,
                                bool waiting) {
  const auto clip = ui->get<StateClip>(animation);
  clip->visible = waiting;
  if (waiting && !clip->playing()) {
    clip->play();
    stage()->motion().add(clip);
  }
  for (const char* part : instead)
    if (const DisplayObjectPtr found = ui->find(part)) found->visible = !waiting;
}

void AccountWindow::nameIn(std::string_view path, std::string_view key, std::string_view name) {
  ui->text(path)->setText(Global::_lnR(key, "%username", name));
}

}  // namespace quennary
