#pragma once

#include <functional>
#include <map>
#include <string>

#include "game/space/map/ui_sector_item.h"
#include "game/windows/arrows/pointer_arrow.h"
#include "game/windows/toolkit/kinetic_area_gpu.h"

namespace quennary {

class Engine;

/// The map of all sectors over the whole screen, made anew for each opening. It is dragged and zoomed; a tap
/// on an open sector picks it, and a tap on a blocked one tells why it is blocked.
class UIWorldMap : public Container {
 public:
  UIWorldMap(Engine& engine, MapOpening opening);

  std::function<void(const Sector&)> picked;
  std::function<void()> closed;  ///< by its button or by escape

  void updatePlayerCounts(const Value& counts);
  /// Shows what has changed in the sectors: storms, outposts, alerts and locks.
  void refresh();
  /// A jump has begun: the mark of the own ship and the view go to its goal, and the map takes no more input.
  void showGoal(const Sector& sector);
  /// Dives into the middle of the view, on arrival.
  void zoomOut();

 private:
  void addCells();
  void addScenery();
  void addRoads();
  void addButtons();
  void onTap(const UISectorItem& cell);
  void pick(const Sector& sector) const;
  bool warnOfEmptySector(const Sector& sector);
  void explainBlock(const UISectorItem& cell);
  void showHint(const std::string& text, bool blocked, bool fades = true);
  void close();

  void resize();
  void followContent();
  Point room() const;  ///< of the view, between its edges
  float fittingZoom() const;
  void showFirst(const UISectorItem* focus);
  void tweenTo(const UISectorItem* cell);
  void zoom(float factor);
  UISectorItem* cellOf(const std::string& name) const;
  /// The cell of the own sector, or of home while the ship is in a sector that is on no map.
  UISectorItem* ownCell() const;

  Engine& engine_;
  const MapOpening opening_;
  const std::shared_ptr<Quad> ground_;
  const std::shared_ptr<Container> content_ = make<Container>();
  std::shared_ptr<Container> grounds_;
  std::shared_ptr<Image> stars_;
  std::shared_ptr<KineticScrollAreaGpu> area_;
  std::shared_ptr<ClipSprite> buttons_;
  std::map<std::string, std::shared_ptr<UISectorItem>> cells_;
  std::map<std::string, Point> drawn_;  ///< where the buttons stand in their model
  Rect territories_[3];                 ///< by owner faction, in the content
  Rect bounds_, view_;
  Value playerCounts_;
  TutorialUIArrowGpu arrow_;
  bool leaving_ = false;
  Scope hint_, scope_;
};

}  // namespace quennary
