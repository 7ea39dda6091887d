#include "game/space/combat/cargo_controller.h"

#include <algorithm>

#include "game/assets/sound/sound_manager.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/space/ships/space_ship.h"

namespace quennary {
namespace {

void playHatch() { Global::sounds->play("52_einbau_sound", SoundManager::MID_VOLUME); }

}  // namespace

CargoController::CargoController(SpaceShip& ship) {
  const auto read = [this, &ship] {
    setCargo(ship.data()["cargo"], ship.getModifiedValue(SpaceShip::CARGOSPACE).number());
  };
  read();
  Scope& scope = ship.lifetime();
  ship.synced.connect(scope, read);
  Global::server->addExtensionListener(scope, "onUpdateShipCargo",
                                       [this](const Value& news) { setCargo(news["cargo"]); });
  Global::server->addExtensionListener(scope, "onUnloadCargo", [this](const Value& news) {
    if (refuses(news)) return;
    playHatch();
    setCargo({});
  });
}

std::vector<CargoItem> CargoController::parseCargo(const Value& cargo) {
  std::vector<CargoItem> items;
  for (const auto& [key, amount] : cargo.entries()) {
    const int id = Value(key).number();  // names, owner and locks stand under words
    const Value* const name = cargo.find("name_" + std::string(key.view()));
    if (id > 0 && (!name || !name->text().empty()))
      items.push_back({id, name ? name->text() : "", amount.number()});
  }
  return items;
}

void CargoController::setCargo(const Value& cargo, int space) {
  items_ = parseCargo(cargo);
  if (space >= 0) space_ = space;
  Global::dispatcher->dispatch(CargoEvent::UPDATE, {});
}

const CargoItem* CargoController::getCargoItem(int itemType) const {
  const auto found = std::ranges::find(items_, itemType, &CargoItem::id);
  return found == items_.end() ? nullptr : &*found;
}

std::vector<CargoItem> CargoController::getMaterials() const {
  std::vector<CargoItem> raw;
  for (const CargoItem& item : items_)
    if (const ItemType* const type = Global::basePlayer->getItems().find(item.id);
        type && type->sub1Category == "raw")
      raw.push_back(item);
  return raw;
}

int CargoController::getUsedCargoSpace() const {
  int used = 0;
  for (const CargoItem& item : items_) used += item.amount;
  return used;
}

std::vector<CargoItem> CargoController::requestDropAll() const {
  Value amounts = Value::object();
  for (const CargoItem& item : items_) amounts.set(std::to_string(item.id), item.amount);
  dropShipCargo(amounts);
  playHatch();
  return items_;
}

void CargoController::dropShipCargo(const Value& amounts, int canId) const {
  Global::requests->dropShipCargo(amounts, canId);
}

}  // namespace quennary
