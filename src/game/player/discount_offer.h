#pragma once

#include "game/player/record.h"

namespace quennary {

/// A pack of the premium shop that the player can have at a better price, for a time.
struct DiscountOffer : Record {
  using Record::Record;
  /// Which window shows it: "solar", "solar_special", "credits", "special_1" to "special_3", "vip", or
  /// "level" with the level that brought it.
  std::string type() const { return text("type"); }
  std::string oldPack() const { return text("original_package"); }
  std::string newPack() const { return text("discount_package"); }  ///< the one to buy
  int64_t endTime() const { return time("end_time"); }
  int amount() const { return whole("amount"); }  ///< of money, or days for a rented pack
};

}  // namespace quennary
