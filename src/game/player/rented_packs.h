#pragma once

#include <cstdint>
#include <initializer_list>
#include <unordered_map>

#include "base/signal.h"
#include "base/value.h"
#include "rules/items.h"

namespace quennary {

class BasePlayer;

/// Packs that are rented for a time, by their item's id.
struct Rentables {
  static constexpr int PIRATE_HUNTER = item::kPirateHunter, AMMO_FLATRATE = item::kAmmoFlatRate,
                       PRODUCTION_HERO = item::kProductionHero;
  static constexpr int VIP3 = item::kVipHalfYear, VIP2 = item::kVipMonth, VIP1 = item::kVipWeek;
  static constexpr double DISCOUNT = 0.75;             ///< on prices, with any of the VIP packs
  static constexpr uint32_t PREMIUM_COLOR = 0xFF66CC;  ///< of prices and times that a pack has changed
};

/// Which packs the player has rented, and how long they still run. Views hear RentEvent::UPDATE when one
/// comes.
class RentController {
 public:
  explicit RentController(BasePlayer& player);

  /// Replaces all packs with these records of "item_id" and "expiration_date".
  void addRentList(const Value& packs);
  /// Rents a pack until a moment in the server's time.
  void add(int pack, int64_t expiration);

  bool isActive(int pack) const { return getRemainingTime(pack) > 0; }
  bool anyIsActive(std::initializer_list<int> packs) const;
  /// Whether it was ever rented, over or not.
  bool hadPackage(int pack) const { return packs_.count(pack) > 0; }
  /// In milliseconds; below 0 once it is over.
  double getRemainingTime(int pack) const;
  Signal<> ended;  ///< the time of a pack is over

 private:
  std::unordered_map<int, int64_t> packs_;
  Scope scope_;
};

}  // namespace quennary
