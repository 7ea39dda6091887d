#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <string_view>

#include "game/windows/ui_window.h"

namespace quennary {

class AccountAuthentication;

/// The base of the account's windows, which stand above the loading screen and are made for one showing. They
/// build their clip in the constructor. Enter presses the first button named, and escape does what `escape`
/// says.
class AccountWindow : public UIWindow {
 public:
  /// With a clip of the library, whose texts bring their own words.
  AccountWindow(AccountAuthentication& account, std::string_view clip);

  /// The name under which others hear that it is closed.
  virtual std::string_view windowName() const { return "default"; }
  /// Whether it tells itself why a login has failed.
  virtual bool explainsLogins() const { return false; }
  /// Whether it stays while the connection is made anew, since players look up addresses and passwords
  /// elsewhere.
  virtual bool staysInPause() const { return false; }
  void close() override;

 protected:
  void closed() override { scope_.reset(); }
  using UIWindow::button;
  /// Tab reaches buttons in the order of these calls, behind all fields.
  void button(std::string_view path, std::function<void()> press);
  void goTo(const DisplayObjectPtr& part);  ///< with the keyboard
  /// What enter does in the fields of a form: on to the next one, and from the last one off.
  void leadOn(const std::shared_ptr<InputField>& from, const std::shared_ptr<InputField>& to);
  void sendFrom(const std::shared_ptr<InputField>& last, std::function<void()> submit);
  /// Shows an animation in the place of these parts, while an answer is on its way.
  void showWaiting(std::string_view animation, std::initializer_list<const char*> instead, bool waiting);
  /// Where the social network isn't set up, a form doesn't speak of it.
  void hideMissingNetwork();
  /// Puts the player's name into a text, whose key this is.
  void nameIn(std::string_view path, std::string_view key, std::string_view name);

  AccountAuthentication& account_;
  std::function<void()> escape;  ///< unset: the player has to decide

 private:
  int buttons_ = 0;
};

}  // namespace quennary
