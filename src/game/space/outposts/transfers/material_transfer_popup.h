#pragma once

#include <functional>
#include <optional>

#include "base/clock.h"
#include "game/windows/popups/popup_base.h"

namespace quennary {

class OutpostModel;
class TransferBoard;

/// The pop-up in which the player sends raw material from the ship through an outpost to the station.
class MaterialTransferPopup final : public PopupBase {
 public:
  /// With a callback it only offers to speed transfers up, and calls it when it has closed.
  explicit MaterialTransferPopup(std::shared_ptr<OutpostModel> outpost,
                                 std::function<void()> onlySpeedCallback = {});
  /// For the outpost of the current sector; nothing opens without one.
  static void openHere(std::function<void()> onlySpeedCallback = {});

  /// For the tutorial, which calls it again and again. The first `onClose` runs when the pop-up has closed.
  void markTransferSlot(std::function<void()> onClose);

 private:
  void initPopup() override;
  void closed() override;

  const std::shared_ptr<OutpostModel> outpost_;
  std::shared_ptr<TransferBoard> board_;
  std::optional<Duration> markedSince_;
  std::function<void()> onlySpeedCallback_, onClose_;
};

}  // namespace quennary
