#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/scope.h"

namespace quennary {

class BasePlayer;
class StationData;
class StationUI;

/// Owns the station's view and art from the docking until the player leaves or the login ends, and covers
/// both ways with the loader. It is a part of the player.
class Docking {
 public:
  explicit Docking(BasePlayer& player);
  ~Docking();

 private:
  void showStation();
  void hideStation();

  StationData& model_;
  std::shared_ptr<StationUI> view_;
  std::vector<std::string> art_;
  Scope loading_, scope_;
};

}  // namespace quennary
