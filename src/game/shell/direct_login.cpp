#include "game/shell/direct_login.h"

#include <cmath>

#include "controls/press.h"
#include "display/engine.h"
#include "game/account/site_calls.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/core/utils.h"
#include "game/space/map/map_rules.h"
#include "game/space/world/sector.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/toolkit/display_helpers.h"

namespace quennary {
namespace {

constexpr float kAvatar = 32, kReward = 0.6f, kOwnShip = 0.75f;

}  // namespace

UIDirectLogin::UIDirectLogin(const Value& request, std::function<void()> fly)
    : ui_(add(Global::classloader->getClip("UI_DIRECT_LOGIN"))) {
  name = "directlogin";
  Global::keyboard->lock(scope_);  // nobody sees where the ship flies
  FontUtils::setFont(*ui_);
  const DisplayObjectPtr ground = ui_->find("ground");
  window_ = (ground ? *ground : *ui_).boundsIn(ui_.get());
  showPilot(request["request_origin_player"]);
  showSector(request["sector"]);
  showPictures(request);
  onPress(scope_, *ui_->button("btn"), [fly = std::move(fly)] {
    const auto kept = fly;  // a copy, because the call destroys this window
    kept();
  });
  Global::engine->layout.connect(scope_, [this] { place(); });
  place();
}

void UIDirectLogin::setVisible(std::string_view part, bool visible) {
  if (const DisplayObjectPtr found = ui_->find(part)) found->visible = visible;
}

void UIDirectLogin::showPilot(const Value& pilot) {
  ui_->text("username")->setText(pilot["nick"].text());
  ui_->text("userrank")->setText(Global::_ln("global_rank.text") + " " + rankText(pilot["rank"].number()));
  ui_->text("dplevel")->setText(pilot["dp_level"].text());
  setVisible("no_avatar", false);
  if (pilot["picture_visible"].number() != 1 || pilot["fb_id"].integer() <= 0) return;
  setVisible("no_fb", false);
  ui_->get<Container>("image")->add(make<URLImageLoader>(
      SiteCalls::getFBPictureURL(pilot["fb_id"].text(), "type=square"), Point{kAvatar, kAvatar}));
}

void UIDirectLogin::showSector(const Value& data) {
  const Sector sector(data);
  ui_->text("online/sector")->setText(sector.getDisplayName());
  const auto [icon, text] = signOf(sector);
  ui_->text("online/sectorlevel")->setText(text);
  if (!icon.empty()) {
    const char* const holder = sector.getPrimaryMaterial().empty() ? "online/icon" : "online/materialicon";
    const DisplayObjectPtr picture = ui_->get<Container>(holder)->add(Global::classloader->getDisplay(icon));
    picture->centrePivot();
    picture->moveTo(0, 0);
  }

  const int holder = data["outpost"]["outpost_faction"].number();
  const int owner = holder > 0 ? holder : sector.getOwnerFaction();
  setVisible("online/faction1", owner == 1);
  setVisible("online/faction2", owner == 2);
}

void UIDirectLogin::showPictures(const Value& request) {
  const Value& pilot = request["request_origin_player"];
  const char* const side = pilot["faction"].number() == 1 ? "_R" : "_G";
  const auto show = [this](const char* holder, const char* folder, const std::string& picture) {
    return ui_->get<Container>(holder)->add(make<LoaderImage>(folder, picture, true));
  };
  show("shipimage", "station/xsmall", pilot["type"].text() + side);
  show("shipimageown", "station/default", request["ship_type"].text() + side)->setScale(kOwnShip);
  show("itemimage", "station/default", request["award_name"].text())->setScale(kReward);
  ui_->text("amount")->setText(countText(request["award_amount"].real()));
}

void UIDirectLogin::place() {
  const Stage& stage = *Global::engine->stage;
  const float scale = Global::resizer->windowScale();
  ui_->setScale(scale);
  ui_->moveTo(std::round(stage.stageWidth() / 2 - (window_.x + window_.width / 2) * scale),
              std::round(stage.stageHeight() / 2 - (window_.y + window_.height / 2) * scale));
  const DisplayObjectPtr shade = ui_->find("bg");
  if (!shade) return;
  shade->moveTo(-ui_->x / scale, -ui_->y / scale);
  shade->setWidth(stage.stageWidth() / scale);
  shade->setHeight(stage.stageHeight() / scale);
}

}  // namespace quennary
