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
  Global::server->getSFS().connectionLost.connect(scope_, [&game](const std::string& reason) {
    game.gamestate.leave(Exit::lostLine);
    game.transition.hideBar();
    game.transition.setStatus("Connection to server lost", true);
    // The server ends a login when the same account logs in anew.
    const bool elsewhere = reason == "kick";
    const std::string words = elsewhere ? "played_elsewhere" : "connect_error";
    game.account->displayError(Global::_ln(words + ".title"), Global::_ln(words + ".text"),
                               Global::_ln(elsewhere ? "continue_button.text" : "retry_button.text"),
                               [&game] { game.connectToSF(); });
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
