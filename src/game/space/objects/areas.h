#pragma once

#include <set>
#include <string>
#include <string_view>

#include "base/scope.h"

namespace quennary {

class Entity;
class GameWorld;

/// What the ovals of a sector do to ships: some slow them down, mists hide them, and in others rocks fly. The
/// server knows who is inside; the player reads and hears it.
class Areas {
 public:
  explicit Areas(GameWorld& world);

 private:
  void addAreas();
  void markHidden(Entity& entity) const;
  void tell(std::string_view notice, std::string_view sound = {}) const;
  void hide(std::string_view ships);

  GameWorld& world_;
  std::set<std::string, std::less<>> hidden_;  // ids
  Scope scope_;
};

}  // namespace quennary
