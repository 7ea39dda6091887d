#pragma once

#include <memory>
#include <string>

#include "base/signal.h"
#include "base/value.h"
#include "game/core/vector2d.h"
#include "game/space/displays/entity_display_gpu.h"
#include "game/space/world/entity_kind.h"

namespace quennary {

class ActionHandler;
class CombatTextManager;
class MinimapMarker;
class SpaceShip;

/// Anything in a sector that the server knows: ships, stations, gates, rocks, areas. It wraps the server's
/// record and owns one display.
///
/// EntityController owns all entities. Whoever needs one beyond the present call keeps its id or an
/// EntityRef. After dispose() it is unlisted and unseen at once, and destroyed after the frame, so a pointer
/// stays good for the rest of the call that ended it.
class Entity {
 public:
  Entity(Engine& engine, Value data, EntityKind kind, std::unique_ptr<EntityDisplayGpu> display = {});
  virtual ~Entity();
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;

  // Who it is
  EntityKind kind() const { return kind_; }
  bool is(EntityKind kinds) const { return (uint32_t(kind_) & uint32_t(kinds)) != 0; }
  /// None unless it is a ship.
  virtual SpaceShip* asShip() { return nullptr; }
  /// For players, the number of their user on the game server. Below -1 if the client made it up.
  int getId() const { return id_; }
  static int idIn(const Value& record);  ///< the id of an entity with this record
  void setId(int id) { id_ = id; }       ///< once listed, by EntityController::changeId()
  int getShipId() const { return data_["id"].number(); }
  int getServerUID() const { return data_["user"].number(); }  ///< of the pilot's account
  std::string getType() const { return data_["type"].text(); }
  int getSize() const { return data_["size"].number(); }
  /// 1 and 2 are the players' sides, 3 and 4 pirates and aliens.
  virtual int getFaction() const { return data_["faction"].number(); }
  std::string getFactionColor() const;  ///< as in the names of art: "R", "G" or nothing
  bool isNPC() const { return getFaction() == 3; }
  bool isPlayer() const { return kind_ == EntityKind::player; }
  bool isEnemyFrom(const Entity& other) const { return getFaction() != other.getFaction() && !isNPC(); }

  std::string getName() const;
  virtual void setName(const std::string& nick) { data_.set("nick", nick); }
  std::string getAllianceName() const { return data_["alliance_name"].text(); }
  std::string getGroupName() const { return data_["fightgroup_name"].text(); }
  int getGroupBonus() const;  ///< in percent

  // The pilot's picture
  virtual bool isFacebookImageAllowed() const { return false; }
  virtual std::string getFBId() const { return {}; }
  virtual std::string getZarnessaId() const { return {}; }
  virtual std::string getPelloranAvatar() const { return {}; }
  /// For the name plate, as far as the pilot and the player allow pictures.
  ShipInfoDisplay::PilotPicture pilotPicture() const;

  // The server's record
  const Value& data() const { return data_; }
  const Value& getValue(std::string_view key) const { return data_[key]; }
  void setValue(Text key, Value value) { data_.set(std::move(key), std::move(value)); }
  /// The value before any modifier: the one under the key and "_base", else the one under the key.
  const Value& getBaseValue(std::string_view key) const;
  /// Takes the server's newer record; the id stays.
  virtual void sync(const Value& data);

  // Shield. Setting it leaves the bar alone, which changes when the shot has arrived.
  int getCurrentShield() const { return data_["shield"].number(); }
  int getMaximumShield() const { return data_["maxshield"].number(); }
  int getFullMaximumShield() const { return data_["full_maxshield"].number(); }
  bool hasFullShield() const { return getCurrentShield() >= getMaximumShield(); }
  bool hasLowShield() const { return int64_t(getCurrentShield()) * 2 < getMaximumShield(); }
  virtual void setShield(int shield);
  void setMaxShield(int most, bool full = false);
  void showShield(bool critical = false);
  /// The server's "onUpdateShipShield" for this entity.
  virtual void onUpdateShield(const Value& news);

  // Generators, by GeneratorType
  const Value& getGenerator(int itemType) const;  ///< none if it isn't installed
  bool hasGenerator(int itemType) const { return !getGenerator(itemType).isNone(); }
  bool hasShieldGenerator() const { return hasGenerator(GeneratorType::SHIELDGENERATOR_ITEM_TYPE); }
  bool hasRepairGenerator() const { return hasGenerator(GeneratorType::REPAIRGENERATOR_ITEM_TYPE); }
  Rgb getLevelColorSlot(int slot) const;
  Rgb getLevelColorGen(int itemType) const { return levelColor(getGenerator(itemType)["level"].number()); }

  // Where it is and how it looks
  Vector2D position;
  virtual double rotation() const { return 0; }  ///< radians
  void updatePosition() { display_->setPosition(position); }
  Point getScreenPosition() const;
  double distanceToCamera() const;
  EntityDisplayGpu& display() const { return *display_; }
  int width() const { return int(display_->rect().width); }
  int height() const { return int(display_->rect().height); }
  /// Around it, in the world; without a size until its art is there.
  Rect getViewRect() const;
  bool isInView() const { return inView_; }
  void setInView(bool inView);
  bool isRendered() const { return rendered_; }
  void enableDisplay();
  void disableDisplay();

  /// None if the minimap doesn't show it. The marker follows its position, heading and presence.
  MinimapMarker* marker() const { return marker_.get(); }
  /// Makes the marker in the constructor; later calls change its kind.
  void setMarker(std::string_view kind, std::string_view fullModel = {});
  /// For markers with a label, a random turn or an area's shape; before the entity is listed.
  void setMarker(std::unique_ptr<MinimapMarker> marker);

  const Presence& presence() const { return presence_; }
  /// Neither seen nor targeted.
  void setInvisible(bool invisible);
  bool isInvisible() const { return invisible_; }

  // Fighting
  ActionHandler& actions();
  CombatTextManager& alerter();
  int attackDirectionId = -1;  ///< from which side the last shot came
  bool isTargetable = false;
  int currentTargetID = -1;  ///< whom it aims at
  virtual void targeting(int id) { currentTargetID = id; }
  virtual void untargeting(int /*id*/) { currentTargetID = -1; }
  /// The own ship aims at it, or no longer does.
  virtual void onTargeted() { display_->showTarget(); }
  virtual void onDetargeted() { display_->hideTarget(); }
  /// The player has tapped it, or has tapped elsewhere since.
  virtual void activateContext();
  virtual void deactivateContext() {}

  // Its life
  /// A frame of the world; `slow` once in half a second.
  virtual void update(bool slow);
  /// Its shield is gone, and the explosion has begun.
  virtual void destruction() { dispose(); }
  void dispose();
  bool isDisposed() const { return disposed_; }
  /// For whatever must stop when the entity ends.
  Scope& lifetime() { return scope_; }
  Engine& engine() const { return engine_; }

  Signal<> ended;  ///< once, from dispose(), before lifetime() is reset
  Signal<> shieldChanged, synced;

 protected:
  virtual PresenceCauses presenceCauses() const { return {.hidden = invisible_}; }
  /// To be called when one of the causes has changed.
  void refreshPresence(bool animate = true);

  Engine& engine_;
  Value data_;
  Scope scope_;

 private:
  /// Ships with the same art stand together in the scene, so that they are drawn in one batch.
  bool isBatched() const { return is(EntityKind::npc | EntityKind::netPlayer); }

  const EntityKind kind_;
  const std::unique_ptr<EntityDisplayGpu> display_;
  std::unique_ptr<ActionHandler> actions_;
  std::unique_ptr<CombatTextManager> alerter_;
  std::unique_ptr<MinimapMarker> marker_;
  Presence presence_;
  int id_ = 0;
  bool inView_ = true, rendered_ = false, invisible_ = false, disposed_ = false;
};

/// An entity as seen by whatever outlives or follows it: its id, and the last place where it was.
class EntityRef {
 public:
  EntityRef() = default;
  /// `fallback` is its place if it isn't listed.
  explicit EntityRef(int id, Vector2D fallback = {});

  int id() const { return id_; }
  /// None once it has ended.
  Entity* get() const;
  Vector2D position() const;

 private:
  int id_ = -1;
  mutable Vector2D last_;
};

}  // namespace quennary
