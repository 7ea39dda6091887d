/*
 * Builds the station's hub from the table kFacilities and leads from its buttons to the other
 * screens. The constructor makes one button per row, and buttons_[i] belongs to kFacilities[i]
 * from then on; replacing and locking buttons both rely on that. A press runs enter(), which plays
 * the sounds, hides the arrow and moves to the row's screen. Tutorial events take another path,
 * through mark(), which places the one arrow by the same table.
 */
#include "game/station/frame/main_screen.h"

#include "controls/theme.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/station/frame/facility_button.h"
#include "game/station/frame/station_bg.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/station/hangar/hangar_screen.h"
#include "game/tutorial/explain/explanations.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/toolkit/ui_utils.h"

namespace quennary {
namespace {

// "field" is the name that setTouchableForButtons takes as its exception, while "type" is the key
// for facilityOf and for the button itself. A null sound or voice plays nothing.
struct Facility {
  std::string_view field, type;
  Point corner;  ///< the button's top right one, from the middle of the deck
  ScreenId::Id screen;
  const char* sound = nullptr;
  const char* voice = nullptr;  ///< a second later
};
// The row order is also the order in which the buttons are added to the hub and start their
// animations.
constexpr Facility kFacilities[] = {
    {"miningBotsButton", MainScreenButton::MINING_BOTS, {250, -284}, ScreenId::MINING_BOTS},
    {"hangarButton",
     MainScreenButton::HANGAR,
     {-56, -268},
     ScreenId::HANGAR,
     "45_hangar_betreten",
     "56_schiff_einsatzbereit"},
    {"shopButton", MainScreenButton::SHOP, {506, -94}, ScreenId::SHOP_MENU, nullptr, "47_shop_betreten"},
    {"factoryButton", MainScreenButton::FACTORY, {-166, -44}, ScreenId::FACTORY, "46_fabrik_betreten"},
    {"allianceButton", MainScreenButton::ALLIANCE, {440, 70}, ScreenId::ALLIANCE},
    {"storageButton", MainScreenButton::STORAGE, {30, 118}, ScreenId::STORAGE},
};
constexpr double kSecondsApart = 0.05;
constexpr float kEdge = 10;

// The type must be one from the table, as the search result is dereferenced unchecked. The
// reference stays valid, because the table is static.
const Facility& facilityOf(std::string_view type) {
  return *std::ranges::find(kFacilities, type, &Facility::type);
}

// Sends a player without an alliance to the list of alliances. It is asked again at each press, so
// joining one changes the target without a new button.
ScreenId::Id screenOf(const Facility& facility, const BasePlayer& player) {
  const bool seeksAlliance = facility.type == MainScreenButton::ALLIANCE && !player.isInAlliance();
  return seeksAlliance ? ScreenId::ALLIANCE_LIST : facility.screen;
}

/// The plan of the deck. The halls reach over each other's plates, so a plate takes its presses before any
/// hall does.
class DeckPlan final : public Control {
 public:
  DisplayObject* hit(Point local) override {
    // First pass: the plates alone, in child order, with the point converted to each child's own
    // coordinates. Children that aren't facility buttons, or can't be touched, are passed over.
    // Only if no plate is met does the usual search below consider the halls.
    for (const DisplayObjectPtr& child : children()) {
      auto* const button = dynamic_cast<MainScreenButton*>(child.get());
      const Point place = child->matrix().inverse()(local);
      if (button && button->touchable && button->isOnPlate(place)) return button->hit(place);
    }
    return Control::hit(local);
  }
};

}  // namespace

MainScreenUI::MainScreenUI() {
  // Puts the hangar's remembered options back to their defaults whenever the hub is built.
  screenOptions.of<HangarMemory>() = {};
  hub_ = add(make<DeckPlan>(), {.across = 0, .down = 0});
  hub_->name = "plan";
  for (size_t i = 0; i < std::size(kFacilities); ++i) buttons_.push_back(hub_->add(makeButton(i)));
  stationData.addEventListener(scope_, StationDataEvents::CHANGED, [this] { openReached(); });
  arrow_.above = [] { return StationUI::current()->placesAbove(); };

  const auto invite = add(UIUtils::buttonFactory("station_button_up", "station_button_down"),
                          {.left = kEdge, .bottom = kEdge});
  invite->name = "invite";
  invite->setLabelStyle(theme::heading(20));
  invite->setPadding({13, 0, 13, 0});
  invite->setLabel(Global::_ln("cockpit.menu_invitefriends.text"));
  invite->onTriggered(scope_, [] { PopupManager::open(PopupsEnum::INVITE_FRIENDS); });
  addActiveProcesses();
}

std::shared_ptr<MainScreenButton> MainScreenUI::makeButton(size_t index) {
  const Facility& facility = kFacilities[index];
  // Asks for the screen this player would really get: without an alliance, it is the list that has
  // to be installed.
  const bool installed = StationUI::current()->hasScreen(screenOf(facility, player));
  const auto button = make<MainScreenButton>(facility.type, player, stationData, installed);
  button->moveTo(facility.corner.x, facility.corner.y);
  // Capturing the row by reference is fine after this function returns, since it points into the
  // static table.
  button->triggered.connect(scope_, [this, &facility] { enter(facility.type); });
  return button;
}

/// A mission's reward may bring the level that opens a facility.
void MainScreenUI::openReached() {
  for (size_t i = 0; i < buttons_.size(); ++i) {
    // A copy of the pointer, not a reference: it keeps the old button alive after its place in
    // buttons_ is overwritten.
    const auto locked = buttons_[i];
    // A button that opens at level 5 is passed over at level 4 and replaced at level 5. One with
    // opensAt() of 0 is left alone.
    if (locked->opensAt() == 0 || locked->opensAt() > player.getXPLevel()) continue;
    buttons_[i] = makeButton(i);
    // The old button's index has to be read while it is still a child. Taking over its place keeps
    // the order in which buttons are drawn and searched for presses.
    hub_->insert(buttons_[i], hub_->indexOf(*locked));
    locked->removeFromParent();
    buttons_[i]->playAnimation(0);
  }
}

void MainScreenUI::arrange() {
  // Buttons and arrow are children of the hub, so this one scale sizes them together and the
  // table's corners stay in unscaled deck units.
  hub_->setScale(StationBg::deckScale({ownWidth(), ownHeight()}));
  BasicStationScreen::arrange();
}

void MainScreenUI::addActiveProcesses() {
  const auto running = [this] { return player.part<MasteryLevelingStatus>().getNumUpgradeProcesses(); };
  // With no upgrade running there is neither a button nor a listener. This is called from the
  // constructor alone, so the count appears only when the hub is built anew.
  if (running() == 0) return;
  const auto button = add(make<MainActiveProcessesButton>(running()), {.right = kEdge, .bottom = kEdge});
  button->onTriggered(scope_, [] { PopupManager::open(PopupsEnum::STATION_ACTIVE_PROCESS); });
  // Has a scope of its own, so that it can end with the last upgrade while the listeners in scope_
  // stay connected.
  stationData.addEventListener(upgrades_, StationDataEvents::ON_UPGRADE_FINISHED, [this, button, running] {
    if (running() > 0) return button->updateProcesses(running());
    button->removeFromParent();
    upgrades_.reset();
  });
}

void MainScreenUI::enter(std::string_view type) {
  const Facility& facility = facilityOf(type);
  if (type == MainScreenButton::FACTORY) UIProductionTutorialStart::offerAtFactory();
  if (facility.sound) Global::sounds->play(facility.sound, SoundManager::MID_VOLUME);
  if (facility.voice) Global::sounds->play(facility.voice, SoundManager::MID_VOLUME, 1);
  arrow_.hide();
  goTo(screenOf(facility, player));
}

void MainScreenUI::onTransitionCompleteHandler() {
  // Starts the buttons one after another: the first at 0 seconds, the second at 0.05, the sixth at
  // 0.25.
  for (size_t i = 0; i < buttons_.size(); ++i) buttons_[i]->playAnimation(kSecondsApart * double(i));
}

void MainScreenUI::tutorialEvent(const TutorialStep& step) {
  // Steps meant for other screens are ignored, as is any data besides the two names below.
  if (step.nameScreen != ScreenId::MAIN) return;
  if (step.data == "markFactoryBtn") markFactoryBtn();
  if (step.data == "markHangarBtn") markHangarBtn();
}

void MainScreenUI::markFactoryBtn() {
  mark(MainScreenButton::FACTORY, "tutorialarrow.selectfactory.text", {-60, 92},
       TutorialUIArrowGpu::RIGHT_DOWN);
}

void MainScreenUI::markHangarBtn() {
  mark(MainScreenButton::HANGAR, "tutorialarrow.selecthangar.text", {-100, 95}, TutorialUIArrowGpu::RIGHT_UP);
}

/// The arrow is a child of the hub, so that it lies above the other buttons too.
void MainScreenUI::mark(std::string_view type, std::string_view key, Point offset, int direction) {
  // The offset is counted from the button's top right corner. For the factory, (-166, -44) plus
  // (-60, 92) puts the tip at (-226, 48).
  const Point tip = facilityOf(type).corner + offset;
  arrow_.hide();
  arrow_.showInDisplay(key, *hub_, int(tip.x), int(tip.y), direction);
}

void MainScreenUI::setTouchableForButtons(bool enabled, std::string_view exception) {
  // Starts from everything open, so the closures of an earlier call don't add up with this one's.
  lessonLock_.open();
  // Closes a button when both sides agree. With enabled true and "hangarButton", only the hangar
  // is closed; with false, all but the hangar. Without an exception no field matches, so true
  // closes none and false closes all.
  for (size_t i = 0; i < buttons_.size(); ++i)
    if (enabled == (kFacilities[i].field == exception)) lessonLock_.close(buttons_[i]->button());
}

}  // namespace quennary
