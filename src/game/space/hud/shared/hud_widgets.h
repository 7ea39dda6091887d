#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "base/scope.h"
#include "display/text.h"

namespace quennary {

class ClipSprite;
class TutorialUIArrowGpu;

/// What a fingertip needs on the smallest phone: 44 points on a screen that is 375 high.
inline constexpr float kFingertipSide = 92;

/// On touch devices, gives a control an invisible area that a fingertip can hit.
/// `align` says where the control lies in that area: {0.5, 0} lets it grow downwards and to both sides.
void widenForFingers(Container& control, Point align = {0.5f, 0.5f});

/// Lights a control up for a moment, when the tutorial uncovers it.
void glow(Scope& scope, const DisplayObjectPtr& control);

/// The places on the screen of the images of which an object is drawn now. Art that is turned doesn't count.
std::vector<Rect> piecesOf(const DisplayObject& object);
/// For hints at menus in the world, which lie below the HUD.
void keepClearOfHud(TutorialUIArrowGpu& arrow);

/// Writes the two lines of a text into the fields `stem` + "1" and "2".
void writeTwoLines(const ClipSprite& art, const std::string& stem, const std::string& text);
/// Counts of the second grade of ammunition are golden.
void colourByGrade(TextField& count, int grade);

/// Runs for so many milliseconds of the server's time, so that it ends with the server's cooldown even after
/// frames were lost. `show` gets the part that is left, from 1 to 0. It replaces what the scope held.
void runCountdown(Scope& scope, double milliseconds, std::function<void(float left)> show,
                  std::function<void()> done = {});

/// The line of help that the tutorial writes over a bar. The bar hides it while its control is in use.
class TutorialHint {
 public:
  /// Fades it in, with its middle at that place; does nothing while it exists.
  void show(Container& bar, std::string_view key, Point place);
  void remove();
  void setVisible(bool visible);
  /// Fades it in again if it is hidden.
  void reappear();
  const DisplayObjectPtr& box() const { return box_; }

 private:
  DisplayObjectPtr box_;
  Scope fade_;
};

}  // namespace quennary
