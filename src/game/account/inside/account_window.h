#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string_view>

#include "display/display_object.h"
#include "game/assets/models/clip_sprite.h"

namespace quennary {

class AccountAuthentication;

/// The base of the account's windows. Its content mostly stands in the middle of the screen, has the keyboard
/// to itself and can be used without a mouse: tab goes through fields and buttons, enter presses the one that
/// has the focus, escape does what `escape` says. While a soft keyboard covers what is being written, the
/// window moves up.
class AccountWindow : public Container {
 public:
  AccountWindow(AccountAuthentication& account, const DisplayObjectPtr& content);
  /// The same with a clip of the library, whose texts bring their own words.
  AccountWindow(AccountAuthentication& account, std::string_view clip);

  /// The name under which others hear that it is closed.
  virtual std::string_view windowName() const { return "default"; }
  /// How dark it gets behind it.
  virtual float shade() const { return 0.5f; }
  /// Where it stands: 0 at the left or upper edge, 1 at the others.
  virtual Point anchor() const { return {0.5f, 0.5f}; }
  /// Whether it tells itself why a login has failed.
  virtual bool explainsLogins() const { return false; }
  /// It stands on the stage now and gets the keyboard.
  virtual void opened();
  /// It is closed: from now on it only fades.
  void leave();

  bool takesFocus() const override { return true; }
  bool keepsFocus() const override { return true; }
  bool pressed(const KeyInput& key) override;
  /// All of it takes touches, also between its parts.
  DisplayObject* hit(Point local) override;
  std::string_view kind() const override { return "window"; }

 protected:
  virtual void place();
  template <class Kind>
  Kind& content() const {
    return static_cast<Kind&>(*content_);
  }
  /// What happens when a button of the clip is pressed, by pointer or keys. These come in the order of the
  /// calls, behind all fields; where there are none, the first has the focus at once.
  void button(std::string_view path, std::function<void()> press) { button(*ui, path, std::move(press)); }
  void button(const ClipSprite& clip, std::string_view path, std::function<void()> press);
  void goTo(const DisplayObjectPtr& part);  ///< with the keyboard
  /// What enter does in the fields of a form: on to the next one, and from the last one off.
  void leadOn(const std::shared_ptr<InputField>& from, const std::shared_ptr<InputField>& to);
  void sendFrom(const std::shared_ptr<InputField>& last, std::function<void()> submit);
  /// Shows an animation in the place of these parts, while an answer is on its way.
  void showWaiting(std::string_view animation, std::initializer_list<const char*> instead, bool waiting);
  /// Puts the player's name into a text, whose key this is.
  void nameIn(std::string_view path, std::string_view key, std::string_view name);

  AccountAuthentication& account_;
  const std::shared_ptr<ClipSprite> ui;  ///< none when the content is something else
  std::function<void()> escape;          ///< unset: the player has to decide

 private:
  void stayInSight(double seconds);

  const DisplayObjectPtr content_;
  Rect area_;  // that the content covers
  int buttons_ = 0;

 protected:
  Scope scope_;
};

}  // namespace quennary
