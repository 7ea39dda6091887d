#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "game/assets/models/clip_sprite.h"

namespace quennary {

/// A bubble beside a field that tells what is wrong with it: a headline and a line that says what to do. It
/// is never narrower than its words.
class InputErrorField {
 public:
  using Rule = bool (*)(std::string_view text);
  /// Its rule is the one whose breach it explains, its code the refusal of the service; both may be missing.
  InputErrorField(std::shared_ptr<ClipSprite> bubble, Rule rule, std::string errorCode = {});

  void display();
  void hide();
  void setText(std::string_view header, std::string_view info);
  bool shown() const { return shown_; }

  const Rule rule;
  const std::string errorCode;

 private:
  void fit();

  const std::shared_ptr<ClipSprite> bubble_;
  float headerPlace_ = 0;
  bool shown_ = false;
  Scope motion_, scope_;
};

/// Watches over one field of a form: its frame, the words that stand in it while it is empty, and its
/// bubbles, of which the first that applies is shown. What the service has refused once is known from then
/// on.
///
/// A field is looked at when it is left and before it is sent. Once something was wrong, writing on looks
/// again, so that a bubble goes as soon as it is out of date.
class RegisterInputValidator {
 public:
  struct Parts {
    const char *input, *label, *box;  ///< paths in the clip
    const char* sound;                ///< when the player gets there
    bool copied = true;               ///< on Android also above the soft keyboard, while it is written
  };
  using Bubbles = std::vector<std::shared_ptr<InputErrorField>>;
  /// Those that all forms have for the same thing, found by their names.
  static Bubbles nickBubbles(const ClipSprite& clip);
  static Bubbles emailBubbles(const ClipSprite& clip);
  static Bubbles passwordBubbles(const ClipSprite& clip);

  RegisterInputValidator(const ClipSprite& clip, const Parts& parts, Bubbles bubbles);

  bool check();
  /// The same before something is sent: takes the player to what is wrong.
  bool complete();
  void rewrite();  ///< the player has to write it anew
  /// The service doesn't take this very text. False when no bubble knows the code.
  bool refuse(const std::string& errorCode);
  std::string text() const { return input->text(); }
  void setText(std::string_view text);

  const std::shared_ptr<InputField> input;

 private:
  void showFrame();
  const InputErrorField* problem() const;

  const DisplayObjectPtr label_;
  const std::shared_ptr<StateClip> box_;
  const Bubbles bubbles_;
  std::unordered_map<std::string, std::string> refused_;  // codes by text
  bool focused_ = false, wrong_ = false;
  Scope select_, scope_;
};

}  // namespace quennary
