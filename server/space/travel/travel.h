#pragma once

#include <string_view>

#include "base/value.h"

namespace quennary::server {

class Game;
class Sector;
struct Entity;

/// Changes fields of a sector's description and tells every player in the game. The change is stored,
/// and so is whatever is written later into an object among the fields.
void changeSector(Game& game, Sector& sector, const Value& fields);
/// The same without telling anybody.
void storeSector(Game& game, Sector& sector, const Value& fields);

/// A mission ship says something to its sector, by the key of a text.
void comment(Sector& sector, const Entity& ship, std::string_view key);

}  // namespace quennary::server
