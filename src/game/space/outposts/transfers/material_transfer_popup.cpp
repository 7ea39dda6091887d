/*
 * Puts a TransferBoard into a pop-up and ties its life to the outpost and the ship. openHere()
 * finds the outpost of the current sector, initPopup() builds the board, and closed() runs the
 * stored callbacks. Whether a speed callback was given also decides if the board is limited to
 * speed-ups, so it must still be held when initPopup() runs.
 */
#include "game/space/outposts/transfers/material_transfer_popup.h"

#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/outposts/transfers/transfer_board.h"
#include "game/space/ships/player.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {

MaterialTransferPopup::MaterialTransferPopup(std::shared_ptr<OutpostModel> outpost,
                                             std::function<void()> onlySpeedCallback)
    : PopupBase("materialtransfer.title"),
      outpost_(std::move(outpost)),
      onlySpeedCallback_(std::move(onlySpeedCallback)) {
  options.name = "transfer";
  options.atlas = TransferBoard::kAtlas;
  defaultScale = 1;
}

void MaterialTransferPopup::openHere(std::function<void()> onlySpeedCallback) {
  const SectorPtr sector = Global::getSector() ? Global::getSector()->getCurrent() : nullptr;
  if (sector && sector->hasOutpost())
    PopupManager::open<MaterialTransferPopup>(sector->getOutpost(), std::move(onlySpeedCallback));
}

void MaterialTransferPopup::initPopup() {
  board_ = content->add(make<TransferBoard>(outpost_, TransferView::popup, onlySpeedCallback_ != nullptr));
  Global::dispatcher->addEventListener(whileOpen_, OutpostEvent::DESTROYED,
                                       [this](const OutpostEvent& event) {
                                         if (event.outPostId == outpost_->getId()) hide();
                                       });
  // Without a ship there is nothing to watch, and the pop-up still opens.
  if (Player* const ship = Global::getPlayer()) ship->ended.connect(whileOpen_, [this] { hide(); });
}

void MaterialTransferPopup::markTransferSlot(std::function<void()> onClose) {
  if (!onClose_) onClose_ = std::move(onClose);
  // The arrow leaves the player a moment to look at the pop-up first.
  const Duration now = Global::engine->clock.now();
  // Only the first call sets the time: if that is at 10 s, calls before 11 s draw no arrow.
  if (!markedSince_) markedSince_ = now;
  if (board_ && now - *markedSince_ >= 1s) board_->markTransferSlot(getCloseBtn());
}

void MaterialTransferPopup::closed() {
  PopupBase::closed();
  // Both callbacks are taken out of their members before the first one runs, so each runs at most
  // once even if one of them closes the pop-up again.
  for (const auto& callback : {std::exchange(onlySpeedCallback_, {}), std::exchange(onClose_, {})})
    if (callback) callback();
}

}  // namespace quennary
