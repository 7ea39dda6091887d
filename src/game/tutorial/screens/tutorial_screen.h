#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "game/windows/ui_window.h"
#include "platform/slow_frames.h"

namespace quennary {

/// Stops the player to explain something. Escape goes on as enter does, so that it closes these windows too.
class ExplainingWindow : public UIWindow {
 public:
  static constexpr char kAtlas[] = "library-tutorial";

  explicit ExplainingWindow(Options wanted) : UIWindow(std::move(wanted)) { options.atlas = kAtlas; }
  bool pressed(const KeyInput& key) override;
};

/// Announces a goal or explains something, with a title, a moving picture and a text. Its button hides it and
/// then calls back.
class UITutorialScreen : public ExplainingWindow {
 public:
  using Callback = std::function<void()>;

  UITutorialScreen();
  /// Unless `okAtOnce`, the button comes late, so that a tap meant for the game doesn't close it unread.
  void showGoal(const std::string& key, bool okAtOnce, Callback ok);
  void showContext(const std::string& key, Callback ok);

 protected:
  struct Page {
    std::string title, text;  ///< language keys
    std::string picture;      ///< it need not exist
    bool isGoal = false, okAtOnce = true;
  };
  void show(Page page, Callback ok);

 private:
  void build() override;
  void closed() override { slowFrames_.reset(); }

  Page page_;
  Callback ok_;
  std::optional<SlowFrames> slowFrames_;
};

/// The story of the hive in four pages. After the last one, or by its other button, it hides and calls back.
class UITutorialStory final : public ExplainingWindow {
 public:
  UITutorialStory();
  void show(std::function<void()> done);

 private:
  void build() override;
  void turnPage();
  void finish();

  std::function<void()> done_;
  int page_ = 1;
};

}  // namespace quennary
