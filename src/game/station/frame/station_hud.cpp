#include "game/station/frame/station_hud.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/assets/textures/global_assets.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/ship_object.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/toolkit/small_controls.h"
#include "game/windows/toolkit/ui_utils.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kLeft = 238;  // behind the way out
constexpr float kGap = 8, kHeight = 134;
constexpr double kSlide = 0.5, kCount = 0.3;

std::shared_ptr<Image> picture(std::string_view name, float size = 0) {
  auto made = make<Image>(Global::assets->getTexture(name));
  if (size > 0) made->setSize(size, size);
  return made;
}

template <class Kind>
std::shared_ptr<Kind> put(Container& into, std::shared_ptr<Kind> what, float x, float y) {
  what->moveTo(x, y);
  return into.add(std::move(what));
}

std::shared_ptr<TextField> label(std::string_view text, float width, TextStyle style) {
  style.shrink = true;
  style.wrap = false;
  auto made = theme::label(text, style, width);
  made->setSize(width, style.size * 1.3f);
  return made;
}

/// Where the station is.
std::string placeName() {
  const Value& ships = Global::basePlayer->getShips();
  const ShipObject ship = firstWith(recordsOf<ShipObject>(ships), &ShipObject::isActive, true);
  const SectorPtr sector =
      Global::getSector() ? Global::getSector()->getSectorByID(ship.getSector()) : nullptr;
  return sector ? sector->getDisplayName() : "";
}

}  // namespace

StationHUD::StationHUD() : line_(add(picture("station_hud_4"))) {
  line_->touchable = false;
  addGreeting();
  addBalances();
  addCard();
}

void StationHUD::addGreeting() {
  greeting_ = add(make<Container>());
  strip_ = greeting_->add(picture("station_hud_2"));
  strip_->touchable = false;
  welcome_ =
      put(*greeting_,
          label(Global::_ln("welcome_to_station.text") + " " + placeName(), 100, theme::heading(22)), 20, 14);
  if (Device::current().touch) return;
  const auto button = greeting_->add(UIUtils::buttonFactory("fullscreen_normal", "fullscreen_hover"));
  button->name = "fullscreen";
  button->onTriggered(scope_, [] {
    Window& window = *Global::engine->window;
    window.setFullscreen(!window.fullscreen());
  });
  screenButton_ = button;
}

void StationHUD::addCard() {
  const BasePlayer& player = *Global::basePlayer;
  card_ = add(make<Container>());
  card_->add(picture("station_hud_1"));
  put(*card_, picture("station_null_avatar_image"), 14, 14);
  put(*card_, label(player.getName(), 136, theme::heading(21)), 120, 14)->name = "name";
  put(*card_, label(player.getAllianceName(), 136, theme::text(18, theme::kQuiet)), 120, 42);
  put(*card_, picture(player.getFactionId() == 1 ? "station_fraction_red" : "station_fraction_green", 40),
      120, 72);
  put(*card_, picture("station_level", 44), 170, 69);
  put(*card_, label(std::to_string(player.getXPLevel()), 44, theme::heading(18, theme::kText, Align::centre)),
      170, 81)
      ->name = "level";
}

void StationHUD::addBalances() {
  const BasePlayer& player = *Global::basePlayer;
  purse_ = add(make<Container>());
  purse_->add(picture("station_hud_6"));
  const auto row = [this](Balance& balance, const char* icon, const char* named, Rgb color, float y) {
    put(*purse_, picture(icon), 16, y);
    balance.label = put(*purse_, label("", 146, theme::heading(21, color)), 56, y + 1);
    balance.label->name = named;
  };
  row(solar_, "station_solar", "solar", theme::kGold, 18);
  row(credits_, "station_money", "credits", theme::kText, 64);
  count(solar_, player.getSolar());
  count(credits_, player.getCredits());
  Global::dispatcher->addEventListener(scope_, PlayerUpdateEvent::SOLAR_UPDATE,
                                       [this] { count(solar_, Global::basePlayer->getSolar()); });
  Global::dispatcher->addEventListener(scope_, PlayerUpdateEvent::CREDITS_UPDATE,
                                       [this] { count(credits_, Global::basePlayer->getCredits()); });
}

void StationHUD::count(Balance& balance, int64_t amount) {
  const auto show = [&balance](double value) {
    balance.shown = value;
    balance.label->setText(Utils::numberFormat(std::trunc(value)));
  };
  balance.counting.reset();
  if (!onStage()) return show(double(amount));
  Global::engine->motion.tween(balance.counting, kCount)
      .change(balance.shown, double(amount), show)
      .ease(Ease::linear);
}

void StationHUD::showAll(bool all) {
  sliding_.reset();
  Global::engine->motion.tween(sliding_, kSlide).change(hidden_, all ? 0 : 1, [this](double hidden) {
    hidden_ = float(hidden);
    rearrange();
  });
}

void StationHUD::arrange() {
  const float width = ownWidth(), away = -kHeight * hidden_;
  const float card = width - card_->children().front()->width(),
              corner = width - purse_->children().front()->width();
  card_->moveTo(card, away);
  purse_->moveTo(corner - (width - card + kGap) * (1 - hidden_), 0);
  card_->visible = greeting_->visible = hidden_ < 1;

  const float free = std::max(purse_->x - kGap - kLeft, 100.f);
  greeting_->moveTo(kLeft, away);
  strip_->setWidth(free);
  if (screenButton_) screenButton_->moveTo(free - 52, 8);
  welcome_->setWidth(free - (screenButton_ ? 80 : 40));
  line_->moveTo(kLeft, 0);
  line_->setWidth(free);
  line_->alpha = hidden_;
}

}  // namespace quennary
