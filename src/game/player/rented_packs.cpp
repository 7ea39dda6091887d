#include "game/player/rented_packs.h"

#include <algorithm>

#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"

namespace quennary {

RentController::RentController(BasePlayer& player) {
  player.informed.connect(scope_,
                          [this](const Value& information) { addRentList(information["rented_items"]); });
  Global::server->addExtensionListener(scope_, "onNewRentItem", [this](const Value& news) {
    const Value& pack = news["rent_item"];
    add(pack["item_id"].number(), pack["expiration_date"].integer());
  });
  // The server doesn't tell when one ends.
  player.clock.every(scope_, 1s, [this, checked = 0.0]() mutable {
    const double since = std::exchange(checked, Global::server->getServerTime());
    if (std::ranges::any_of(packs_,
                            [&](const auto& pack) { return pack.second > since && !isActive(pack.first); }))
      ended();
  });
}

void RentController::addRentList(const Value& packs) {
  packs_.clear();
  packs.each([this](const Value& pack) { add(pack["item_id"].number(), pack["expiration_date"].integer()); });
}

void RentController::add(int pack, int64_t expiration) {
  if (pack == 0 || expiration == 0) return;
  packs_[pack] = expiration;
  Global::dispatcher->dispatch(RentEvent::UPDATE);
}

bool RentController::anyIsActive(std::initializer_list<int> packs) const {
  return std::any_of(packs.begin(), packs.end(), [this](int pack) { return isActive(pack); });
}

double RentController::getRemainingTime(int pack) const {
  const auto found = packs_.find(pack);
  return found == packs_.end() ? 0 : double(found->second) - Global::server->getServerTime();
}

}  // namespace quennary
