#pragma once

#include <string>

#include "game/windows/ui_element.h"

namespace quennary {

class UIChatFullDisplay;
class UIChatTopDisplay;

/// The chat's element of the HUD. It shows either the ticker or the full view, and asks the player about
/// invitations to private chats. The ticker folds whenever a window opens, and the full view closes when the
/// player leaves space.
class UIChatMain final : public UIElementGpu {
 public:
  UIChatMain();
  /// nullptr until the HUD has been made.
  static UIChatMain* current();

  bool fullViewActive() const;
  void activateTopView();
  /// A key that isn't empty becomes the send channel.
  void activateFullView(const std::string& channel = {});
  /// Folds the ticker to one line.
  void closeTop();
  /// Hides the ticker until activateTopView().
  void fullCloseTop();
  /// Neither view is shown until enable().
  void disable();
  void enable();

  Rect localBounds() const override;

 private:
  const std::shared_ptr<UIChatTopDisplay> topDisplay_;
  const std::shared_ptr<UIChatFullDisplay> fullDisplay_;
  bool disabled_ = false;
};

}  // namespace quennary
