#pragma once

#include <vector>

#include "controls/control.h"

namespace quennary {

/// The wall behind all screens of the station, with small instruments that move at its edges and keep to them
/// on every screen. Its pictures must be there when it is made.
class StationBg : public Control {
 public:
  StationBg();
  /// Screens that need all the room do without the instruments.
  void showInstruments(bool shown);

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
  void addHexagons();
  void addInstruments();
  void addArrows();

  std::shared_ptr<class Image> wall_;
  std::shared_ptr<Container> instruments_;
  std::vector<Part> parts_;
  Scope fading_, scope_;
};

}  // namespace quennary
