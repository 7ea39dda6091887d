#include "game/shell/idle_watch.h"

#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/player/base_player.h"
#include "game/shell/game.h"

namespace quennary {
namespace {

constexpr Duration IDLE_TIMEOUT = 600s, kInterval = 5s;

}  // namespace

IdleWatch::IdleWatch(Engine& engine, Game& game) : game_(game) {
  engine.clock.every(scope_, kInterval, [this] { check(); });
}

void IdleWatch::check() {
  const GameState state = game_.gamestate.currentState();
  const bool playing = state == GAMESTATE_SPACE || state == GAMESTATE_STATION || state == GAMESTATE_JUMP;
  if (!playing || Global::keyboard->idleTime() <= IDLE_TIMEOUT || Global::getBasePlayer()->isModerator())
    return;
  game_.softSuspend();
  ask();
}

void IdleWatch::comeBack(Duration away) {
  // By then the pilot may play on another device, and only a press should end that.
  if (away > IDLE_TIMEOUT) return ask();
  game_.awakeFromSuspend(true);
}

void IdleWatch::ask() {
  game_.account->displayError(Global::_ln("input_idle.title"), Global::_ln("input_idle.desc"),
                              Global::_ln("input_idle_button.text"),
                              [this] { game_.awakeFromSuspend(true); });
}

}  // namespace quennary
