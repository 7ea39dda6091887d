#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/scope.h"
#include "base/value.h"
#include "display/display_object.h"
#include "game/core/vector2d.h"
#include "rules/sectors.h"

namespace quennary {

class TextField;

/// Stands for something of the sector on the radar and, larger, on the sector's overview. The kind chooses
/// the art, "marker_" and "bigmarker_" followed by it. Hostile pilots and structures get a frame as well, so
/// that friend and foe differ in more than colour.
///
/// An entity makes its own with Entity::setMarker(), and the minimap shows it. Whatever is no entity hands
/// its marker to UIMiniMap::addMarker(). A marker leaves the minimap when it is cleared or destroyed.
class MinimapMarker {
 public:
  static constexpr float SIZE = kSectorSize;  ///< world units across the map
  static constexpr float kRadarSize = 130, kOverviewSize = 445;

  struct Options {
    std::string fullModel;  ///< for the overview, in place of the kind's own
    bool randomRotation = false;
    std::string nickName;  ///< shown on the overview
    Rgb nickColor = 0;     ///< 0 is white
  };
  /// `position` is read at every placement, so it has to outlive the marker.
  MinimapMarker(std::string_view kind, const Vector2D& position, const Options& options);
  MinimapMarker(std::string_view kind, const Vector2D& position) : MinimapMarker(kind, position, Options{}) {}
  virtual ~MinimapMarker() { clear(); }

  std::string type;

  // The two holders; none after clear().
  const std::shared_ptr<Container>& getNormalDisplay() const { return display_; }
  const std::shared_ptr<Container>& getFullDisplay() const { return container_; }

  /// A rotation other than -1 turns the overview's art, and the own ship's arrow on the radar too.
  void updatePosition(double rotation = -1);
  void changeDisplay(std::string_view kind, std::string_view fullModel = {});
  void setLabelColor(Rgb color);
  /// 0 hides it.
  void setAlpha(float alpha);
  void clear();

 protected:
  struct WithoutArt {};
  MinimapMarker(std::string_view kind, const Vector2D& position, WithoutArt);

 private:
  const Vector2D& position_;
  std::shared_ptr<Container> display_ = make<Container>(), container_ = make<Container>();
  DisplayObjectPtr markerDisplay_, displayFull_;
  std::shared_ptr<TextField> label_;
  Scope wobble_;
};

/// The marker of a belt or a cloud: its ellipse at the true size and angle, filled with a pattern. The kind
/// is "belt_asteroid", "belt_magnetic" or "belt_mist", and `data` is the area's record.
class AreasMinimapMarkers final : public MinimapMarker {
 public:
  AreasMinimapMarkers(std::string_view kind, const Vector2D& position, const Value& data);
};

}  // namespace quennary
