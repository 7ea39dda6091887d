/*
 * Puts two watchers into the caller's scope, one for the server's answer and one for ten seconds
 * of silence. The first to fail resets that scope, which drops the other, so `failed` runs at most
 * once.
 */
#include "game/station/frame/await_answer.h"

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/windows/popups/alert.h"

namespace quennary {

void watchForFailure(Scope& waiting, ServerMessage answer, std::function<void()> failed,
                     const std::string& advice) {
  const auto fail = [&waiting, advice, failed = std::move(failed)](const std::string& reason) {
    const auto tellOwner = failed;  // the reset drops this function
    showAlert({.title = reason + ".title", .description = advice.empty() ? reason + ".desc" : advice});
    waiting.reset();
    tellOwner();
  };
  Global::server->addExtensionListener(waiting, answer, [fail](const Value& reply) {
    // A success changes nothing here: the timer runs on until the owner resets the scope.
    if (!reply["successful"].flag(true)) fail("payment.refused");
  });
  Global::engine->clock.after(waiting, 10s, [fail] { fail("payment.no_answer"); });
}

}  // namespace quennary
