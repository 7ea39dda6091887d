#pragma once

#include "base/scope.h"
#include "game/player/base_player.h"
#include "game/player/record.h"

namespace quennary {

/// What something costs the player; a few entries are settings of the game instead.
struct CustomPrice : Record {
  using Record::Record;
  int getId() const { return whole("id"); }
  std::string getName() const { return text("name"); }
  int getCurrency() const { return whole("currency"); }  ///< 0 solar, 1 credits
  int getAmount() const { return whole("amount"); }
};

/// The server's prices, found by name. The newest list counts, and in it the last entry of a name.
class CustomPriceList {
 public:
  explicit CustomPriceList(BasePlayer& player) {
    player.informed.connect(
        scope_, [this](const Value& information) { setPriceList(information["custom_pricelist"]); });
  }

  void setPriceList(const Value& list) {
    prices_ = Value::object();
    list.each([this](const Value& price) { prices_.set(price["name"].text(), price); });
  }
  CustomPrice getPriceByName(std::string_view name) const { return CustomPrice(prices_[name]); }

 private:
  Value prices_;
  Scope scope_;
};

}  // namespace quennary
