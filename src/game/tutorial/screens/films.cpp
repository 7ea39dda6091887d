/*
 * Holds the films as plain tables and finds one by its name. FilmPlayer keeps pointers to the
 * actors it is given, which works because kFilms is constant and lives until the program ends. The
 * table holds vectors and is therefore built at program start, so a film must not be looked up
 * while other static objects are still being initialised. A change of timing or place needs
 * nothing but new numbers here, as long as the times stay within kFilmSeconds.
 */
#include "game/tutorial/screens/films.h"

#include <vector>

namespace quennary {
namespace {

using enum FilmActor::Kind;

// FilmPlayer fills in the braces, so this becomes A_Starter_G for faction 2 and A_Starter_R
// otherwise. The film "duel" writes out both endings instead, because it shows one ship of each
// side whoever is playing.
constexpr std::string_view kOwnShip = "A_Starter_{side}", kBolt = "fx_weapon_energy01a";
// The second bolt is not tied to enemies: in "shield" the opposing ship fires it, in "squad" a
// ship of the player's own faction. The blast is always of the kind once, so the time between its
// appears and leaves sets its speed. It starts shortly before its target leaves and so covers the
// moment when the target vanishes: in "shoot" it runs from 3.6 to 4.4 while the raider goes at
// 3.8.
constexpr std::string_view kEnemyBolt = "fx_weapon_energy02a", kBlast = "fx_explosion05";
constexpr std::string_view kOwnOutpost = "factionoutpost_level1_{colour}", kStation = "main_station_{colour}";
// In "shoot" it appears at 1.3, just when the raider arrives, and stays at the same place, so the
// two must be moved together.
constexpr std::string_view kCrosshair = "ui_space-target01-arrows";

// Rows are positional, and what is left out at the end takes its default: an actor with only a
// from stands there for the whole film. To give a heading, all columns before it have to be
// written out, hence the many rows with 0, 5, 5. Shots are listed before the ship that fires them,
// so that they come out from beneath it.
struct Film {
  // Without the prefix "film_" that the recipe's group carries. The first match wins, so a name
  // must not occur twice.
  std::string_view name;
  // Rows that share a part need times that do not overlap, or the later row wins. In "shield" the
  // bar falls from 1 to 0.15 by 2.8, waits until 3.1, then a second row fills it again by 4.2; at
  // 3.1 itself only the second row counts. In "fly" the stick starts an eighth of a turn before
  // pointing right and goes round once in 5 s, so each key is lit for 1.25 s, while the stick is
  // within 45 degrees of its direction.
  std::vector<FilmActor> actors;
};

// Columns: kind, art, scale, from, to, appears, leaves, arrives, heading.
const Film kFilms[] = {
    {"fly",
     {{circling, kOwnShip, 0.9f, {0.64f, 0.5f}, {0.22f, 0.26f}},
      {circling, "stick", 1, {0.15f, 0.56f}, {0.055f, 0.2f}},
      {lamp, "key_right", 1, {}, {}, 0, 1.25f},
      {lamp, "key_down", 1, {}, {}, 1.25f, 2.5f},
      {lamp, "key_left", 1, {}, {}, 2.5f, 3.75f},
      {lamp, "key_up", 1, {}, {}, 3.75f}}},
    {"shoot",
     {{shots, kBolt, 0.8f, {0.3f, 0.55f}, {0.66f, 0.4f}, 1.6f, 3.7f},
      {ship, kOwnShip, 0.9f, {0.26f, 0.56f}, {0.26f, 0.56f}, 0, 5, 5, -7},
      {ship, "NPC_Raider", 0.8f, {1.1f, 0.1f}, {0.66f, 0.4f}, 0, 3.8f, 1.3f, 165},
      {looping, kCrosshair, 0.65f, {0.66f, 0.4f}, {0.66f, 0.4f}, 1.3f, 3.7f},
      {once, kBlast, 1.3f, {0.66f, 0.4f}, {0.66f, 0.4f}, 3.6f, 4.4f},
      {lamp, "pressed", 1, {}, {}, 0.4f, 3.7f},
      {part, "hand", 1, {0.45f, 0.8f}, {0.67f, 0.46f}, 0, 5, 1.4f},
      {part, "stick", 1, {0.88f, 0.56f}, {0.935f, 0.52f}, 0, 5, 1.4f}}},
    {"bomb",
     {{ship, kOwnShip, 0.9f, {0.14f, 0.45f}},
      {ship, "NPC_Scout", 0.7f, {1.1f, 0.1f}, {0.76f, 0.25f}, 0, 4.2f, 1.6f, 180},
      {ship, "NPC_Raider", 0.65f, {1.2f, 0.5f}, {0.85f, 0.52f}, 0, 4.3f, 1.8f, 180},
      {ship, "NPC_Scout", 0.7f, {1.1f, 0.9f}, {0.75f, 0.72f}, 0, 4.2f, 2, 180},
      {looping, "ui_space-target01-ring04", 1, {0.45f, 0.78f}, {0.79f, 0.5f}, 2.8f, 4, 3.7f},
      {once, kBlast, 2.2f, {0.79f, 0.5f}, {0.79f, 0.5f}, 4, 4.9f},
      {lamp, "pressed", 1, {}, {}, 1.5f, 4},
      {part, "hand", 1, {0.3f, 0.4f}, {0.45f, 0.78f}, 0, 2.8f, 1.4f},
      {part, "hand", 1, {0.45f, 0.78f}, {0.79f, 0.5f}, 2.8f, 4, 3.7f}}},
    {"shield",
     {{shots, kEnemyBolt, 0.8f, {0.74f, 0.42f}, {0.37f, 0.46f}, 0, 2.8f},
      {ship, kOwnShip, 1, {0.35f, 0.46f}},
      {ship, "NPC_Gunner", 0.8f, {0.78f, 0.42f}, {0.78f, 0.42f}, 0, 5, 5, 180},
      {once, "HEALING_", 1.4f, {0.35f, 0.46f}, {0.35f, 0.46f}, 3.1f, 4.6f},
      {lamp, "pressed", 1, {}, {}, 3, 4},
      {bar, "bar", 1, {1, 0}, {0.15f, 0}, 0, 3.1f, 2.8f},
      {bar, "bar", 1, {0.15f, 0}, {1, 0}, 3.1f, 5, 4.2f}}},
    {"mine",
     {{looping, "asteroid02", 1.3f, {0.74f, 0.48f}},
      {beam, "mininglaser", 0.8f, {0.38f, 0.48f}, {0.71f, 0.48f}, 1.6f, 4.7f},
      {ship, kOwnShip, 0.9f, {0.2f, 0.36f}, {0.36f, 0.48f}, 0, 5, 1.2f},
      {lamp, "pressed", 1, {}, {}, 1, 4.7f}}},
    {"jump",
     {{looping, "jumgate_still", 0.8f, {0.64f, 0.5f}},
      {looping, "jumpgate_animation_", 0.8f, {0.64f, 0.5f}},
      {ship, kOwnShip, 0.6f, {-0.1f, 0.8f}, {0.64f, 0.5f}, 0, 3.6f, 3.2f, -10},
      {once, "flash01", 2.4f, {0.64f, 0.5f}, {0.64f, 0.5f}, 3.4f, 3.9f}}},
    {"beacons", {{ship, kOwnShip, 0.9f, {-0.1f, 0.7f}, {0.78f, 0.5f}, 0.3f, 5, 4, -8}}},
    {"siege",
     {{shots, kBolt, 0.8f, {0.5f, 0.5f}, {0.78f, 0.5f}, 0.8f, 4.4f},
      {ship, kOwnShip, 0.9f, {0.46f, 0.5f}},
      {once, kBlast, 1.1f, {0.78f, 0.5f}, {0.78f, 0.5f}, 3.6f, 4.4f}}},
    {"storm", {{looping, "swirl_loop", 1.2f, {0.5f, 0.55f}}}},
    {"dock",
     {{looping, kStation, 0.32f, {0.62f, 0.5f}},
      {ship, kOwnShip, 0.5f, {-0.1f, 0.85f}, {0.52f, 0.6f}, 0, 4.6f, 3.6f, -12}}},
    {"fit",
     {{ship, kOwnShip, 1.3f, {0.64f, 0.54f}, {0.64f, 0.54f}, 0, 5, 5, -20},
      {once, "HEALING_", 1.6f, {0.64f, 0.54f}, {0.64f, 0.54f}, 2.6f, 4.2f},
      {part, "cargo", 1, {0.14f, 0.54f}, {0.64f, 0.54f}, 0, 2.8f}}},
    {"transfer",
     {{looping, kOwnOutpost, 0.5f, {0.17f, 0.5f}},
      {looping, kStation, 0.32f, {0.79f, 0.5f}},
      {part, "cargo", 1, {0.17f, 0.5f}, {0.79f, 0.5f}, 0.3f, 4.6f, 4.2f}}},
    {"haul",
     {{looping, "asteroid02", 1.1f, {0.17f, 0.5f}},
      {looping, kStation, 0.32f, {0.74f, 0.5f}},
      {part, "cargo", 1, {0.17f, 0.5f}, {0.74f, 0.5f}, 0.3f, 4.6f, 4.2f}}},
    {"raze",
     {{looping, "pirateoutpost_ok", 0.45f, {0.7f, 0.55f}, {0.7f, 0.55f}, 0, 1.8f},
      {looping, "pirateoutpost_burning", 0.45f, {0.7f, 0.55f}, {0.7f, 0.55f}, 1.8f, 3.6f},
      {looping, "pirateoutpost_broken", 0.45f, {0.7f, 0.55f}, {0.7f, 0.55f}, 3.6f},
      {shots, kBolt, 0.6f, {0.18f, 0.6f}, {0.64f, 0.55f}, 0, 3.4f},
      {ship, kOwnShip, 0.65f, {0.14f, 0.6f}},
      {once, kBlast, 1.6f, {0.7f, 0.55f}, {0.7f, 0.55f}, 3.3f, 4.1f}}},
    {"build", {{looping, "factionoutpost_level0_{colour}", 0.42f, {0.5f, 0.52f}}}},
    {"outpost",
     {{looping, kOwnOutpost, 0.42f, {0.5f, 0.52f}},
      {circling, kOwnShip, 0.35f, {0.5f, 0.54f}, {0.38f, 0.3f}}}},
    {"defend",
     {{shots, kBolt, 0.6f, {0.2f, 0.5f}, {0.72f, 0.28f}, 1, 2.2f},
      {shots, kBolt, 0.6f, {0.2f, 0.5f}, {0.74f, 0.72f}, 2.6f, 3.8f},
      {ship, kOwnShip, 0.7f, {0.17f, 0.5f}},
      {ship, "NPC_Scout", 0.65f, {1.2f, 0.1f}, {0.72f, 0.28f}, 0, 2.3f, 1.2f, 170},
      {ship, "NPC_Raider", 0.6f, {1.3f, 0.9f}, {0.74f, 0.72f}, 0, 3.9f, 2.2f, 190},
      {once, kBlast, 1, {0.72f, 0.28f}, {0.72f, 0.28f}, 2.1f, 2.9f},
      {once, kBlast, 1, {0.74f, 0.72f}, {0.74f, 0.72f}, 3.7f, 4.5f}}},
    {"squad",
     {{looping, "pirateoutpost_burning", 0.52f, {0.78f, 0.5f}},
      {shots, kBolt, 0.7f, {0.36f, 0.5f}, {0.73f, 0.5f}, 1.6f},
      {shots, kEnemyBolt, 0.7f, {0.22f, 0.22f}, {0.74f, 0.42f}, 1.9f},
      {shots, kBolt, 0.7f, {0.2f, 0.78f}, {0.74f, 0.58f}, 2.1f},
      {ship, "A_Fighter_{side}", 0.7f, {-0.15f, 0.2f}, {0.2f, 0.22f}, 0, 5, 1.8f, 7},
      {ship, kOwnShip, 0.8f, {-0.08f, 0.5f}, {0.34f, 0.5f}, 0, 5, 1.5f},
      {ship, "A_Tank_{side}", 0.7f, {-0.2f, 0.8f}, {0.18f, 0.78f}, 0, 5, 2, -7}}},
    {"roles",
     {{beam, "repairbeam_beam", 0.7f, {0.19f, 0.44f}, {0.48f, 0.44f}},
      {shots, kBolt, 0.7f, {0.85f, 0.44f}, {1.1f, 0.44f}},
      {ship, "A_Support_{side}", 0.9f, {0.17f, 0.44f}},
      {ship, "A_Tank_{side}", 0.9f, {0.5f, 0.44f}},
      {ship, "A_Fighter_{side}", 0.9f, {0.83f, 0.44f}}}},
    {"types",
     {{ship, kOwnShip, 0.9f, {0.125f, 0.32f}},
      {ship, "A_Fighter_{side}", 0.9f, {0.375f, 0.32f}},
      {ship, "A_Tank_{side}", 0.9f, {0.625f, 0.32f}},
      {ship, "A_Support_{side}", 0.9f, {0.875f, 0.32f}}}},
    {"duel",
     {{shots, kBolt, 0.8f, {0.28f, 0.44f}, {0.72f, 0.44f}, 1.2f},
      {shots, kEnemyBolt, 0.8f, {0.72f, 0.56f}, {0.28f, 0.56f}, 1.4f},
      {ship, "A_Fighter_R", 1.1f, {-0.1f, 0.7f}, {0.25f, 0.5f}, 0, 5, 1.2f},
      {ship, "A_Fighter_G", 1.1f, {1.1f, 0.3f}, {0.75f, 0.5f}, 0, 5, 1.2f, 180}}},
    {"hive",
     {{ship, "hivelord", 0.9f, {0.5f, 0.5f}, {0.5f, 0.5f}, 0, 5, 5, 105},
      {circling, "hivelingspark", 0.7f, {0.5f, 0.5f}, {0.36f, 0.3f}},
      {circling, "hivelingkamikaze", 0.7f, {0.5f, 0.5f}, {-0.24f, -0.34f}}}},
};

}  // namespace

// The span points into kFilms, so the caller may keep it but owns nothing.
std::span<const FilmActor> actorsOfFilm(std::string_view name) {
  for (const Film& film : kFilms)
    if (film.name == name) return film.actors;
  // A player without actors still shows the sky and the border.
  return {};
}

}  // namespace quennary
