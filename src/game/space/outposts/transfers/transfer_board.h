#pragma once

#include "base/signal.h"
#include "game/space/outposts/transfers/transfer_orders.h"
#include "game/windows/arrows/pointer_arrow.h"
#include "game/windows/gamepad/navigation.h"
#include "game/windows/ui_element.h"

namespace quennary {

class Control;
class OutpostModel;
class ScrollBox;

/// What the transfer pop-up and the transfer window show: an outpost's row of slots, the station's storage,
/// the outpost's conditions and the button for another slot. It follows the transfer model and the ship's
/// cargo. Its art is in the atlas kAtlas.
class TransferBoard final : public UIElementGpu {
 public:
  static constexpr char kAtlas[] = "materialtransfer_dynamic";

  /// With `onlySpeedUp` it has only the running transfers and the storage.
  TransferBoard(std::shared_ptr<OutpostModel> outpost, TransferView view, bool onlySpeedUp);

  /// For the tutorial: points at the free slot, or at `closer` once a transfer has started.
  void markTransferSlot(const DisplayObjectPtr& closer);
  Signal<> emptied;  ///< the last tile has gone

 private:
  void showFacts();
  void showSlotCount();
  void showStorage();
  void generateSlots();
  void bindGamepad();
  void showPageButtons();
  void turnPage(int direction);

  const std::shared_ptr<OutpostModel> outpost_;
  const bool onlySpeedUp_;
  const float storageWidth_;
  TransferOrders orders_;
  std::shared_ptr<ScrollBox> row_;
  std::shared_ptr<Control> tiles_;
  bool hasStarted_ = false;  // a transfer, since it was opened
  TutorialUIArrowGpu slotArrow_, closeArrow_;
  GamePadNavigationHelper gamepadHelper_;
  Scope filling_;
};

}  // namespace quennary
