#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace quennary {

/// A text that is being written, with its caret and selection: what keys and pastes do to it, apart from how
/// it looks. Places are counted in characters; the selection lies between `anchor` and `caret`.
class EditedText {
 public:
  bool lines = false;                    ///< may hold line ends
  size_t most = 0;                       ///< characters that fit in; 0 for any number
  std::function<bool(char32_t)> allows;  ///< the characters that may be written; unset: all

  std::string text() const;
  std::string selected() const;
  const std::u32string& characters() const { return text_; }
  size_t size() const { return text_.size(); }
  size_t caret() const { return caret_; }
  size_t first() const { return std::min(caret_, anchor_); }
  size_t last() const { return std::max(caret_, anchor_); }
  bool selecting() const { return caret_ != anchor_; }

  /// Replaces the text and clears the undo history. Characters that aren't allowed are left out here too.
  void set(std::string_view text);
  /// Writes at the caret, in place of the selection. These tell whether anything changed.
  bool write(std::string_view text);
  bool erase(bool forwards, bool word);
  bool undo();
  bool redo();

  void moveTo(size_t place, bool selecting = false);
  void select(size_t from, size_t to);
  void selectAll() { select(0, size()); }
  /// The word or the run of blanks around a place.
  void selectWord(size_t place);
  size_t wordBefore(size_t place) const;
  size_t wordAfter(size_t place) const;

 private:
  struct Step {
    std::u32string text;
    size_t caret;
  };
  std::u32string allowed(std::string_view text, size_t room) const;
  void replace(size_t from, size_t to, const std::u32string& with, bool typing);
  bool goBack(std::vector<Step>& from, std::vector<Step>& to);

  std::u32string text_;
  size_t caret_ = 0, anchor_ = 0;
  std::vector<Step> done_, undone_;
  bool typing_ = false;  // consecutive typing is undone as one step
};

}  // namespace quennary
