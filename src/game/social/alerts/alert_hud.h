#pragma once

#include <memory>
#include <string>

#include "game/assets/models/clip_sprite.h"

namespace quennary {

class Sector;

/// The countdown to an announced alert, beside the minimap. A tap opens the window about it.
class UINextFactionAlertTimer {
 public:
  explicit UINextFactionAlertTimer(std::shared_ptr<ClipSprite> art) : art_(std::move(art)) {}
  void show(double startTime);
  void hide();

 private:
  const std::shared_ptr<ClipSprite> art_;
  Scope shown_;
};

/// The lamp and the time left of a running alert, with banners for its sectors. A tap opens its window.
class UIActiveFactionAlert {
 public:
  explicit UIActiveFactionAlert(std::shared_ptr<ClipSprite> art) : art_(std::move(art)) {}
  void show(double endTime);
  void hide();
  void showClaimed(const std::string& sector) { showBanner("claimed", "alert_sector_claimed.text", sector); }
  void showFreed(const std::string& sector) { showBanner("claimed", "alert_sector_freed.text", sector); }
  void showLost(const std::string& sector) { showBanner("lost", "alert_sector_lost.text", sector); }
  void showUnderAttack(const Sector& sector);

 private:
  void showBanner(const char* banner, const char* titleKey, const std::string& sector);
  void hideBanners();

  const std::shared_ptr<ClipSprite> art_;
  Scope shown_, banner_;
};

/// Follows the alert's model: it drives the two elements beside the minimap and the panel about outposts that
/// change hands, opens the splashes, and closes the windows whose time is over.
class UIAlertInfo {
 public:
  UIAlertInfo(const std::shared_ptr<ClipSprite>& element, std::shared_ptr<ClipSprite> status);
  void onCompleteStartedSplash();

 private:
  void listen();
  void onClientReady();
  void showWaiting();
  void onStarted();
  void onEnded();
  void showStatus(int faction, const std::string& sector);
  void hideAll();

  const std::shared_ptr<ClipSprite> status_;
  UINextFactionAlertTimer next_;
  UIActiveFactionAlert active_;
  Scope pending_, statusShown_, scope_;
};

}  // namespace quennary
