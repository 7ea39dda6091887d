#include "game/windows/arrows/samples.h"

#include "controls/press.h"
#include "controls/theme.h"
#include "display/engine.h"
#include "game/core/dispatcher.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/windows/arrows/arrow_sprite.h"
#include "game/windows/arrows/pointer_arrow.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

using Arrow = TutorialUIArrowGpu;
constexpr const char* kKey = "tutorialarrow.mission_help.text";

/// A button in the middle of the screen with arrows on it. Pressing it ends the sample, and so does the next
/// window.
class ArrowSample final : public Container {
 public:
  explicit ArrowSample(bool highlighted) : button_(theme::button(Global::_ln("continue_button.text"))) {
    name = "arrow_sample";
    button_->name = "arrow_target";
    onPress(scope_, *button_, [this] { removeFromParent(); });
    Global::dispatcher->addEventListener(scope_, InterfaceEvent::ELEMENT_ADDED,
                                         [this] { removeFromParent(); });
    add(button_);
    const Stage& stage = *Global::engine->stage;
    const int width = int(button_->width()), height = int(button_->height());
    const int x = (int(stage.stageWidth()) - width) / 2, y = (int(stage.stageHeight()) - height) / 2;
    button_->moveTo(float(x), float(y));
    if (highlighted) {
      arrows_[0].show(kKey, x + width, y, button_, Arrow::RIGHT_DOWN);
      return;
    }
    arrows_[0].show("tutorialarrow.usekeystofollowarrow.text", x + width / 2, 60, nullptr, Arrow::NONE);
    arrows_[1].show(kKey, x, y + height / 2, nullptr, Arrow::LEFT);
    arrows_[2].show(kKey, x + width, y + height / 2, nullptr, Arrow::RIGHT);
    arrows_[3].showArrow(kKey, *this, button_, 0, 0, Arrow::DEFAULT, true);
    arrows_[4].showArrow(kKey, *this, button_, width, 0, Arrow::RIGHT_DOWN, true);
    arrows_[5].showInDisplay(kKey, *this, x, y + height, Arrow::LEFT_UP, true);
    arrows_[6].showInDisplay(kKey, *this, x + width, y + height, Arrow::RIGHT_UP, true);
  }

 private:
  const std::shared_ptr<Button> button_;
  Arrow arrows_[7];
  Scope scope_;
};

int countArrows(const DisplayObject& object) {
  if (dynamic_cast<const TutotialArrow*>(&object)) return 1;
  int count = 0;
  if (const auto* container = dynamic_cast<const Container*>(&object))
    for (const DisplayObjectPtr& child : container->children()) count += countArrows(*child);
  return count;
}

void open(bool highlighted) { Global::gpuUI->layer(UILayer::hud).add(make<ArrowSample>(highlighted)); }

}  // namespace

void addArrowSamples(Features& features) {
  features.add(ConsoleValue{"arrows", [] { return Value(countArrows(*Global::engine->stage)); }});
  features.add(Sample{"arrows.directions", [] { open(false); }});
  features.add(Sample{"arrows.highlight", [] { open(true); }});
}

}  // namespace quennary
