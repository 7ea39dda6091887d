#pragma once

namespace quennary {

class PictureEffect;

// Trails of fading particles behind a piece. Each is a piece of the same effect, which lasts until the last
// particle has gone. A larger `length` makes the particles larger and lets them fade sooner.

/// Fading copies of the shot itself.
void addLaserTail(PictureEffect& shot, int length);
void addSmokeTail(PictureEffect& shot, int length);
/// A glow in the colour of the better grades of ammunition; none for the plain one.
void addGlowTail(PictureEffect& shot, int grade);

}  // namespace quennary
