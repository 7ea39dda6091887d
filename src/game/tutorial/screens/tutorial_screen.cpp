/*
 * Runs the two windows that explain the tutorial: one page for a goal or a context, and a story of
 * several pages. Each show() stores what to display and whom to call, then opens the window, and
 * build() fills it from those fields. Leaving by a button takes the callback out, hides the window
 * and only then calls it, so the callback may open the same window again.
 */
#include "game/tutorial/screens/tutorial_screen.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/tutorial/screens/tutorial_picture.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr double kGoalButtonDelay = 1.8, kStoryButtonDelay = 2, kButtonFade = 0.18, kPageTurn = 0.21;
constexpr int kStoryPages = 4;

struct BuiltInPicture {
  std::string_view key;
  const char *withMouse, *byTouch = withMouse;
};
constexpr BuiltInPicture kBuiltInPictures[] = {
    {"tutorial_first_fight", "TUTORIA_TARGETING_BROWSER", "TUTORIA_TARGETING_MOBILE"},
    {"die_for_faction", "CONTEXT_ANIMATION_SHIELDBAR"},
    {"healthbar", "CONTEXT_ANIMATION_SHIELDBAR"},
    {"mine_for_first_energy_weapon", "CONTEXT_CHANGE_WEAPON"},
    {"install_nano", "TUTORIAL_ANIMATION_NUCLEAR_BROWSER"},
};

// A key without a row uses a name made from it, such as storm_sector_context.
std::string pictureOfContext(const std::string& key) {
  for (const BuiltInPicture& picture : kBuiltInPictures)
    if (picture.key == key) return Device::current().touch ? picture.byTouch : picture.withMouse;
  return key + "_context";
}

// The parts are made invisible and not just transparent, because the handlers of gobtn test
// visible to ignore a press that comes too early. The flag is set when the fade begins, so the
// button works from then on.
void showButtonLater(Scope& scope, const ClipSprite& art, double seconds) {
  for (const char* path : {"gobtn", "golabel"}) {
    const DisplayObjectPtr part = art.part(path);
    part->visible = false;
    Global::engine->motion.tween(scope, part, kButtonFade)
        .from("alpha", 0)
        .to("alpha", 1)
        .delay(seconds)
        .begins([shown = part.get()] { shown->visible = true; });
  }
}

}  // namespace

// These windows are not closable, so Escape and Back are passed on as Enter and mean going on.
bool ExplainingWindow::pressed(const KeyInput& key) {
  KeyInput goesOn = key;
  if (key.key == Key::escape || key.key == Key::back) goesOn.key = Key::enter;
  return UIWindow::pressed(goesOn);
}

UITutorialScreen::UITutorialScreen()
    : ExplainingWindow(
          {.name = "tutorial", .art = "UI_TUTORIAL_SCREEN", .closable = false, .blackout = 0.8f}) {}

void UITutorialScreen::showGoal(const std::string& key, bool okAtOnce, Callback ok) {
  const std::string stem = "achievement." + key;
  show({stem + ".tutorial.title", Global::basePlayer->factionKey(stem + ".text"), key, true, okAtOnce},
       std::move(ok));
}

void UITutorialScreen::showContext(const std::string& key, Callback ok) {
  if (key == "tutorial_first_fight") AmplitudeTracker::sendTutorialStep(20);
  const std::string stem = "achievement." + key + ".ctx";
  show({stem + ".title", stem + ".text", pictureOfContext(key)}, std::move(ok));
}

// Both fields must be set before open(), since build() reads the page. A callback still stored
// from an earlier page is replaced without being called.
void UITutorialScreen::show(Page page, Callback ok) {
  page_ = std::move(page);
  ok_ = std::move(ok);
  open();
}

void UITutorialScreen::build() {
  if (Device::current().touch) slowFrames_.emplace();
  for (const char* part : {"goal_title", "textbg", "nexttask"}) setVisible(part, page_.isGoal);
  setVisible("context_text", !page_.isGoal);
  setText("tutorial_title", Global::_ln(page_.title));
  setText(page_.isGoal ? "nexttask/goal_text" : "context_text", Global::_ln(page_.text));
  // Without a picture of that name the frame simply stays empty.
  if (const auto picture = makeTutorialPicture(whileOpen_, page_.picture)) ui->clip("image")->add(picture);
  mainButton("gobtn", [this] {
    if (!ui->part("gobtn")->visible) return;
    // Emptying ok_ first means that a second press calls nothing, and that a new callback stored
    // during ok() is kept.
    const Callback ok = std::exchange(ok_, nullptr);
    hide();
    if (ok) ok();
  });
  if (!page_.okAtOnce) showButtonLater(whileOpen_, *ui, kGoalButtonDelay);
}

UITutorialStory::UITutorialStory()
    : ExplainingWindow(
          {.name = "story", .art = "UI_TUTORIAL_SCREEN_HIVESPAWN", .closable = false, .blackout = 0.8f}) {}

void UITutorialStory::show(std::function<void()> done) {
  done_ = std::move(done);
  open();
}

void UITutorialStory::build() {
  page_ = 1;
  // Pages count from 1, like the names part1 to part4 in the art.
  for (int page = 1; page <= kStoryPages; ++page)
    setVisible(fmt::format("storyContainer/part{}", page), page == page_);
  animateTutorialArt(whileOpen_, *ui);
  mainButton("gobtn", [this] { turnPage(); });
  button("nobtn", [this] { finish(); });
}

// Hiding the button for 2 s also keeps page turns apart: shrinking and growing take 0.42 s
// together, and page_ is raised only between them.
void UITutorialStory::turnPage() {
  if (!ui->part("gobtn")->visible) return;
  if (page_ == kStoryPages) return finish();
  showButtonLater(whileOpen_, *ui, kStoryButtonDelay);
  const auto scaleTo = [this](double scale) {
    return Global::engine->motion.tween(whileOpen_, ui->part("storyContainer"), kPageTurn)
        .to("scale", scale)
        .ease(Ease::backIn);
  };
  // The pages are swapped while the container has shrunk to nothing, so the change is not seen.
  scaleTo(0).then([this, scaleTo] {
    setVisible(fmt::format("storyContainer/part{}", page_), false);
    setVisible(fmt::format("storyContainer/part{}", ++page_), true);
    scaleTo(1);
  });
}

// Reached from the last page and, through nobtn, from any page, so skipping the story calls done
// just as reading it does.
void UITutorialStory::finish() {
  const auto done = std::exchange(done_, nullptr);
  hide();
  if (done) done();
}

}  // namespace quennary
