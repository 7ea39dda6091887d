#include "game/space/ships/player.h"

#include <algorithm>
#include <cmath>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/player/base_player.h"
#include "game/space/flight/client_movement.h"
#include "game/space/world/game_world.h"

namespace quennary {
namespace {

constexpr double kDriveVolume = 0.15;
constexpr int kDriveRepeats = 100;
constexpr float kNotice = 20;  // size of its letters
constexpr Duration kBetweenNotices = 500ms;

}  // namespace

Player::Player(Engine& engine, Value data)
    : SpaceShip(engine, std::move(data), "player"),
      weapons(engine, *this),
      targeter(engine, *this),
      keys_(*Global::keyboard),
      mouse_(engine, *this, keys_) {
  movement_ = std::make_unique<ClientMovement>(engine, *this);
  display().setDisplay(getDisplayName());
  label();
  listen();
  keys_.steered.connect(scope_, [this](int frame) { steer(frame); });
  keys_.braked.connect(scope_, [this] { movement().stop(); });
  Global::keyboard->key.connect(scope_, [this](const KeyInput& key) { press(key); });
}

Player::~Player() {
  movement_->stop();
  Global::sounds->stop(driveSound());
}

void Player::listen() {
  Global::server->addExtensionListener(scope_, "onUpdateShip", [this](const Value& news) {
    const Value& ship = news["ship"];
    if (ship["id"].number() != getShipId()) return;
    for (const auto& [key, value] : ship.entries()) data_.set(key, value);
  });
  Global::server->addExtensionListener(scope_, "onUpdateShipCargo", [this](const Value& news) {
    data_.set("cargo", news["cargo"]);
    weapons.changed();
  });
  Global::dispatcher->addEventListener(
      scope_, PlayerUpdateEvent::DP_UPDATE,
      [this](const PlayerUpdateEvent& news) { display().getInfoHud().setLevel(news.dpLevel); });
  Global::dispatcher->addEventListener(scope_, AllianceEvent::JOINED, [this](const AllianceEvent& news) {
    data_.set("alliance_name", news.name);
    label();
  });
  for (const auto notice : {AllianceEvent::KICKED, AllianceEvent::LEAVED})
    Global::dispatcher->addEventListener(scope_, notice, [this] {
      data_.set("alliance_name", "");
      label();
    });
}

void Player::label() {
  display().getInfoHud().setName({.name = getName(),
                                  .alliance = getAllianceName(),
                                  .group = getGroupName(),
                                  .style = ShipInfoDisplay::PLAYER_FRIEND,
                                  .level = Global::dispatcher->request<PlayerUpdateEvent>().dpLevel});
}

void Player::setName(const std::string& nick) {
  Entity::setName(nick);
  label();
}

void Player::setGroupName(const std::string& name) {
  SpaceShip::setGroupName(name);
  label();
}

void Player::sync(const Value& data) {
  SpaceShip::sync(data);
  display().setDisplay(getDisplayName());
}

void Player::steer(int frame) {
  movement().steerTo(frame);
  movement().setSpeed(1);
  movement().moveForward();
}

void Player::flyTo(Point screen) {
  const Camera& camera = Global::world->camera;
  const Point from = camera.projectToScreen(position.toPoint()), way = screen - from;
  int degrees = int(std::atan2(way.y, way.x) * MathUtils::RAD_TO_DEG);
  if (degrees < 0) degrees += 360;
  const int frame = FrameAngle::angleToFrame(degrees);
  if (frame != int(std::lround(display().frame()))) movement().steerTo(frame);
  movement().moveForward(way.length() / camera.zoomScale());
}

void Player::press(const KeyInput& key) {
  if (key.down || key.control || key.alt) return;
  switch (int(key.key)) {
    case '1':
      return weapons.activateWeapon(WeaponController::WEAPON_ENERGY);
    case '2':
      return weapons.activateWeapon(WeaponController::WEAPON_MISSILE);
    case '4':
      return weapons.activateWeapon(WeaponController::DEVICE_MINING);
    case 'F':
      return weapons.switchWeapon();
    case '3':
    case 'R':
      return weapons.use(WeaponController::DEVICE_REPAIRKIT);
  }
}

void Player::notify(std::string_view key) {
  // One after another, or nobody can read them.
  const Duration now = engine_.clock.now();
  notice_ = std::max(now, notice_ + kBetweenNotices);
  Global::world->effects.text(Global::_ln(key), position, theme::kWarning, kNotice, inSeconds(notice_ - now));
}

double Player::cargoPart() const {
  int64_t load = 0;
  for (const auto& [key, amount] : data_["cargo"].entries())
    if (Value(key).integer() > 0) load += amount.integer();  // names come under other keys
  return std::min(1.0, double(load) / std::max(1.0, data_["cargospace"].real()));
}

void Player::setAmmunition(Text kind, const Value& left) { data_.entry("ammo").set(kind, left); }

void Player::update(bool slow) {
  SpaceShip::update(slow);
  targeter.update();
}

std::string Player::driveSound() const {
  const int size = getSize();
  return size == 2 ? "35_ship_drive_medium" : size == 3 ? "36_ship_drive_big" : "34_ship_drive_small";
}

void Player::onStartMoving() {
  SpaceShip::onStartMoving();
  Global::sounds->loop(driveSound(), kDriveVolume, kDriveRepeats);
}

void Player::onStopMoving() {
  SpaceShip::onStopMoving();
  Global::sounds->fadeTo(driveSound(), 0);
}

}  // namespace quennary
