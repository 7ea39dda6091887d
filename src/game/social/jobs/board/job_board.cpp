#include "game/social/jobs/board/job_board.h"

#include <fmt/format.h>

#include <algorithm>

#include "controls/press.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/achievements/achievements.h"
#include "game/progress/missions/mission_controller.h"
#include "game/services/analytics/analytics_events.h"
#include "game/social/groups/dialogs/mission_offer.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/groups/lists/group_list.h"
#include "game/social/jobs/job_list.h"
#include "game/social/pvp/quickmatch_create.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/ships/player.h"
#include "game/space/world/sector_controller.h"
#include "game/tutorial/lesson_effects.h"
#include "game/windows/gamepad/navigation.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr std::pair<const char*, int> kHelpChoices[] = {{"all", UnitClass::any},
                                                        {"tank", UnitClass::tank},
                                                        {"supporter", UnitClass::support},
                                                        {"fighter", UnitClass::damage}};

bool mayCreateMatch() {
  const MissionController& missions = MissionController::get();
  return missions.isMissionCollected("fly_pg_noob") || missions.hasActiveMission("first_vs");
}

}  // namespace

UIGroupMissionSelect::UIGroupMissionSelect() : UIElementGpu("UI_GROUPMISSION") {
  name = Name("jobs");
  ui->visible = false;
  setVisible("normalbtn", false);
  row_ = ui->get<Container>("jobs")->add(
      make<JobRow>(JobTile::Marks::lacking, [this](const GroupMissionJob& job) { openDetails(job); }));
  for (const char* tab : {"heading/list/btn", "tabs/grouptabs/grouptab", "tabs/grouptabs/raidtab"})
    widenForFingers(*ui->button(tab), {0.5f, 1});
  widenForFingers(*ui->button("nextbtn"));
  const auto unlessMarked = [this](const char* part, std::function<void()> press) {
    button(part, [this, press = std::move(press)] {
      if (!opensLater()) press();
    });
  };
  unlessMarked("tabs/grouptabs/grouptab", [this] { selectTab(false); });
  unlessMarked("tabs/grouptabs/raidtab", [this] { selectTab(true); });
  unlessMarked("nextbtn", [this] {
    controller.nextPage();
    update();
  });
  const auto leadsTo = [&](const char* part, void (*open)()) {
    unlessMarked(part, [this, open] {
      hideGamepadOptions();
      open();
    });
  };
  leadsTo("heading/list/btn", [] { Global::gpuUI->get<UIFightGroupList>().show(); });
  leadsTo("home_options/createbtn", [] { PopupManager::open(PopupsEnum::FIGHTGROUP_SELECT_LOCATION_POPUP); });
  leadsTo("home_options/match_option/createvsbtn", [] {
    PvpHudAnalyticsEvent::instance().track(Value::object());
    Global::gpuUI->get<UIPVPQuickmatchCreate2>().show();
  });
  button("help_options/helpbtn", [this] { callForHelp(); });
  controller.start();
}

UIGroupMissionSelect::~UIGroupMissionSelect() = default;

bool UIGroupMissionSelect::isLocked() const {
  if (!controller.markedJob.empty() || highlight_ != Highlight::none) return false;
  if (isInLesson(LessonEffect::opensBoard)) return false;
  return isInLesson(LessonEffect::closesBoard) ||
         !Achievements::get().isComplete("tutorial_enter_username") ||
         !MissionController::get().isMissionCollected("build_assrepair");
}

void UIGroupMissionSelect::show() {
  if (isLocked()) return withdraw();
  heads_.addJobOfferHead(JobHeads::Offer::plain);
  reveal();
}

void UIGroupMissionSelect::showToggle(bool open) {
  if (isLocked()) return withdraw();
  heads_.addJobOfferHead(JobHeads::Offer::toggle);
  if (open) reveal();
  update();
}

void UIGroupMissionSelect::reveal() {
  if (!isRevealed()) {
    closeHelpUnitSelect();
    controller.currentPage = 1;
    ui->visible = true;
    Global::dispatcher->dispatch(InterfaceEvent::ELEMENT_ADDED);
    Global::engine->motion.tween(scope_, ui, 0.18).from("alpha", 0).to("alpha", 1);
    heads_.showBoardOpen(true);
  }
  update();
}

void UIGroupMissionSelect::hide() {
  closeHelpUnitSelect();
  hideGamepadOptions();
  ui->visible = false;
  unMark();
  if (highlight_ == Highlight::shown) removeHighlight();
  row_->show({});
  heads_.showBoardOpen(false);
}

void UIGroupMissionSelect::withdraw() {
  hide();
  heads_.clear();
}

void UIGroupMissionSelect::activateJob() {
  if (isRevealed()) hide();
  heads_.updateJobHead();
}

void UIGroupMissionSelect::deactivateJob() {
  closeHelpUnitSelect();
  heads_.removeJobHead();
}

void UIGroupMissionSelect::update() {
  if (!isRevealed()) return;
  const bool hasTabs = Global::basePlayer->getXPLevel() >= kRaidLevel;
  if (!hasTabs) controller.raidGroupsFilter = false;
  setVisible("tabs", hasTabs);
  setVisible("tabs/grouptabs/grouptab_active", !controller.raidGroupsFilter);
  setVisible("tabs/grouptabs/raidtab_active", controller.raidGroupsFilter);
  // The lesson calls the board by its name, and is about nothing else.
  const bool opensList = !isInLesson(LessonEffect::endsWithGroup);
  setVisible("heading/list", opensList);
  setVisible("heading/title", !opensList);
  setVisible("home_options", isAtHome());
  setVisible("help_options", !isAtHome());
  setVisible("home_options/match_option", mayCreateMatch());
  row_->show(controller.jobsOnPage());
  setText("numgroups", fmt::format("{}/{}", controller.currentPage, controller.maxPages()));
  ui->part("nextbtn")->alpha = controller.maxPages() > 1 ? 1 : 0.35f;
  pointAtMarkedJob();
  if (highlight_ == Highlight::pending) runHighlight();
}

void UIGroupMissionSelect::selectTab(bool raids) {
  if (std::exchange(controller.raidGroupsFilter, raids) == raids) return;
  controller.currentPage = 1;
  update();
}

bool UIGroupMissionSelect::opensLater(std::string_view job) const {
  if (controller.markedJob.empty() || controller.markedJob == job) return false;
  if (Player* const ship = Global::getPlayer()) ship->notify("station.opens_later.text");
  return true;
}

void UIGroupMissionSelect::openDetails(const GroupMissionJob& job) {
  if (opensLater(job.getName())) return;
  hideGamepadOptions();
  Global::gpuUI->get<UIFightGroupMissionOffer>().show(job.getGroup(), job.isLocalGroupJob());
}

// Calling for help.

void UIGroupMissionSelect::callForHelp() {
  hide();
  showHelpUnitSelect();
}

void UIGroupMissionSelect::showHelpUnitSelect(std::function<void(int)> callback) {
  if (uiHelpSelect) return;
  if (!callback) callback = [](int type) { Global::getGroupController()->createHelpFightgroup(type); };
  // Beginners all fly the same ship, so there are no classes to ask for.
  if (Global::getSector()->getCurrent()->isForStarters()) return callback(UnitClass::any);
  uiHelpSelect = add(Global::models->getClip("UI_GROUPMISSION_HELP_SELECT"));
  Global::dispatcher->dispatch(InterfaceEvent::ELEMENT_ADDED);
  Scope& shown = uiHelpSelect->companion<Scope>();
  for (const auto& [part, type] : kHelpChoices) {
    onPress(shown, *buttonIn(*uiHelpSelect->clip(part)), [this, callback, type] {
      callback(type);
      closeHelpUnitSelect();
    });
  }
  widenForFingers(*uiHelpSelect->button("cancel"));
  onPress(shown, *uiHelpSelect->part("cancel"), [this] { closeHelpUnitSelect(); });
  Global::engine->motion.tween(shown, uiHelpSelect, 0.18).from("alpha", 0);
}

void UIGroupMissionSelect::closeHelpUnitSelect() {
  if (const auto chooser = std::exchange(uiHelpSelect, nullptr)) chooser->removeFromParent();
}

// The tutorial.

void UIGroupMissionSelect::markJob(const GroupMissionJob& job) {
  controller.markedJob = job.getName();
  controller.raidGroupsFilter = job.isInstanceMission();
  controller.check();
  if (!isRevealed() || row_->tileOf(controller.markedJob)) return;
  controller.nextPage();
  update();
}

void UIGroupMissionSelect::pointAtMarkedJob() {
  const auto tile = row_->tileOf(controller.markedJob);
  if (tile && tile == pointedAt_.lock()) return;
  tutorialArrow.hide();
  pointedAt_ = tile;
  if (!tile) return;
  const DisplayObjectPtr tip = tile->getUI()->part("tip");
  tutorialArrow.showInDisplay("tutorialarrow.selectmission.text", *tile, int(tip->x), int(tip->y),
                              TutorialUIArrowGpu::RIGHT_UP);
}

void UIGroupMissionSelect::unMark() {
  if (std::exchange(controller.markedJob, {}).empty()) return;
  pointAtMarkedJob();
  update();
}

void UIGroupMissionSelect::highlight(std::function<void()> onFinish) {
  if (onFinish) onHighlighted_ = std::move(onFinish);
  removeHighlight();
  highlight_ = Highlight::pending;
  controller.check();
}

void UIGroupMissionSelect::runHighlight() {
  highlight_ = Highlight::shown;
  setVisible("normalbtn", true);
  Global::gpuUI->highlightDisplay(ui);
  if (const auto finish = std::exchange(onHighlighted_, nullptr)) finish();
}

void UIGroupMissionSelect::removeHighlight() {
  if (std::exchange(highlight_, Highlight::none) != Highlight::shown) return;
  setVisible("normalbtn", false);
  Global::gpuUI->revertHighlightDisplay();
}

// The gamepad.

void UIGroupMissionSelect::showGamepadOptions(bool openedWithHelp) {
  if (!Global::gamepad->hasGamePad()) return;
  isOpenedWithHelp = openedWithHelp;
  gamepadHelper = std::make_unique<GamePadNavigationHelper>();
  gamepadHelper->addListControll(ui, [this] {
    GamePadNavigationHelper::Elements elements;
    const auto offer = [&](const DisplayObjectPtr& part) {
      elements.push_back(GamePadNavigationHelper::getHelperElement(part));
    };
    if (isAtHome() && mayCreateMatch()) offer(ui->part("home_options/match_option/createvsbtn"));
    offer(ui->part(isAtHome() ? "home_options/createbtn" : "help_options/helpbtn"));
    if (ui->part("nextbtn")->visible) offer(ui->part("nextbtn"));
    for (const auto& tile : row_->tiles()) offer(tile);
    return elements;
  });
}

void UIGroupMissionSelect::hideGamepadOptions() {
  if (const auto helper = std::move(gamepadHelper)) helper->removeDPadControll();
  if (std::exchange(isOpenedWithHelp, false)) hide();
}

}  // namespace quennary
