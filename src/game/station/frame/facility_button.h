#pragma once

#include <string_view>

#include "base/signal.h"
#include "game/station/frame/widgets/button_badge.h"
#include "game/windows/toolkit/sounded_button.h"

namespace quennary {

class BasePlayer;
class StationData;

/// The way into one facility of the station: its hall on the deck, with a plate below that names it. The
/// plate shows the level that opens a facility which is still locked, or else badges for what waits there,
/// both worked out once. Its origin is its top right corner, and it is unseen until playAnimation().
class MainScreenButton : public Container {
 public:
  static constexpr std::string_view HANGAR = "hangar", SHOP = "shop", FACTORY = "Factory";
  static constexpr std::string_view STORAGE = "transfer", ALLIANCE = "headquarter",
                                    MINING_BOTS = "miningbots";

  /// A facility whose screens aren't `installed` says so, whatever the player's level.
  MainScreenButton(std::string_view type, const BasePlayer& player, const StationData& model, bool installed);

  void playAnimation(double delay);
  /// Whether a place in its own coordinates lies on the plate and not on the hall.
  bool isOnPlate(Point local) const;
  const std::shared_ptr<Button>& button() const { return button_; }
  int opensAt() const { return opensAt_; }  ///< the player's level; 0 for what isn't locked
  Signal<> triggered;

 private:
  void lock(int level);
  void close(std::string_view reason, Rgb color);
  void addBadges(std::string_view type, const BasePlayer& player, const StationData& model);
  void addBadge(int count, ButtonBadge::Kind kind);

  std::shared_ptr<Button> button_;
  std::shared_ptr<LayoutGroup> badges_;
  int opensAt_ = 0;
  Scope scope_;
};

/// How many different things on the player's ships could be upgraded now; ships count once for each class.
int countUpgradable(const BasePlayer& player, const StationData& model);

/// Counts the running upgrades on a turning star.
class MainActiveProcessesButton : public SoundedButton {
 public:
  explicit MainActiveProcessesButton(int count);
  void updateProcesses(int count) { count_->setText(std::to_string(count)); }

 private:
  std::shared_ptr<TextField> count_;
  Scope scope_;
};

}  // namespace quennary
