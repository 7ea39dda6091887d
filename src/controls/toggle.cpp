#include "controls/toggle.h"

#include "display/stage.h"

namespace quennary {

void ToggleButton::setSelected(bool selected) {
  if (selected == this->selected()) return;
  select(selected);
  raise("changed");
}

void ToggleButton::tapped() {
  const DisplayObjectPtr alive = shared_from_this();
  if (group_)
    group_->select(group_->indexOf(*this));
  else
    setSelected(!selected());
  trigger();
}

bool ToggleButton::pressed(const KeyInput& key) {
  if (Button::pressed(key)) return true;
  const bool on = key.key == Key::right || key.key == Key::down,
             back = key.key == Key::left || key.key == Key::up;
  return group_ && (on || back) && (!key.down || group_->step(*this, on ? 1 : -1));
}

void ToggleGroup::clear() {
  for (const auto& button : buttons_) button->group_ = nullptr;
  buttons_.clear();
  selected_ = 0;
}

void ToggleGroup::add(const std::shared_ptr<ToggleButton>& button) {
  button->group_ = this;
  buttons_.push_back(button);
  button->setSelected(buttons_.size() == selected_ + 1);
}

void ToggleGroup::select(size_t index) {
  if (index >= buttons_.size() || index == selected_) return;
  const auto before = buttons_[selected_], now = buttons_[index];
  selected_ = index;
  before->setSelected(false);
  now->setSelected(true);
  changed(index);
}

size_t ToggleGroup::indexOf(const ToggleButton& button) const {
  return size_t(std::find_if(buttons_.begin(), buttons_.end(),
                             [&](const auto& each) { return each.get() == &button; }) -
                buttons_.begin());
}

bool ToggleGroup::step(const ToggleButton& from, int by) {
  for (int at = int(indexOf(from)) + by; at >= 0 && at < int(buttons_.size()); at += by) {
    const auto next = buttons_[size_t(at)];
    if (!next->enabled()) continue;
    if (Stage* stage = next->stage()) stage->setFocus(next);
    select(size_t(at));
    return true;
  }
  return true;
}

}  // namespace quennary
