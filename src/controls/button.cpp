#include "controls/button.h"

#include "platform/window.h"

namespace quennary {

Pressable::Pressable(DisplayObject& object, std::function<void(Press)> changed, std::function<void()> tapped)
    : object_(object), changed_(std::move(changed)), tapped_(std::move(tapped)) {
  object.onTouch(scope_, [this](TouchEvent& event) { hear(event); });
}

void Pressable::reset() {
  touch_ = -1;
  become(Press::up);
}

void Pressable::hear(TouchEvent& event) {
  const Touch& touch = event.changed;
  if (touch_ >= 0 && touch.id != touch_) return;  // a second finger does not matter
  const bool inside = object_.covers(object_.fromStage(touch.place));
  switch (touch.phase) {
    case Touch::Phase::hover:
      become(event.left ? Press::up : Press::hover);
      break;
    case Touch::Phase::began:
      touch_ = touch.id;
      become(Press::down);
      break;
    case Touch::Phase::moved:
      become(inside ? Press::down : Press::up);
      break;
    case Touch::Phase::ended: {
      if (touch_ < 0) return become(Press::up);
      touch_ = -1;
      // Whoever is tapped may be gone when it returns.
      const DisplayObjectPtr alive = object_.shared_from_this();
      const bool tapped = event.tapped() && state_ == Press::down;
      become(Press::up);
      if (tapped) tapped_();
      break;
    }
    default:
      break;
  }
}

void Pressable::become(Press state) {
  if (state_ == state) return;
  state_ = state;
  changed_(state);
}

Button::Button(std::string_view label)
    : label_(make<TextField>(0.f, 0.f, label)),
      press_(
          *this,
          [this](Press state) {
            if (!enabled()) return;
            state_ = state;
            show();
          },
          [this] {
            if (enabled()) tapped();
          }) {
  style_.wrap = false;
  label_->setStyle(style_);
  label_->touchable = false;
  add(label_);
  setHandCursor(true);
}

void Button::setSkin(Press state, const DisplayObjectPtr& skin, bool selected) {
  skins_[{state, selected}] = skin;
  skin->touchable = false;
  show();
}

void Button::setLabel(std::string_view label) {
  label_->setText(label);
  invalidate();
}

void Button::setLabelStyle(const TextStyle& style) {
  style_ = style;
  style_.wrap = false;
  label_->setStyle(style_);
  show();
}

void Button::setLabelColor(Press state, Rgb color, bool selected) {
  colors_[{state, selected}] = color;
  show();
}

void Button::setIcon(const DisplayObjectPtr& icon, float gap) {
  if (icon_) icon_->removeFromParent();
  icon_ = icon;
  gap_ = gap;
  if (icon) add(icon)->touchable = false;
}

void Button::setPadding(const Edges& padding) {
  padding_ = padding;
  invalidate();
}

void Button::setContentAlign(Align align) {
  align_ = align;
  invalidate();
}

void Button::onTriggered(Scope& scope, std::function<void()> function) {
  on(scope, "triggered", [function = std::move(function)](Event&) { function(); });
}

void Button::trigger() { raise("triggered"); }

void Button::setEnabled(bool enabled) {
  if (this->enabled() == enabled) return;
  Control::setEnabled(enabled);
  press_.reset();
  state_ = enabled ? Press::up : Press::disabled;
  setHandCursor(enabled);
  show();
}

void Button::select(bool selected) {
  selected_ = selected;
  show();
}

template <class Kind>
const Kind* Button::nearest(const std::map<State, Kind>& all) const {
  // First the state itself, then what it is a stronger form of; being selected counts more than being
  // touched.
  const Press plainer[] = {state_, state_ == Press::down ? Press::hover : Press::up, Press::up};
  for (const bool selected : {selected_, false})
    for (const Press press : plainer)
      if (const auto found = all.find({press, selected}); found != all.end()) return &found->second;
  return nullptr;
}

void Button::show() {
  const DisplayObjectPtr* skin = nearest(skins_);
  if (skin && *skin != skin_) {
    if (skin_) skin_->removeFromParent();
    skin_ = *skin;
    insert(skin_, 0);
  }
  const Rgb* color = nearest(colors_);
  label_->setColor(color ? *color : style_.color);
  invalidate();
}

Point Button::measure() {
  Point content{label_->text().empty() ? 0 : label_->textWidth(),
                label_->text().empty() ? 0 : label_->textHeight()};
  if (icon_) {
    const Point icon = layoutSize(*icon_);
    content = {content.x + icon.x + (content.x > 0 ? gap_ : 0), std::max(content.y, icon.y)};
  }
  content = content + Point{padding_.left + padding_.right, padding_.top + padding_.bottom};
  const Point skin = skin_ ? layoutSize(*skin_) : Point{};
  return {std::max(content.x, skin.x), std::max(content.y, skin.y)};
}

void Button::arrange() {
  if (skin_) layoutAt(*skin_, Rect{0, 0, ownWidth(), ownHeight()});
  const Point icon = icon_ ? layoutSize(*icon_) : Point{};
  const float gap = icon_ && !label_->text().empty() ? gap_ : 0;
  const float room = ownWidth() - padding_.left - padding_.right;

  // A word that is too long gets smaller rather than cut.
  TextStyle style = label_->style();
  style.size = style_.size;
  label_->setStyle(style);
  const float space = room - icon.x - gap, wanted = label_->textWidth();
  if (wanted > space && space > 0) {
    style.size = std::max(style_.size * 0.5f, style_.size * space / wanted);
    label_->setStyle(style);
  }
  const float width = label_->textWidth(), free = room - icon.x - gap - width;
  float x = padding_.left + (align_ == Align::left ? 0 : align_ == Align::centre ? free / 2 : free);
  const float middle = padding_.top + (ownHeight() - padding_.top - padding_.bottom) / 2;
  if (icon_) layoutAt(*icon_, Point{x, middle - icon.y / 2});
  x += icon.x + gap;
  label_->moveTo(x, middle - label_->textHeight() / 2);
}

bool Button::covers(Point local) const { return localBounds().grown(touchMargin_).contains(local); }

DisplayObject* Button::hit(Point local) {
  return visible && touchable && !masked(local) && covers(local) ? this : nullptr;
}

void Button::focusChanged(bool focused) { focused_ = focused; }

bool Button::pressed(const KeyInput& key) {
  if (key.key != Key::enter && key.key != Key::space) return false;
  if (key.down && !key.repeated && enabled()) tapped();
  return true;
}

void Button::draw(Renderer& renderer, const Look& parent) {
  Look look = parent;
  if (state_ == Press::down && pressedScale_ != 1) {
    const Matrix here = matrix();
    const Point middle = here({ownWidth() / 2, ownHeight() / 2});
    const float s = pressedScale_;
    look.matrix = look.matrix * Matrix{s, 0, 0, s, middle.x * (1 - s), middle.y * (1 - s)};
  }
  Control::draw(renderer, look);
}

void ToggleButton::setSelected(bool selected) {
  if (selected == this->selected()) return;
  select(selected);
  raise("changed");
}

void ToggleButton::tapped() {
  if (group_)
    group_->chose(*this);
  else
    setSelected(!selected());
  trigger();
}

ToggleGroup::~ToggleGroup() {
  for (const auto& button : buttons_) button->group_ = nullptr;
}

void ToggleGroup::add(const std::shared_ptr<ToggleButton>& button) {
  button->group_ = this;
  buttons_.push_back(button);
  if (buttons_.size() == 1) button->setSelected(true);
}

void ToggleGroup::select(size_t index) {
  if (index >= buttons_.size() || index == selected_) return;
  const auto before = buttons_[selected_], now = buttons_[index];
  selected_ = index;
  before->setSelected(false);
  now->setSelected(true);
  changed(index);
}

void ToggleGroup::chose(const ToggleButton& button) {
  for (size_t i = 0; i < buttons_.size(); ++i)
    if (buttons_[i].get() == &button) return select(i);
}

}  // namespace quennary
