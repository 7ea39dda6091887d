#include "game/space/outposts/transfers/transfer_tiles.h"

#include "base/words.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/space/outposts/waves/pirate_waves.h"
#include "game/station/frame/widgets/hex_bg.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/windows/pay/price.h"

namespace quennary {
namespace {

constexpr float kMaterialSize = 112, kHexagonScale = 0.72f;
constexpr double kRingSpeed = 0.5;  // radians a second

/// Fills what both kinds of tile have: the material in two turning rings, its name and its amount.
void showMaterial(Scope& scope, ClipSprite& tile, int item, int amount) {
  const auto picture = tile.get<Container>("image")->add(make<ItemPicture>(ItemPicture::MATERIAL, item));
  picture->setSize(kMaterialSize, kMaterialSize);
  picture->moveTo(-kMaterialSize / 2, -kMaterialSize / 2);
  tile.text("itemname")->setText(materialName(item));
  tile.text("amount")->setText(groupedCount(amount));
  tile.onFrame(scope, [inner = tile.part("inner"), outer = tile.part("outer")](double seconds) {
    inner->rotation += float(seconds * kRingSpeed);
    outer->rotation -= float(seconds * kRingSpeed);
  });
}

}  // namespace

MaterialTransferOfferSlot::MaterialTransferOfferSlot(TransferOrders& orders, const TransferOffer& offer,
                                                     bool temporary)
    : UIElementGpu(temporary ? "UI_MATERIALTRANSFER_EXTRASLOT" : "UI_MATERIALTRANSFER_EMPTYSLOT") {
  name = temporary ? "temporary" : "free";
  showMaterial(scope_, *ui->clip("face"), offer.material.id, offer.transferCut);
  setText("face/fee", offer.builderCut > 0
                          ? Global::_ln("builder_fee.text") + " " + Utils::numberFormat(offer.builderCut)
                          : "");
  setVisible("face/infotext", Global::basePlayer->part<PirateWaves>().isWavePause());
  if (temporary) {
    const auto price = Price::byName("turbo_transfer_price_" +
                                     lowerCase(Global::basePlayer->getItemType(offer.material.id).name));
    setText("face/price", price ? Utils::numberFormat(double(price->amount)) : "");
  }
  ui->part("face")->touchable = false;
  button("send", [this, &orders, offer, temporary] {
    if (temporary)
      orders.temporarySlot(offer, ui);
    else
      orders.transfer(offer, ui);
  });
}

MaterialTransferActiveSlot::MaterialTransferActiveSlot(TransferOrders& orders, MaterialTransferSlot slot)
    : UIElementGpu("UI_MATERIALTRANSFER_ACTIVESLOT"),
      slot_(std::move(slot)),
      barWidth_(ui->part("bar")->width()),
      shown_{double(slot_.getEndTime())} {
  name = "running";
  const auto hexagons = ui->get<Container>("hexagons")->add(make<HexBgUI>());
  hexagons->setScale(kHexagonScale);
  hexagons->animate();
  showMaterial(scope_, *ui, slot_.getItemTypeId(), slot_.getAmount());
  setText("transferlabel", Global::_ln(orders.runningKey()));
  setText("price", Utils::numberFormat(slot_.getTurboPrice()));
  button("speedup", [this, &orders] { orders.speedUp(slot_, ui->part("speedup")); });
  onFrame(scope_, [this](double seconds) { advance(seconds); });
  advance(0);
}

void MaterialTransferActiveSlot::advance(double seconds) {
  if (shown_.advance(slot_, seconds)) setText("timeleft", shown_.text());
  ui->clip("bar")->setClipWidth(barWidth_ * float(slot_.getProgress(shown_.end)));
  if (!slot_.isComplete() || std::exchange(ended_, true)) return;
  ui->button("speedup")->setEnabled(false);
  const Point middle = Point{ui->width(), ui->height()} * 0.5f;
  Global::engine->motion.tween(scope_, ui)
      .to("x", ui->x + middle.x)
      .to("y", ui->y + middle.y)
      .to("scale", 0)
      .to("alpha", 0)
      .ease(Ease::linear);
}

}  // namespace quennary
