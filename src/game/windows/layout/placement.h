#pragma once

#include <optional>

#include "display/geometry.h"

namespace quennary {

/// Anchors: a place of the screen, and at the same time the point of an object that stands on it.
inline constexpr Point ALIGN_TOP_LEFT{0, 0}, ALIGN_TOP_CENTER{0.5f, 0}, ALIGN_TOP_RIGHT{1, 0};
inline constexpr Point ALIGN_CENTER_LEFT{0, 0.5f}, ALIGN_CENTER{0.5f, 0.5f}, ALIGN_CENTER_RIGHT{1, 0.5f};
inline constexpr Point ALIGN_BOTTOM_LEFT{0, 1}, ALIGN_BOTTOM_CENTER{0.5f, 1}, ALIGN_BOTTOM_RIGHT{1, 1};

/// What an object is scaled like. Resizer::scaleOf() has the factors.
enum ScaleGroup {
  SCALEGROUP_NONE = -1,
  SCALEGROUP_WINDOW = 1,
  SCALEGROUP_HUD,
  SCALEGROUP_WEAPONS,
  SCALEGROUP_STATION_CONTENT,
  SCALEGROUP_STATION_MENU,  ///< follows the width of the screen alone
  SCALEGROUP_WINDOW_LOGIN,
  SCALEGROUP_ORIGINAL,  ///< overlays that fill the screen
  SCALEGROUP_STATION_AMMO,
};

/// Where an object stands on every screen.
struct Placement {
  Point align = ALIGN_TOP_LEFT;
  Point offset;  ///< from the anchor, in the object's own units
  ScaleGroup group = SCALEGROUP_NONE;
  /// The size by which it is shifted against its anchor. Unset: as measured. {0, 0}: its origin is on it.
  std::optional<Point> bound;
  bool scaled = true;  ///< false: it keeps the scale it has
};

/// The layers of the interface, from the bottom up. The world and the station lie below them all.
enum class UILayer {
  hud,
  windows,
  jump,       ///< the jump transition, and rewards that fly over windows
  highlight,  ///< maps, and what the tutorial points at
  popups,
  classic,
  notices,  ///< what passes by over the windows
  system,   ///< above the loading screen: the account's windows and errors
};

}  // namespace quennary
