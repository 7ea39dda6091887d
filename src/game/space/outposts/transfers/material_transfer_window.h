#pragma once

#include <functional>

#include "game/windows/ui_window.h"

namespace quennary {

class OutpostModel;
class TransferBoard;

/// The transfer board as a window of space. Unlike the pop-up it closes when the ship leaves the outpost,
/// and, when it only offers speed-ups, with the last transfer. It exists for the whole run and plays the
/// sound of every transfer that starts.
class UIMaterialTransferGpu final : public UIWindow {
 public:
  UIMaterialTransferGpu();

  /// With a callback it only offers to speed transfers up, and calls it when it has closed.
  void show(std::shared_ptr<OutpostModel> outpost, std::function<void()> onlySpeedUpCallback = {});
  /// Leaves it open while it only offers speed-ups.
  void hideOutOfReach();
  /// For the tutorial. The first `onClose` runs when the window has closed.
  void markTransferSlot(std::function<void()> onClose);

  bool blockTransferTutorial = false;  ///< a transfer has started since the login

 private:
  void build() override;
  void closed() override;

  std::shared_ptr<OutpostModel> outpost_;
  std::shared_ptr<TransferBoard> board_;
  std::function<void()> onlySpeedUpCallback_, onClose_;
};

}  // namespace quennary
