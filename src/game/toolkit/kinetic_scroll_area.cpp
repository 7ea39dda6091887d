#include "game/toolkit/kinetic_scroll_area.h"

#include "display/text.h"
#include "game/toolkit/click_and_touch.h"
#include "game/toolkit/services.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kEndMargin = 50, kBeside = 3, kColumn = 350;
constexpr double kPage = 0.5;  // seconds

ScrollBox::Ways waysOf(const KineticScrollArea::Options& options) {
  return options.horizontal && options.vertical ? ScrollBox::Ways::both
         : options.horizontal                   ? ScrollBox::Ways::across
                                                : ScrollBox::Ways::down;
}

/// The bar's art: "bar" is the track, "slide" the thumb.
void dress(ScrollBar& bar, std::string_view art) {
  const auto clip = std::dynamic_pointer_cast<Container>(ToolkitServices::get().clip(art));
  if (!clip) return;
  if (const DisplayObjectPtr track = clip->child("bar")) bar.setTrack(track);
  if (const DisplayObjectPtr thumb = clip->child("slide")) bar.setThumb(thumb);
}

}  // namespace

KineticScrollAreaButtons::KineticScrollAreaButtons(Point place, float gap, Step next, Step back,
                                                   bool horizontal, float columnHeight, int stepper) {
  const ToolkitServices& services = ToolkitServices::get();
  const char* const art =
      horizontal ? "UI_STATION_HORIZONTALSCROLLBUTTONS" : "UI_STATION_VERTICALSCROLLBUTTONS";
  const auto buttons = std::dynamic_pointer_cast<Container>(services.clip(art));
  if (!buttons) return;
  add(buttons);
  back_ = buttons->child("back");
  next_ = buttons->child("next");
  if (!back_ || !next_) return;
  const std::pair<const char*, DisplayObjectPtr> labels[] = {{"BACK", back_}, {"NEXT", next_}};
  for (const auto& [word, button] : labels) {
    const auto* parts = dynamic_cast<const Container*>(button.get());
    const auto label = parts ? parts->child<TextField>("label") : nullptr;
    if (!label) continue;
    label->setText(services.text("UI_STATION_WEAPONSELECT_BUY." + std::string(word) + ".text"));
    ClickAndTouch::disable(*label);
  }
  if (horizontal) {
    next_->x = back_->width() + gap;
    moveTo(place.x - back_->width(), place.y);
  } else {
    next_->y = columnHeight - back_->height();
    moveTo(place.x, place.y);
  }
  const auto step = [&](const DisplayObjectPtr& button, Step call) {
    ClickAndTouch::enable(scope_, *button, ON_PRESSED,
                          [call = std::move(call), stepper](TouchEvent&) { call(stepper); });
  };
  step(next_, std::move(next));
  step(back_, std::move(back));
}

void KineticScrollAreaButtons::clear() { scope_.reset(); }

KineticScrollArea::KineticScrollArea(const DisplayObjectPtr& content, const Rect& view,
                                     const Options& options)
    : ScrollBox(waysOf(options)), options_(options) {
  setContent(content);
  setCentred(options.horizontal && options.centring);
  setBars(options.scrollBars ? Bars::floating : Bars::none);
  if (options.scrollBars) {
    dress(bar(true), "UI_SCROLLBAR");
    dress(bar(false), "UI_SCROLLBAR_H");
  }
  resize(int(view.x), int(view.y), int(view.width), int(view.height));
  content->on(scope_, "contentupdated", [this](Event&) { refresh(); });
  onScrolled(scope_, [this] { report(); });
}

void KineticScrollArea::report() {
  if (!callOnUpdate) return;
  const Point now = position(), most = mostPosition();
  const auto part = [](float place, float last) { return last > 0 ? double(place / last) : 0; };
  if (!options_.vertical && content()->width() + endMargin() < ownWidth())
    callOnUpdate(now.x, -1);
  else if (!options_.vertical)
    callOnUpdate(now.x, part(now.x, most.x));
  else
    callOnUpdate(now.y, part(now.y, most.y));
}

void KineticScrollArea::setScrollTo(double place) { ScrollBox::scrollTo({float(-place), float(-place)}); }

float KineticScrollArea::pageStep() const { return 0.8f * (options_.horizontal ? ownWidth() : ownHeight()); }
float KineticScrollArea::endMargin() const { return kEndMargin; }

void KineticScrollArea::page(float by) {
  const Point now = position(), most = mostPosition();
  const auto to = [by](float from, float last) { return std::clamp(from + by, 0.f, last); };
  ScrollBox::scrollTo(options_.horizontal ? Point{to(now.x, most.x), now.y} : Point{now.x, to(now.y, most.y)},
                      kPage);
}

Point KineticScrollArea::contentSize(Point view) {
  Point size = ScrollBox::contentSize(view);
  if (!options_.horizontal) return {size.x, size.y + filler_};
  if (width_ >= 0) size.x = width_;
  return {size.x <= view.x ? size.x : size.x + (width_ >= 0 ? 0 : endMargin()) + filler_, size.y};
}

void KineticScrollArea::refresh(int width) {
  width_ = float(width);
  invalidate();
  ScrollBox::scrollTo({});
}

void KineticScrollArea::resize(int x, int y, int width, int height) {
  pivotX = float(-x);
  pivotY = float(-y);
  setSize(float(width), float(height));
}

void KineticScrollArea::enableControls(Point place, float gap) {
  if (Device::current().touch) return;
  add(make<KineticScrollAreaButtons>(
      place, gap, [this](int) { scrollForward(); }, [this](int) { scrollBack(); }, options_.horizontal));
}

void KineticScrollArea::addFiller(int size) {
  filler_ += float(size);
  invalidate();
}

Vector2D KineticScrollArea::inside(Vector2D place) const {
  const Point most = mostPosition();
  return {std::clamp(place.x, -double(most.x), 0.0), std::clamp(place.y, -double(most.y), 0.0)};
}

Property KineticScrollArea::property(std::string_view named) {
  const auto set = [this](double place) { setScrollTo(place); };
  if (named == "scrollTo") return {[this] { return double(scrollTo()); }, set};
  if (named == "scrollToY") return {[this] { return double(scrollToY()); }, set};
  return ScrollBox::property(named);
}

KineticScrollArea2::KineticScrollArea2(const DisplayObjectPtr& content, const Rect& view, Options options)
    : KineticScrollArea(content, view, [&] {
        options.centring = false;
        return options;
      }()) {
  moveTo(content->x, content->y);
  if (options.scrollBars) setBarPlace(bar(true).width(), bar(true).width() + kBeside);
}

float KineticScrollArea2::pageStep() const { return std::trunc(ToolkitServices::get().layoutWidth() * 0.5f); }

void KineticScrollArea2::enableSideControls(float gap, int stepper, float yOffset) {
  if (Device::current().touch || side_) return;
  const auto step = [this](float way, int by) { page(way * (by < 0 ? pageStep() : float(by))); };
  side_ = make<KineticScrollAreaButtons>(
      Point{content()->width(), yOffset}, gap, [step](int by) { step(1, by); },
      [step](int by) { step(-1, by); }, false, kColumn, stepper);
  add(side_);
}

void KineticScrollArea2::removeSideControls() {
  if (!side_) return;
  side_->clear();
  side_->removeFromParent();
}

}  // namespace quennary
