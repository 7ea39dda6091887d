#include "game/space/ships/space_ship.h"

#include <fmt/format.h>

#include "game/connection/smartfox_manager.h"
#include "game/core/angles.h"
#include "game/core/global.h"
#include "game/core/performance_settings.h"
#include "game/player/base_player.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr Vector2D kUsualSight{1500, 1500};  // what ships look at that come without a heading

}  // namespace

SpaceShip::SpaceShip(Engine& engine, Value data, EntityKind kind, ShipDisplayGpu::Kind look)
    : Entity(engine, std::move(data), kind, std::make_unique<ShipDisplayGpu>(engine, look)), mods(*this) {
  isTargetable = true;
  refreshSpeed();
  mods.changed.connect(
      scope_, [this](const ModifierEvent& event) { display().showModifier(event.name, event.added); });
  ended.connect(scope_, [this] {
    mods.clear();
    movement_->block(true);
  });
  const Value* const angle = data_.find("angle");
  display().setFrame(angle ? angle->number() * 2
                           : FrameAngle::radToFrame((kUsualSight - position).toRotation()));
  display().setShipSize(getSize());
  display().levelColorOf = [this](int slot) { return getLevelColorSlot(slot); };
  if (isPlayer() || Global::performanceSettings->current->exhaustOnOthers) display().enableExhaust();
  if (is(EntityKind::player | EntityKind::netPlayer)) display().alwaysShowDamageBar();
  if (is(EntityKind::npc) || (isPlayer() && !Device::current().touch)) display().setEasing(Ease::quadInOut);
  refreshPresence(false);
}

std::string SpaceShip::getDisplayName() const {
  const std::string name = getType() + "_" + getFactionColor();
  return name == "A_premium_G" ? "A_Premium_G" : name;  // as its art is called
}

void SpaceShip::setName(const std::string& nick) {
  Entity::setName(nick);
  label();
}

void SpaceShip::setGroupName(const std::string& name) {
  data_.set("fightgroup_name", name);
  label();
}

double SpaceShip::rotation() const { return FrameAngle::frameToRad(display().frame()); }

void SpaceShip::refreshSpeed() { speed_ = getModifiedValue("speed").real() * areaFactor_; }

void SpaceShip::enterSlowArea(double speed) {
  const double unslowed = getModifiedValue("speed").real();
  areaFactor_ = unslowed > 0 ? speed / unslowed : 1;
  refreshSpeed();
}

void SpaceShip::leaveSlowArea(double speed) {
  // A booster may have ended on the server already, and then that speed says nothing about the area.
  const double unslowed = getModifiedValue("speed").real();
  const bool modified = unslowed != getBaseValue("speed").real();
  enterSlowArea(modified || speed <= 0 ? unslowed : std::min(speed, unslowed));
}

void SpaceShip::onStartMoving() {
  moving_ = true;
  display().startMovement();
  startedMoving();
}

void SpaceShip::onStopMoving() {
  moving_ = false;
  display().stopMovement();
  stoppedMoving();
}

void SpaceShip::initModulators() {
  data_["modulators"].each([this](const Value& record) { mods.add(record, true); });
}

const Value& SpaceShip::getModifiedValue(std::string_view key) const {
  const Value* const modified = modified_.find(key);
  return modified ? *modified : data_[key];
}

void SpaceShip::setModifiedValue(std::string_view key, const Value& value) {
  modified_.set(key, value);
  if (key == "speed") refreshSpeed();
  if (key == "visible") refreshPresence();
}

PresenceCauses SpaceShip::presenceCauses() const {
  return {.own = isPlayer(),
          .ready = data_["ready"].number(READY_STATE_NORMAL),
          .cloaked = isCloaked(),
          .hidden = hidden_ || isInvisible(),
          .inMist = inMist_,
          .jamsRadar = getFaction() != Global::basePlayer->getFactionId() &&
                       hasGenerator(GeneratorType::RADIOJAMMER_ITEM_TYPE),
          .cover = cover_};
}

void SpaceShip::setReadyState(int state) {
  data_.set("ready", state);
  refreshPresence();
}

void SpaceShip::hide() {
  hidden_ = true;
  refreshPresence(false);
}

void SpaceShip::unHide() {
  const int owner = data_["quest_owner"].number();
  if (owner > 0 && owner != Global::server->uid()) return;
  hidden_ = false;
  refreshPresence(false);
}

void SpaceShip::setInMistZone(bool inside) {
  if (std::exchange(inMist_, inside) != inside) refreshPresence();
}

void SpaceShip::setCover(Cover cover) {
  if (std::exchange(cover_, cover) != cover) refreshPresence();
}

double SpaceShip::nominalRangeOf(int slot) const {
  return data_[fmt::format("slot{}", slot)]["max_range_base"].real() * getBaseValue("range_value").real(1);
}

WeaponRange SpaceShip::rangeOf(int slot) const {
  const Value& weapon = data_[fmt::format("slot{}", slot)];
  const std::string_view type = weapon["range_type"].view();
  const bool large = type == WeaponRange::RANGE_TYPE_LARGE;
  const BasePlayer::Reach& own = large ? Global::basePlayer->longRange : Global::basePlayer->shortRange;
  const double best = data_[large ? "long_range_max_2" : "short_range_max_2"].real(own.best);
  const double nominal = nominalRangeOf(slot);
  return nominal > 0 ? WeaponRange::of(type, int(nominal), own.inner, best) : WeaponRange{};
}

void SpaceShip::setCurrentRange(int slot) {
  if (const WeaponRange range = rangeOf(slot); range.max > 0) currentRange_ = range;
}

void SpaceShip::update(bool slow) {
  movement_->update();
  Entity::update(slow);
}

void SpaceShip::sync(const Value& data) {
  // The new record says which modifiers still run.
  mods.removeAll();
  modified_ = Value::object();
  Entity::sync(data);
  areaFactor_ = 1;
  inMist_ = false;
  refreshSpeed();
  initModulators();
  refreshPresence();
  synced();
}

}  // namespace quennary
