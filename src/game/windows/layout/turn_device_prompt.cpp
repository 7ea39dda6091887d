#include "game/windows/layout/turn_device_prompt.h"

#include <numbers>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kTabletWidth = 600;  // an upright screen this wide has room for the windows
constexpr const char* kText = "turn_device.text";

}  // namespace

TurnDevicePrompt::TurnDevicePrompt(Engine& engine) : engine_(engine), cover_(make<Container>()) {
  cover_->name = "turn_device";
  engine.stage->resized.connect(scope_, [this] { update(); });
  update();
}

TurnDevicePrompt::~TurnDevicePrompt() { cover_->removeFromParent(); }

void TurnDevicePrompt::update() {
  const float width = engine_.stage->stageWidth(), height = engine_.stage->stageHeight();
  shown_.reset();
  cover_->clear();
  if (!Device::current().touch || width >= height || width >= kTabletWidth) return cover_->removeFromParent();

  // Drawn from shapes, since it is needed before any content has loaded.
  engine_.stage->add(cover_);
  cover_->add(make<Quad>(width, height, theme::kGround));
  const auto phone = cover_->add(make<Shape>());
  phone->noFill().outline(4, theme::kAccent).rect({-32, -58, 64, 116});
  phone->rect({-10, 44, 20, 1});
  phone->moveTo(width / 2, height / 2 - 60);
  engine_.motion.tween(shown_, phone, 0.9)
      .to("rotation", -std::numbers::pi / 2)
      .ease(Ease::cubicInOut)
      .delay(0.4)
      .repeat(0, 1.2);
  const auto label =
      cover_->add(theme::label("", theme::heading(24, theme::kText, Align::centre), width * 0.8f));
  label->moveTo(width * 0.1f, height / 2 + 30);
  cover_->onFrame(shown_, [label](double) {
    if (Global::_lnCheck(kText)) label->setText(Global::_ln(kText));
  });
}

}  // namespace quennary
