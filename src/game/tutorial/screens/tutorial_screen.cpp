#include "game/tutorial/screens/tutorial_screen.h"

#include "game/core/global.h"

// TODO(tutorial): the pictures, the goal's own layout with its late button, and the story's four pages.
namespace quennary {

UITutorialScreen::UITutorialScreen()
    : UIWindow({.name = "tutorial", .art = "UI_TUTORIAL_SCREEN", .closable = false, .blackout = 0.8f}) {}

void UITutorialScreen::showGoal(const std::string& key, bool, Callback ok) {
  show({"achievement." + key + ".tutorial.title", "achievement." + key + ".text", key}, std::move(ok));
}

void UITutorialScreen::showContext(const std::string& key, Callback ok) {
  show({"achievement." + key + ".ctx.title", "achievement." + key + ".ctx.text", key}, std::move(ok));
}

void UITutorialScreen::show(Page page, Callback ok) {
  page_ = std::move(page);
  ok_ = std::move(ok);
  open();
}

void UITutorialScreen::build() {
  for (const char* part : {"goal_title", "textbg", "nexttask"}) ui->part(part)->visible = false;
  ui->part("context_text")->visible = true;
  setText("tutorial_title", Global::_ln(page_.title));
  setText("context_text", Global::_ln(page_.text));
  mainButton("gobtn", [this] {
    const Callback ok = std::move(ok_);
    hide();
    if (ok) ok();
  });
}

}  // namespace quennary
