#include "server/server.h"

#include <boost/beast/websocket/stream.hpp>

#include <sys/stat.h>

#include <boost/asio/signal_set.hpp>
#include <csignal>
#include <filesystem>
#include <optional>

#include "base/log.h"
#include "server/account/moderation.h"
#include "server/account/service.h"
#include "server/control/control.h"
#include "server/game/game.h"
#include "server/net/acceptor.h"
#include "server/offers/store.h"
#include "server/services/services.h"
#include "server/site/site.h"
#include "server/social/alerts/alerts.h"
#include "server/social/groups/groups.h"
#include "server/store/database.h"

namespace quennary::server {
namespace {

std::string madeFolder(const std::string& folder) {
  std::filesystem::create_directories(folder);
  // Other users of this machine must not read the accounts.
  chmod(folder.c_str(), 0700);
  return folder;
}

/// A server that has run before and begins without anybody would have its players begin anew, and forget who
/// they were.
std::string playersIn(const std::string& folder, const Settings& settings) {
  const std::string path = folder + "/players.db";
  std::error_code missing;
  const bool empty = std::filesystem::file_size(path, missing) == 0 || missing;
  if (empty && settings.shared().has("addresses"))
    throw std::runtime_error(path + " is missing or empty. Put a copy of it there, or delete " +
                             settings.path() + " too, to begin without anybody.");
  return path;
}

}  // namespace

struct Server::Parts {
  explicit Parts(const ServerOptions& options)
      : folder(madeFolder(options.data)),
        rules(findRules(options.rules)),
        settings(folder),
        database(playersIn(folder, settings)),
        game(io, rules, settings, database),
        web(game.faults),
        gameAcceptor(
            io, options.listen, options.port,
            [this](boost::asio::ip::tcp::socket socket) { acceptGame(std::move(socket)); },
            lastPort(options, "game_port")),
        webAcceptor(
            io, options.listen, options.webPort,
            [this](boost::asio::ip::tcp::socket socket) { web.accept(std::move(socket)); },
            lastPort(options, "web_port")) {
    const bool local = options.publicAddress.empty() && addressOf(options.listen) == kThisMachine;
    game.part<LoginState>().scriptedSocial = options.scriptedSocial || (local && options.controlPort >= 0);
    alertsByTimetable(game) = options.alerts;
    pilotsJoinGroups(game) = options.groupPilots;
    game.players.beginWithTutorial = !options.noTutorial;
    for (const auto& [nick, moderator] : options.moderators) {
      const auto account = game.accounts.byNick(nick);
      if (!account) throw std::runtime_error("nobody is called " + nick + ", so nobody becomes a moderator");
      makeModerator(game, *account, moderator);
    }
    if (options.richPlayers) game.players.beginAs = "test_player";
    web.connected = [this](WebSocket socket, std::string place) {
      game.connect(makeConnection(std::move(socket), std::move(place)));
    };

    gamePort = gameAcceptor.port();
    webPort = webAcceptor.port();
    if (options.controlPort >= 0) {
      control.emplace(game, options.controlPort, gamePort, webPort);
      // Clients go through the relays in front of the real ports.
      gamePort = control->gamePort();
      webPort = control->webPort();
    }
    const bool testStore = options.publicAddress.empty() || options.testStore;
    if (!options.publicAddress.empty()) {
      const auto webServer = WebServer::read(options.publicAddress);
      web.publicHost = webServer.host;
      settings.publishBehind(webServer, options.publicPort, options.publicContent, testStore);
    } else {
      const bool everywhere = options.listen == "0.0.0.0" || options.listen == "::";
      settings.publish(everywhere ? "127.0.0.1" : options.listen, gamePort, webPort);
    }

    const Folders folders{folder, options.content, options.client};
    openAccountService(web, game);
    openSite(web, game, folders);
    if (testStore) openStore(web, game);
    openSinks(web, game);
    openFiles(web, folders, settings);
  }

  void acceptGame(boost::asio::ip::tcp::socket socket) {
    if (!settings.isPublic()) return game.connect(makeConnection(std::move(socket)));
    // The web server in front says first whose connection it is.
    const auto waiting = std::make_shared<boost::asio::ip::tcp::socket>(std::move(socket));
    waiting->async_wait(waiting->wait_read, [this, waiting](boost::system::error_code) {
      const bool known = addressOf(*waiting) == kThisMachine;
      if (const auto address = known ? takeForwardedAddress(*waiting) : std::nullopt)
        game.connect(makeConnection(std::move(*waiting), *address));
      else
        logWarning("server", "a game must connect through the web server");
    });
  }

  /// Running clients find a restarted server again if it takes the ports of its last run. With a control line
  /// those belong to the relays, and on a public server to the web server in front.
  int lastPort(const ServerOptions& options, const char* key) const {
    const bool another = options.controlPort >= 0 || !options.publicAddress.empty();
    return another ? 0 : settings.shared()[key].number();
  }

  int gamePort = 0, webPort = 0;  ///< where clients, or the web server in front, come in
  std::string folder;
  boost::asio::io_context io{1};
  boost::asio::signal_set signals{io};
  Rules rules;
  Settings settings;
  Database database;
  Game game;
  Web web;
  Acceptor gameAcceptor, webAcceptor;
  std::optional<Control> control;
};

Server::Server(const ServerOptions& options) : parts_(std::make_unique<Parts>(options)) {}
Server::~Server() = default;

Value Server::whereabouts() const {
  Value where = Value::object(
      {{"game", parts_->gamePort}, {"web", parts_->webPort}, {"settings", parts_->settings.path()}});
  if (parts_->control) where.set("control", parts_->control->port());
  return where;
}

void Server::run() { parts_->io.run(); }
void Server::stop() { parts_->io.stop(); }
void Server::stopOnSignals() {
  parts_->signals.add(SIGINT);
  parts_->signals.add(SIGTERM);
  parts_->signals.async_wait([this](boost::system::error_code error, int) {
    if (!error) stop();
  });
}

}  // namespace quennary::server
