#pragma once

#include <map>
#include <string>

#include "display/display_object.h"

namespace quennary {

class Entity;

/// Everything in the current sector as marks in its square: small on the radar, larger and with the names of
/// pilots on the sector's map. Who owns it has it follow the world by update().
class SectorMarks final : public Container {
 public:
  /// `size` is how long the square's sides are.
  SectorMarks(float size, bool large) : size_(size), large_(large) {}
  void update();

 private:
  struct Mark {
    std::string kind;
    DisplayObjectPtr display, sign;  ///< the sign turns with its ship, the rest doesn't
    bool seen = false;
  };
  void show(Mark& mark, const Entity& entity);
  void build(Mark& mark, const Entity& entity);

  const float size_;
  const bool large_;
  const std::shared_ptr<Container> areas_ = add(make<Container>()), places_ = add(make<Container>()),
                                   ships_ = add(make<Container>());
  std::map<int, Mark> marks_;  // by the entity's id
};

}  // namespace quennary
