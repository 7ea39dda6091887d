#pragma once

#include <string>
#include <vector>

#include "controls/control.h"

namespace quennary {

/// The backdrop of the station. Behind the main screen it is the faction's sky, with ships passing and small
/// instruments that keep to the edges; behind all others a quiet wall. Its art must be loaded when it is
/// made.
class StationBg : public Control {
 public:
  StationBg();
  void showScenery(bool shown);

  /// The art of the player's faction that has to be loaded beside the atlases, and the station among it.
  static std::vector<std::string> sceneryFiles();
  static std::string stationTexture();

 protected:
  void arrange() override;

 private:
  /// Where something stands: a part of the size, and so far from there.
  struct Part {
    DisplayObjectPtr object;
    Point side, offset;
  };
  template <class Kind>
  std::shared_ptr<Kind> put(Container& into, std::shared_ptr<Kind> object, Point side, Point offset);
  void addTraffic();
  void addHexagons();
  void addInstruments();
  void addArrows();

  std::shared_ptr<class Image> wall_, sky_;
  std::shared_ptr<Container> scenery_;
  std::vector<Part> parts_;
  Scope fading_, scope_;
};

}  // namespace quennary
