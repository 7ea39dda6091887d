#pragma once

#include <array>
#include <span>
#include <string_view>

#include "base/scope.h"
#include "rules/combat.h"

namespace quennary {

class Player;
class UIBaseBooster;
class Value;
struct ModifierEvent;
struct WeaponFireEvent;

/// The logic behind a bar or wheel of boosters and devices. It tells its view which of them the ship has, how
/// many are left, which works and which cools down, and checks a press before it asks the server. The four
/// views differ only in their set of options.
class BoosterController {
 public:
  struct Option {
    int slot;
    std::string_view name;  ///< of its art
  };
  using Options = std::span<const Option>;
  static const Options BoosterControllerWeb, ActionControllerWeb, BoosterControllerMobileNavigation,
      BoosterControllerMobileFire;

  BoosterController(UIBaseBooster& view, Options options);

  void fireSlot(int slot);

  /// While this is false the button of the mining laser does nothing.
  bool deviceEnabled = true;

  // No caller in the game.
  void disableDevice() { deviceEnabled = false; }
  void enableDevice() { deviceEnabled = true; }

 private:
  void onPlayerReady(Player& ship);
  void listenTo(Player& ship);
  void updateAmmo();
  void onModifier(const ModifierEvent& event);
  void onCooling(const WeaponFireEvent& event);
  bool isCooling(int slot) const;
  void startCooldown(int slot);
  /// The key of the text that tells why not; none if it may be fired.
  const char* refusalOf(const Player& ship, int slot) const;

  UIBaseBooster& view_;
  const Options options_;
  std::array<double, WeaponSlot::kLast + 1> cooldownTimes_{};  // in server time
  std::array<Scope, WeaponSlot::kLast + 1> unanswered_;
  Scope ship_, scope_;
};

}  // namespace quennary
