#include "game/space/travel/docking_order.h"

#include <utility>

#include "game/connection/requests.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/roots/ui_controller.h"

namespace quennary {

void DockingOrder::give(Scope& scope, std::function<void()> ended) {
  waiting_.push_back(std::make_shared<Callback<>>(scope, std::move(ended)));
  if (waiting_.size() > 1) return;
  Global::ui->hideSpaceUI();
  sendRequest(scope_, {.send = [] { Global::requests->enterStation(); },
                       .answer = "onEnterStation",
                       .done = [this](const Value&) { end(); },
                       .failed =
                           [this] {
                             if (Global::gamestate->isInTargetState(GAMESTATE_SPACE))
                               Global::ui->showSpaceUI();
                             end();
                           }});
}

void DockingOrder::end() {
  for (const CallbackPtr<>& ended : std::exchange(waiting_, {})) (*ended)();
}

}  // namespace quennary
