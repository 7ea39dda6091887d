#pragma once

#include "game/space/world/entity.h"

// Sector objects without a will of their own. The server applies whatever they do.
namespace quennary {

/// Lets it grow by a fifth and shrink again, in `seconds` each way, until the scope ends.
void pulse(Scope& scope, DisplayObject& object, double seconds);

/// A hiding spot.
class DebrisCloud final : public Entity {
 public:
  DebrisCloud(Engine& engine, Value data);
};

/// A pulsing beacon that marks a place to fly to.
class Waypoint final : public Entity {
 public:
  Waypoint(Engine& engine, Value data);
};

/// What an alliance builds to guard a place: it attacks, heals or jams, and the other side can destroy it.
class DefenceTower final : public Entity {
 public:
  DefenceTower(Engine& engine, Value data);
};

/// A faction's battlestar, finished or not.
class BattleStar final : public Entity {
 public:
  BattleStar(Engine& engine, Value data);
};

/// The place where a battlestar is going to stand. Nothing of it is seen.
class BattleStarConstructionSite final : public Entity {
 public:
  BattleStarConstructionSite(Engine& engine, Value data)
      : Entity(engine, std::move(data), EntityKind::constructionSite) {}
};

}  // namespace quennary
