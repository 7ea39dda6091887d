/*
 * Puts the station's view on the stage when the model reports a docking, loads its art and then
 * lets it build itself. It takes both away again when the model is reset or the server confirms
 * the departure. `view_` tells whether a station is up, and `loading_` lives as long as the art is
 * on its way.
 */
#include "game/station/frame/docking.h"

#include "controls/picture_cache.h"
#include "game/assets/sound/sound_manager.h"
#include "game/assets/textures/global_assets.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/frame/station_bg.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/popups/station_loader_popup.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

/// The atlases of all screens are loaded at the docking, so that each screen opens at once.
constexpr const char* STATION_ASSETS[] = {"station_bg",   "main",    "hangar", "storage", "hud",
                                          "station_bots", "factory", "shop",   "alliance"};

}  // namespace

Docking::Docking(BasePlayer& player) : model_(player.part<StationData>()) {
  model_.addEventListener(scope_, StationDataEvents::ENTERED, [this] { showStation(); });
  model_.addEventListener(scope_, StationDataEvents::RESET, [this] { hideStation(); });
  Global::server->addExtensionListener(scope_, "onLeaveStation", [this](const Value& news) {
    // A refused departure leaves the station standing, and news without a station is ignored.
    if (!view_ || refuses(news)) return;
    Global::sounds->play("44_station_verlassen", SoundManager::FULL_VOLUME);
    hideStation();
    PopupManager::open<StationLoaderPopup>(false);
  });
}

Docking::~Docking() {
  if (view_) view_->removeFromParent();
}

void Docking::showStation() {
  if (view_ || !Global::gamestate->connected()) return;
  view_ = make<StationUI>(model_);
  Global::gpuUI->insert(view_, 0);  // below all layers of the interface
  art_ = StationBg::sceneryFiles();
  for (const char* atlas : STATION_ASSETS) art_.push_back(fmt::format("/ui/station/{}.xml", atlas));
  PopupManager::open<StationLoaderPopup>(true)->hideWith(loading_);
  // The view is in place already but stays unbuilt until its atlases are there. Resetting
  // `loading_` first ends the loader that hides with it.
  Global::assets->loadAssets(loading_, art_, [this] {
    loading_.reset();
    view_->build();
  });
}

void Docking::hideStation() {
  // The reset may follow a departure that has already cleared everything, so a second call does
  // nothing.
  if (!view_) return;
  // Comes first: if the player leaves while the art is loading, the callback would otherwise call
  // build() on a null view.
  loading_.reset();
  std::exchange(view_, nullptr)->removeFromParent();
  Global::assets->removeAssets(art_);
  Global::pictures->clear();
}

}  // namespace quennary
