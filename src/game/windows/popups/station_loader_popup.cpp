#include "game/windows/popups/station_loader_popup.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "display/image.h"
#include "game/assets/textures/global_assets.h"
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
  const auto rule = content->add(make<Quad>(kRule.x, kRule.y, accentColor()));
  Global::engine->motion.tween(whileOpen_, rule, 0.8).to("alpha", 0.25).yoyo();
  if (!enter_) Global::engine->clock.after(whileOpen_, kLeaving, [this] { hide(); });
}

}  // namespace quennary
