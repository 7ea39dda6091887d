#pragma once

#include "content/tool/world/art.h"

namespace quennary {

// What a line of an atlas recipe can begin with; drawings.cpp has the words.

/// A model: from=FILE, still at heading=DEGREES, or frames=48 of a turn clockwise (turn=360).
/// charge=RRGGBB lets light gather in it.
void drawHullLine(const RecipeLine& line, Sheet& sheet);
/// A jump gate: a model with a field inside its ring, open=0 to 1; with frames=, the turning field alone.
void drawGateLine(const RecipeLine& line, Sheet& sheet);
/// A rock, still or tumbling through frames=91.
void drawRockLine(const RecipeLine& line, Sheet& sheet);
/// A belt of count= rocks seen from far away, within gas where the line says so.
void drawBeltLine(const RecipeLine& line, Sheet& sheet);
void drawPlanetLine(const RecipeLine& line, Sheet& sheet);
/// With rows= it comes in pieces of that height, frames that lie one below the other: a single texture of all
/// would hold up the frame in which it is made.
void drawSkyLine(const RecipeLine& line, Sheet& sheet);
void drawCloudLine(const RecipeLine& line, Sheet& sheet);
/// An explosion: fuel=fire, plasma, hive or acid.
void drawBlastLine(const RecipeLine& line, Sheet& sheet);
/// A rock that flies to pieces; the words of a rock, and the colours of its dust and light.
void drawBurstLine(const RecipeLine& line, Sheet& sheet);
/// Somebody in a helmet, as figure.h describes them.
void drawPilotLine(const RecipeLine& line, Sheet& sheet);
/// Icons of the interface that also appear in the world: any number of names, "name:icon" where they differ.
void drawIconsLine(const RecipeLine& line, Sheet& sheet);
/// Everything in effects.h, by form=.
void drawEffectLine(const RecipeLine& line, Sheet& sheet);

// Shots fly up and loop. levels=abcd makes NAMEa to NAMEd, each stronger.
/// Energy: form=bolt, twin, triple, orb, wave, arc or shards.
void drawShotLine(const RecipeLine& line, Sheet& sheet);
/// A model with flames: jets=1 to 3 of them, thick and apart in units, the middle one further ahead.
/// more=FILE adds parts to the levels c and d.
void drawMissileLine(const RecipeLine& line, Sheet& sheet);
/// A model in a glow of its own (corona=RRGGBB), turning by turn= degrees in each loop.
void drawBombLine(const RecipeLine& line, Sheet& sheet);

}  // namespace quennary
