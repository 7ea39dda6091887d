/*
 * Covers the screen with stars and stops drawing space once they hide it. opened() puts up the
 * backdrop and starts a timer, and hidesWorld_ notes whether the timer really switched the scene,
 * so that closed() undoes no more than was done.
 */
#include "game/settings/backdrop_popup.h"

#include "display/engine.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/space/world/game_world.h"
#include "game/windows/toolkit/art.h"
#include "game/windows/window_host.h"

namespace quennary {
namespace {

constexpr Duration kUntilCovered = 300ms;
constexpr float kStarlight = 0.7f;

}  // namespace

BackdropPopup::BackdropPopup() {
  options.frame = Frame::none;
  options.files.push_back("/game/worldmap_starbg.atf");
  options.blackout = 0.95f;
  defaultScale = 1;
}

DisplayObjectPtr BackdropPopup::customOverlayFactory() const {
  const auto stars = widgetImage("worldmap_starbg");
  stars->setTiles();
  stars->brightness = kStarlight;
  return stars;
}

void BackdropPopup::opened() {
  PopupBase::opened();
  host().setBackdrop(customOverlayFactory());
  // Space stays drawn for these 300 ms, so that no hole shows before the sky covers it. The state
  // is asked when the timer fires, since the pop-up can also open outside space.
  Global::engine->clock.after(whileOpen_, kUntilCovered, [this] {
    hidesWorld_ = Global::gamestate->isInState(GAMESTATE_SPACE);
    if (hidesWorld_) Global::world->scene.enableBackgroundMode();
  });
}

void BackdropPopup::closed() {
  // After a close within the 300 ms the flag is still false and the scene is left alone. The
  // exchange also keeps a second call from switching it again.
  if (std::exchange(hidesWorld_, false)) Global::world->scene.disableBackgroundMode();
  PopupBase::closed();
}

}  // namespace quennary
