#pragma once

namespace quennary::server {

class Game;
class Web;

/// Stand-ins for the three services to which clients report usage. They keep the newest events in memory,
/// without their keys, for the control commands `reports` and `reported`.
void openSinks(Web& web, Game& game);

}  // namespace quennary::server
