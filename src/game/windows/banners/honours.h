#pragma once

#include "display/motion.h"
#include "game/assets/models/clip_sprite.h"

// How the game celebrates: emblems of metal, light that breaks out from behind them, and a few sparks.
namespace quennary {

/// What stands for a success or a defeat. The crests have a dark face for a number.
enum class Honour { levelCrest, dominationCrest, victory, defeat };

inline constexpr Rgb kExperienceLight = 0x6FC8FF, kDominationLight = 0xFFC04A, kVictoryLight = 0xFFD27A,
                     kDefeatLight = 0xFF4A2E;

/// What lies behind a result: the home of the player's faction, wrecks in the dark, the end of a raid, or
/// boxes that have arrived. Then what is coming: the fleet of pirates or of a faction.
enum class Scene { glory, loss, hiveWon, hiveLost, treasure, pirateFleet, redFleet, greenFleet };
/// Fills the part "scene" of a window.
void showScene(const ClipSprite& art, Scene scene);
/// The same for a place that no recipe describes.
DisplayObjectPtr addScene(Container& holder, Scene scene, Point size);

/// Puts an emblem into the middle of a holder, this wide, in the metal of a faction; 0 is the player's.
void showHonour(Scope& scope, Container& holder, Honour honour, float width, int faction = 0);
/// The same with any still picture of the world. `upright` undoes the view from above, for flat round things.
void showWorldPicture(Scope& scope, Container& holder, std::string_view picture, float width,
                      bool upright = false);

/// An emblem comes down from in front of the screen; where it lands, light breaks out behind it and sparks
/// fly. `light` is a holder that lies below the emblem.
void landEmblem(Scope& scope, const DisplayObjectPtr& emblem, Container& light, Rgb colour, float reach = 1,
                double delay = 0);
/// Puts turning rays into a holder, in place of what it held.
void showRays(Container& holder, Rgb colour, float scale = 1);
/// A ring and a shower of sparks from a point of a container.
void burstAt(Scope& scope, Container& parent, Point where, int sparks = 24, int power = 8);
/// Lets something spring from one scale to the scale that it has, fading in.
Tween springIn(Scope& scope, const DisplayObjectPtr& object, double fromScale, double seconds,
               double delay = 0);
/// Slides something in from the side, fading in.
void slideIn(Scope& scope, const DisplayObjectPtr& object, double delay, double from = 24);
/// Counts a number up as it is shown: at the usual pace, whatever its size.
void countUp(Scope& scope, double number, std::function<void(double)> write, double delay = 0);

}  // namespace quennary
