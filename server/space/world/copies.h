#pragma once

#include <functional>
#include <string_view>

namespace quennary::server {

class Game;
class Sector;

/// A sector that one raid or match has to itself: the named one, or a copy of it while that is taken or
/// anybody is in it. Clients don't know a copy until they are sent its row.
Sector& reserveSector(Game& game, std::string_view name, const std::function<bool(const Sector&)>& isTaken);

}  // namespace quennary::server
