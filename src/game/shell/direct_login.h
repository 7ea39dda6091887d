#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "base/value.h"
#include "display/display_object.h"

namespace quennary {

class ClipSprite;

/// Another pilot has called this player for help, and that is why the player has come: who it is, where, what
/// the reward is, and one button that leads there. It covers the whole screen.
class UIDirectLogin : public Container {
 public:
  /// `request` is what the game server's answer to the login says about it.
  UIDirectLogin(const Value& request, std::function<void()> fly);
  std::string_view kind() const override { return "window"; }

 private:
  void showPilot(const Value& pilot);
  void showSector(const Value& data);
  void showPictures(const Value& request);
  void setVisible(std::string_view part, bool visible);
  void place();

  const std::shared_ptr<ClipSprite> ui_;
  Rect window_;  // in it, without its shadow
  Scope scope_;
};

}  // namespace quennary
