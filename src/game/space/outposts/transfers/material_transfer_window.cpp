/*
 * Shows a TransferBoard in a window that is opened again and again with different outposts. show()
 * stores the outpost and the callback, build() makes a new board from them, and closed() drops the
 * board and runs the callbacks. The two listeners of the constructor hang on scope_, so they also
 * work while the window is closed.
 */
#include "game/space/outposts/transfers/material_transfer_window.h"

#include "game/assets/sound/sound_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/space/outposts/transfers/transfer_board.h"

namespace quennary {

UIMaterialTransferGpu::UIMaterialTransferGpu()
    : UIWindow({.name = "transfer-window",
                .atlas = TransferBoard::kAtlas,
                .frame = Frame::standard,
                .title = "materialtransfer.title"}) {
  Global::dispatcher->addEventListener(scope_, TransferEvent::STARTED, [this] {
    blockTransferTutorial = true;
    Global::sounds->play("Outpost_13", SoundManager::MID_VOLUME);
  });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP,
                                       [this] { blockTransferTutorial = false; });
}

void UIMaterialTransferGpu::show(std::shared_ptr<OutpostModel> outpost,
                                 std::function<void()> onlySpeedUpCallback) {
  // While the window is open a second call changes nothing, and its callback is neither stored nor
  // run.
  if (isOpen()) return;
  outpost_ = std::move(outpost);
  onlySpeedUpCallback_ = std::move(onlySpeedUpCallback);
  open();
}

void UIMaterialTransferGpu::build() {
  board_ = add(make<TransferBoard>(outpost_, TransferView::window, onlySpeedUpCallback_ != nullptr));
  if (onlySpeedUpCallback_) board_->emptied.connect(whileOpen_, [this] { hide(); });
}

void UIMaterialTransferGpu::hideOutOfReach() {
  // A stored callback is what marks the speed-up mode here.
  if (isOpen() && !onlySpeedUpCallback_) hide();
}

void UIMaterialTransferGpu::markTransferSlot(std::function<void()> onClose) {
  if (!onClose_) onClose_ = std::move(onClose);
  if (board_) board_->markTransferSlot(getCloseBtn());
}

void UIMaterialTransferGpu::closed() {
  // The board goes first, so a callback that calls markTransferSlot() finds none to point at.
  board_ = nullptr;
  for (const auto& callback : {std::exchange(onlySpeedUpCallback_, {}), std::exchange(onClose_, {})})
    if (callback) callback();
}

}  // namespace quennary
