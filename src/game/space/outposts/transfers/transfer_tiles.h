#pragma once

#include "game/player/transfers.h"
#include "game/space/outposts/transfers/transfer_orders.h"
#include "game/station/frame/widgets/countdown_row.h"
#include "game/windows/ui_element.h"

// The tiles in an outpost's row of slots. The board keeps `orders`: tiles are made anew whenever the row
// changes, and a question that is open must outlast that.
namespace quennary {

/// A free slot, or a temporary one to buy, loaded with what the ship could send. A press anywhere orders it.
class MaterialTransferOfferSlot final : public UIElementGpu {
 public:
  MaterialTransferOfferSlot(TransferOrders& orders, const TransferOffer& offer, bool temporary);
};

/// A running transfer with its countdown and its speed-up, after which the bar glides ahead. At its end it
/// shrinks away.
class MaterialTransferActiveSlot final : public UIElementGpu {
 public:
  MaterialTransferActiveSlot(TransferOrders& orders, MaterialTransferSlot slot);

 private:
  void advance(double seconds);

  const MaterialTransferSlot slot_;
  const float barWidth_;
  GlidingTime shown_;
  bool ended_ = false;
};

}  // namespace quennary
