#include "game/station/frame/station_ui.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/sound/sound_manager.h"
#include "game/assets/textures/global_assets.h"
#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/station/frame/main_screen.h"
#include "game/station/frame/station_bg.h"
#include "game/station/frame/station_hud.h"
#include "game/station/hangar/hangar_screen.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/toolkit/ui_utils.h"

namespace quennary {
namespace {

const std::vector<std::string> kPictures = {"/ui/station/station_bg.xml", "/ui/station/main.xml",
                                            "/ui/station/hud.xml", "/ui/station/hangar.xml"};
const Name kMain = "main_screen", kHangar = "hangar_screen";
const LayoutWish kAllOver{.left = 0, .top = 0, .right = 0, .bottom = 0};

}  // namespace

StationUI::StationUI() {
  name = "station";
  add(make<Quad>(1.f, 1.f, theme::kGround), kAllOver);
  addWayOut();
  fit();
  Global::engine->layout.connect(scope_, [this] { fit(); });
  Global::engine->stage->key.connect(scope_, [this](const KeyInput& key) {
    if (key.key == Key::back && !key.down) back();
  });
  Global::assets->loadAssets(scope_, kPictures, [this] { open(); });
}

StationUI::~StationUI() {
  if (Global::assets) Global::assets->removeAssets(kPictures);
}

void StationUI::addWayOut() {
  wayOut_ = add(UIUtils::buttonFactory("station_back_up", "station_bakc_down"), {.left = 0, .top = 0});
  wayOut_->setSize(230, 96);
  wayOut_->setIcon(make<Image>(Global::assets->getTexture("station_back_icon")));
  wayOut_->setIconPlace(Point{18, 26});
  wayOut_->setPadding({74, 0, 13, 0});
  wayOut_->setContentAlign(Align::left);
  wayOut_->onTriggered(scope_, [this] { back(); });
  TextStyle style = theme::heading(28);
  style.capitals = true;
  wayOut_->setLabelStyle(style);
  nameWayOut();
}

void StationUI::nameWayOut() {
  const bool leaves = history_.empty();
  wayOut_->name = leaves ? "leave" : "back";
  wayOut_->setLabel(
      Global::_ln(leaves ? "station.mainbutton_title_space.text" : "station.mainbutton_title_back.text"));
  wayOut_->setDetail(theme::label(
      Global::_ln(leaves ? "station.mainbutton_leave_station.text" : "station.mainbutton_view_START.text"),
      theme::text(18, theme::kAccent)));
}

void StationUI::open() {
  navigator_->addScreen(kMain, [] { return make<MainScreenUI>(); });
  navigator_->addScreen(kHangar, [] { return make<HangarScreenUI>(); });
  navigator_->listen("screen_event", [this](Event& event) {
    if (const Name next = Name::known(event.data["screen"].view()); navigator_->has(next)) {
      history_.push_back(navigator_->activeId());
      go(next, slideLeft());
    }
    if (event.data.has("back")) back();
  });
  hud_ = make<StationHUD>();
  wall_ = add(make<StationBg>(), kAllOver);
  add(navigator_, kAllOver);
  add(hud_, {.left = 0, .top = 0, .right = 0});
  add(wayOut_);  // stays on top
  validate();
  navigator_->show(kMain);
}

void StationUI::go(Name screen, const ScreenTransition& transition) {
  navigator_->show(screen, transition);
  hud_->showAll(screen == kMain);
  wall_->showInstruments(screen == kMain);
  nameWayOut();
}

void StationUI::back() {
  if (history_.empty()) {
    Global::sounds->play("44_station_verlassen", SoundManager::FULL_VOLUME);
    return Global::requests->leaveStation();
  }
  const Name last = history_.back();
  history_.pop_back();
  go(last, slideRight());
}

void StationUI::fit() {
  const float scale = Global::resizer->globalScale();
  const Stage& stage = *Global::engine->stage;
  setScale(scale);
  setSize(stage.stageWidth() / scale, stage.stageHeight() / scale);
}

}  // namespace quennary
