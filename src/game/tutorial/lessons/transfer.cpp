/*
 * Drives one lesson from the flight to the finished transfer. Each tick first settles whether
 * there is anything to mark: without a ship, the right sector or an outpost, with the transfer
 * window open or after the sending, the arrows are removed. Otherwise it starts the warp once,
 * points at the outpost while the ship is far away, and then marks the menu, first its opener and
 * next the transfer button. The event that a transfer has started only sets a flag, which a later
 * tick reads together with the popup.
 */
#include "controls/press.h"
#include "game/core/events.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/outposts/outpost.h"
#include "game/space/outposts/outpost_menu.h"
#include "game/space/outposts/transfers/material_transfer_popup.h"
#include "game/space/ships/player.h"
#include "game/space/travel/travel.h"
#include "game/space/world/game_world.h"
#include "game/tutorial/lessons/lessons.h"
#include "game/tutorial/script/outpost_guide.h"
#include "game/tutorial/script/tutorial_script.h"
#include "game/windows/popups/popup_manager.h"
#include "platform/device.h"

namespace quennary {
namespace {

/// Carries the ship to the outpost and leads through its menu and the transfer window. Other ships are out of
/// sight meanwhile. The goal is reached when that window has closed after a transfer began.
class FlyToOutPostAndTransfer final : public ITutorialScript {
  static constexpr int kNear = 500, kIntoButton = 25;
  // As an offset this lies about 354 from the outpost, which is within kNear, so the menu gets
  // marked after the warp.
  static constexpr Vector2D kMooring{250, 250};

  void start() override {
    AmplitudeTracker::sendTutorialStep(11);
    Global::dispatcher->addEventListener(scope_, TransferEvent::STARTED, [this] { hasSent_ = true; });
  }

  void tick() override {
    const auto popup = PopupManager::getPopupByClass<MaterialTransferPopup>();
    // Starting a transfer is not enough: the goal waits for a tick without the popup.
    if (hasSent_ && !popup) completeGoal();
    Player* const ship = EntityGuide::flyingShip();
    const bool isHere = ship && EntityGuide::isInMoonstoneSector();
    OutPost* const found = isHere ? OutpostGuide::current() : nullptr;
    if (!found || hasSent_ || popup) {
      // Whoever has left the sector is led back.
      if (ship && !isHere && !hasSent_ && !popup)
        guide_.toMoonstone();
      else
        guide_.clear();
      removeArrows();
      if (popup) popup->markTransferSlot({});
      // The next ship has to be flown there again, and the others hidden anew.
      if (!ship) hasArrived_ = false;
      return;
    }
    OutPost& outpost = *found;
    if (!std::exchange(hasArrived_, true)) {
      hideOtherShips(*ship);
      ship->part<Travel>().startWarpTo(outpost, false, {}, kMooring);
    }
    if (EntityGuide::distanceTo(outpost) > kNear) return guide_.toEntity(outpost, "");
    guide_.clear();
    markMenu(outpost.getMenu());
  }

  void hideOtherShips(const Player& own) {
    for (SpaceShip* const other : Global::world->entities.getEntitylistByClass<SpaceShip>()) {
      if (other == &own) continue;
      other->hide();
      // Kept by id, since a ship may be gone by the time exit looks for it.
      hidden_.push_back(other->getId());
    }
  }

  void markMenu(UIOutpostMenu& menu) {
    ClipSprite& art = *menu.getContent();
    const DisplayObjectPtr opener = art.part("opener"), transfer = art.part("ready_options/transfer/btn");
    keepClearOfHud(menuArrow_);
    keepClearOfHud(transferArrow_);
    if (!menuArrow_.isVisible()) {
      menu.openWithoutCloser();
      // On a phone the box would reach under the chat above it.
      const bool below = Device::current().touch;
      menuArrow_.showArrow("tutorialarrow.openoutpostmenu.text", art, opener, kIntoButton,
                           below ? int(opener->height()) : 0,
                           below ? TutorialUIArrowGpu::LEFT_UP : TutorialUIArrowGpu::RIGHT_DOWN);
      onPress(press_, *transfer, [] { AmplitudeTracker::sendTutorialStep(12); });
    }
    // The two arrows take turns: the second shows only once the opener is no longer visible.
    menuArrow_.setVisible(opener->visible);
    // The rows of the menu get their places when it opens.
    if (opener->visible) return transferArrow_.hide();
    // With a button 80 high the arrow gets the offsets 25 and 55.
    transferArrow_.showArrow("tutorialarrow.opentransferwindow.text", art, transfer, kIntoButton,
                             int(transfer->height()) - kIntoButton, TutorialUIArrowGpu::LEFT_UP);
  }

  void removeArrows() {
    menuArrow_.hide();
    transferArrow_.hide();
    press_.reset();
  }

  void exit() override {
    removeArrows();
    // The arrows go in any case, but without a world there are no ships to show again.
    if (!Global::world) return;
    for (const int id : hidden_)
      if (SpaceShip* const other = Global::world->entities.getSpaceShip(id)) other->unHide();
  }

  TutorialUIArrowGpu menuArrow_, transferArrow_;
  std::vector<int> hidden_;
  bool hasArrived_ = false, hasSent_ = false;
  Scope press_;
};

}  // namespace

void addTransferLessons(Features& features) {
  using enum LessonEffect;
  features.add(tutorialStep<FlyToOutPostAndTransfer>("tutorial_transfer_moonstone_30",
                                                     {closesMiningGate, closesBoard, hurriesTransfers}));
}

}  // namespace quennary
