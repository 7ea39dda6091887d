#pragma once

#include <memory>
#include <string>

#include "base/scope.h"

namespace quennary {

class ClipSprite;
class Container;
class InputField;
class Quad;

/// On Android the soft keyboard leaves little of a window, so while it is up for a field, an overlay at the
/// top of the screen shows a heading and a copy of what is typed. On all devices the WindowHost lifts the
/// field itself above the keyboard. The overlay belongs to its field and goes with it.
class AndroidTextInput {
 public:
  /// Does nothing on other devices. `heading` is a language key or a text; a password is copied as stars.
  static void attach(InputField& field, std::string heading, bool password = false);
  ~AndroidTextInput();

 private:
  void follow(const InputField& field);
  void show();
  void hide();
  void setText(const std::string& text);

  std::string heading_;
  bool password_ = false;
  std::shared_ptr<Container> overlay_;
  std::shared_ptr<ClipSprite> art_;
  std::shared_ptr<Quad> cursor_;
  Scope focused_, scope_;
};

}  // namespace quennary
