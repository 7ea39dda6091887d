#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "display/image.h"
#include "display/text.h"
#include "display/text_editing.h"
#include "platform/window.h"

namespace quennary {

/// How input fields ask the system for typed text. The stage's owner connects it to its window, and may let a
/// stop wait a moment: when the focus goes from one field to the next, a start follows at once.
class TextEntry {
 public:
  virtual ~TextEntry() = default;
  /// Typing begins, or goes on at another place of the stage: input methods and soft keyboards keep clear.
  virtual void start(const Rect& place, TextKind kind) = 0;
  virtual void stop() = 0;
};

struct InputOptions {
  TextKind kind = TextKind::plain;       ///< a password is shown as dots, and cannot be copied
  bool lines = false;                    ///< several, wrapped in the box; else one that moves sideways
  bool enterEnds = true;                 ///< false: enter begins a new line, where there may be several
  size_t most = 0;                       ///< characters; 0 for any number
  std::function<bool(char32_t)> allows;  ///< the characters that may be written; unset: all
  std::string prompt;                    ///< shown while it is empty
  int tabIndex = 0;
};

/// An editable text, with caret, selection, clipboard, undo and input methods. It draws only the text; its
/// owner adds frame and background.
///
/// Raises "changed" (by the player, not by setText), "entered", "escaped", "focusIn" and "focusOut".
class InputField : public DisplayObject {
 public:
  InputField(float width, float height, TextStyle style = {}, InputOptions options = {});

  std::string text() const { return edited_.text(); }
  void setText(std::string_view text);
  void setStyle(const TextStyle& style);
  void setEnabled(bool enabled);
  bool enabled() const { return enabled_; }

  void select(size_t from, size_t to);
  void selectAll() { select(0, edited_.size()); }
  size_t caret() const { return edited_.caret(); }
  std::string selected() const { return edited_.selected(); }

  void setSize(float width, float height);
  void setWidth(float width) override { setSize(scaleX != 0 ? width / scaleX : width, box_.height); }
  void setHeight(float height) override { setSize(box_.width, scaleY != 0 ? height / scaleY : height); }
  Rect localBounds() const override { return box_; }
  std::string_view kind() const override { return "input"; }
  void draw(Renderer& renderer, const Look& parent) override;

  bool takesFocus() const override { return enabled_; }
  int tabIndex() const override { return options_.tabIndex; }
  void focusChanged(bool focused) override;
  bool pressed(const KeyInput& key) override;
  void typed(const TextInput& text) override;

 protected:
  void stageChanged(Stage* stage) override;

 private:
  void touched(TouchEvent& event);
  void pointTo(Point place, bool selecting);
  void passTime(double seconds);
  bool takeCommand(const KeyInput& key);
  void moveLine(int lines, bool selecting);
  void moveToEnd(bool forwards, const KeyInput& key);
  void edited(bool changed);
  void show();
  void follow();
  void askForText();
  Rect caretPlace() const;
  void drawRange(Renderer& renderer, const Look& look, size_t from, size_t to, bool underline);

  InputOptions options_;
  const bool masked_;  // only dots are seen
  EditedText edited_;
  std::string composed_;  // what an input method is still working on; stands at the caret
  Rect box_;
  TextStyle style_;
  TextField shown_, prompt_;
  Quad mark_;  // drawn as caret, selection and underline
  Point scroll_;
  bool enabled_ = true, shift_ = false;
  int finger_ = -1, clicks_ = 0;
  Point clicked_;
  double sinceClick_ = 0, sinceMove_ = 0;
  float column_ = -1;  // where the caret wants to be while it goes up and down
  Rect asked_;
  std::weak_ptr<Stage> focusedOn_;
  Scope touchScope_, focusScope_;
};

}  // namespace quennary
