#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/scope.h"
#include "display/geometry.h"

namespace quennary {

class Container;
class DisplayObject;
class TutotialArrow;

/// A pulsing box of text with a pointer, which tells the player what to press next; without a text there is
/// only the pointer. Keep one as a member for each arrow; it shows one at a time, and a second show does
/// nothing until hide(). The position that callers give is that of the pointer's tip. Touches pass through
/// the arrow. It disappears with its controller and when the login ends or begins.
///
/// The box of a diagonal arrow stands where the caller wants it, unless it would lie off the screen or below
/// the HUD there.
///
///     arrow_.showArrow("tutorialarrow.selectshop.text", *this, shopButton, 20, 0);
class TutorialUIArrowGpu {
 public:
  enum Direction {
    NONE = -1,       ///< only the box, centred below the position
    DEFAULT = 0,     ///< points down and to the right; also for every unknown code
    RIGHT_DOWN = 1,  ///< the box is to the right, and it points down
    RIGHT_UP = 2,
    LEFT_UP = 3,
    BOTTOM_LEFT = 4,  ///< as DEFAULT
    RIGHT = 5,        ///< the box is to the right, level with the tip; only for show() or without a text
    LEFT = 6,         ///< likewise
  };

  TutorialUIArrowGpu();
  ~TutorialUIArrowGpu();

  /// On the HUD, at a position of the screen. `highlight` is lifted above a dimmed screen meanwhile.
  void show(std::string_view key, int x, int y, const std::shared_ptr<DisplayObject>& highlight = nullptr,
            int direction = DEFAULT);
  /// Inside a container, in its coordinates. `forceScale` is for containers that the layout doesn't scale.
  void showInDisplay(std::string_view key, Container& container, int x = 0, int y = 0,
                     int direction = DEFAULT, bool forceScale = false);
  /// Inside a container, at an offset from the top left corner of `target`.
  void showArrow(std::string_view key, Container& container, const std::shared_ptr<DisplayObject>& target,
                 int x = 0, int y = 0, int direction = DEFAULT, bool forceScale = false);

  /// What lies above the arrow: its words can't be read there.
  std::function<std::vector<Rect>()> above;

  /// The direction in which most of the box can be seen, when it points at something in this place of the
  /// screen; the present one, unless much is hidden there. An arrow in a container turns there by itself.
  int clearDirection(const Rect& around) const;
  void setDirection(int direction);

  /// An arrow on the HUD returns to the position of its show() when the screen is resized.
  void setPosition(int x, int y);
  void hide();
  void dispose() { hide(); }

  bool isVisible() const { return arrow_ != nullptr; }  ///< between a show and hide()
  const std::shared_ptr<TutotialArrow>& getArrow() const { return arrow_; }
  /// The display's own flag: an invisible arrow stays in place and goes on pulsing.
  bool visible() const;
  void setVisible(bool visible);

 private:
  enum class Host { container, hud, highlight };
  void build(std::string_view key, int direction, Point position,
             const std::shared_ptr<DisplayObject>& target);
  void wear(int direction);
  void keepClear();
  void pulse();

  std::shared_ptr<TutotialArrow> arrow_;
  std::string key_;
  int direction_ = DEFAULT;
  Host host_ = Host::container;
  bool shrinking_ = false;
  Scope animation_, placing_, scope_;
};

}  // namespace quennary
