/*
 * Applies the server's messages about ships, cargo cans, gates, storms and groups to the entity
 * list. A ship may be built or still waiting in the queue when news of it comes, so handlers
 * change the entity if there is one and write what its later construction needs into the waiting
 * record. Gates, cans and drop boxes get made-up ids, which start at -2 and count down, so they
 * can't meet a ship's id. Drop boxes are built at once after a delay; the other announced things
 * go through the queue.
 */
#include <fmt/format.h>

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/version.h"
#include "game/player/base_player.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/ships/player.h"
#include "game/space/world/entity_controller.h"
#include "game/space/world/game_world.h"

// What the server says about entities, and what the entity list makes of it.
namespace quennary {
namespace {

// The first is how long a ship that the server calls dead may stay listed; the second is the pause
// between the message about a drop box and the box.
constexpr Duration kLongestShot = 4s, kDropBoxDelay = 2s;
constexpr int kMoveValues = 6;  // id, x, y, angle, whether it stops, time
constexpr Vector2D kDropBoxOffset{-250, -250};

int idOf(const Value& record) { return record["server_uid"].number(); }

// A ship's record may hold the same "id" as a can, so the mark that onPutCargoCan writes is tested
// as well.
bool isCan(const Value& record, int canId) {
  return record.has("cargo_can") && record["id"].number() == canId;
}

/// What is out of view can't be aimed at and shows no shots, so the view doesn't wait for its next test.
void teleport(Entity& entity, Vector2D place) {
  entity.position = place;
  entity.updatePosition();
  if (SpaceShip* const ship = entity.asShip()) ship->movement().forgetCourse();
  Camera& camera = Global::world->camera;
  if (entity.isPlayer()) {
    // The camera jumps the whole way at once, where the game loop would cover only half of it in
    // each frame.
    const Point way = place.toPoint() - camera.position();
    camera.move(way.x, way.y);
    camera.update();
  }
  // The whole list is walked, because a jump of the own ship brings others into view too. This
  // only turns the view on; what has fallen out of view is left to the next regular test.
  for (const auto& one : Global::world->entities.getEntityList())
    if (camera.isInside(one->getViewRect())) one->setInView(true);
}

}  // namespace

void EntityController::listenToShips() {
  const auto on = [this](ServerMessage message, std::function<void(const Value&)> handler) {
    Global::server->addExtensionListener(scope_, message, std::move(handler));
  };
  on("onAddShip", [this](const Value& news) { addShip(news["ship"]); });
  on("onAddOtherShips", [this](const Value& news) {
    news["ships"].each([this](const Value& ship) { addShip(ship); });
    // A storm eye is wrapped in a record whose single key is "storm_eye", which tells it apart
    // from the ships in the queue.
    news["storm"].each([this](const Value& storm) { enqueue(Value::object({{"storm_eye", storm}})); });
  });
  on("onMoveShip", [this](const Value& news) { onMoveShip(news); });
  on("onChangeAngle", [this](const Value& news) {
    // The fields of this message are numbered instead of named: "2" is the ship's id and "3" its
    // angle.
    const int id = news["2"].number();
    if (SpaceShip* const ship = getSpaceShip(id))
      ship->movement().receivedAngleChange(news["3"].number() * 2);
    updateQueued(id, {{"angle", news["3"]}});
  });
  on("onShipIsReady", [this](const Value& news) {
    const int id = idOf(news), state = news["ready"].number();
    if (SpaceShip* const ship = getSpaceShip(id)) ship->setReadyState(state);
    updateQueued(id, {{"ready", state}});
  });
  on("onRemoveShip", [this](const Value& news) { onRemoveShip(news["ship"].number(), news["dead"].flag()); });
  on("onRemoveAllShips", [this](const Value&) { clearAll(); });
  on("onUpdateShipShield", [this](const Value& news) {
    const int shipId = news["entityId"].number();
    // The handler of a shield may take entities off the list. The walk therefore runs from the
    // back and tests the index again before each use.
    for (size_t i = entities_.size(); i-- > 0;)
      if (i < entities_.size() && entities_[i]->getShipId() == shipId) entities_[i]->onUpdateShield(news);
    for (Value& waiting : queue_) {
      // The message gives the ship's "id", not the "server_uid" by which queued_ is keyed, so the
      // whole queue is searched.
      if (waiting["id"].number() != shipId) continue;
      for (const char* key : {"shield", "maxshield"}) waiting.set(key, news[key]);
    }
  });
  on("onPlayerTeleported", [this](const Value& news) {
    const int id = news["id"].number();
    if (Entity* const entity = getEntity(id)) teleport(*entity, {news["x"].real(), news["y"].real()});
    updateQueued(id, {{"posx", news["x"]}, {"posy", news["y"]}});
  });
  // Ships that are built show their flight by themselves.
  on("onAfterburnerUsed", [this](const Value& news) {
    updateQueued(news["ship_server_id"].number(), {{"posx", news["x"]}, {"posy", news["y"]}});
  });
  on("onChangeNick", [this](const Value& news) {
    const std::string nick = news["nick"].text();
    if (SpaceShip* const ship = getSpaceShip(idOf(news))) ship->setName(nick);
    updateQueued(idOf(news), {{"nick", nick}});
  });
  on("onSetPictureVisible", [this](const Value& news) {
    // This comes before the test for a built ship, because the handler returns there while the
    // ship is still waiting.
    updateQueued(idOf(news), {{"picture_visible", news["picture_visible"]}, {"fb_id", news["fb_id"]}});
    SpaceShip* const ship = getSpaceShip(idOf(news));
    if (!ship) return;
    for (const char* key : {"picture_visible", "fb_id"}) {
      ship->setValue(key, news[key]);
      if (ship->isPlayer()) Global::basePlayer->setValue(key, news[key]);
    }
    // The own setting also decides whether the pictures of others are shown.
    for (Entity* const pilot : getPlayers())
      if (pilot == ship || ship->isPlayer()) pilot->asShip()->label();
  });
}

// Skips the own ship, which arrives by another message, and ships that are already listed. A
// listed ship that is marked dead is only waiting for its end, so a new one with the same id may
// be queued beside it.
void EntityController::addShip(const Value& record) {
  const int id = idOf(record);
  if (id != Global::server->uid() && (!isListed(id) || dead_.contains(id))) enqueue(record);
}

// Does nothing if no record with that id is waiting, so handlers can call it without asking first.
// The queue and this map share their records, so what is set here is what the entity will be built
// from.
void EntityController::updateQueued(int id, std::initializer_list<std::pair<std::string_view, Value>> news) {
  const auto record = queued_.find(id);
  if (record == queued_.end()) return;
  for (const auto& [key, value] : news) record->second.set(key, value);
}

// Reads the moves of many ships from one message. The keys count up from 2, six to a ship: the
// first has 2 to 7, the second 8 to 13. The time in the sixth field isn't read. The loop has no
// other end than the first ship whose id or y is missing.
void EntityController::onMoveShip(const Value& news) {
  // A message may hold hundreds of records, so its keys are read in one pass instead of being looked up.
  const std::vector<Value::Entry>& entries = news.entries();
  // The search goes on behind the last hit, so keys that come in order are found within a step or
  // two. Keys out of order are still found, as the index wraps around, and a missing one costs a
  // full round. With no entries the loop body never runs, so nothing is divided by zero.
  size_t next = 0;
  const auto value = [&](int key) -> const Value& {
    // format_int writes into a buffer of its own, so no string is allocated for each key. The name
    // points into that buffer and must not outlive it.
    const fmt::format_int digits(key);
    const std::string_view name(digits.data(), digits.size());
    for (size_t tried = 0; tried < entries.size(); ++tried)
      if (const Value::Entry& entry = entries[next++ % entries.size()]; entry.key == name) return entry.value;
    return Value::none;
  };
  for (int key = 2;; key += kMoveValues) {
    const Value &id = value(key), &x = value(key + 1), &y = value(key + 2), &angle = value(key + 3),
                &stops = value(key + 4);
    if (id.isNone() || y.isNone()) return;
    if (SpaceShip* const ship = getSpaceShip(id.number()))
      ship->movement().receivedMoveTo({x.real(), y.real()}, stops.number() == 1);
    updateQueued(id.number(), {{"posx", x}, {"posy", y}, {"angle", angle}});
  }
}

void EntityController::onRemoveShip(int id, bool dead) {
  // Queue and list are both looked at, since a dead ship may still be listed while its successor
  // with the same id is waiting.
  if (isQueued(id)) dropQueued([id](const Value& record) { return idOf(record) == id; });
  Entity* const entity = getEntity(id);
  // The own ship never ends by this message.
  if (!entity || entity->isPlayer()) return;
  if (!dead) return entity->dispose();
  // The shot that destroys it is still on its way. If that never arrives, it must not stay as a ghost.
  dead_.insert(id);
  if (Player* const own = Global::world->player.get()) own->targeter.forget(id);
  // The timer hangs on the entity's own lifetime. If the shot ends the entity earlier, the timer
  // goes with it and the bare pointer isn't used again.
  engine_.clock.after(entity->lifetime(), kLongestShot, [entity] { entity->dispose(); });
}

void EntityController::listenToObjects() {
  const auto on = [this](ServerMessage message, std::function<void(const Value&)> handler) {
    Global::server->addExtensionListener(scope_, message, std::move(handler));
  };
  on("onSetJumpgate", [this](const Value& news) {
    // The fields below are set on a clone, so the message itself stays as it came.
    Value gate = news["jumpgate"].clone();
    const int id = makeUpId();
    // Without this flag makeEntity would take the gate for a pilot and never look at its "typ".
    gate.set("npc", 1);
    gate.set("typ", "jumpgate");
    gate.set("server_uid", id);
    gate.set("id", id);
    // "posx" counts if the message has it, else "x": a gate with only an x of 400 stands at 400.
    gate.set("posx", gate["posx"].real(gate["x"].real()));
    gate.set("posy", gate["posy"].real(gate["y"].real()));
    gate.set("nick", "Gate > " + gate["toSectorName"].text());
    enqueue(gate);
  });
  on("onPutCargoCan", [this](const Value& news) { onPutCargoCan(news); });
  on("onRemoveCargoCan", [this](const Value& news) { removeCargoCan(news["2"].number()); });
  on("onDropboxCreated", [this](const Value& news) {
    // Drops a box that is still pending, so two messages within two seconds give one box, that of
    // the second.
    dropBox_.reset();
    const Entity* const last = getNewest(EntityKind::dropBox);
    if (last && Global::world->player) Global::world->player->targeter.forget(last->getId());
    // The news is captured by value, because the handler's reference doesn't last until the timer
    // fires.
    engine_.clock.after(dropBox_, kDropBoxDelay, [this, news] { spawnDropBox(news); });
  });
  on("onNewStormEye", [this](const Value& news) {
    // A storm that is announced again under the same id replaces the old one, so that one is ended
    // before the new record is queued.
    endStorm(news["storm_eye"]["id"].number());
    enqueue(Value::object({{"storm_eye", news["storm_eye"]}}));
  });
  on("onStormEyeVanished", [this](const Value& news) { endStorm(news["storm_eye"]["id"].number()); });
}

// Decides whether a can is shown at all. A permanently locked can of somebody else is dropped
// first; then only construction sites and cans without an owner that hold a single raw material
// pass. A can that had the same number is removed before the new one is queued.
void EntityController::onPutCargoCan(const Value& news) {
  const Value& cargo = news["cargo"];
  const int owner = cargo["owner"].number();
  if (cargo["permanent_lock"].number() == 1 && owner != Global::server->uid()) return;
  const std::vector<CargoItem> items = CargoController::parseCargo(cargo);
  // Null if there are several items, an owner above 0 or an unknown item. A can that passes the
  // test below without being a site has a type, so its name can be read further down.
  const ItemType* const type =
      items.size() == 1 && owner < 1 ? Global::basePlayer->getItems().find(items[0].id) : nullptr;
  const bool site = cargo["type"].view() == "constructionsite";
  const bool ore = type && type->mainCategory == "material" && type->sub1Category == "raw";
  if (!site && !ore) return;  // other cans are never seen
  removeCargoCan(news["id"].number());
  // Cans are numbered apart from ships, so the entity gets an id that no ship can have.
  enqueue(Value::object({{"npc", 1},
                         {"cargo_can", 1},
                         {"id", news["id"]},
                         {"server_uid", makeUpId()},
                         {"typ", site ? "constructionsite" : "astroidcargobox"},
                         {"name", site ? "" : type->name},
                         {"cargo", cargo},
                         {"x", news["x"]},
                         {"y", news["y"]},
                         {"posx", news["x"]},
                         {"posy", news["y"]},
                         {"owner", cargo["owner"]},
                         {"origin", cargo["origin"]},
                         {"visible", false}}));
}

// A can may be waiting or built, so the queue and the list are both searched.
void EntityController::removeCargoCan(int canId) {
  dropQueued([canId](const Value& record) { return isCan(record, canId); });
  // The list by kind is a separate vector, so ending an entity doesn't disturb the walk.
  for (Entity* const entity : getEntitylistByKind(EntityKind::asteroidCargo | EntityKind::constructionSite))
    if (isCan(entity->data(), canId)) entity->dispose();
}

// Runs two seconds after the message, so the ship, the permission to build and the sector are
// tested only now, when they may have changed. Outside a home sector no box appears.
void EntityController::spawnDropBox(const Value& news) {
  const Player* const own = Global::world->player.get();
  if (!own || !creates_ || !Global::world->sector.getCurrent()->isHome()) return;
  const Value& box = news["dropbox"];
  // With the option set, the server's place is ignored: a ship at (1000, 800) gets its box at
  // (750, 550).
  const Vector2D place = Global::version->getOption("dropbox_client_spawn").flag()
                             ? own->position + kDropBoxOffset
                             : Vector2D{box["pos_x"].real(), box["pos_y"].real()};
  const int id = makeUpId();
  addFromData(Value::object({{"npc", 1},
                             {"id", id},
                             {"server_uid", id},
                             {"typ", "dropbox"},
                             {"name", "dropbox"},
                             {"owner", news["player_id"]},
                             {"item_type_id", box["item_type_id"]},
                             {"amount", box["amount"]},
                             {"price", box["price"]},
                             {"posx", place.x},
                             {"posy", place.y}}));
}

void EntityController::listenToGroups() {
  Dispatcher& dispatcher = *Global::dispatcher;
  // Leaves pilots alone who aren't in the group or have its name already, so it can run over
  // everyone at each notice.
  const auto nameGroup = [](Entity& pilot) {
    const GroupMemberPtr member = Global::getGroupController()->getGroupMember(pilot.getId());
    if (member && pilot.is(EntityKind::netPlayer) && pilot.getGroupName() != member->getGroupName())
      pilot.asShip()->setGroupName(member->getGroupName());
  };
  // A ship may have joined while its record was waiting in the queue.
  added.connect(scope_, [nameGroup](Entity& entity) {
    if (entity.is(EntityKind::netPlayer) && Global::basePlayer) nameGroup(entity);
  });
  for (const auto notice :
       {FightGroupEvent::ADD_MEMBER, FightGroupEvent::LEADER_CHANGE, FightGroupEvent::GROUPLIST_UPDATE})
    dispatcher.addEventListener(scope_, notice, [this, nameGroup] {
      for (Entity* const pilot : getEntitylistByKind(EntityKind::netPlayer)) nameGroup(*pilot);
    });
  for (const auto notice : {FightGroupEvent::REMOVE_MEMBER, FightGroupEvent::KICK_MEMBER})
    dispatcher.addEventListener(scope_, notice, [this](const FightGroupEvent& event) {
      SpaceShip* const ship = getSpaceShip(event.playerId);
      if (ship && ship->is(EntityKind::netPlayer)) ship->setGroupName("");
    });
  // This event gives the group's name instead of a player, so pilots are matched by name. An empty
  // one is passed over, as it would match all who have no group.
  dispatcher.addEventListener(scope_, FightGroupEvent::REMOVE_GROUP, [this](const FightGroupEvent& event) {
    for (Entity* const pilot : getEntitylistByKind(EntityKind::netPlayer))
      if (!event.name.empty() && pilot->getGroupName() == event.name) pilot->asShip()->setGroupName("");
  });
}

}  // namespace quennary
