#include "game/windows/popups/station_loader_popup.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "display/image.h"
#include "game/assets/storage/content_store.h"
#include "game/assets/textures/global_assets.h"
#include "game/assets/textures/texture_library.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/windows/window_host.h"

namespace quennary {
namespace {

constexpr Duration kLeaving = 3s;
constexpr Point kRule{360, 3};

}  // namespace

StationLoaderPopup::StationLoaderPopup(bool enter) : enter_(enter) {
  options = {.name = "station-loader", .closable = false, .layer = UILayer::popups, .fullScreen = true};
}

void StationLoaderPopup::initPopup() {
  host().setBackdrop(make<Image>(Global::assets->getTexture("transition_bg")));
  content->setLayout(column(18, {}, Align::centre, Vertical::middle));
  const std::string header =
      Global::_ln(enter_ ? "entering_station_header.text" : "leaving_station_header.text");
  content->add(theme::label(header, theme::heading(44)))->name = "header";
  const auto rule = content->add(make<Container>());
  rule->add(make<Quad>(kRule.x, kRule.y, accentColor(), 0.3f));
  const auto bar = rule->add(make<Quad>(0.f, kRule.y, accentColor()));
  Global::engine->motion.tween(whileOpen_, rule, 0.8).to("alpha", 0.5).yoyo();
  bar->onFrame(whileOpen_, [&bar = *bar, share = DownloadShare(Global::textures->content())](double) mutable {
    bar.setSize(kRule.x * float(share.now()), kRule.y);
  });
  if (!enter_) Global::engine->clock.after(whileOpen_, kLeaving, [this] { hideInSpace(); });
}

void StationLoaderPopup::hideInSpace() {
  GameStartup& state = *Global::gamestate;
  const bool underWay = state.isInTargetState(GAMESTATE_SPACE) && !state.isStateReady();
  if (!underWay) return hide();
  // On a slow line there is nothing to be seen yet.
  state.changed.connect(whileOpen_, [this] { hide(); });
}

}  // namespace quennary
