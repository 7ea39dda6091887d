#pragma once

#include <memory>
#include <vector>

#include "display/display_object.h"
#include "game/windows/layout/resizer.h"

namespace quennary {

class Engine;

/// The interface over space. Its elements stand at the edges of the screen and slide in from there when the
/// player arrives. Each is a class of its own, made in build(); whatever opens and closes is a pop-up.
class UIController {
 public:
  explicit UIController(Engine& engine);

  /// Puts an element on the screen for good. `offset` is counted from that edge or corner.
  template <class Kind>
  std::shared_ptr<Kind> add(std::shared_ptr<Kind> element, Point align, Point offset = {}) {
    place(element, align, offset);
    return element;
  }

  // At once; the map and the station cover space without it.
  void showSpaceUI();
  void hideSpaceUI() { layer_->visible = false; }
  /// Everything slides to its place.
  void display();
  /// Back to where display() begins.
  void reset();

 private:
  struct Element {
    std::shared_ptr<Container> slide;  ///< holds it, and stands still once it has arrived
    Point align;
  };
  void build();
  void place(const DisplayObjectPtr& element, Point align, Point offset);
  Point outside(const Element& element) const;

  Engine& engine_;
  const std::shared_ptr<Container> layer_;
  std::vector<Element> elements_;
  Scope motion_;
};

}  // namespace quennary
