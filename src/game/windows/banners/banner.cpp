#include "game/windows/banners/banner.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/windows/banners/announcements.h"
#include "game/windows/banners/honours.h"

namespace quennary {
namespace {

constexpr double kBandOpens = 0.18, kBannerLeaves = 0.25, kBetweenWords = 0.06;

}  // namespace

Banner::Banner(Options options) : options_(std::move(options)) {
  name = Name(options_.name);
  touchable = false;
}

void Banner::announce() {
  Announcements::get().announce(std::static_pointer_cast<Banner>(shared_from_this()));
}

void Banner::end() {
  const DisplayObjectPtr kept = shared_from_this();
  shown_.reset();
  Announcements::get().withdraw(*this);
}

void Banner::begin() {
  if (options_.atlas.empty()) return appear();
  Global::models->loadDynamicTexture(shown_, options_.atlas, [this] { appear(); });
}

void Banner::appear() {
  setArt(options_.art);
  FrameClock& motion = Global::engine->motion;
  motion.after(shown_, options_.stays, [this] { leave(); });
  if (const DisplayObjectPtr band = ui->child("band")) {
    band->centrePivot();
    motion.tween(shown_, band, kBandOpens).from("scaleX", band->scaleX * 0.1).from("alpha", 0);
  }
  build();
  if (const auto words = ui->child<Container>("words")) {
    double delay = kBandOpens;
    for (const DisplayObjectPtr& part : words->children()) slideIn(shown_, part, delay += kBetweenWords);
  }
}

void Banner::leave() {
  Global::engine->motion.tween(shown_, ui, kBannerLeaves).to("alpha", 0).then([this] { end(); });
}

}  // namespace quennary
