#include "game/windows/toolkit/popup_parts.h"

#include "game/windows/toolkit/art.h"
#include "game/windows/toolkit/ui_utils.h"

namespace quennary {
namespace {

constexpr Rect kInside{10, 5, 25, 25};  // where the pattern begins, and how much smaller it is than the frame

}  // namespace

DefaultPopupBackground::DefaultPopupBackground()
    : backdrop_(widgetImage("default_tiled_bg")), frame_(widgetImage("default_popup_frame")) {
  backdrop_->setTiles();
  backdrop_->alpha = 0.9f;
  backdrop_->moveTo(kInside.x, kInside.y);
  frame_->setGrid({366, 40, 0, 0});
  add(backdrop_);
  add(frame_);
  fit(frame_->width(), frame_->height());
}

void DefaultPopupBackground::setWidth(float width) { fit(width, frame_->height()); }
void DefaultPopupBackground::setHeight(float height) { fit(frame_->width(), height); }

void DefaultPopupBackground::fit(float width, float height) {
  frame_->setSize(width, height);
  backdrop_->setSize(std::max(0.f, width - kInside.width), std::max(0.f, height - kInside.height));
}

DefaultPopupCloseButton::DefaultPopupCloseButton() {
  includeInLayout = false;
  y = -2;
  add(widgetImage("default_close_bg"));
  const auto button =
      add(UIUtils::buttonFactory("default_close_btn_up", "default_close_btn_down", "default_close_btn_down"));
  button->moveTo(30, -6);
  button->onTriggered(scope_, [this] { raise("triggered"); });
}

}  // namespace quennary
