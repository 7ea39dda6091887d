#pragma once

#include <memory>

#include "display/display_object.h"

namespace quennary {

class Engine;
class TextField;

/// The interface over space. So far it is one plate that tells who plays: name, side, level and money.
class UIController {
 public:
  explicit UIController(Engine& engine);

  void showSpaceUI();
  void hideSpaceUI();
  /// Everything glides to its place.
  void display();
  /// Back to where display() begins.
  void reset() { hideSpaceUI(); }

 private:
  void update();

  Engine& engine_;
  std::shared_ptr<Container> plate_;
  std::shared_ptr<TextField> name_, level_, credits_, solar_;
  std::shared_ptr<class Shape> mark_;
  Scope motion_, scope_;
};

}  // namespace quennary
