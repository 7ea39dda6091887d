#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "display/sorted_container.h"

namespace quennary {

/// A plate in the tree of its ship, from which it has its place and how far it is faded. It is drawn by
/// NamePlates, which may lower it.
class NamePlate : public Container {
 public:
  Rect area;           ///< what is seen of it, in its own coordinates
  bool stays = false;  ///< it lets ships and their plates show through, and never moves

  void advance(double seconds);
  void draw(Renderer& renderer, const Look& parent) override;
  /// What is seen of it, in the coordinates of another object of the same tree.
  Rect areaIn(const DisplayObject& space) const;

 private:
  friend class NamePlates;
  float lowered() const { return wanted_ + settling_; }
  /// It makes room for another plate, or no longer for any. It follows that one at once and only glides
  /// there.
  void makeRoom(const NamePlate* other, float lowered);

  // In its own coordinates.
  float wanted_ = 0, settling_ = 0;
  const NamePlate* above_ = nullptr;  // only to be compared
  float seen_ = 0;
  bool hasRoom_ = true;
};

/// The layer of all name plates, above whatever flies. Where two would lie on each other, the one whose ship
/// is farther from the middle of the screen moves down, or waits unseen while a crowd leaves it no room near
/// its ship. That of an outpost, around which others fight, lets them show through.
class NamePlates : public SortedContainer {
 public:
  /// Whether a plate that was moved down from this height now reaches below the controls of the HUD. In
  /// pixels.
  std::function<bool(const Rect& place, float from)> covered;
  /// Where ships are seen, in pixels. Many have no plate.
  std::function<std::vector<Rect>()> ships;
  /// Plates are not drawn smaller than this, so that names can be read however far the view reaches.
  std::function<float()> leastScale;

  /// To be drawn in this frame, as it stands in `parent`.
  void take(NamePlate& plate, const Look& parent);
  void draw(Renderer& renderer, const Look& parent) override;

 private:
  struct Taken {
    std::shared_ptr<NamePlate> plate;
    Look look;
    Rect place;  // in pixels
    float distance = 0;
  };
  void arrange(Point middle);

  // These keep their memory.
  std::vector<Taken> taken_;
  std::vector<const Taken*> placed_;
};

}  // namespace quennary
