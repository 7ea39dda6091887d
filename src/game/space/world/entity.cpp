/*
 * Wraps a server record: getters read data_ directly, and sync() swaps the whole record and brings
 * the display's place and the shield bar up to date. Presence is worked out from its causes and
 * passed on to display and marker only when it changes. dispose() ends an entity once, telling
 * listeners first and then stopping what hangs on its scope. EntityRef looks its entity up by id
 * at each call and remembers where it last saw it.
 */
#include "game/space/world/entity.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/words.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/pilot_name.h"
#include "game/social/alliances/space/pilot_profile.h"
#include "game/space/combat/action_handler.h"
#include "game/space/effects/combat_text_manager.h"
#include "game/space/hud/radar/minimap_marker.h"
#include "game/space/world/game_world.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/accounts.h"

namespace quennary {
namespace {

/// The server names pirates and aliens in English. A name that has no text stays as it is.
std::string translatedName(const std::string& nick) {
  // "Space Rat" is looked up as "npc_name.space_rat".
  std::string key = "npc_name." + lowerCase(nick);
  std::ranges::replace(key, ' ', '_');
  return Global::_lnCheck(key) ? Global::_ln(key) : nick;
}

}  // namespace

Entity::Entity(Engine& engine, Value data, EntityKind kind, std::unique_ptr<EntityDisplayGpu> display)
    : engine_(engine),
      kind_(kind),
      display_(display ? std::move(display) : std::make_unique<EntityDisplayGpu>(engine)) {
  // Read from the parameter, as data_ stays empty until sync().
  setId(idIn(data));
  Entity::sync(data);
}

Entity::~Entity() = default;

void Entity::sync(const Value& data) {
  // Whatever setValue() or setShield() had changed is overwritten here.
  data_ = data;
  position = {data_["posx"].real(), data_["posy"].real()};
  updatePosition();
  showShield();
}

int Entity::idIn(const Value& record) {
  const int id = record["server_uid"].number();
  return id != 0 ? id : record["id"].number();
}

std::string Entity::getFactionColor() const {
  const int faction = getFaction();
  return faction == 1 ? "R" : faction == 2 ? "G" : "";
}

std::string Entity::getName() const {
  const std::string nick = data_["nick"].text();
  if (nick.empty()) return nick;
  if (is(EntityKind::npc | EntityKind::missionNpc | EntityKind::targetDummy)) return translatedName(nick);
  const BasePlayer* const player = Global::basePlayer;
  // An account number of 0 doesn't count as a match, so entities without an account can't take the
  // player's name. A guest nick is passed over in favour of the record's.
  if (player && getServerUID() != 0 && getServerUID() == player->getServerUID() &&
      !player->getName().empty() && !account_rules::isGuestNick(player->getName()))
    return player->getName();
  return pilotName(nick, getFaction());
}

// Needs Global::basePlayer to be set. A Facebook id wins even if the player wants no pictures, and
// is then marked as withheld; "0" counts as no id.
ShipInfoDisplay::PilotPicture Entity::pilotPicture() const {
  const bool wanted = Global::basePlayer->isProfileImageAllowed();
  if (const std::string id = getFBId(); isFacebookImageAllowed() && !id.empty() && id != "0")
    return {.withheld = !wanted, .facebookId = id};
  if (wanted && !getZarnessaId().empty()) return {.zarnessaId = getZarnessaId()};
  return {.address = getPelloranAvatar()};
}

// Rounded, since 0.29 * 100 can come out just below 29 and would be cut to 28.
int Entity::getGroupBonus() const { return int(std::lround(data_["domination_bonus"].real() * 100)); }

const Value& Entity::getBaseValue(std::string_view key) const {
  const Value* const base = data_.find(fmt::format("{}_base", key));
  return base ? *base : data_[key];
}

void Entity::setShield(int shield) {
  data_.set("shield", shield);
  shieldChanged();
}

void Entity::setMaxShield(int most, bool full) {
  data_.set("maxshield", most);
  if (full) data_.set("full_maxshield", most);
}

void Entity::showShield(bool critical) {
  display_->getInfoHud().setShield(getCurrentShield(), getMaximumShield(), getFullMaximumShield(), critical);
}

void Entity::onUpdateShield(const Value& news) {
  // The maximum goes first, because setShield() signals shieldChanged and a listener may read
  // both.
  setMaxShield(news["maxshield"].number());
  setShield(news["shield"].number());
  showShield();
}

const Value& Entity::getGenerator(int itemType) const {
  const Value& generators = data_["generators"];
  for (size_t i = 0; i < generators.size(); ++i)
    if (generators.at(i)["item_type_id"].number() == itemType) return generators.at(i);
  return Value::none;
}

Rgb Entity::getLevelColorSlot(int slot) const {
  return levelColor(data_[fmt::format("slot{}_level", slot)].number());
}

Point Entity::getScreenPosition() const { return Global::world->camera.projectToScreen(position.toPoint()); }

double Entity::distanceToCamera() const {
  return (position.toPoint() - Global::world->camera.position()).length();
}

Rect Entity::getViewRect() const {
  const Rect& art = display_->rect();
  // The art's rectangle is relative to the entity: at (1000, 500), art of {-40, -30, 80, 60}
  // covers {960, 470, 80, 60}.
  return {float(position.x) + art.x, float(position.y) + art.y, art.width, art.height};
}

void Entity::setInView(bool inView) {
  // inView_ starts as true, so the display first hears of it when the entity goes out of view.
  if (inView == inView_) return;
  inView_ = inView;
  if (inView)
    display_->onInView();
  else
    display_->onOutOfView();
}

void Entity::enableDisplay() {
  // The test for disposed_ comes first, so an ended entity is neither marked as rendered nor put
  // back into the scene.
  if (disposed_ || std::exchange(rendered_, true)) return;
  WorldScene& scene = Global::world->scene;
  if (isBatched())
    scene.addGameShip(display_->getLayerContainer(), display_->currentDisplay());
  else
    scene.addGameSprite(display_->getLayerContainer(), layerOf(kind_));
}

void Entity::disableDisplay() {
  rendered_ = false;
  display_->getLayerContainer()->removeFromParent();
}

void Entity::setMarker(std::string_view kind, std::string_view fullModel) {
  if (!marker_)
    setMarker(std::make_unique<MinimapMarker>(kind, position,
                                              MinimapMarker::Options{.fullModel = std::string(fullModel)}));
  else if (marker_->type != kind)
    marker_->changeDisplay(kind, fullModel);
}

void Entity::setMarker(std::unique_ptr<MinimapMarker> marker) {
  marker_ = std::move(marker);
  // refreshPresence() passes the alpha on only when the presence changes, so a new marker must
  // take the current one here.
  if (marker_) marker_->setAlpha(presence_.radar);
}

void Entity::setInvisible(bool invisible) {
  invisible_ = invisible;
  refreshPresence(false);
}

void Entity::refreshPresence(bool animate) {
  const Presence now = Presence::of(presenceCauses());
  if (disposed_ || now == presence_) return;
  presence_ = now;
  display_->setPresence(now, animate);
  if (marker_) marker_->setAlpha(now.radar);
}

ActionHandler& Entity::actions() {
  if (!actions_) actions_ = std::make_unique<ActionHandler>(*this);
  return *actions_;
}

CombatTextManager& Entity::alerter() {
  if (!alerter_) alerter_ = std::make_unique<CombatTextManager>(*this);
  return *alerter_;
}

void Entity::activateContext() {
  if (Global::gpuUI) Global::gpuUI->get<UIPilotProfile>().show(getId());
}

void Entity::update(bool /*slow*/) {
  updatePosition();
  // The art of a marker points up, and a heading of 0 to the right.
  if (marker_) marker_->updatePosition(asShip() ? rotation() + std::numbers::pi / 2 : -1);
}

void Entity::dispose() {
  // Set before anything else, so a listener of ended that calls dispose() again returns at once.
  if (std::exchange(disposed_, true)) return;
  // For a listed entity this runs EntityController::unlist(), which keeps it alive for the lines
  // below.
  ended();
  scope_.reset();
  if (marker_) marker_->clear();
  disableDisplay();
}

// position() is called for its side effect: the place of a listed entity replaces the fallback.
EntityRef::EntityRef(int id, Vector2D fallback) : id_(id), last_(fallback) { position(); }

Entity* EntityRef::get() const { return Global::world ? Global::world->entities.getEntity(id_) : nullptr; }

Vector2D EntityRef::position() const {
  // The place kept is from the latest call that found the entity, which need not be where it
  // ended.
  if (const Entity* const entity = get()) last_ = entity->position;
  return last_;
}

}  // namespace quennary
