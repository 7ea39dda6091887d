#pragma once

#include <functional>

#include "display/display_object.h"

namespace quennary {

/// A pair of buttons to page with, from the art of the dialogs.
class KineticScrollAreaButtons : public Container {
 public:
  using Step = std::function<void(int stepper)>;

  /// Side by side with labels, or with `horizontal` off one above the other in a column of that height. The
  /// stepper is handed to whoever is called.
  KineticScrollAreaButtons(Point place, float gap, Step next, Step back, bool horizontal = true,
                           float columnHeight = 0, int stepper = -1);
  void clear() { scope_.reset(); }  ///< nothing happens any more when they are pressed
  const DisplayObjectPtr& backButton() const { return back_; }

  // No caller in the game.
  const DisplayObjectPtr& nextButton() const { return next_; }

 private:
  DisplayObjectPtr back_, next_;
  Scope scope_;
};

}  // namespace quennary
