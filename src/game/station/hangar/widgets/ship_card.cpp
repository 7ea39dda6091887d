/*
 * Builds the framed picture card and the two stand-alone buttons "upgrade" and "info". The
 * constructor picks the frame, the buttons and the picture's place from the layout type, and the
 * setters fill the card afterwards. An item picture and an optional texture share one box, which
 * setImageSize keeps in step with both. A press only fires the card's signal with a Trigger value.
 * The info and activate pointers stay null in layouts without those buttons, so the setters test
 * them first.
 */
#include "game/station/hangar/widgets/ship_card.h"

#include <span>

#include "game/core/global.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/ui_element.h"

namespace quennary {
namespace {

struct ShipSign {
  std::string_view key, icon;
};
constexpr ShipSign kClassSigns[] = {{"ship_type_hunter.text", "hangar_ship_role_hunter"},
                                    {"ship_type_tank.text", "hangar_ship_role_tank"},
                                    {"ship_type_supporter.text", "hangar_ship_role_engeneer"},
                                    {"ship_type_fighter.text", "hangar_ship_role_fighter"}};
// Indexed by ship size. Sizes 0 and 1 share one label and icon, so the first two rows must stay
// equal.
constexpr ShipSign kSizeSigns[] = {{"ship_size_assault.text", "hangar_ship_class_a"},
                                   {"ship_size_assault.text", "hangar_ship_class_a"},
                                   {"ship_size_battle.text", "hangar_ship_class_b"},
                                   {"ship_size_capital.text", "hangar_ship_class_c"}};
constexpr float kPictureHeight = 250, kPictureLift = 32;

// An index outside the table, such as -1 for the starter, gives two empty views instead of reading
// past the end; callers test for that emptiness.
ShipSign signOf(std::span<const ShipSign> signs, int value) {
  return value >= 0 && size_t(value) < signs.size() ? signs[size_t(value)] : ShipSign{};
}

}  // namespace

std::shared_ptr<Button> makeUpgradeButton() {
  const auto button = make<Button>();
  button->name = "upgrade";
  button->setSkin(Press::up, stretchableImage("hangar_upgrade_button_normal"));
  button->setSkin(Press::hover, stretchableImage("hangar_upgrade_button_hover"));
  button->setSize(kUpgradeButton.x, kUpgradeButton.y);
  // The gap of -2 draws the word slightly up into the sign.
  const auto face = make<LayoutGroup>(column(-2, {}, Align::centre));
  face->add(stationImage("hangar_upgrade_button_icon"))->setScale(0.8f);
  face->add(fittedLabel(Global::_ln("upgrade_button.text"), kUpgradeButton.x - 8,
                        theme::text(18, theme::kPanelLow, Align::centre)))
      ->setShadow({});
  button->setIcon(face);
  return button;
}

std::shared_ptr<Button> makeInfoButton() {
  return pictureButton("info", "hangar_ship_info_button_normal", "hangar_ship_info_button_hover");
}

// The starter has no class label, but any other number outside the table falls back to the first
// row: 7 gives the hunter's text. getShipRoleIcon has no such fallback and returns an empty name
// for 7.
std::string ShipCard::getClassLabel(int classType) {
  if (classType == kStarter) return {};
  const std::string_view key = signOf(kClassSigns, classType).key;
  return Global::_ln(key.empty() ? kClassSigns[0].key : key);
}

std::string ShipCard::getSizeLabel(int size) {
  const std::string_view key = signOf(kSizeSigns, size).key;
  return key.empty() ? "" : Global::_ln(key);
}

std::string_view ShipCard::getShipRoleIcon(int classType) { return signOf(kClassSigns, classType).icon; }

// The starter must be caught before the lookup, since -1 lies outside the table and would give no
// icon.
std::string_view ShipCard::getShipSizeIcon(int size) {
  return size == kStarter ? "hangar_ship_class_unicorn" : signOf(kSizeSigns, size).icon;
}

ShipCard::ShipCard(Type type) {
  name = "card";
  const bool inHangar = type == TYPE_HANGAR || type == TYPE_HANGAR_SKIN;
  const auto ground = stationImage(inHangar ? "hangar_ui_ship_card" : "ship_card_upgrade_ship_card");
  setSize(ground->width(), ground->height());
  // In the hangar layouts the box sits 32 above the middle, which leaves room for the activate
  // button at the bottom edge.
  box_ = add(make<LayoutGroup>(), {.across = 0, .down = inHangar ? -kPictureLift : 0});
  box_->touchable = false;
  picture_ = box_->add(make<ItemPicture>(ItemPicture::PEDESTAL));
  setImageSize(ground->width(), kPictureHeight);
  setBackground(ground);

  if (inHangar || type == TYPE_ITEM_INFO)
    info_ = addButton(makeInfoButton(), INFO_TRIGGERED, {.top = 8, .right = 8});
  // The place is given relative to info_, which therefore has to exist already; it does, because
  // this layout also counts as a hangar one.
  if (type == TYPE_HANGAR_SKIN)
    addButton(makeInfoButton(), SKIN_TRIGGERED, {.across = 0, .of = info_, .below = 5})->name = "skin";
  if (!inHangar) return;
  activate_ = addButton(theme::button("", theme::Role::main, accentColor()), ENABLE_TRIGGERED,
                        {.bottom = 14, .across = 0});
  activate_->name = "activate";
  // The disabled state doubles as the look of the active ship: setActiveShip disables the button,
  // which brings up this skin and label colour.
  activate_->setSkin(Press::disabled, stationImage("hangar_ui_active_ship"));
  activate_->setLabelColor(Press::disabled, theme::kSuccess);
  activate_->setSize(200, 52);
}

std::shared_ptr<Button> ShipCard::addButton(std::shared_ptr<Button> button, Trigger trigger,
                                            LayoutWish place) {
  button->onTriggered(scope_, [this, trigger] { triggered(trigger); });
  return add(std::move(button), std::move(place));
}

// Removes a texture set earlier, so that it can't cover the new item picture. Item type 0 is what
// clear() and setImageTexture() pass to empty the picture.
void ShipCard::setImageSource(int itemTypeId) {
  if (texture_) std::exchange(texture_, nullptr)->removeFromParent();
  picture_->setItem(itemTypeId);
}

void ShipCard::setImageTexture(const TexturePtr& texture) {
  setImageSource(0);
  texture_ = box_->add(make<Image>(texture), {.across = 0, .down = 0});
  // The box keeps its size; passing it through setImageSize again is what scales the new texture,
  // so texture_ must be assigned before.
  const Point room = box_->wantedSize();
  setImageSize(room.x, room.y);
}

void ShipCard::setImageSize(float width, float height) {
  box_->setSize(width, height);
  picture_->setSize(width, height);
  // The smaller ratio fits the whole texture in without distortion: 660 x 250 in a box of 330 x
  // 250 gives min(0.5, 1) = 0.5, so it is drawn 330 x 125. Without a texture, or with an empty
  // one, the guard avoids a division by zero.
  if (const Rect own = texture_ ? texture_->localBounds() : Rect(); own.width > 0 && own.height > 0)
    texture_->setScale(std::min(width / own.width, height / own.height));
}

// The icon parameter is the card's own field, so the old icon is taken off before the field is
// refilled. An empty texture name leaves the field null and no icon on the card.
void ShipCard::setIcon(DisplayObjectPtr& icon, std::string_view texture, float top) {
  replacePart(icon, nullptr);
  if (!texture.empty()) icon = add(stationImage(texture), {.left = 10, .top = top});
}

void ShipCard::setActiveShip(bool active) {
  if (!activate_) return;
  activate_->setEnabled(!active);
  activate_->setLabel(Global::_ln(active ? "station.ship_active.text" : "station.activate_ship_button.text"));
}

void ShipCard::clear() {
  setImageSource(0);
  replacePart(classIcon_, nullptr);
  replacePart(sizeIcon_, nullptr);
}

void ShipCard::toggleContent(bool shown) {
  if (activate_) activate_->visible = shown;
  toggleInfoButton(shown);
}

void ShipCard::toggleInfoButton(bool shown) {
  if (info_) info_->visible = shown;
}

}  // namespace quennary
