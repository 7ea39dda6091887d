#pragma once

#include "game/space/world/entity.h"

namespace quennary {

/// What can be built, destroyed and built again: of pirates, of a faction, of an alliance.
class OutPost final : public Entity {
 public:
  OutPost(Engine& engine, Value data);
  int getFaction() const override { return data_["outpost_faction"].number(); }
  void setShield(int shield) override;
  /// Its wreck stays.
  void destruction() override {}

 private:
  void setState();
  std::string picture() const;
};

}  // namespace quennary
