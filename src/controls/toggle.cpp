/*
 * Buttons that stay selected, and groups that keep at most one of them on. In a group a tap or an
 * arrow key goes through ToggleGroup::select(), which updates both buttons; alone, the button
 * changes itself. The group shares ownership of its buttons, while they hold a plain pointer back
 * that clear() resets.
 */
#include "controls/toggle.h"

#include "controls/press.h"
#include "display/stage.h"

namespace quennary {

void ToggleButton::setSelected(bool selected) {
  if (selected == this->selected()) return;
  if (group_)
    group_->select(selected ? group_->indexOf(*this) : ToggleGroup::kNone);
  else
    applySelection(selected);
}

void ToggleButton::applySelection(bool selected) {
  if (selected == this->selected()) return;
  select(selected);
  raise("changed");
}

void ToggleButton::tapped() {
  // A "changed" handler may drop the last other reference, and trigger() still needs the button.
  const DisplayObjectPtr alive = shared_from_this();
  // In a required group this is true even for the selected button, so tapping it again leaves it
  // on.
  setSelected(!selected() || (group_ && group_->selection_ == ToggleGroup::Selection::required));
  trigger();
}

bool ToggleButton::pressed(const KeyInput& key) {
  if (Button::pressed(key)) return true;
  const bool on = key.key == Key::right || key.key == Key::down,
             back = key.key == Key::left || key.key == Key::up;
  // The release of an arrow key is consumed too, without a step.
  return group_ && (on || back) && (!key.down || group_->step(*this, on ? 1 : -1));
}

void ToggleGroup::clear() {
  for (const auto& button : buttons_) button->group_ = nullptr;
  buttons_.clear();
  selected_ = kNone;
}

void ToggleGroup::add(const std::shared_ptr<ToggleButton>& button) {
  button->group_ = this;
  buttons_.push_back(button);
  // Set directly, not through select(), so the group's `changed` stays silent.
  if (buttons_.size() == 1 && selection_ == Selection::required) selected_ = 0;
  button->applySelection(selected_ == buttons_.size() - 1);
}

void ToggleGroup::select(size_t index) {
  if ((index >= buttons_.size() && index != kNone) || index == selected_) return;
  const auto before = selected_ == kNone ? nullptr : buttons_[selected_];
  const auto now = index == kNone ? nullptr : buttons_[index];
  // Stored before the buttons raise their notices, so handlers already see the new choice. The two
  // pointers are owning copies, which outlast a clear() from a handler.
  selected_ = index;
  if (before) before->applySelection(false);
  if (now) now->applySelection(true);
  changed(index);
}

size_t ToggleGroup::indexOf(const ToggleButton& button) const {
  // Gives size() for a button not in the group, an index select() ignores.
  return size_t(std::find_if(buttons_.begin(), buttons_.end(),
                             [&](const auto& each) { return each.get() == &button; }) -
                buttons_.begin());
}

bool ToggleGroup::step(const ToggleButton& from, int by) {
  // Skips disabled buttons and stops at the ends without wrapping.
  for (int at = int(indexOf(from)) + by; at >= 0 && at < int(buttons_.size()); at += by) {
    const auto next = buttons_[size_t(at)];
    if (!next->enabled()) continue;
    if (Stage* stage = next->stage()) stage->setFocus(next);
    playClick(*next);
    select(size_t(at));
    return true;
  }
  return true;
}

}  // namespace quennary
