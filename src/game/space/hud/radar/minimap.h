#pragma once

#include <array>
#include <vector>

#include "game/windows/ui_element.h"

namespace quennary {

class MinimapMarker;
class OutpostPanel;
class UIAlertInfo;
class UIWaveTimer;

/// The radar in the top right corner, with the sector's name and the state of its outpost. A press on it, or
/// the minimap key, lets the sector's overview grow out of it into the middle of the screen; the legend then
/// slides down, with the button of the world map. In a boss sector interference covers both.
///
/// It shows the markers of the listed entities by itself. Faction alerts are shown beside it.
class UIMiniMap final : public UIElementGpu {
 public:
  UIMiniMap();
  ~UIMiniMap() override;

  void addMarker(const MinimapMarker* marker);

  void toggle();

  std::shared_ptr<ClipSprite> getAlertDisplay() const { return ui->clip("alert"); }

  // No caller in the game.
  /// From the start of the opening to the start of the closing.
  bool isMinimapOverviewOpen() const { return open_; }
  int getSectorSize() const;
  void removeMarker(const MinimapMarker* marker);

 private:
  /// The holders of a marker, which may be gone by the time they are shown.
  struct Marker {
    std::string type;
    std::weak_ptr<Container> normal, full;
  };
  void buildOverview();
  void listen();
  void place(const Marker& marker);
  void openOverview();
  void closeOverview();
  void slideLegend();
  void showLegendEntries(bool shown);
  void onSectorChange();
  void writeTexts();
  void beginInterference();
  void endInterference();

  std::shared_ptr<Container> radar_;
  const std::shared_ptr<Container> outer_ = make<Container>(), holder_ = outer_->add(make<Container>());
  std::shared_ptr<ClipSprite> overview_;
  std::array<std::shared_ptr<Container>, 3> layers_;  // of the overview, from the bottom
  std::unique_ptr<OutpostPanel> outpost_;
  std::unique_ptr<UIWaveTimer> waveTimer_;
  std::unique_ptr<UIAlertInfo> alertInfo_;
  std::vector<Marker> hiddenMarkers_;
  std::vector<DisplayObjectPtr> interference_;
  bool open_ = false;
  Scope growing_, sliding_;
};

}  // namespace quennary
