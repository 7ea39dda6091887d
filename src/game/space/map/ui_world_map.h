#pragma once

#include <functional>
#include <map>
#include <string>

#include "game/space/map/ui_sector_item.h"
#include "game/windows/toolkit/kinetic_area_gpu.h"

namespace quennary {

class Engine;

/// The map of all sectors over the whole screen. It is pulled about and zoomed; a press on an open sector
/// picks it.
class UIWorldMap : public Container {
 public:
  /// Which sectors may be picked; none on a map that only shows.
  using Open = std::function<bool(const Sector&)>;
  UIWorldMap(Engine& engine, const Open& open);

  std::function<void(const Sector&)> picked;
  std::function<void()> closed;  ///< by its button

  void updatePlayerCounts(const Value& counts);
  void refresh(const Sector& sector);
  /// Brings a sector into the middle.
  void tweenTo(const Sector& sector, double seconds = 0.6);
  /// The mark of the own ship goes there, and the view with it.
  void showGoal(const Sector& sector);
  /// Into that sector, on arrival.
  void zoomOut();

 private:
  void build(const Open& open);
  void addRoads();
  void addButtons();
  void arrange();
  void zoom(float factor);
  UISectorItem* itemOf(const std::string& name) const;

  Engine& engine_;
  const std::shared_ptr<Quad> ground_;
  const std::shared_ptr<Container> sky_, content_ = make<Container>();
  std::shared_ptr<KineticScrollAreaGpu> area_;
  std::shared_ptr<ClipSprite> buttons_;
  std::map<std::string, std::shared_ptr<UISectorItem>> items_;
  std::map<std::string, Point> drawn_;  ///< where the buttons stand in their model
  Rect bounds_, view_;
  Scope motion_, scope_;
};

}  // namespace quennary
