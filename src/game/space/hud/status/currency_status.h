#pragma once

#include <cstdint>
#include <memory>

#include "game/assets/models/clip_sprite.h"

namespace quennary {

/// Keeps the two balances of the player's status up to date. Solar changes at once; credits count to their
/// new value in a second at most. Both plus buttons open the premium shop.
class UICurrencyStatus {
 public:
  explicit UICurrencyStatus(std::shared_ptr<ClipSprite> clip);

  DisplayObjectPtr getSolarIcon() const { return clip_->part("solaricon"); }
  DisplayObjectPtr getCashIcon() const { return clip_->part("cashicon"); }

 private:
  void showAtOnce();
  void countCreditsTo(int64_t credits);
  void write(std::string_view field, double amount) const;

  const std::shared_ptr<ClipSprite> clip_;
  int64_t currentCreditsCount_ = 0;  // the value that the last count has ended on
  Scope creditsCounter_, scope_;
};

}  // namespace quennary
