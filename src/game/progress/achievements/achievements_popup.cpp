#include "game/progress/achievements/achievements_popup.h"

#include "controls/scroll_box.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/progress/achievements/achievement_art.h"
#include "game/progress/achievements/achievements.h"
#include "game/progress/levels/celebration.h"

namespace quennary {
namespace {

constexpr std::string_view kTopButtons[] = {"general", "fight", "crafting", "domination"};
constexpr float kTileGap = 8, kTileMedal = 104;

}  // namespace

AchievementsPopup::AchievementsPopup() : PopupBase("achievements.title") {
  options.name = "achievements";
  options.atlas = "achievements_dynamic";
}

void AchievementsPopup::initPopup() {
  art_ = content->add(Global::models->getClip("UI_ACHIEVEMENTS"));
  const Rect room = art_->part("list")->localBounds();
  list_ = art_->clip("list")->add(make<ScrollBox>());
  list_->setSize(room.width, room.height);
  list_->setShade();
  for (const std::string_view category : kTopButtons)
    button(art_->clip(category)->part("btn"), [this, category] { showCategory(category); });
  showCategory(kTopButtons[0]);
  showProgress();
  Global::dispatcher->addEventListener(
      whileOpen_, AchievementEvent::UPDATE,
      [this](const AchievementEvent& event) { fillTile(*event.achievement); });
  Global::dispatcher->addEventListener(whileOpen_, AchievementEvent::GLOBAL_PROGRESS,
                                       [this] { showProgress(); });
}

void AchievementsPopup::showCategory(std::string_view category) {
  for (const std::string_view tab : kTopButtons) art_->clip(tab)->part("selected")->visible = tab == category;
  const auto page = make<LayoutGroup>();
  const auto grid = page->add(make<Container>());
  tiles_.clear();
  for (const Achievement& achievement : Achievements::get().getByCategory(category)) {
    const size_t index = tiles_.size();
    const auto tile = grid->add(Global::models->getClip("UI_ACHIEVEMENT_TILE"));
    const Rect size = tile->part("open")->boundsIn(tile.get());
    tile->name = Name(achievement.name());
    tile->moveTo(float(index % 2) * (size.width + kTileGap), float(index / 2) * (size.height + kTileGap));
    page->setSize(2 * size.width + kTileGap, tile->y + size.height);
    tiles_[achievement.name()] = tile;
    fillTile(achievement);
    Global::engine->motion.tween(whileOpen_, tile, 0.2).from("alpha", 0).delay(0.03 * double(index / 2));
  }
  list_->setContent(page);
  list_->scrollTo({});
}

void AchievementsPopup::fillTile(const Achievement& achievement) {
  const auto found = tiles_.find(achievement.name());
  if (found == tiles_.end()) return;
  ClipSprite& tile = *found->second;
  const bool done = achievement.isComplete();
  tile.part("open")->visible = !done;
  tile.part("done")->visible = done;
  const auto state = tile.clip(done ? "done" : "open");
  state->text("title")->setText(achievementTitle(achievement));
  state->text("description")->setText(achievementDescription(achievement));
  if (std::exchange(tile.data, Value(done)) != Value(done))
    showMedal(*tile.clip("medal"), achievement, kTileMedal);
  if (done) return;
  state->text("counter")->setText(fmt::format("{} / {}", achievement.current(), achievement.max()));
  state->text("reward")->setText(std::to_string(achievement.getSolarReward()));
  fillBar(*state->clip("bar"), achievement.current(), achievement.max());
}

void AchievementsPopup::showProgress() {
  const Achievements& model = Achievements::get();
  const int done = model.numCompletedAchievements(), total = std::max(model.numAchievements(), 1);
  const auto footer = art_->clip("footer");
  footer->text("counter")->setText(fmt::format("{} / {}", done, model.numAchievements()));
  footer->text("percent")->setText(percentText(100 * done / total));
  fillBar(*footer->clip("bar"), done, total);
}

}  // namespace quennary
