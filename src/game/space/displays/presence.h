#pragma once

#include <cstdint>

#include "rules/combat.h"

namespace quennary {

/// What shelters the own ship from enemy eyes, besides mist and cloak.
enum class Cover : uint8_t { none, hidingSpot, fullStealth };

/// Everything that makes an entity less than fully there. Features change these, never an alpha.
struct PresenceCauses {
  bool own = false;
  int ready = ReadyState::READY_STATE_NORMAL;
  bool cloaked = false;
  bool hidden = false;  ///< in a hiding spot, another player's quest ship, or made invisible
  bool inMist = false;
  bool jamsRadar = false;  ///< an enemy with a radio jammer
  Cover cover = Cover::none;
};

/// How much of an entity is seen. Its display, the radar and its drones all read this one value.
struct Presence {
  float alpha = 1;              ///< of the whole display
  float radar = 1;              ///< of its marker
  bool blinks = false;          ///< protected after its arrival
  bool ghost = false;           ///< the own ship as a spectator: faint, and without its name
  bool cloaked = false;         ///< the own ship shimmers
  bool revealedByHits = false;  ///< half seen while its shield lights up

  friend bool operator==(const Presence&, const Presence&) = default;

  static constexpr Presence of(const PresenceCauses& causes) {
    const bool spectator = causes.ready == ReadyState::READY_STATE_SPECTATOR;
    const bool blinks = causes.ready == ReadyState::READY_STATE_INVINCIBLE && !causes.inMist;
    if (causes.hidden || (causes.cloaked && !causes.own))
      return {.alpha = 0, .radar = 0, .revealedByHits = true};
    if (causes.own) {
      const bool sheltered = causes.inMist || causes.cloaked || causes.cover != Cover::none;
      return {.alpha = causes.inMist ? 0.5f : 1,
              .radar = sheltered ? 0.5f : 1,
              .blinks = blinks,
              .ghost = spectator,
              .cloaked = causes.cloaked};
    }
    if (spectator || causes.inMist || causes.ready == ReadyState::READY_STATE_NOT_VISIBLE)
      return {.alpha = 0, .radar = 0};
    return {.radar = causes.jamsRadar ? 0.f : 1, .blinks = blinks};
  }
};

}  // namespace quennary
