#pragma once

#include <memory>

#include "display/display_object.h"

namespace quennary {

class Quad;
class UIWindow;

/// Holds one window in its layer, from its opening until it has faded: the blackout below it, the motion with
/// which it comes and goes, a sign that its art is still on its way, the keyboard focus, and the lift above
/// the soft keyboard. The layer owns the host and the host the window, so a window that has closed itself
/// lives on until a later frame.
class WindowHost final : public Container {
 public:
  /// Puts a new host for this window on top of its layer.
  static WindowHost& open(const std::shared_ptr<UIWindow>& window);
  explicit WindowHost(const std::shared_ptr<UIWindow>& window);

  /// The window is built: it fades in.
  void reveal();
  /// Gives the keyboard back, fades out and removes itself. `gone` runs unless the window has opened anew.
  void leave(std::function<void()> gone);
  /// Shows a picture that is stretched over the screen instead of the blackout.
  void setBackdrop(const DisplayObjectPtr& backdrop);
  bool isOnTop() const;

  bool takesFocus() const override { return keepsFocus(); }
  bool keepsFocus() const override { return modal_ && touchable; }
  bool pressed(const KeyInput& key) override;
  std::string_view kind() const override { return "window host"; }

 private:
  void showWaiting();
  void coverScreen();
  bool cameWhileWriting() const;
  void keepKeys();
  void liftAboveKeyboard(double seconds);

  UIWindow& window_;
  const bool modal_, animated_;
  const std::shared_ptr<Container> mover_;
  DisplayObjectPtr backdrop_, waiting_;
  std::weak_ptr<DisplayObject> focusBefore_;
  const bool byPress_;         // a press has opened it, perhaps long before its art has come
  bool stillWriting_ = false;  // for the field that had the focus
  Scope scope_;
};

}  // namespace quennary
