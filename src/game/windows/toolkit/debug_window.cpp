#include "game/windows/toolkit/debug_window.h"

#include "base/utf8.h"
#include "display/stage.h"

namespace quennary {
namespace {

constexpr float kEdge = 8, kLine = 1.2f;  // the grip and the space beside the text; a line, of the letters
constexpr size_t kKeptCharacters = 4096, kTooMany = kKeptCharacters + 1024;  // characters
constexpr double kDoubleClick = 0.35;
constexpr Point kSmallest{60, 30};

}  // namespace

DebugWindow::DebugWindow(float width, float height, Rgb textColor, float textSize, Rgb background, Rgb border)
    : border_(add(make<Quad>(0.f, 0.f, border))),
      ground_(add(make<Quad>(0.f, 0.f, background))),
      grip_(add(make<Quad>(kEdge, kEdge, border))),
      page_(add(make<Container>())),
      text_(page_->add(
          make<TextField>(0.f, 0.f, "", TextStyle{.size = textSize, .color = textColor, .shadow = 0}))) {
  page_->touchable = false;
  page_->name = "page";
  text_->name = "text";
  page_->x = kEdge;
  moveTo(80, 50);
  visible = false;
  resize({width, height});
}

void DebugWindow::setEnabled(bool enabled) {
  enabled_ = visible = enabled;
  scope_.reset();
  stageScope_.reset();
  if (!enabled) return;
  onTouch(scope_, [this](TouchEvent& event) { hear(event); });
  onFrame(scope_, [this](double seconds) { sinceTap_ += seconds; });
  on(scope_, "wheel", [this](Event& event) {
    scroll(event.data["down"].real() * text_->style().size * kLine * 3);
    event.stop();
  });
  on(scope_, "added", [this](Event&) { listen(); });
  on(scope_, "removed", [this](Event&) {
    stageScope_.reset();
    scope_.reset();
  });
  if (onStage()) listen();
}

void DebugWindow::listen() {
  toFront();
  stage()->key.connect(stageScope_, [this](const KeyInput& key) {
    if (!key.down) return;
    if (key.shift && key.key == Key::space) {
      visible = !visible;
      toFront();
    }
    const bool up = key.key == Key::up;
    if (visible && key.control && (up || key.key == Key::down))
      scroll((up ? -1 : 1) * text_->style().size * kLine);
  });
}

void DebugWindow::toFront() {
  if (parent()) parent()->add(shared_from_this());
}

void DebugWindow::output(std::string_view text) {
  if (!enabled_) return;
  std::string all = text_->text();
  if (const size_t count = countCharacters(all); count >= kTooMany)
    all.erase(0, characterOffset(all, count - kKeptCharacters));
  text_->setText(all.append("\n").append(text));
  scroll(text_->textHeight());
}

void DebugWindow::clearAndOutput(std::string_view text) {
  clear();
  output(text);
}

void DebugWindow::scroll(float by) {
  text_->y = std::clamp(text_->y - by, std::min(0.f, size_.y - text_->textHeight()), 0.f);
}

void DebugWindow::resize(Point size) {
  size_ = {std::max(size.x, kSmallest.x), std::max(size.y, kSmallest.y)};
  border_->setSize(size_.x, size_.y);
  ground_->moveTo(1, 1);
  ground_->setSize(size_.x - 2, size_.y - 2);
  grip_->moveTo(size_.x - kEdge, size_.y - kEdge);
  text_->setSize(size_.x - 2 * kEdge, 0);
  page_->setMask(Rect{0, 0, size_.x - 2 * kEdge, size_.y});
  scroll(0);
}

void DebugWindow::hear(TouchEvent& event) {
  const Touch& touch = event.changed;
  event.taken = true;
  if (touch.phase == Touch::Phase::began && touch_ < 0) {
    touch_ = touch.id;
    const Point at = fromStage(touch.place);
    resizes_ = at.x > size_.x - kEdge && at.y > size_.y - kEdge;
    if (std::exchange(sinceTap_, 0) < kDoubleClick) visible = false;
  } else if (touch.id == touch_ && touch.phase == Touch::Phase::moved) {
    const Point by = parent()->fromStage(touch.place) - parent()->fromStage(touch.previous);
    if (resizes_)
      resize(size_ + by);
    else
      moveTo(x + by.x, y + by.y);
  } else if (touch.id == touch_ && touch.phase == Touch::Phase::ended) {
    touch_ = -1;
  }
}

}  // namespace quennary
