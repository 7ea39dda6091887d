#include "game/station/hangar/ship_page.h"

#include <fmt/format.h>

#include "controls/theme.h"
#include "display/image.h"
#include "game/assets/pictures/pictures.h"
#include "game/assets/textures/global_assets.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/hangar/shield_state.h"
#include "game/station/hangar/slot_panel.h"
#include "game/station/hangar/upgrade_stars.h"
#include "game/windows/toolkit/sounded_button.h"

namespace quennary {
namespace {

constexpr int kStarterShip = 1;
constexpr Point kSize{887, 534};
constexpr float kStars = 72, kCard = 134, kSlots = 344;

/// What a ship does and how large it is: words and signs.
struct Sign {
  const char* key;
  const char* picture;
};
constexpr Sign kRoles[] = {{"ship_type_hunter.text", "hangar_ship_role_hunter"},
                           {"ship_type_tank.text", "hangar_ship_role_tank"},
                           {"ship_type_supporter.text", "hangar_ship_role_engeneer"},
                           {"ship_type_fighter.text", "hangar_ship_role_fighter"}};
constexpr Sign kSizes[] = {{"ship_size_assault.text", "hangar_ship_class_a"},
                           {"ship_size_battle.text", "hangar_ship_class_b"},
                           {"ship_size_capital.text", "hangar_ship_class_c"}};

const Sign& roleOf(const ShipObject& ship) {
  return kRoles[std::clamp(ship.getBlueprint().getClassType(), 0, int(std::size(kRoles)) - 1)];
}
const Sign& sizeOf(const ShipObject& ship) {
  return kSizes[std::clamp(ship.size(), 1, int(std::size(kSizes))) - 1];
}
bool isStarter(const ShipObject& ship) { return ship.getItemTypeId() == kStarterShip; }

std::shared_ptr<Image> picture(std::string_view name) {
  return make<Image>(Global::assets->getTexture(name));
}

}  // namespace

ShipPage::ShipPage(const ShipObject& ship) : ship_(ship) {
  const auto page = add(make<LayoutGroup>(), {.across = 0, .down = 0});
  page->setSize(kSize.x, kSize.y);
  addHeader(*page);
  const auto stars = page->add(make<LayoutGroup>(), {.left = 0, .top = kStars});
  stars->setBackground(picture("hangar_upgrade_star_line"));
  stars->setSize(330, 56);
  stars->add(UpgradeStars::of(ship.getItemTypeId()).picture(true, 14), {.across = 0, .down = 0});
  addCard(*page);
  page->add(make<ShieldState>(ship), {.left = 0, .top = kCard + 348});
  page->add(slotPanel(ship), {.left = kSlots, .top = kStars});
  setActive(ship.isActive());
}

void ShipPage::addHeader(LayoutGroup& page) {
  const auto header = page.add(make<LayoutGroup>(), {.left = 0, .top = 0});
  header->setBackground(picture("ship_card_header"));
  header->setSize(640, 64);
  header->add(theme::label(ship_.getName(), theme::heading(26)), {.left = 18, .top = 4});
  std::string kind = Global::_ln(sizeOf(ship_).key);
  if (!isStarter(ship_)) kind = Global::_ln(roleOf(ship_).key) + ", " + kind;
  header->add(theme::label(kind, theme::text(18, theme::kQuiet)), {.left = 18, .top = 36});
}

void ShipPage::addCard(LayoutGroup& page) {
  const auto card = page.add(make<LayoutGroup>(), {.left = 0, .top = kCard});
  card->setBackground(picture("hangar_ui_ship_card"));
  card->setSize(330, 340);

  std::string type = ship_.type();
  if (const size_t at = type.find("A_Premium"); at != type.npos) type.replace(at, 9, "A_premium");
  const char* const colour = Global::basePlayer->getFactionId() == 2 ? "G" : "R";
  const auto ship = card->add(make<LoaderImage>("station/podest", fmt::format("{}_{}", type, colour)),
                              {.top = 14, .across = 0});
  ship->setFit(ImageLoader::Fit::inside);
  ship->setSize(320, 250);
  ship->touchable = false;

  card->add(picture(isStarter(ship_) ? "hangar_ship_class_unicorn" : sizeOf(ship_).picture),
            {.left = 10, .top = 10});
  if (!isStarter(ship_)) card->add(picture(roleOf(ship_).picture), {.left = 10, .top = 60});

  const auto button = make<SoundedButton>();
  theme::dress(*button, theme::Role::main);
  button->setSkin(Press::disabled, picture("hangar_ui_active_ship"));
  button->setLabelColor(Press::disabled, theme::kSuccess);
  button->setSize(200, 52);
  button->name = "activate";
  button->onTriggered(scope_, [this] { Global::requests->changeShip(shipId()); });
  activate_ = card->add(button, {.bottom = 16, .across = 0});
}

void ShipPage::setActive(bool active) {
  activate_->setEnabled(!active);
  activate_->setLabel(Global::_ln(active ? "station.ship_active.text" : "station.activate_ship_button.text"));
}

}  // namespace quennary
