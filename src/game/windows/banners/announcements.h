#pragma once

#include <deque>
#include <vector>

#include "base/signal.h"
#include "game/windows/banners/banner.h"

namespace quennary {

/// Whether the own ship is in a fight or a match. Whoever knows it provides this to the Dispatcher.
struct FightStatus {
  bool fighting = false;
};

/// Says when and where the game may tell of something by itself, so that nothing of that kind covers anything
/// else. One banner at a time stands above the ship, the most important one first; they wait while a window,
/// a talk, the map or a jump has the player's eyes, and a banner leaves when one of these comes. In a fight
/// it is smaller and keeps further away from the ship. Windows that nobody has asked for wait until there is
/// neither a banner nor a fight.
class Announcements final : public Container {
 public:
  Announcements();
  static Announcements& get();

  void announce(const std::shared_ptr<Banner>& banner);
  void withdraw(const Banner& banner);
  /// Takes away everything that shows or waits.
  void clearAll();
  /// Runs `open` as soon as a window disturbs nobody.
  void openWhenQuiet(Scope& scope, std::function<void()> open);
  /// Runs `open`, which shows a notice at the upper edge of the screen, as soon as no window reaches up
  /// there.
  void showNotice(std::function<void()> open);
  /// Whether no window reaches up to the notices.
  static bool isTopFree();
  /// Banners stand below this object while it is shown.
  void stayBelow(const DisplayObjectPtr& object);
  /// How far down such objects reach between these two places of the screen's width; 0 where there are none.
  float takenAtTop(float left, float right) const;
  /// Fades out what would lie under a banner while one shows, so that nobody presses it through that.
  void giveWay(Scope& scope, DisplayObject& object);
  /// The names of the banner that shows and of those that wait, in their order; "none" without any.
  std::string names() const;
  bool isWaiting(std::string_view name) const;
  /// Whether somebody else's question may be shown now, over whatever window is open: neither a fight nor a
  /// banner.
  bool isCalm() const;
  /// The same, and no other window is open.
  bool isQuiet() const { return isCalm() && hasRoom(); }

  bool isShowing() const { return showing_ != nullptr; }
  Signal<bool> bannerShown;  ///< and gone, for what stands in its place

 private:
  struct Waiting {
    std::shared_ptr<Banner> banner;
    Duration since;
  };
  void advance();
  void showNext();
  void makeRoom(double seconds);
  void stayBetweenColumns(float width);
  bool hasRoom() const;
  bool hasRoomAtTop() const;

  std::deque<Waiting> waiting_;
  std::shared_ptr<Banner> showing_;
  std::deque<CallbackPtr<>> windows_;
  std::deque<std::function<void()>> notices_;
  std::vector<std::weak_ptr<DisplayObject>> above_;
  Duration quietSince_{0};
  float wantedScale_ = 1;
  Scope scope_;
};

}  // namespace quennary
