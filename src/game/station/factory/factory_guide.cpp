/*
 * Decides where the arrow of the factory's hub points, for the tutorial and for a mission with its
 * own words. The entry points set guide_, and point turns it, together with the open tab and the
 * states of the cards, into a target and a text. point starts by hiding the old arrow, so it can
 * be called again whenever one of these has changed.
 */
#include <fmt/format.h>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/progress/missions/mission_controller.h"
#include "game/station/factory/factory_screen.h"
#include "game/station/factory/products.h"
#include "rules/items.h"

// The arrow of the factory's hub.
namespace quennary {

void FactoryScreenUI::onTransitionCompleteHandler() {
  // A guide that is already under way isn't replaced by the mission's.
  if (guide_ != Guide::none) return;
  const int done = MissionController::get().getMissionActiveTaskIndex("refine_for_first_weapon");
  if (done == 1) guideLater(Guide::redrock);
  if (done == 2) guideLater(Guide::rocket);
}

void FactoryScreenUI::tutorialEvent(const TutorialStep& step) {
  if (step.nameScreen != ScreenId::FACTORY) return;
  if (step.data == "clearTutorialArrow") clearTutorialArrow();
  if (step.data == "markRefiningBtn")
    Global::engine->clock.after(scope_, kTutorialPause, [this] { markRefiningBtn(); });
  if (step.data == "markProduceBtn")
    Global::engine->clock.after(scope_, kTutorialPause, [this] { markProduceBtn(); });
}

void FactoryScreenUI::markRefiningBtn() {
  guide_ = Guide::refining;
  point();
}

void FactoryScreenUI::markProduceBtn() {
  guide_ = Guide::production;
  // The other tabs are locked just when production is open and has a running job. On the refining
  // tab the player still needs them to get across.
  if (category_ == FACTORY_PRODACTION && firstView(SlotView::State::running)) setClickTabBar(false);
  point();
}

void FactoryScreenUI::setClickTabBar(bool touchable) {
  // Opening first makes repeated calls harmless: earlier locks go, and then the tabs beside the
  // selected one are closed if asked.
  lessonLock_.open();
  for (size_t i = 0; i < tabs_->count(); ++i)
    if (!touchable && i != tabs_->selected()) lessonLock_.close(tabs_->tab(i));
}

void FactoryScreenUI::removeTutorialLiteners() {
  guide_ = Guide::none;
  pointing_.reset();
}

void FactoryScreenUI::guideLater(Guide guide) {
  guide_ = guide;
  arrow_.hide();
  // Drops a call that is still waiting, so two quick changes don't both point. It has a scope of
  // its own because scope_ also carries the tutorial's delays.
  pointing_.reset();
  if (guide != Guide::none) Global::engine->clock.after(pointing_, kTutorialPause, [this] { point(); });
}

void FactoryScreenUI::point() {
  arrow_.hide();
  const bool refining = guide_ == Guide::refining || guide_ == Guide::redrock;
  const bool mission = guide_ == Guide::redrock || guide_ == Guide::rocket;
  // True when the open tab isn't the one that the guide is about. Just the tutorial's production
  // guide then points at the tab to press; the others leave the arrow hidden.
  if (refining != (category_ == FACTORY_RECYCLING)) {
    if (guide_ != Guide::production) return;
    setClickTabBar(true);  // the refining lesson, which has locked it, may end only later
    const auto& tab = tabs_->tab(FACTORY_PRODACTION);
    return arrow_.showArrow("tutorialarrow.selectproduction.text", *this, tab, int(tab->width() / 2),
                            int(tab->height()), TutorialUIArrowGpu::LEFT_UP);
  }
  const std::string work = refining ? "refining" : "production";
  // From here the order sets the priority: a card being collected silences the arrow, a ready one
  // comes before a running one, and the first card is the last resort.
  if (firstView(SlotView::State::collecting)) return;
  if (const auto ready = firstView(SlotView::State::ready)) {
    reveal(*ready);
    const char* const ofMission = refining ? "collectrefiningredrock" : "collectproducedlauncher";
    return pointAt(mission ? ofMission : "collect" + work, ready->mainButton());
  }
  if (const auto running = firstView(SlotView::State::running)) {
    reveal(*running);
    // In a mission the words change with the speed-ups used: after 0, 1 and 2 the text ends in 1,
    // 2 and 3, and it stays at 3 after that. Outside a mission it ends in 1.
    const int done = mission ? std::min(running->process().getTurboTimes(), 2) : 0;
    return pointAt(fmt::format("use{}speedup{}", work, done + 1), running->mainButton());
  }
  if (!mission && !cards().empty()) pointAt("select" + work + "slot", cards().front());
}

void FactoryScreenUI::pointAt(std::string_view stem, const DisplayObjectPtr& target) {
  pointTo(arrow_, fmt::format("tutorialarrow.{}.text", stem), *this, target);
}

/// A mission's words are only true of its own jobs.
std::shared_ptr<SlotView> FactoryScreenUI::firstView(SlotView::State state) const {
  // 0 accepts a job with whatever result, which is what the tutorial's guides need.
  const int wanted = guide_ == Guide::redrock  ? item::kRedsteel
                     : guide_ == Guide::rocket ? item::kFirstLauncher
                                               : 0;
  // Cards that aren't a SlotView fail the cast and are passed over; the first match in the order
  // of the cards wins.
  for (const DisplayObjectPtr& card : cards())
    if (auto view = std::dynamic_pointer_cast<SlotView>(card);
        view && view->state() == state && (wanted == 0 || view->result() == wanted))
      return view;
  return nullptr;
}

}  // namespace quennary
