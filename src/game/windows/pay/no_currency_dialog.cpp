#include "game/windows/pay/no_currency_dialog.h"

#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {

void UINoCurrencyDialog::show(Kind kind, int64_t amount, int itemTypeId) {
  const ItemType& type = itemTypeId > 0 ? Global::basePlayer->getItemType(itemTypeId) : ItemType::unknown;
  item_ = type ? type.name : "";
  kind_ = kind >= ITEMS && !type ? CREDITS : kind;
  amount_ = amount;
  open();
}

void UINoCurrencyDialog::build() {
  constexpr const char* kStems[] = {"notenough_credits", "notenough_solar", "notenough_items",
                                    "notenough_giftboxes"};
  const std::string stem = kStems[kind_];
  const bool item = kind_ >= ITEMS;
  setText("title", Global::_ln(stem + ".title"));
  setText("desc", Global::_ln(stem + ".desc"));
  setText("itemname", item ? Global::_ln(item_ + ".name") : "");
  setText("amount", countText(amount_));
  setText("buttonname", Global::_ln(item ? "to_lockbox_shop_button.text" : "to_shop_button.text"));
  setVisible("solar", kind_ == SOLAR);
  setVisible("credits", kind_ == CREDITS);
  setVisible("customicon", item);
  if (item) ui->clip("customicon")->add(make<LoaderImage>("station/xsmall", item_, true));
  for (const char* part : {"btn", "buttonname"}) setVisible(part, kind_ != GIFT_BOXES);
  mainButton("btn", [this] {
    hide();
    if (item_.empty()) PopupManager::open(PopupsEnum::SHOP);
  });
}

}  // namespace quennary
