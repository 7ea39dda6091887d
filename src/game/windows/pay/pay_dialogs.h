#pragma once

#include <cstdint>

#include "game/windows/ui_window.h"

namespace quennary {

/// What a pay dialog asks. Texts are language keys; what is no key is shown as it is.
struct PayRequest {
  std::string title, name, description, buttonName;
  int64_t solarPrice = 0;
  std::function<void()> confirmed;  ///< only when the balance covers the price; the dialog has closed
  std::function<void()> cancelled;
  /// What a rewarded video would give instead, and the server action that it pays for.
  struct Video {
    std::string effect, upgradeFunction;
    int argument = 0;
    std::function<void()> requested;
  };
  std::optional<Video> video;
};

/// Who shows rewarded videos: a row that a feature may add. Without one no video is offered.
struct VideoAdProvider {
  std::function<bool()> isAdAvailable;
  std::function<void(const std::string& upgradeFunction, int argument)> displayIncentivizedAd;
};

/// Writes the price of the art's pay button, and centres it together with its coin.
void showSolarPrice(const ClipSprite& art, std::string_view price);

/// The base of the three dialogs that ask for solar. They only ask: sendRequest() in server_request.h also
/// sends the request and waits for the answer. With too little solar the dialog stays open.
class PayDialog : public UIWindow {
 public:
  /// For as long as the scope lasts. False when it is busy with another request, which stays.
  virtual bool show(Scope& scope, PayRequest request);

 protected:
  using UIWindow::UIWindow;
  void buy();
  virtual void showMissing(int64_t solar);
  void dismissed() override;
  void fillIn();

  PayRequest request_;
};

/// The small one of the menus in space.
class UISolarPayDialogGpu final : public PayDialog {
 public:
  UISolarPayDialogGpu()
      : PayDialog({.name = "pay-dialog", .art = "UI_DIALOG", .frame = Frame::standard, .blackout = 0}) {}

 private:
  void build() override { fillIn(); }
};

/// The one for skipping a task. It says in its own art when solar is short.
class UITaskSkipDialogGpu final : public PayDialog {
 public:
  UITaskSkipDialogGpu()
      : PayDialog({.name = "task-skip", .art = "UI_TASK_SKIP_DIALOG", .frame = Frame::standard}) {}

 private:
  void build() override;
  void showMissing(int64_t solar) override;
};

/// The classic one. A new request replaces the one it shows, and it can offer a video instead of paying.
class UISolarPayDialog final : public PayDialog {
 public:
  UISolarPayDialog() : PayDialog({.name = "solar-pay", .layer = UILayer::classic}) {}
  bool show(Scope& scope, PayRequest request) override;

  // No caller in the game.
  /// Shows the info button, which hides the dialog and calls `info` with the function that brings it back.
  void setSolarInfo(std::function<void(std::function<void()> back)> info);

 private:
  void build() override;
  void offerVideo(const VideoAdProvider& provider);
};

/// Offers solar for watching a video, or says that there is none left today.
class UIVideoWatch final : public UIWindow {
 public:
  UIVideoWatch() : UIWindow({.name = "video-watch", .layer = UILayer::classic}) {}
  void offerVideo() { showArt("UI_VIDEOWATCH"); }
  void noVideo() { showArt("UI_VIDEOWATCH_LIMIT"); }

 private:
  void build() override;
  void showArt(const char* art) {
    options.art = art;
    open();
  }
};

}  // namespace quennary
