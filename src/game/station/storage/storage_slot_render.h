#pragma once

#include "controls/list.h"
#include "game/station/frame/station_data.h"

namespace quennary {

class Button;
class ItemPicture;
class TextField;

/// One entry of the storage: picture, amount and name. Parts and refined material have the button "sell",
/// lock boxes "open", and what has an info page "info". The amount counts to what the server reports.
class StorageSlotRender : public ItemRow<InventoryItem> {
 public:
  static constexpr Point kSize{201, 363};

  explicit StorageSlotRender(StationData& model);

  Signal<const ItemType&> infoTrigger;  ///< "open" or "info" was pressed

 private:
  void show(const InventoryItem& item) override;
  void leave() override;
  void showAmount(int amount);
  int batch() const;
  void setCreditsAmount();
  void onTriggerdSell();
  void onInventoryUpdate(const StorageChange& change);

  StationData& model_;
  const ItemType* type_ = nullptr;
  int held_ = 0, amountAmin_ = 0;
  std::shared_ptr<ItemPicture> picture_, batchPicture_;
  std::shared_ptr<TextField> amount_, name_, batch_;
  std::shared_ptr<Button> info_, sell_, open_;
  std::shared_ptr<LayoutGroup> sale_;
  Scope selling_, counting_, scope_;
};

}  // namespace quennary
