#pragma once

#include <functional>
#include <string>

#include "game/windows/ui_window.h"

namespace quennary {

/// A warning before a jump that would cost the player something, with three ways: give it up and jump, pay to
/// keep it, or go back. It and whatever it starts end with the scope of whoever asked.
class JumpDialog : public UIWindow {
 protected:
  JumpDialog(const char* windowName, const char* art, std::string stem);
  void openFor(Scope& owner);
  void build() override;
  virtual void drop(Scope& owner) = 0;
  virtual void jump(Scope& owner) = 0;

 private:
  const std::string stem_;  // of its texts' keys
  Scope* owner_ = nullptr;  // lives as long as the window is open
};

/// The ship carries cargo. The callback gets the price that the player has agreed to, or -1 to drop the
/// cargo. Either is taken only when the jump begins.
class UICargoJumpDialog final : public JumpDialog {
 public:
  UICargoJumpDialog() : JumpDialog("cargo-jump", "UI_CARGO_JUMP", "jump_with_cargo") {}
  void show(Scope& owner, std::function<void(int price)> callback);

 private:
  void build() override;
  void drop(Scope& owner) override;
  void jump(Scope& owner) override;

  std::function<void(int)> callback_;
};

/// The player's transfers are running at the sector's outpost. The callback gets whether to jump in spite of
/// them.
class UITransferJumpDialog final : public JumpDialog {
 public:
  UITransferJumpDialog() : JumpDialog("transfer-jump", "UI_TRANSFER_JUMP", "jump_with_transfer") {}
  void show(Scope& owner, std::function<void(bool skipTransferCheck)> callback);

 private:
  void drop(Scope& owner) override;
  void jump(Scope& owner) override;

  std::function<void(bool)> callback_;
};

}  // namespace quennary
