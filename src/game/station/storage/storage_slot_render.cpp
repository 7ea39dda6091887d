#include "game/station/storage/storage_slot_render.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/factory/products.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/ship_card.h"
#include "game/windows/pay/server_request.h"
#include "rules/prices.h"

namespace quennary {
namespace {

constexpr float kSlotInner = StorageSlotRender::kSize.x - 20;

}  // namespace

StorageSlotRender::StorageSlotRender(StationData& model) : model_(model) {
  setSize(kSize.x, kSize.y);
  setSkin(Press::up, stationImage("bgPure"));
  const auto lines = add(make<LayoutGroup>(column(2, {}, Align::centre)), {.across = 0, .down = 0});
  const auto stage = lines->add(make<LayoutGroup>());
  stage->setSize(kSlotInner, 160);
  stage->add(stationImage("lock_blur"), {.across = 0, .down = 0});
  picture_ = stage->add(make<ItemPicture>(), {.across = 0, .down = 0});
  amount_ = lines->add(fittedLabel("", kSlotInner, amountStyle(32, theme::kGold, Align::centre)));
  TextStyle style = theme::text(22, theme::kText, Align::centre);
  style.wrap = style.shrink = true;
  name_ = lines->add(theme::label("", style, kSlotInner));
  name_->setSize(kSlotInner, 54);

  info_ = add(makeInfoButton(), {.top = 4, .right = 4});
  open_ = lines->add(
      stationButton("open", "lockbox.inventory_unlock_button.text", theme::Role::choice, kSlotInner));
  for (const auto& button : {info_, open_})
    button->onTriggered(scope_, [this] {
      if (type_) infoTrigger(*type_);
    });

  sale_ = lines->add(make<LayoutGroup>(column(0, {}, Align::centre)));
  const auto offer = sale_->add(make<LayoutGroup>(row(2, {}, Vertical::middle)));
  batch_ = offer->add(theme::label("", theme::text(20, theme::kQuiet)));
  batchPicture_ = offer->add(make<ItemPicture>(ItemPicture::SMALL));
  batchPicture_->setSize(40, 30);
  sell_ = sale_->add(stationButton("sell", {}, theme::Role::plain, kSlotInner));
  sell_->setIcon(stationImage("creditsiconbtn"));
  sell_->onTriggered(scope_, [this] { onTriggerdSell(); });

  model_.addEventListener(scope_, StationDataEvents::INVENTORY_UPDATE,
                          [this](const StorageChange& change) { onInventoryUpdate(change); });
}

void StorageSlotRender::show(const InventoryItem& item) {
  leave();
  type_ = item.itemType;
  name = ("item" + std::to_string(item.id)).c_str();
  // The list's entry is as old as the list. Robots aren't counted in the stock.
  held_ = type_->sub1Category == "robot" ? item.amount : model_.getInventory().getItem(item.id).amount;
  showAmount(held_);
  name_->setText(Global::_ln(type_->name + ".name"));
  picture_->setItem(item.id);
  Global::engine->motion.tween(shown, picture_, 0.5).from("alpha", 0).to("alpha", 1);

  sale_->visible = type_->mainCategory == "part" || type_->sub1Category == "refined";
  open_->visible = type_->mainCategory == "lockbox";
  info_->visible = type_->mainCategory != "part" && hasInfoPage(*type_);
  if (!sale_->visible) return;
  batchPicture_->setItem(item.id);
  setCreditsAmount();
}

void StorageSlotRender::leave() {
  selling_.reset();
  counting_.reset();
  type_ = nullptr;
}

void StorageSlotRender::showAmount(int amount) {
  amountAmin_ = amount;
  amount_->setText(groupedCount(amount));
}

int StorageSlotRender::batch() const {
  return std::min(held_, type_->mainCategory == "part" ? 1 : kRefinedSaleBatch);
}

void StorageSlotRender::setCreditsAmount() {
  const std::string id = std::to_string(type_->id);
  sell_->setEnabled(held_ > 0);
  batch_->setText(Global::_lnR("storage.sell_batch.text", "%count%", std::to_string(batch())));
  const auto price = Price::byName("sell_item_" + id);
  if (!price) return sell_->setLabel(Global::_ln("storage.no_price.text") + " " + id);
  const int64_t credits =
      type_->mainCategory == "part" ? price->amount : refinedSalePrice(price->amount, batch());
  sell_->setLabel(Utils::numberFormat(double(credits)));
}

void StorageSlotRender::onTriggerdSell() {
  if (!type_) return;
  // The button comes back when the amount has been counted down.
  sell_->setEnabled(false);
  sendRequest(selling_, {.send = [this] { model_.sellItem(type_->id, batch()); },
                         .answer = "onItemSold",
                         .about = type_->id,
                         .failed = [this] { setCreditsAmount(); }});
}

void StorageSlotRender::onInventoryUpdate(const StorageChange& change) {
  if (!type_ || change.raw["item_type_id"].number() != type_->id) return;
  counting_.reset();
  held_ = change.raw["amount"].number();
  sell_->setEnabled(false);
  Global::engine->motion.tween(counting_, 0.5)
      .change(amountAmin_, held_, [this](double amount) { showAmount(int(amount)); })
      .then([this] {
        if (sale_->visible) setCreditsAmount();
      });
}

}  // namespace quennary
