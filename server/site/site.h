#pragma once

#include <string>

#include "server/game/game.h"
#include "server/web/web.h"

namespace quennary::server {

/// Everything around the game that clients ask for over HTTP.
struct Folders {
  std::string data;     ///< the server's own; an options file there wins over the rules' one
  std::string content;  ///< what the content tool has built
  std::string client;   ///< the browser build of the game; empty without
};

/// Options, news, exchange rates, reports.
void openSite(Web& web, Game& game, const Folders& folders);
/// The built content, and the browser's client.
void openFiles(Web& web, const Folders& folders, const Settings& settings);

}  // namespace quennary::server
