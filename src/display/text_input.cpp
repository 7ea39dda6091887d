/*
 * Turns touches, keys and typed text into changes of an edited text, and shows the result in a
 * text field that is moved behind a fixed box. A change made by the player goes through edited(),
 * which refreshes what is shown, scrolls to the caret and then raises "changed". While the field
 * has the focus, the stage's frame signal drives the blinking, the pulling by a held finger and
 * the place reported to the system's text entry. An unfinished composition is kept apart from the
 * edited text and only inserted into what is shown, so places behind the caret differ between the
 * two while it lasts.
 */
#include "display/text_input.h"

#include <cmath>

#include "base/utf8.h"
#include "display/stage.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr Rgb kSelection = 0x5CC8FF;
constexpr float kSelectionAlpha = 0.35f, kFaded = 0.5f;
// Seconds: the caret is seen for 0.53 and gone for the next 0.53, and a click within 0.4 of the
// last one counts up.
constexpr double kBlink = 0.53, kDoubleClick = 0.4;
constexpr float kSameClick = 8;

Key letter(char c) { return Key(int(c)); }

}  // namespace

InputField::InputField(float width, float height, TextStyle style, InputOptions options)
    : options_(std::move(options)),
      masked_(options_.kind == TextKind::password),
      box_{0, 0, width, height},
      shown_(0, 0),
      prompt_(0, 0, options_.prompt),
      mark_(0, 0) {
  edited_.lines = options_.lines;
  edited_.most = options_.most;
  edited_.allows = options_.allows;
  setStyle(style);
  onTouch(touchScope_, [this](TouchEvent& event) { touched(event); });
  on(touchScope_, "wheel", [this](Event& event) {
    // When there is nothing to scroll, the event isn't stopped here.
    if (!options_.lines || shown_.textHeight() <= box_.height) return;
    // Three font sizes for each unit of the wheel: at size 20, a "down" of 1 moves the text by 60.
    scroll_.y += event.data["down"].real(0) * style_.size * 3;
    scroll_.y = std::clamp(scroll_.y, 0.f, shown_.textHeight() - box_.height);
    event.stop();
  });
}

void InputField::setStyle(const TextStyle& style) {
  style_ = style;
  TextStyle own = style;
  own.wrap = options_.lines;
  own.vertical = Vertical::top;
  // Text that is too large is scrolled, not shrunk; the prompt can't be scrolled, so it may shrink
  // below.
  own.shrink = false;
  own.fillsEnd = false;                          // or lines above the caret would move while somebody writes
  if (!options_.lines) own.align = Align::left;  // a line is aligned by how far it is moved
  shown_.setStyle(own);
  own.align = style.align;
  own.vertical = options_.lines ? Vertical::top : Vertical::middle;
  own.shrink = own.fillsEnd = true;
  prompt_.setStyle(own);
  setSize(box_.width, box_.height);
}

void InputField::setSize(float width, float height) {
  if (box_.width != width || box_.height != height) changed();
  box_ = {0, 0, width, height};
  // A single line grows freely, so that follow() can compare its full width with the box. The
  // height grows in both cases.
  shown_.setSize(options_.lines ? width : 0, 0);
  prompt_.setSize(width, height);
  follow();
}

void InputField::setText(std::string_view text) {
  edited_.set(text);
  composed_.clear();
  show();
}

void InputField::setEnabled(bool enabled) {
  enabled_ = enabled;
  const std::shared_ptr<Stage> stage = focusedOn_.lock();
  if (!enabled && stage) stage->setFocus(nullptr);
}

void InputField::select(size_t from, size_t to) {
  edited_.select(from, to);
  edited(false);
}

// What is seen.

void InputField::show() {
  std::string text;
  if (masked_) {
    // One dot for each character, so that places in the dots match places in the edited text.
    for (size_t i = 0; i < edited_.size() + countCharacters(composed_); ++i) text += "•";
  } else {
    text = edited_.text();
    // The caret counts characters, but insert() wants bytes: after "é" the caret is at 1 and the
    // offset is 2.
    text.insert(characterOffset(text, edited_.caret()), composed_);
  }
  shown_.setText(text);
  follow();
}

// In the field's own coordinates, and right only after shown_ has been moved to the current
// scroll, as draw() and askForText() do first.
Rect InputField::caretPlace() const {
  const Rect at = shown_.characterBounds(edited_.caret() + countCharacters(composed_));
  return {shown_.x + at.x, shown_.y + at.y, 0, at.height};
}

/// Moves the text so that the caret is in the box; to who only reads it, the beginning matters.
void InputField::follow() {
  const Rect caret = shown_.characterBounds(edited_.caret() + countCharacters(composed_));
  // SIZE_MAX is cut to the end of the text, so this is where the last line ends.
  const Rect end = shown_.characterBounds(SIZE_MAX);
  const bool focused = !focusedOn_.expired();
  // Starts the blinking anew, so the caret is seen right after each move.
  sinceMove_ = 0;
  if (options_.lines) {
    const float most = std::max(0.f, shown_.textHeight() - box_.height);
    scroll_.x = 0;
    // Scrolls just far enough: in a box 100 high, a caret from 150 to 170 raises a scroll of 0 to
    // 70. The caret's top wins when both edges can't fit.
    scroll_.y = std::min(std::max(scroll_.y, caret.bottom() - box_.height), caret.y);
    scroll_.y = focused ? std::clamp(scroll_.y, 0.f, most) : 0;
    // Text that fits can be centred by a negative scroll: 40 high in a box of 100 gives -30, which
    // moves it down by 30.
    if (most == 0 && style_.vertical == Vertical::middle)
      scroll_.y = std::round((end.bottom() - box_.height) / 2);
    return;
  }
  scroll_.y = (end.height - box_.height) / 2;
  const float spare = box_.width - end.x;
  if (spare >= 0) {
    // A negative scroll moves the text right: with 50 to spare, centred text moves by 25 and
    // right-aligned text by 50.
    scroll_.x = style_.align == Align::left ? 0 : style_.align == Align::centre ? -spare / 2 : -spare;
    return;
  }
  // Going back, a little of what stands before the caret is seen too.
  if (caret.x < scroll_.x) scroll_.x = caret.x - box_.width / 4;
  // Here spare is negative, and -spare is the furthest scroll. With a box of 200, a text of 500
  // and the caret at 450, a scroll of 0 becomes 250, within the limit of 300.
  scroll_.x = focused ? std::clamp(std::max(scroll_.x, caret.x - box_.width), 0.f, -spare) : 0;
}

void InputField::draw(Renderer& renderer, const Look& parent) {
  Look look = lookIn(parent);
  if (!enabled_) look.alpha *= kFaded;
  if (look.alpha <= 0) return;
  shown_.moveTo(-scroll_.x, -scroll_.y);

  const bool focused = !focusedOn_.expired(), empty = edited_.size() == 0 && composed_.empty();
  const bool cut = options_.lines ? shown_.textHeight() > box_.height : shown_.textWidth() > box_.width;
  if (cut) {
    // Widened by 1 at the sides, where the caret may stand on the edge, and by a font size above
    // and below a single line, whose glyphs may be taller than the box.
    const float above = options_.lines ? 0 : style_.size;
    renderer.pushClip(look.matrix.around({-1, -above, box_.width + 2, box_.height + 2 * above}));
  }
  if (empty) {
    Look faded = look;
    faded.alpha *= kFaded;
    prompt_.draw(renderer, faded);
  }
  // Drawn before the text, so that the colour lies behind the glyphs.
  if (focused && edited_.selecting()) drawRange(renderer, look, edited_.first(), edited_.last(), false);
  shown_.draw(renderer, look);
  if (!composed_.empty())
    drawRange(renderer, look, edited_.caret(), edited_.caret() + countCharacters(composed_), true);
  if (focused && std::fmod(sinceMove_, 2 * kBlink) < kBlink) {
    // The size of a screen pixel in local units, so the caret is a whole number of pixels wide: at
    // scale 2 it is 0.5, and the width 3 * 0.5.
    const float pixel = 1 / look.matrix.scale();
    const Rect caret = caretPlace();
    mark_.moveTo(caret.x, caret.y + caret.height * 0.08f);
    mark_.setSize(std::max(1.f, std::round(1.5f / pixel)) * pixel, caret.height * 0.84f);
    mark_.tint = style_.color;
    // The same quad draws selections, which leave it faint.
    mark_.alpha = 1;
    mark_.draw(renderer, look);
  }
  if (cut) renderer.popClip();
}

void InputField::drawRange(Renderer& renderer, const Look& look, size_t from, size_t to, bool underline) {
  mark_.tint = underline ? style_.color : kSelection;
  mark_.alpha = underline ? 1 : kSelectionAlpha;
  for (size_t i = from; i < to;) {
    // One mark for all that stands in the same line.
    const Rect begin = shown_.characterBounds(i);
    Rect end = begin;
    // Ends at the first character of another line: from 3 to 8 with a new line at 6, one mark
    // covers 3 to 5 and the next 6 and 7.
    for (++i; i < to; ++i) {
      const Rect next = shown_.characterBounds(i);
      if (next.y != begin.y) break;
      end = next;
    }
    const float width = std::max(end.right() - begin.x, style_.size / 5);  // an empty line is seen too
    mark_.moveTo(shown_.x + begin.x, shown_.y + begin.y + (underline ? begin.height * 0.92f : 0));
    mark_.setSize(width, underline ? std::max(1.f, style_.size / 16) : begin.height);
    mark_.draw(renderer, look);
  }
}

// Focus.

void InputField::focusChanged(bool focused) {
  if (focused) {
    Stage& here = *stage();
    // Set before follow() and askForText(), which both read it to learn whether the field has the
    // focus.
    focusedOn_ = std::static_pointer_cast<Stage>(here.shared_from_this());
    // Longer than a double click, so the click that brings the focus counts as the first.
    sinceClick_ = 2 * kDoubleClick;
    follow();
    here.frame.connect(focusScope_, [this](double seconds) { passTime(seconds); });
    asked_ = {};
    askForText();
    raise("focusIn");
    return;
  }
  const std::shared_ptr<Stage> before = focusedOn_.lock();
  // Cleared before show(), so that follow() takes the text back to its beginning.
  focusedOn_.reset();
  focusScope_.reset();
  finger_ = -1;
  composed_.clear();
  show();
  if (before && before->textEntry) before->textEntry->stop();
  raise("focusOut");
}

void InputField::stageChanged(Stage* stage) {
  const std::shared_ptr<Stage> before = focusedOn_.lock();
  if (before && before.get() != stage) before->setFocus(nullptr);
  DisplayObject::stageChanged(stage);
}

void InputField::askForText() {
  const std::shared_ptr<Stage> stage = focusedOn_.lock();
  if (!stage || !stage->textEntry) return;
  shown_.moveTo(-scroll_.x, -scroll_.y);
  const Rect caret = caretPlace();
  const Rect free{caret.x, caret.y, std::max(box_.width - caret.x, 1.f), caret.height};
  const Rect place = matrixTo(nullptr).around(free);
  // This runs each frame, but the system is told only when the place has moved, be it by typing,
  // scrolling or a moving parent.
  if (place == asked_) return;
  asked_ = place;
  stage->textEntry->start(place, options_.kind);
}

void InputField::passTime(double seconds) {
  const std::shared_ptr<Stage> stage = focusedOn_.lock();
  if (!stage) return;
  // Who is hidden must not go on taking what is typed.
  for (const DisplayObject* object = this; object; object = object->parent())
    if (!object->visible) return stage->setFocus(nullptr);
  sinceClick_ += seconds;
  sinceMove_ += seconds;
  // A finger held outside the box pulls the text along.
  if (finger_ >= 0 && !box_.contains(fromStage(stage->pointer()))) pointTo(fromStage(stage->pointer()), true);
  askForText();
}

// Pointing.

void InputField::pointTo(Point place, bool selecting) {
  // The scroll may have changed since the last drawing, so the text is put in place before it is
  // asked.
  shown_.moveTo(-scroll_.x, -scroll_.y);
  const size_t at = shown_.characterAt(place - Point{shown_.x, shown_.y});
  edited_.moveTo(at, selecting);
  edited(false);
}

void InputField::touched(TouchEvent& event) {
  const Touch& touch = event.changed;
  if (!enabled_ || event.left) return;
  const bool focused = !focusedOn_.expired();
  // A finger that begins here may be about to scroll what the field stands in; the mouse means the field.
  const bool mouse = touch.id == 0;
  event.taken = true;
  if (finger_ < 0 && (mouse || focused ? touch.phase == Touch::Phase::began : event.tapped())) {
    if (!composed_.empty()) return;  // the caret is the input method's until that is done
    // Claimed at the press, since dragging below acts only on claimed touches.
    if (touch.phase == Touch::Phase::began) stage()->claim(touch.id, shared_from_this());
    pointTo(fromStage(touch.place), focused && shift_);  // before the focus moves the text
    if (!focused) stage()->setFocus(shared_from_this());
    // The focus may not have come, or be gone again after "focusIn"; then the click counts for
    // nothing.
    if (focusedOn_.expired()) return;
    const bool again = sinceClick_ < kDoubleClick && (touch.place - clicked_).length() < kSameClick;
    clicks_ = again ? clicks_ + 1 : 1;
    clicked_ = touch.place;
    sinceClick_ = 0;
    if (clicks_ == 2) edited_.selectWord(edited_.caret());
    if (clicks_ > 2) edited_.selectAll();
  } else if (touch.claimed && touch.phase == Touch::Phase::moved && clicks_ == 1) {
    // What has slipped no further than a press may selects nothing, or the next letter would replace it.
    if (!touch.hardlyMoved()) finger_ = touch.id;
    // Once finger_ is set, moves back towards the start still select. Needing clicks_ to be 1
    // keeps a word chosen by double click from being lost to a drag.
    if (touch.id == finger_) pointTo(fromStage(touch.place), true);
  } else if (touch.id == finger_ && touch.phase == Touch::Phase::ended) {
    finger_ = -1;
  }
}

// Keys and text.

void InputField::edited(bool changed) {
  // Forgets the column that up and down aim for; moveLine() puts it back after this call.
  column_ = -1;
  if (changed) {
    show();
    raise("changed");
  } else {
    follow();
  }
}

void InputField::typed(const TextInput& text) {
  if (!enabled_) return;
  if (text.composing) {
    // The selection goes as soon as composing begins, and that is already a change to report,
    // though the composed text isn't part of the edited one yet.
    const bool replaces = !text.text.empty() && edited_.selecting() && edited_.erase(true, false);
    composed_ = text.text;
    if (replaces) return edited(true);
    return show();
  }
  composed_.clear();
  if (edited_.write(text.text)) return edited(true);
  // Even if nothing was written, the composed text has to vanish from view.
  show();
}

bool InputField::pressed(const KeyInput& key) {
  // Noted before any return, for releases too, since touched() uses it to extend the selection.
  shift_ = key.shift;
  if (!enabled_ || !key.down) return false;
  const bool word = key.control || key.alt;
  // While an input method composes, the keys are its own.
  if (!composed_.empty()) return true;
  switch (key.key) {
    case Key::tab:
      return false;
    case Key::escape: {
      // Escape counts as used only if somebody listens; otherwise it is left to the caller.
      const bool heard = listens("escaped");
      if (heard) raise("escaped");
      return heard;
    }
    case Key::enter:
      if (options_.lines && (!options_.enterEnds || key.shift))
        edited(edited_.write("\n"));
      else if (!key.repeated)
        raise("entered");
      return true;
    case Key::backspace:
    case Key::remove:
      edited(edited_.erase(key.key == Key::remove, word));
      return true;
    case Key::left:
    case Key::right: {
      const bool right = key.key == Key::right;
      const size_t caret = edited_.caret();
      size_t to = right ? caret + 1 : caret - std::min<size_t>(caret, 1);
      if (word && !masked_) to = right ? edited_.wordAfter(caret) : edited_.wordBefore(caret);
      // Jumping by words would show where the blanks in a password are, so it goes to the ends
      // instead.
      if (word && masked_) to = right ? edited_.size() : 0;
      // A selection collapses to its edge: with 2 to 5 selected, right goes to 5 and left to 2.
      if (edited_.selecting() && !key.shift && !word) to = right ? edited_.last() : edited_.first();
      edited_.moveTo(to, key.shift);
      edited(false);
      return true;
    }
    case Key::up:
    case Key::down:
      moveLine(key.key == Key::down ? 1 : -1, key.shift);
      return true;
    case Key::pageUp:
    case Key::pageDown: {
      // As many lines as fit, at least one: a box of 120 at size 20 without leading gives 5.
      const int page = std::max(1, int(box_.height / (style_.size * 1.2f + style_.leading)));
      moveLine(key.key == Key::pageDown ? page : -page, key.shift);
      return true;
    }
    case Key::home:
    case Key::end:
      moveToEnd(key.key == Key::end, key);
      return true;
    default:
      break;
  }
  // Control with alt is left out, since some keyboards type characters with it.
  if (key.control && !key.alt) return takeCommand(key);
  // Other keys count as used, so that typing sets off nothing else; f1 to f12 and back are left to
  // the caller.
  return key.key < Key::f1 || (key.key > Key::f12 && key.key != Key::back);
}

bool InputField::takeCommand(const KeyInput& key) {
  const bool copies = !masked_ && edited_.selecting();
  if (key.key == letter('A')) {
    edited_.selectAll();
    edited(false);
  } else if (key.key == letter('C')) {
    if (copies) setClipboardText(edited_.selected());
  } else if (key.key == letter('X')) {
    if (copies) {
      setClipboardText(edited_.selected());
      edited(edited_.erase(true, false));
    }
  } else if (key.key == letter('V')) {
    edited(edited_.write(clipboardText()));
  } else if (key.key == letter('Z')) {
    edited(key.shift ? edited_.redo() : edited_.undo());
  } else if (key.key == letter('Y')) {
    edited(edited_.redo());
  } else {
    return key.key == Key::control || key.key == Key::shift;
  }
  return true;
}

void InputField::moveLine(int lines, bool selecting) {
  const Rect caret = shown_.characterBounds(edited_.caret());
  const float column = column_ >= 0 ? column_ : caret.x;
  // Aims at the middle of the line wanted: from a line at 48, 24 high without leading, one down
  // gives 84, inside 72 to 96.
  const float y = caret.y + caret.height / 2 + float(lines) * (caret.height + style_.leading);
  size_t to = shown_.characterAt({column, y});
  if (y < 0) to = 0;
  if (y > shown_.textHeight()) to = edited_.size();
  edited_.moveTo(to, selecting);
  edited(false);
  // Restored after edited() has cleared it, so a caret that passes a short line returns to its old
  // column in a longer one.
  column_ = column;
}

void InputField::moveToEnd(bool forwards, const KeyInput& key) {
  const Rect caret = shown_.characterBounds(edited_.caret());
  const float y = caret.y + caret.height / 2;
  size_t to = forwards ? edited_.size() : 0;
  // An x far outside the line finds its first or last place; with control, the ends of the whole
  // text are meant.
  if (!key.control) to = shown_.characterAt({forwards ? 1e6f : -1e6f, y});
  edited_.moveTo(to, key.shift);
  edited(false);
}

}  // namespace quennary
