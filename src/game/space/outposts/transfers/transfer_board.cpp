/*
 * Builds the row of transfer tiles and keeps it in step with events. The constructor sets up the
 * scrolling row, then one shared refresh rebuilds the tiles, the slot count, the storage bar and
 * the gamepad's targets whenever a transfer, a slot or the cargo changes. Tiles are made anew each
 * time, so nothing may hold on to one across a refresh. Presses on the tiles and on the slot
 * button go through orders_, which asks the player and sends the request.
 */
#include "game/space/outposts/transfers/transfer_board.h"

#include <fmt/format.h>

#include "controls/scroll_box.h"
#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/space/outposts/outpost_levels.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/outposts/transfers/transfer_tiles.h"
#include "game/space/outposts/waves/pirate_waves.h"
#include "game/space/ships/player.h"
#include "game/tutorial/lesson_effects.h"
#include "game/windows/gamepad/gamepad.h"

namespace quennary {
namespace {

constexpr int kMostTransferSlots = 5;
constexpr float kTilePitch = 200;
constexpr int kIntoSend = 16;

DisplayObjectPtr partOf(const DisplayObject& tile, std::string_view path) {
  // The cast is unchecked, so only tiles that are a UIElementGpu may be passed.
  return static_cast<const UIElementGpu&>(tile).getUI()->part(path);
}

}  // namespace

// storageWidth_ takes the full width of the bar before the constructor clips it to 0;
// showStorage() scales that width later.
TransferBoard::TransferBoard(std::shared_ptr<OutpostModel> outpost, TransferView view, bool onlySpeedUp)
    : UIElementGpu("UI_MATERIALTRANSFER"),
      outpost_(std::move(outpost)),
      onlySpeedUp_(onlySpeedUp),
      storageWidth_(ui->part("levelbar/bar")->width()),
      orders_(view) {
  const DisplayObjectPtr area = ui->part("view");
  row_ = ui->get<Container>("container")->add(make<ScrollBox>(ScrollBox::Ways::across));
  row_->setSize(area->width(), area->height());
  row_->setBars(ScrollBox::Bars::none);
  row_->setBeyond(1);
  row_->setCentred(true);
  row_->setPaging(true, kTilePitch);
  // The row moves while it scrolls, so the page buttons are checked in every frame.
  onFrame(scope_, [this](double) { showPageButtons(); });
  button("previous", [this] { turnPage(-1); });
  button("next", [this] { turnPage(1); });
  button("slots/addslot", [this] { orders_.extraSlot(ui->part("slots/addslot")); });
  Global::gamepad->addGpuTrigger(scope_, ui->part("previous"), "left_button");
  Global::gamepad->addGpuTrigger(scope_, ui->part("next"), "right_button");
  for (const char* part : {"facts", "slots"}) setVisible(part, !onlySpeedUp);
  // The facts are hidden in this mode, and the storage bar moves into their place.
  if (onlySpeedUp) ui->part("levelbar")->x = ui->part("facts")->x;

  // The order matters: bindGamepad() reads the tiles that generateSlots() makes and the visibility
  // of the slot button that showSlotCount() sets.
  const auto refresh = [this] {
    generateSlots();
    showSlotCount();
    showStorage();
    bindGamepad();
  };
  // A speed-up needs no new tiles: each follows its own transfer.
  Dispatcher& dispatcher = *Global::dispatcher;
  for (const auto notice : {TransferEvent::STARTED, TransferEvent::COMPLETE, TransferEvent::SLOTUP})
    dispatcher.addEventListener(scope_, notice, refresh);
  dispatcher.addEventListener(scope_, TransferEvent::STARTED, [this] { hasStarted_ = true; });
  dispatcher.addEventListener(scope_, CargoEvent::UPDATE, refresh);
  Global::server->addExtensionListener(scope_, "onTransfersCancelled",
                                       [refresh](const Value&) { refresh(); });
  Global::server->addExtensionListener(scope_, "onUpdateStationInventory",
                                       [this](const Value&) { showStorage(); });
  // Starts the bar empty, so that the first refresh fills it up from 0.
  ui->clip("levelbar/bar")->setClipWidth(0);
  showFacts();
  refresh();
}

void TransferBoard::showFacts() {
  const OutpostUpgradeLevel level = OutpostUpgradeBlueprints::of(*outpost_);
  // During a wave pause or in a lesson that hurries transfers, the outpost's own speed is replaced
  // by the word for "instant".
  const bool express =
      Global::basePlayer->part<PirateWaves>().isWavePause() || isInLesson(LessonEffect::hurriesTransfers);
  setText("facts/speedamount",
          express ? Global::_ln("instant.text") : Utils::timeToCountDown(level.getSpeed(), true));
  setText("facts/feeamount", percentText(level.getOwnerFee()));
  setText("facts/volumeamount",
          fmt::format("{}/{}", level.getVolume(), Global::_ln("UI_MATERIALTRANSFER.Slot.text")));
}

void TransferBoard::showSlotCount() {
  // The base slots count as owned too. Once the sum reaches 5, the button for another slot and its
  // label disappear.
  const int owned = BasePlayer::kBaseSlots + Global::basePlayer->getExtraTransferSlots();
  setText("slots/slotsused", fmt::format("{}/{}", owned, kMostTransferSlots));
  for (const char* part : {"slots/addslot", "slots/addslotlabel"})
    setVisible(part, owned < kMostTransferSlots);
}

void TransferBoard::showStorage() {
  const RawStorage storage = rawStorage();
  setText("levelbar/fillamount",
          Utils::numberFormat(storage.stored) + "/" + Utils::numberFormat(storage.capacity));
  // A capacity of 0 gives an empty bar instead of a division by zero. An overfull storage stops at
  // the full width: 1200 of 1000 gives 1, while the text still shows both numbers.
  const double part = storage.capacity > 0 ? std::min(1., double(storage.stored) / storage.capacity) : 0;
  // Ends a tween that is still running, so that two of them don't pull at the same width.
  filling_.reset();
  Global::engine->motion.tween(filling_, ui->part("levelbar/bar")).to("clipWidth", storageWidth_ * part);
}

void TransferBoard::generateSlots() {
  BasePlayer& player = *Global::basePlayer;
  const Player* const ship = Global::getPlayer();
  // There is no offer without a ship, in speed-up mode, or when no material on board is worth
  // sending. Free and locked slots then get no tile at all.
  const auto offer = ship && !onlySpeedUp_
                         ? transferOffer(ship->cargo.getMaterials(), OutpostUpgradeBlueprints::of(*outpost_),
                                         outpost_->getBuilderName() == player.getName())
                         : std::nullopt;
  slotArrow_.hide();  // it pointed at a tile that goes now
  tiles_ = make<Control>();
  float width = 0;
  for (const MaterialTransferSlot& slot : player.part<MaterialTransfers>().getSlots(outpost_->getId())) {
    // Running transfers have an id of 0 or more; a negative id marks a slot without one.
    const bool running = slot.getId() >= 0;
    if (!running && !offer) continue;
    DisplayObjectPtr tile;
    if (running)
      tile = make<MaterialTransferActiveSlot>(orders_, slot);
    else
      tile = make<MaterialTransferOfferSlot>(orders_, *offer, slot.isLocked());
    tiles_->add(tile)->x = width;
    width += kTilePitch;
  }
  tiles_->setSize(width, row_->height());
  row_->setContent(tiles_);
  setVisible("nothing", width == 0);
  // The width doubles as the test for an empty row, since each tile adds 200: two running
  // transfers and a free slot without an offer give 400.
  if (width == 0) emptied();
}

void TransferBoard::bindGamepad() {
  if (!Global::gamepad->hasGamePad()) return;
  GamePadNavigationHelper::Elements elements;
  // The tile's name tells which button it has: "running" tiles can be sped up, the others send.
  for (const DisplayObjectPtr& tile : tiles_->children())
    elements.push_back(GamePadNavigationHelper::getHelperElement(
        partOf(*tile, tile->name == "running" ? "speedup" : "send")));
  if (const DisplayObjectPtr add = ui->part("slots/addslot"); add->visible && !onlySpeedUp_)
    elements.push_back(GamePadNavigationHelper::getHelperElement(add));
  // The old bindings point at tiles that have just been replaced, so they are removed before the
  // new ones are added.
  gamepadHelper_.removeDPadControll();
  gamepadHelper_.addDPadControll(ui, std::move(elements), {}, [this](const DisplayObjectPtr& chosen) {
    // Turns the chosen button's place within the row into its page: x = 450 gives 450 / 200 =
    // 2.25, so page 2. The slot button lies outside the row and scrolls nothing.
    if (chosen != ui->part("slots/addslot"))
      row_->showPage(size_t(tiles_->fromStage(chosen->toStage({})).x / kTilePitch));
  });
}

void TransferBoard::showPageButtons() {
  // The margin of 1 keeps the buttons from showing for a tiny remainder of a scroll.
  setVisible("previous", row_->position().x > 1);
  setVisible("next", row_->position().x < row_->mostPosition().x - 1);
}

void TransferBoard::turnPage(int direction) {
  // Clamped while still an int: from page 0, a step of -1 would otherwise wrap to a huge size_t.
  row_->showPage(size_t(std::max(0, int(row_->page()) + direction)));
}

void TransferBoard::markTransferSlot(const DisplayObjectPtr& closer) {
  // After the start the arrow moves from the tile to the closer, and without a closer it just goes
  // away. Before it, nothing is drawn if the row has no free tile.
  if (hasStarted_) {
    slotArrow_.hide();
    if (!closer) return;
    const int size = int(closer->height());
    closeArrow_.showArrow("tutorialarrow.closematerialtransfer.text", *closer->parent(), closer, size / 4,
                          size * 3 / 4, TutorialUIArrowGpu::LEFT_UP);
  } else if (const DisplayObjectPtr free = tiles_->find("free")) {
    slotArrow_.showArrow("tutorialarrow.selecttransferslot.text", *this, partOf(*free, "face/transferlabel"),
                         -kIntoSend, kIntoSend);
  }
}

}  // namespace quennary
