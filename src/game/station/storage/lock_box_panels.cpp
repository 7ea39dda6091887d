/*
 * Draws the pieces of the lock-box screen: the strip of keys, a box with its needs, its possible
 * contents and the opening show. The strip is kept and gets new numbers through setKeys, while the
 * box and contents panels read their data only in their constructors, so a change needs new
 * panels. The opening panel starts its rattling loop when made and keeps it up until starAnimation
 * swaps it for the reward. The panels send nothing to the server themselves: they offer buttons
 * and a signal for their owner to connect.
 */
#include "game/station/storage/lock_box_panels.h"

#include <fmt/format.h>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/station/factory/products.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/storage/reward_show.h"
#include "game/windows/toolkit/rotators.h"

namespace quennary {
namespace {

constexpr size_t kShownKeyKinds = 4;
constexpr float kSceneInset = 14;
constexpr Point kBoxPlace{190, 270}, kLockPlace{600, 206};

/// Where the contents stand, in the blueprint's order: from the middle of the panel, and from its top.
struct ContentSlot {
  float across, top, size;
};
// The index is the blueprint's place: 0 to 2 form the lower row, 3 and 4 flank the upper one, 5 is
// its large middle.
constexpr ContentSlot kContentSlots[] = {{-172, 290, 96}, {0, 290, 96},   {172, 290, 96},
                                         {-180, 90, 110}, {180, 90, 110}, {0, 62, 150}};

std::shared_ptr<TextField> addCentred(LayoutGroup& panel, std::string_view text, float width, TextStyle style,
                                      float top, float across = 0) {
  // The style is a copy, so setting its alignment does not touch the caller's.
  style.align = Align::centre;
  return panel.add(fittedLabel(text, width, style), {.top = top, .across = across});
}

std::shared_ptr<LayoutGroup> makeKeysBox(int itemTypeId, int required, int held) {
  const auto slot = make<LayoutGroup>();
  slot->name = fmt::format("needs{}", itemTypeId).c_str();
  slot->setSize(66, 80);
  slot->setBackground(stretchableImage("lock_box_key_bg"));
  slot->add(make<ItemPicture>(ItemPicture::SMALL, itemTypeId), {.top = 3, .across = 0})->setSize(66, 52);
  // The figure is what the box needs, not what is held: for 3 needed and 2 held it reads 3 in the
  // warning colour.
  addCentred(*slot, countText(required), 60,
             amountStyle(22, required > held ? theme::kWarning : theme::kText), 50);
  return slot;
}

}  // namespace

KeyoverlayPanel::KeyoverlayPanel() : LayoutGroup(row(18, {12, 0, 12, 0}, Vertical::middle, Align::centre)) {
  name = "keys";
  setSize(CenterPanel::kSize.x, 68);
  setBackground(theme::inset());
}

void KeyoverlayPanel::setKeys(const InventoryController& inventory) {
  for (const InventoryItem& key : inventory.getInventoryFromItemTypes("keycard")) {
    // A kind seen for the first time gets a null entry, filled through this reference below; later
    // calls only change the text, so repeated updates add no second slot or button.
    auto& amount = amounts_[key.id];
    if (!amount) {
      const auto slot = add(make<LayoutGroup>(row(0, {}, Vertical::middle)));
      slot->name = fmt::format("key{}", key.id).c_str();
      slot->add(make<ItemPicture>(ItemPicture::SMALL, key.id))->setSize(60, 48);
      amount = slot->add(fittedLabel("", 50, amountStyle(22, theme::kText)));
      // The id is copied, since key ends with the loop, long before a click.
      slot->add(pictureButton("plus", "lock_box_btn_pls_normal", "lock_box_btn_pls_hover"))
          ->onTriggered(scope_, [this, id = key.id] { triggered(id); });
    }
    amount->setText(countText(key.amount));
  }
}

LeftLockBoxPanel::LeftLockBoxPanel(const ItemType& box, const LockboxBlueprint& blueprint,
                                   const InventoryController& inventory) {
  constexpr float kInner = kSize.x - 32;
  name = "box";
  setSize(kSize.x, kSize.y);
  setBackground(stretchableImage("lock_box_left", 30));
  add(stationImage("lock_blur"), {.top = 8, .across = 0});
  add(make<ItemPicture>(ItemPicture::PEDESTAL, box.id), {.top = 14, .across = 0})->setSize(260, 200);
  add(fittedLabel(countText(inventory.getItem(box.id).amount), 110,
                  amountStyle(38, theme::kGold, Align::right)),
      {.top = 164, .right = 16});
  addCentred(*this, Global::_ln(box.name + ".name"), kInner, theme::heading(26), 218);
  if (!blueprint.getRequiredKeys().empty())
    addCentred(*this, Global::_ln("lockbox.required_keys_to_open.text"), kInner,
               theme::text(20, theme::kQuiet), 268);
  const auto keys = add(make<LayoutGroup>(row(5)), {.top = 300, .across = 0});
  // Four slots take 4 * 66 + 3 * 5 = 279 of the panel's 310; a fifth would need 350. Kinds left
  // out here still count when the box is opened.
  for (const LockboxBlueprint::Key& key : blueprint.getRequiredKeys())
    if (keys->children().size() < kShownKeyKinds)
      keys->add(makeKeysBox(key.id, key.amount, inventory.getItem(key.id).amount));
  Global::engine->motion.tween(scope_, keys, 0.3).from("alpha", 0);

  btn = add(stationButton("unlock", "lockbox.unlock_button.text", theme::Role::main, kInner, 60),
            {.bottom = 16, .across = 0});
  const int level = missingLevel(box.id);
  if (level > 0) add(levelLockBadge(level), {.top = 16, .across = 0});
  // The badge explains a missing level; a box without a blueprint also keeps its button disabled,
  // but gets no badge for that.
  btn->setEnabled(level == 0 && blueprint);
}

RightLockBoxPanel::RightLockBoxPanel(const LockboxBlueprint& blueprint) {
  constexpr float kText = 176;
  name = "contents";
  setSize(kSize.x, kSize.y);
  setBackground(stretchableImage("lock_box_right"));
  const auto sun = add(make<SunRotator>(theme::kGold), {.free = true});
  // Behind the main prize, whose middle lies at 62 + 150 / 2 = 137; added first, so the pictures
  // cover it.
  sun->moveTo(kSize.x / 2, 140);
  sun->setScale(0.85f);
  sun->alpha = 0.7f;
  addCentred(*this, Global::_ln("lockbox.box_title.text"), kSize.x - 32, theme::heading(24), 16);
  for (size_t place = 0; place < std::size(kContentSlots); ++place) {
    const int id = blueprint.getRewardItemId(place);
    if (id == 0) continue;
    const auto [across, top, size] = kContentSlots[place];
    add(make<ItemPicture>(ItemPicture::NORMAL, id), {.top = top, .across = across})
        ->setSize(size * 1.42f, size);
    const auto words =
        add(make<LayoutGroup>(column(2, {}, Align::centre)), {.top = top + size, .across = across});
    words->add(theme::label(Global::_ln(Global::basePlayer->getItemType(id).name + ".name"),
                            theme::text(18, theme::kText, Align::centre), kText));
    const int least = blueprint.getRewardItemMinAmount(place), most = blueprint.getRewardItemMaxAmount(place);
    // A range is worth showing only above one: 5 to 20 gives "5-20", while 1 to 1 leaves just the
    // name.
    if (most > 1)
      words->add(fittedLabel(fmt::format("{}-{}", least, most), kText,
                             theme::heading(22, theme::kGold, Align::centre)));
  }
}

CenterPanel::CenterPanel(int boxItemTypeId) {
  name = "opening";
  setSize(kSize.x, kSize.y);
  setBackground(theme::panel(theme::kGold));
  const auto scene = add(make<LoaderImage>("celebrations", "treasure.jpg"), {.free = true});
  scene->setFit(ImageLoader::Fit::cover);
  scene->setSize(kSize.x - 2 * kSceneInset, kSize.y - 2 * kSceneInset);
  scene->moveTo(kSceneInset, kSceneInset);
  scene->alpha = 0.55f;
  // addCentred counts from the panel's middle, so the box at 190 becomes 190 - 430 = -240.
  const float left = kBoxPlace.x - kSize.x / 2;
  title_ = addCentred(*this, Global::_ln("lockbox.unlock_title.text"), 340, theme::heading(28), 28, left);
  subtitle_ = addCentred(*this, Global::_ln("lockbox.unlock_subtitle.text"), 340,
                         theme::text(22, theme::kAccent), 68, left);

  // A container around centred pictures lets one tween turn or scale glow and box about their
  // common middle.
  box_ = add(make<Container>(), {.free = true});
  box_->moveTo(kBoxPlace.x, kBoxPlace.y);
  box_->add(stationImage("lock_blur"))->centrePivot();
  box_->add(make<ItemPicture>(ItemPicture::PEDESTAL, boxItemTypeId))->centrePivot();
  lock_ = add(make<Container>(), {.free = true});
  lock_->moveTo(kLockPlace.x, kLockPlace.y);

  heading_ = addCentred(*this, Global::_ln("lockbox.rewardbox_title.text"), 340,
                        theme::heading(28, theme::kGold), 16);
  btn = add(stationButton("collect", "collect_mission_reward_button.text", theme::Role::main, 260, 56),
            {.bottom = 16, .across = 0});
  heading_->visible = btn->visible = false;
  lockAnimation();
}

// Every tween here hangs on queue_, so starAnimation can stop them all at once. The order of the
// part calls is the drawing order: the big piece, the small one, then the closed lock on top.
void CenterPanel::lockAnimation() {
  FrameClock& motion = Global::engine->motion;
  const auto part = [this](const char* texture) {
    const auto image = lock_->add(stationImage(texture));
    image->centrePivot();
    return image;
  };
  const auto big = part("lock_big_anim"), small = part("lock_small_anim");
  big->setScale(1.25f);
  motion.tween(queue_, big, 6).to("rotation", 12).ease(Ease::linear).repeat(0);
  motion.tween(queue_, small, 2).to("rotation", -4).to("scale", 0.55).ease(Ease::sineInOut).yoyo();
  motion.tween(queue_, part("lock_bock_lock_close"), 0.35).to("scale", 1.15).ease(Ease::sineInOut).yoyo();
  lock_
      ->add(fittedLabel(Global::_ln("lockbox.unlocking.text"), 300,
                        theme::heading(28, theme::kText, Align::centre)))
      ->moveTo(-150, 150);
  motion.tween(queue_, box_, 0.17).from("rotation", -0.03).to("rotation", 0.03).ease(Ease::sineInOut).yoyo();
  // Swells over two seconds, as long as the screen waits between the server's answer and the
  // burst.
  motion.tween(queue_, box_, 2).to("scale", 1.12).ease(Ease::quadIn);
}

void CenterPanel::starAnimation(int itemTypeId, int amount) {
  // The loops go first: they move the children that clear() removes and would pull box_ back
  // against the tween below.
  queue_.reset();
  lock_->clear();
  lock_->add(make<RewardShow>(itemTypeId, amount));
  // lock_ now carries the reward; only its x changes, from 600 to 430, and the height stays at
  // 206.
  lock_->x = kSize.x / 2;
  Global::engine->motion.tween(queue_, box_, 0.35).to("x", kSize.x / 2).to("scale", 1.8).to("alpha", 0);
  title_->visible = subtitle_->visible = false;
  heading_->visible = btn->visible = true;
}

}  // namespace quennary
