#pragma once

#include <deque>
#include <vector>

#include "base/signal.h"
#include "game/windows/banners/banner.h"

namespace quennary {

class UIWindow;

/// Whether the own ship is in a fight or a match. Whoever knows it provides this to the Dispatcher.
struct FightStatus {
  bool fighting = false;
};

/// Says when the game may tell of something by itself; HudRoom knows where there is room for it. One banner
/// at a time stands above the ship, the most important one first; they wait while a window, a talk, the map
/// or a jump has the player's eyes, and a banner leaves when one of these comes. In a fight it is smaller and
/// keeps further away from the ship. Windows that nobody has asked for wait until there is neither a banner
/// nor a fight, and what another player asks leaves when one begins. What the game itself offers also waits
/// for the ship to be back from its flight, and what it sells for an hour without such a window.
class Announcements final : public Container {
 public:
  Announcements();
  static Announcements& get();

  void announce(const std::shared_ptr<Banner>& banner);
  void withdraw(const Banner& banner);
  /// Takes away everything that shows or waits.
  void clearAll();
  /// Runs `open` as soon as a window disturbs nobody, and neither would have for that long nor has the player
  /// pressed anything meanwhile.
  void openWhenQuiet(Scope& scope, std::function<void()> open, Duration quiet = std::chrono::seconds(1));
  /// The same for offers, gifts and news: these also wait until the player is docked or at home, without a
  /// group that may leave for a fight and with the first lessons done.
  void openAtLeisure(Scope& scope, std::function<void()> open, Duration quiet = std::chrono::seconds(1));
  /// The same for what costs money: this also waits until an hour has passed since the last offer, gift or
  /// news was open, whoever had opened it.
  void openForSale(Scope& scope, std::function<void()> open);
  /// Takes a window away in which another player asks something, and lets it ask again as soon as it has been
  /// quiet for that long. False for any other window.
  bool postpone(UIWindow& window, Duration quiet = std::chrono::seconds(1));
  /// The names of the banner that shows and of those that wait, in their order; "none" without any.
  std::string names() const;
  /// It waits or shows.
  bool isAnnounced(std::string_view name) const;
  /// One shows or waits.
  bool hasBanner() const { return showing_ || !waiting_.empty(); }
  /// Whether somebody else's question may be shown now, over whatever window is open: neither a fight nor a
  /// banner.
  bool isCalm() const;

 private:
  /// What a window waits for; the later ones wait for the earlier ones too.
  enum class Moment { quiet, leisure, sale };
  struct WaitingWindow {
    CallbackPtr<> open;
    Duration quiet;
    Moment moment = Moment::quiet;
  };

  void advance();
  void clearForFight();
  void showNext();
  void interrupt();
  bool hasRoom() const;
  /// It is calm, and no other window is open, wherever it stands.
  bool isQuiet() const;
  bool hasCome(Moment moment) const;

  std::deque<std::shared_ptr<Banner>> waiting_;
  std::shared_ptr<Banner> showing_;
  std::deque<WaitingWindow> windows_;
  Duration quietSince_{0};
  double nextSale_ = 0;  // in server time
  Scope scope_;
};

}  // namespace quennary
