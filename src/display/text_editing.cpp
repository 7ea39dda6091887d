/*
 * Edits a text held as UTF-32, so that a place is a plain index, and turns it from and to UTF-8 at
 * the borders. Writing and erasing both end in replace(), which notes the state before the change;
 * undo and redo then pass whole states between two stacks. Moving the caret ends a run of typing,
 * so what is typed next is a step of its own.
 */
#include "display/text_editing.h"

#include <algorithm>

#include "base/utf8.h"

namespace quennary {
namespace {

constexpr size_t kMostSteps = 100;

std::string utf8(std::u32string_view characters) {
  std::string text;
  for (const char32_t c : characters) appendUtf8(text, c);
  return text;
}

enum class Sort { blank, sign, word, ideograph };
Sort sortOf(char32_t c) {
  if (c <= ' ' || c == 0xA0 || c == 0x3000) return Sort::blank;
  if (c < 0x80) {
    // Setting bit 32 folds capitals onto small letters: 'A' is 65 and becomes 97, 'a'.
    const bool letter = (c | 32) >= 'a' && (c | 32) <= 'z';
    return letter || (c >= '0' && c <= '9') || c == '_' ? Sort::word : Sort::sign;
  }
  if ((c >= 0xA1 && c < 0xC0) || (c >= 0x2010 && c < 0x2070) || (c >= 0x3001 && c < 0x3030))
    return Sort::sign;
  return c >= 0x3040 && c < 0xA000 ? Sort::ideograph : Sort::word;
}

}  // namespace

std::string EditedText::text() const { return utf8(text_); }
std::string EditedText::selected() const {
  return utf8(std::u32string_view(text_).substr(first(), last() - first()));
}

std::u32string EditedText::allowed(std::string_view text, size_t room) const {
  std::u32string kept;
  char32_t before = 0;
  while (!text.empty() && kept.size() < room) {
    char32_t c = nextCharacter(text);
    // Compares with the character as read, not as converted, so "\r\n" gives one line end, or one
    // space in a field without lines.
    const bool secondOfEnd = c == '\n' && before == '\r';
    before = c;
    if (secondOfEnd) continue;
    if (c == '\r' || c == 0x2028 || c == 0x2029) c = '\n';
    if (c == '\t' || (c == '\n' && !lines)) c = ' ';
    const bool control = (c < 0x20 && c != '\n') || (c >= 0x7F && c < 0xA0) || c == 0xFFFD || c == 0xFEFF;
    if (!control && (!allows || allows(c))) kept += c;
  }
  return kept;
}

void EditedText::set(std::string_view text) {
  text_ = allowed(text, most ? most : SIZE_MAX);
  caret_ = anchor_ = text_.size();
  done_.clear();
  undone_.clear();
  typing_ = false;
}

void EditedText::replace(size_t from, size_t to, const std::u32string& with, bool typing) {
  // A letter that follows another typed one adds no step, so the last noted state is still the one
  // before the run.
  if (!(typing && typing_)) {
    if (done_.size() == kMostSteps) done_.erase(done_.begin());
    done_.push_back({text_, caret_});
  }
  // What was undone belongs to a text that no longer exists after this change.
  undone_.clear();
  typing_ = typing;
  text_.replace(from, to - from, with);
  caret_ = anchor_ = from + with.size();
}

bool EditedText::write(std::string_view text) {
  const size_t kept = text_.size() - (last() - first());
  // The selection makes room: with most at 10, 8 characters and 3 of them selected, 5 may come in.
  // The inner min keeps the subtraction from wrapping when the text is already longer.
  const std::u32string added = allowed(text, most ? most - std::min(most, kept) : SIZE_MAX);
  if (added.empty()) return false;
  // A blank ends the run: typing "ab cd" leaves three steps, "ab", the space and "cd".
  const bool typing = added.size() == 1 && !selecting() && sortOf(added[0]) != Sort::blank;
  replace(first(), last(), added, typing);
  return true;
}

bool EditedText::erase(bool forwards, bool word) {
  size_t from = first(), to = last();
  // With a selection, direction and word don't matter; the selection is what goes.
  if (!selecting() && forwards) to = word ? wordAfter(caret_) : std::min(caret_ + 1, size());
  if (!selecting() && !forwards) from = word ? wordBefore(caret_) : caret_ - std::min<size_t>(caret_, 1);
  if (from == to) return false;
  replace(from, to, {}, false);
  return true;
}

bool EditedText::goBack(std::vector<Step>& from, std::vector<Step>& to) {
  if (from.empty()) return false;
  to.push_back({std::move(text_), caret_});
  text_ = std::move(from.back().text);
  caret_ = anchor_ = from.back().caret;
  from.pop_back();
  typing_ = false;
  return true;
}

bool EditedText::undo() { return goBack(done_, undone_); }
bool EditedText::redo() { return goBack(undone_, done_); }

void EditedText::moveTo(size_t place, bool selecting) {
  caret_ = std::min(place, size());
  if (!selecting) anchor_ = caret_;
  typing_ = false;
}

void EditedText::select(size_t from, size_t to) {
  moveTo(from);
  moveTo(to, true);
}

void EditedText::selectWord(size_t place) {
  if (text_.empty()) return;
  // A place at the end means the last character: in "one two", 7 looks at 6 and selects 4 to 7.
  const size_t inside = std::min(place, size() - 1);
  const Sort sort = sortOf(text_[inside]);
  size_t from = inside, to = inside + 1;
  while (from > 0 && sortOf(text_[from - 1]) == sort) --from;
  while (to < size() && sortOf(text_[to]) == sort) ++to;
  select(from, to);
}

size_t EditedText::wordBefore(size_t place) const {
  while (place > 0 && sortOf(text_[place - 1]) == Sort::blank) --place;
  if (place == 0) return 0;
  const Sort sort = sortOf(text_[--place]);
  while (place > 0 && sortOf(text_[place - 1]) == sort) --place;
  return place;
}

// Stops behind the word, not before the next one: in "one two", 3 leads to 7. From 7, wordBefore()
// leads back to 4.
size_t EditedText::wordAfter(size_t place) const {
  while (place < size() && sortOf(text_[place]) == Sort::blank) ++place;
  if (place == size()) return place;
  const Sort sort = sortOf(text_[place]);
  while (place < size() && sortOf(text_[place]) == sort) ++place;
  return place;
}

}  // namespace quennary
