#include "game/windows/window_frame.h"

#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"

namespace quennary {
namespace {

constexpr float kTitleBar = 50;

}  // namespace

UIWindowFrame::UIWindowFrame(Point contentSize, std::string_view title, bool closer, bool hivespawnTheme)
    : art_(add(Global::models->getClip("UI_WINDOW_TITLE_GPU2"))),
      closer_(add(art_->button("closebtn"))),
      hivespawn_(hivespawnTheme),
      content_(contentSize) {
  name = "frame";
  closer_->visible = closer;
  const DisplayObjectPtr ground = art_->part("ground");
  drawn_ = {ground->width(), ground->height()};
  art_->moveTo(0, 0);
  setTitle(title);
}

Rect UIWindowFrame::area() const {
  const float top = kTop + (art_->text("title")->text().empty() ? 0 : kTitleBar);
  return {-kSide, -top, content_.x + 2 * kSide, content_.y + top + kTop};
}

void UIWindowFrame::fit(Point contentSize) {
  if (std::exchange(content_, contentSize) != contentSize) layOut();
}

void UIWindowFrame::setTitle(std::string_view title) {
  art_->text("title")->setText(title);
  art_->part("titled")->visible = !hivespawn_ && !title.empty();
  art_->part("plain")->visible = !hivespawn_ && title.empty();
  art_->part("hive")->visible = hivespawn_;
  layOut();
}

void UIWindowFrame::showTitleBar() {
  art_->part("titled")->visible = !hivespawn_;
  art_->part("plain")->visible = false;
}

void UIWindowFrame::layOut() {
  // Every part grows or moves by as much as the frame does, so the recipe alone knows margins and shadows.
  const Rect outer = area();
  const Point more = Point{outer.width, outer.height} - drawn_;
  drawn_ = {outer.width, outer.height};
  for (const char* look : {"titled", "plain", "hive"}) {
    const auto image = art_->image(look);
    image->setSize(image->width() + more.x, image->height() + more.y);
  }
  const DisplayObjectPtr ground = art_->part("ground"), title = art_->part("title");
  ground->setWidth(outer.width);
  ground->setHeight(outer.height);
  title->setWidth(title->width() + more.x);
  closer_->moveTo(closer_->x + more.x + outer.x - art_->x, closer_->y + outer.y - art_->y);
  art_->moveTo(outer.x, outer.y);
}

}  // namespace quennary
