#include "game/shell/connection_lost.h"

#include "game/account/account_authentication.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/shell/game.h"
#include "game/shell/transition.h"

namespace quennary {

UIConnectionLost::UIConnectionLost(Game& game)
    : UIWindow({.name = "connection-lost",
                .art = "UI_DISCONNECTWINDOW",
                .closable = false,
                .layer = UILayer::system,
                .blackout = 0.85f}),
      game_(game) {
  Global::server->getSFS().connection.connect(scope_, [this](bool, const std::string&) { hide(); });
  Global::server->getSFS().connectionLost.connect(scope_, [&game](const std::string&) {
    game.gamestate.leave(Exit::lostLine);
    game.transition.hideBar();
    game.transition.setStatus("Connection to server lost", true);
    game.account->displayError(Global::_ln("connect_error.title"), Global::_ln("connect_error.text"),
                               Global::_ln("retry_button.text"), [&game] { game.connectToSF(); });
  });
}

void UIConnectionLost::build() {
  setVisible("FULLSCREENBLACKOUT", false);
  mainButton("reloginbtn", [this] {
    hide();
    game_.suspended();
    game_.awakeFromSuspend();
  });
}

}  // namespace quennary
