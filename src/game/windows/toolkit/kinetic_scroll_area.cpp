#include "game/windows/toolkit/kinetic_scroll_area.h"

#include "controls/control.h"
#include "display/engine.h"
#include "display/image.h"
#include "game/windows/toolkit/art.h"
#include "game/windows/toolkit/kinetic_motion.h"
#include "game/windows/toolkit/scroll_buttons.h"
#include "game/windows/toolkit/tweens.h"
#include "platform/device.h"

namespace quennary {
namespace {

using namespace kinetic;

constexpr double kBack = 0.2;   // the part of what is too far that comes back in a frame
constexpr double kSlowest = 1;  // units a frame; slower than this it stands
constexpr double kWheel = 80;   // units for a step of the wheel
constexpr double kRounding = 0.5;
constexpr float kColumn = 350;  // height of the buttons beside a list
constexpr Duration kNone{};

/// The bar's art: "bar" is the track, "slide" the thumb.
std::shared_ptr<ScrollBar> scrollBar(bool down) {
  const auto made = make<ScrollBar>(down);
  const auto clip =
      std::dynamic_pointer_cast<Container>(widgetClip(down ? "UI_SCROLLBAR" : "UI_SCROLLBAR_H"));
  const DisplayObjectPtr track = clip ? clip->child("bar") : nullptr;
  if (!track) return made;
  made->setThickness(down ? track->width() : track->height());
  made->setTrack(track);
  made->setThumb(clip->child("slide"));
  return made;
}

/// Controls get their size with the next frame, unless somebody needs it now.
void layOut(DisplayObject& object) {
  if (auto* control = dynamic_cast<Control*>(&object)) return control->validate();
  if (const auto* container = dynamic_cast<const Container*>(&object))
    for (const DisplayObjectPtr& child : container->children()) layOut(*child);
}

}  // namespace

KineticScrollArea::KineticScrollArea(const DisplayObjectPtr& content, const Rect& view,
                                     const Options& options)
    : KineticScrollArea(content, view, options,
                        {.endMargin = 50, .barAt = -2, .after = 500ms, .stays = kNone}) {}

KineticScrollArea::KineticScrollArea(const DisplayObjectPtr& content, const Rect& view,
                                     const Options& options, const Variant& variant)
    : variant_(variant),
      centring_(options.centring),
      content_(content),
      frame_(add(make<Container>())),
      ground_(frame_->add(make<Quad>(0.f, 0.f, 0, 0.f))),
      axes_{{options.horizontal}, {options.vertical}} {
  frame_->add(content);
  for (const bool down : {false, true}) {
    if (!options.scrollBars || !axes_[down].scrolls) continue;
    bars_[down] = add(scrollBar(down));
    bars_[down]->moved.connect(scope_, [this, down](double first) {
      put(down, -first * length(down));
      report();
    });
  }
  resize(int(view.x), int(view.y), int(view.width), int(view.height));
  content->on(scope_, "contentupdated", [this](Event&) { refresh(); });
  onTouch(scope_, [this](TouchEvent& event) { hear(event); });
  on(scope_, "wheel", [this](Event& event) {
    if (fits() || (horizontal() && axes_[1].scrolls)) return;
    slideOn(-event.data["down"].real() * kWheel, 0.12);
    event.stop();
  });
  on(scope_, "focused", [this](Event& event) {
    if (!stage()->usesKeys() || event.target == this) return;
    const bool down = !horizontal();
    const Rect part = event.target->boundsIn(content_.get());
    const float start = down ? part.y : part.x, end = down ? part.bottom() : part.right();
    slideTo(down, std::clamp(at(down), size(down) - end, std::max(-start, size(down) - end)), 0.2);
  });
  enable();
}

void KineticScrollArea::enable() {
  if (frames_.empty()) Global::loop->add(frames_, [this] { update(); });
}

void KineticScrollArea::resize(int x, int y, int width, int height) {
  view_ = {float(x), float(y), float(width), float(height)};
  ground_->moveTo(view_.x, view_.y);
  ground_->setSize(view_.width, view_.height);
  frame_->setMask(view_);
  centre();
  placeBars();
}

void KineticScrollArea::refresh(int width) {
  width_ = float(width);
  for (const bool down : {false, true}) {
    if (axes_[down].scrolls) at(down) = 0;
    axes_[down].speed = 0;
  }
  centre();
  placeBars();
  report();
}

void KineticScrollArea::reset() {
  width_ = -1;
  for (const bool down : {false, true})
    if (axes_[down].scrolls) at(down) = 0;
  placeBars();
  if (callOnUpdate) callOnUpdate(0, 0);
}

// Places.

float KineticScrollArea::length(bool down) const {
  if (down) return content_->height();
  return width_ >= 0 ? width_ : content_->width() + (horizontal() ? variant_.endMargin : 0);
}

/// Nothing to scroll.
bool KineticScrollArea::fits() const {
  for (const bool down : {false, true})
    if (axes_[down].scrolls && length(down) < size(down)) return true;
  return false;
}

void KineticScrollArea::centre() {
  layOut(*content_);
  if (!centring_) return;
  if (!horizontal())
    content_->x = view_.x;
  else if (const float free = view_.width - length(false) + variant_.endMargin; free >= 0)
    content_->x = std::trunc(free / 2);
}

void KineticScrollArea::put(bool down, double place) {
  at(down) = std::clamp(float(place), last(down), 0.f);
  placeBars();
}

void KineticScrollArea::setScrollTo(double place) {
  if (fits()) return;
  for (const bool down : {false, true})
    if (axes_[down].scrolls) put(down, place);
  report();
}

Vector2D KineticScrollArea::inside(Vector2D place) const {
  return {std::clamp(place.x, double(last(false)), 0.0), std::clamp(place.y, double(last(true)), 0.0)};
}

void KineticScrollArea::placeBars() {
  for (const bool down : {false, true}) {
    const std::shared_ptr<ScrollBar>& bar = bars_[down];
    if (!bar) continue;
    const float view = size(down), whole = length(down),
                thick = down ? layoutSize(*bar).x : layoutSize(*bar).y;
    bar->visible = whole > view;
    if (!bar->visible) continue;
    bar->show(-at(down) / whole, view / whole);
    const float beside =
        (down ? view_.width : view_.height) + variant_.barAt - (variant_.barAt < 0 ? thick : 0);
    layoutAt(*bar, down ? Rect{beside, 0, thick, view} : Rect{0, beside, view, thick});
  }
}

void KineticScrollArea::report() {
  if (!callOnUpdate) return;
  const bool down = !horizontal();
  const float place = at(down), way = length(down) - size(down);
  const bool narrow = !down && variant_.endMargin > 0 && way < 0;
  callOnUpdate(-place, narrow ? -1 : way > 0 ? -place / way : 0);
}

// Fingers.

void KineticScrollArea::hear(TouchEvent& event) {
  const Touch& touch = event.changed;
  if (touch.phase == Touch::Phase::began) {
    // A mouse has the wheel, the bar and the buttons; with both axes to go it pulls, too.
    const bool both = horizontal() && axes_[1].scrolls;
    if (event.claimed() || fits() || (touch.id == 0 && !Device::current().touch && !both)) return;
    touchID_ = touch.id;
    began_ = touch.place;
    pulls_ = false;
    // What runs is caught, not pressed.
    if (std::max(std::abs(axes_[0].speed), std::abs(axes_[1].speed)) > kCaught) take(touch);
    for (Axis& axis : axes_) axis.speed = 0;
  } else if (touch.id == touchID_ && !event.left) {
    if (touch.phase == Touch::Phase::moved && (pulls_ || !event.claimed())) return pull(touch);
    letGo();
  }
}

void KineticScrollArea::take(const Touch& touch) {
  pulls_ = true;
  began_ = touch.previous;
  for (const bool down : {false, true}) axes_[down].from = at(down);
  motion_.reset();
  movedScope_.reset();
  Global::engine->clock.after(movedScope_, variant_.after, [this] { moved_ = true; });
  moved_ = true;  // for the rows, which hear now that their touch has ended
  stage()->claim(touch.id, shared_from_this());
  moved_ = variant_.after == kNone;
}

void KineticScrollArea::pull(const Touch& touch) {
  if (!pulls_ && (touch.place - began_).length() < kSlip) return;
  if (!pulls_) take(touch);
  const Point from = fromStage(began_), before = fromStage(touch.previous), now = fromStage(touch.place);
  for (const bool down : {false, true}) {
    Axis& axis = axes_[down];
    if (!axis.scrolls) continue;
    // Beyond an end it follows half the way.
    const float wanted = axis.from + (down ? now.y - from.y : now.x - from.x);
    const float end = std::clamp(wanted, last(down), 0.f);
    at(down) = end + (wanted - end) / 2;
    axis.speed = down ? now.y - before.y : now.x - before.x;
  }
  placeBars();
  report();
}

void KineticScrollArea::letGo() {
  touchID_ = -1;
  if (!std::exchange(pulls_, false)) return;
  moving_ = true;
  movedScope_.reset();
  if (variant_.stays == kNone)
    moved_ = false;
  else
    Global::engine->clock.after(movedScope_, variant_.stays, [this] { moved_ = false; });
}

// Motion.

void KineticScrollArea::update() {
  if (touchID_ >= 0 || !moving_) return;
  const double frames = passedFrames();
  bool moves = false;
  for (const bool down : {false, true})
    if (axes_[down].scrolls && step(down, frames)) moves = true;
  placeBars();
  moving_ = moves;
  report();
}

void KineticScrollArea::childChanged() {
  moving_ = true;  // to find its place anew
  Container::childChanged();
}

/// False when it has come to rest.
bool KineticScrollArea::step(bool down, double frames) {
  float& place = at(down);
  double& speed = axes_[down].speed;
  const float own = down ? content_->height() : content_->width(), view = size(down);
  // At rest the content covers the view, with its margin behind it or with none seen; a small one has its
  // own place.
  float home = place;
  if (own < view)
    home = down || !centring_ ? 0 : std::trunc((view - own) / 2);
  else if (place > 0)
    home = 0;
  else if (place < view - own)
    home = last(down);
  if (home != place) {
    speed = (home - place) * kBack;
    place += float(wayOf(speed, 1 - kBack, frames));
    if (std::abs(home - place) >= kRounding) return true;
    place = home;
    speed = 0;
  } else if (std::abs(speed) > kSlowest) {
    place += float(glide(speed, frames));
    return true;
  }
  speed = 0;
  return false;
}

void KineticScrollArea::slideTo(bool down, double place, double seconds, Curve ease) {
  aim_ = std::clamp(place, double(last(down)), 0.0);
  slide_ = Tweens::to(motion_, shared_from_this(), {{down ? "scrollToY" : "scrollToX", aim_}}, seconds, ease);
}

/// From where the last slide would have ended, so that quick steps add up.
void KineticScrollArea::slideOn(double by, double seconds) {
  const bool down = !horizontal();
  slideTo(down, (slide_.running() ? aim_ : at(down)) + by, seconds);
}

void KineticScrollArea::page(float by) {
  Tweens::stopAllOf(shared_from_this());
  slideTo(!horizontal(), at(!horizontal()) + by);
}

bool KineticScrollArea::pressed(const KeyInput& key) {
  if (fits()) return false;
  const double whole = length(!horizontal()), view = size(!horizontal());
  const std::pair<Key, double> ways[] = {
      {Key::up, kWheel},         {Key::left, kWheel},          {Key::down, -kWheel}, {Key::right, -kWheel},
      {Key::pageUp, 0.8 * view}, {Key::pageDown, -0.8 * view}, {Key::home, whole},   {Key::end, -whole}};
  for (const auto& [which, by] : ways) {
    if (which != key.key) continue;
    if (key.down) slideOn(by, 0.2);
    return true;
  }
  return false;
}

Property KineticScrollArea::property(std::string_view named) {
  if (named == "scrollTo") return {[this] { return content_->x; }, [this](double to) { setScrollTo(to); }};
  if (named != "scrollToX" && named != "scrollToY") return Container::property(named);
  const bool down = named == "scrollToY";
  return {[this, down] { return at(down); },
          [this, down](double to) {
            if (fits()) return;
            put(down, to);
            report();
          }};
}

// What stands beside it or behind its content.

void KineticScrollArea::enableControls(Point place, float gap) {
  if (Device::current().touch) return;
  add(make<KineticScrollAreaButtons>(
      place, gap, [this](int) { scrollForward(); }, [this](int) { scrollBack(); }, horizontal()));
}

void KineticScrollArea::addFiller(int size) {
  auto* const all = dynamic_cast<Container*>(content_.get());
  if (!all) return;
  const bool down = !horizontal();
  const auto strip = make<Quad>(down ? 1.f : float(size), down ? float(size) : 1.f, 0, 0.f);
  strip->moveTo(down ? 0 : length(false), down ? length(true) : 0);
  all->add(strip);
  placeBars();
}

// The other kind.

KineticScrollArea2::KineticScrollArea2(const DisplayObjectPtr& content, const Rect& view, Options options)
    : KineticScrollArea(content, view,
                        [&] {
                          options.centring = false;
                          return options;
                        }(),
                        {.endMargin = 0, .barAt = 3, .after = kNone, .stays = 100ms}) {
  moveTo(content->x, content->y);
  content->moveTo(0, 0);
  placeBars();
}

float KineticScrollArea2::pageStep() const {
  const Stage& screen = *Global::engine->stage;
  return std::trunc(std::max(screen.stageWidth(), screen.stageHeight()) * 0.5f);
}

void KineticScrollArea2::page(float by) {
  const bool down = !horizontal();
  slideTo(down, (down ? content()->y : content()->x) + by, 0.5, Ease::linear);
}

void KineticScrollArea2::enableSideControls(float gap, int stepper, float yOffset) {
  if (Device::current().touch || side_) return;
  const auto step = [this](float way, int by) { page(way * (by < 0 ? pageStep() : float(by))); };
  side_ = make<KineticScrollAreaButtons>(
      Point{content()->width(), yOffset}, gap, [step](int by) { step(-1, by); },
      [step](int by) { step(1, by); }, false, kColumn, stepper);
  add(side_);
}

void KineticScrollArea2::removeSideControls() {
  if (!side_) return;
  side_->clear();
  side_->removeFromParent();
}

}  // namespace quennary
