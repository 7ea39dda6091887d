#pragma once

#include <memory>
#include <string_view>

#include "base/scope.h"

namespace quennary {

class ClipSprite;
class Sector;

/// The part of the minimap that tells of the sector's outpost: its icon, its shield, and three flags that pop
/// up while it is attacked. In a sector without an outpost the plain panel is shown instead.
class OutpostPanel {
 public:
  explicit OutpostPanel(std::shared_ptr<ClipSprite> minimapArt) : art_(std::move(minimapArt)) {}
  void showSector(const Sector& sector);

 private:
  void listen();
  void showIcon(std::string_view model);
  void showShield();
  void showFlag(std::string_view shown, std::string_view title, std::string_view subtitle);
  void hideFlags();

  const std::shared_ptr<ClipSprite> art_;
  Scope blink_, flag_, shown_;
};

}  // namespace quennary
