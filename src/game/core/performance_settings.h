#pragma once

namespace quennary {

struct Device;

/// The level of graphical detail that a device can afford.
struct SetupData {
  int stardustCount;           ///< particles of a sector's background
  bool exhaustOnOthers;        ///< other ships leave a trail; the own one always does
  bool shieldImpactExplosion;  ///< a hit shield also flashes
  bool rewardStars;
  double tailLength;  ///< of lasers and smoke, as a factor
  bool damageNumbersOthers = true;
};

/// Chooses one of the presets when the program starts; displays read it when they are built.
class PerformanceSettings {
 public:
  /// The size class is that of the screen, from 1 for the smallest phones to 4.
  PerformanceSettings(const Device& device, int deviceSize);

  const SetupData* const current;
};

}  // namespace quennary
