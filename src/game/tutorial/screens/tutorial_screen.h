#pragma once

#include <functional>
#include <string>

#include "game/windows/ui_window.h"

namespace quennary {

/// Announces a goal or explains something, with a title, a picture and a text. Its button hides it and then
/// calls back.
class UITutorialScreen : public UIWindow {
 public:
  using Callback = std::function<void()>;

  UITutorialScreen();
  void showGoal(const std::string& key, bool okAtOnce, Callback ok);
  void showContext(const std::string& key, Callback ok);

 protected:
  struct Page {
    std::string title, text, picture;
  };
  void show(Page page, Callback ok);

 private:
  void build() override;

  Page page_;
  Callback ok_;
};

/// The story of the hive.
class UITutorialStory final : public UITutorialScreen {
 public:
  void show(Callback done) {
    UITutorialScreen::show({"hivespawn_tutorial.title", "hivespawn_tutorial_part1.text", {}},
                           std::move(done));
  }
};

}  // namespace quennary
