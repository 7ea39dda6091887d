/*
 * Puts an InputField into a frame that changes with the state. The field's notices set writing_
 * and wrong_, show() picks the skin from them, and only then is the notice passed on as the box's
 * own, so listeners find the new state. setText(), setWrong() and setEnabled() end in show() too.
 */
#include "controls/text_box.h"

#include "display/stage.h"

namespace quennary {
namespace {

constexpr float kWidth = 220, kLines = 4;  // unless a size is asked for

}  // namespace

TextBox::TextBox(InputOptions options) : lines_(options.lines) {
  field_ = add(make<InputField>(kWidth, 24.f, TextStyle{}, std::move(options)));
  for (const char* notice : {"changed", "entered", "focusIn", "focusOut"})
    field_->on(scope_, notice, [this](Event& event) {
      if (event.type == "focusIn") writing_ = true;
      if (event.type == "focusOut") writing_ = false;
      if (event.type == "changed") wrong_ = false;
      show();
      raise(event.type);
    });
  // The frame belongs to the text.
  onTouch(scope_, [this](TouchEvent& event) {
    event.taken = true;
    // Touches whose target is the field are left to it; a tap on the frame around it moves the
    // focus there.
    if (event.target != this || !event.tapped() || !enabled() || readOnly_) return;
    if (Stage* here = stage()) here->setFocus(field_);
  });
}

void TextBox::setText(std::string_view text) {
  field_->setText(text);
  wrong_ = false;
  show();
}

void TextBox::setStyle(const TextStyle& style) {
  style_ = style;
  field_->setStyle(style);
  invalidate();
}

void TextBox::setSkin(Look look, const DisplayObjectPtr& skin) {
  skin->touchable = false;
  skins_[size_t(look)] = skin;
  show();
}

void TextBox::setWrong(bool wrong) {
  wrong_ = wrong;
  show();
}

void TextBox::setReadOnly(bool readOnly) {
  readOnly_ = readOnly;
  // With the field out of reach, touches land on the box, where readOnly_ keeps them from giving
  // it the focus.
  field_->touchable = !readOnly;
}

void TextBox::setEnabled(bool enabled) {
  Control::setEnabled(enabled);
  field_->setEnabled(enabled);
  show();
}

void TextBox::show() {
  const Look look = !enabled() ? Look::disabled
                    : wrong_   ? Look::wrong
                    : writing_ ? Look::focused
                               : Look::plain;
  DisplayObjectPtr skin = skins_[size_t(look)];
  if (!skin) skin = skins_[size_t(Look::plain)];
  // Looks may share a skin, be it the same object or plain standing in for a missing one; it then
  // stays where it is.
  if (skin == skin_) return;
  if (skin_) skin_->removeFromParent();
  skin_ = skin;
  if (skin_) insert(skin_, 0);
}

DisplayObject* TextBox::hit(Point local) {
  if (DisplayObject* found = Control::hit(local)) return found;
  return hitAnywhere(local);
}

Point TextBox::measure() {
  const Point skin = skin_ ? layoutSize(*skin_) : Point{};
  // A style of size 20 with padding of 8 above and below gives 24 + 16 = 40, or 96 + 16 = 112 with
  // several lines.
  const float text = style_.size * 1.2f * (lines_ ? kLines : 1) + padding_.top + padding_.bottom;
  return {std::max(kWidth, skin.x), std::max(text, skin.y)};
}

void TextBox::arrange() {
  if (skin_) layoutAt(*skin_, Rect{0, 0, ownWidth(), ownHeight()});
  field_->moveTo(padding_.left, padding_.top);
  field_->setSize(std::max(1.f, ownWidth() - padding_.left - padding_.right),
                  std::max(1.f, ownHeight() - padding_.top - padding_.bottom));
}

}  // namespace quennary
