#include "game/shell/idle_watch.h"

#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/shell/game.h"

namespace quennary {
namespace {

constexpr Duration kLongest = 600s, kEach = 5s;

}  // namespace

IdleWatch::IdleWatch(Engine& engine, Game& game) : engine_(engine), game_(game), last_(engine.clock.now()) {
  engine.stage->key.connect(scope_, [this](const KeyInput&) { informInput(); });
  engine.clock.every(scope_, kEach, [this] { look(); });
}

void IdleWatch::informInput() { last_ = engine_.clock.now(); }

void IdleWatch::look() {
  const Point pointer = engine_.stage->pointer();
  if (std::exchange(pointer_, pointer) != pointer) informInput();
  const GameState state = game_.gamestate.currentState();
  const bool playing = state == GAMESTATE_SPACE || state == GAMESTATE_STATION || state == GAMESTATE_JUMP;
  if (!playing || engine_.clock.now() - last_ <= kLongest || Global::getBasePlayer()->isModerator()) return;
  game_.softSuspend();
  game_.account->displayError(Global::_ln("input_idle.title"), Global::_ln("input_idle.desc"),
                              Global::_ln("input_idle_button.text"),
                              [this] { game_.awakeFromSuspend(true); });
}

}  // namespace quennary
