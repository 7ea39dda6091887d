#include "game/station/frame/station_hud.h"

#include "display/engine.h"
#include "game/assets/language/localization.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/space/world/sector_controller.h"
#include "game/station/frame/avatar.h"
#include "game/station/frame/screen_ids.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/fullscreen_button.h"
#include "game/windows/toolkit/ui_utils.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kLeft = 238;  // beside the back button
constexpr float kGap = 8;
constexpr Point kBalance{218, 58};
constexpr float kFingerHeight = 74, kStackedFingerHeight = 62, kWide = 1300;
constexpr double kSlideSeconds = 0.5, kCountSeconds = 0.3;

/// A group as large as its ground.
std::shared_ptr<LayoutGroup> panel(std::string_view texture) {
  const auto group = make<LayoutGroup>();
  const auto ground = stationImage(texture);
  group->setSize(ground->width(), ground->height());
  group->setBackground(ground);
  return group;
}

std::string placeName(const ShipObject& ship) {
  const SectorPtr sector =
      Global::getSector() ? Global::getSector()->getSectorByID(ship.getSector()) : nullptr;
  return sector ? sector->getDisplayName() : "";
}

}  // namespace

StationHUD::StationHUD(StationData& model) : line_(add(stationImage("station_hud_4"))) {
  line_->touchable = false;
  addGreeting(model);
  addBalances();
  addCard();
  model.addEventListener(scope_, StationDataEvents::PLAYER_UPDATE, [this](const Value& news) {
    if (frozen_) return;
    if (news["cmd"].view() == "onUpdateSolar") count(solar_, Global::basePlayer->getSolar());
    if (news["cmd"].view() == "onUpdateCredits") count(credits_, Global::basePlayer->getCredits());
  });
}

void StationHUD::addGreeting(const StationData& model) {
  greeting_ = add(panel("station_hud_2"));
  const auto label =
      greeting_->add(fittedLabel("", 100, theme::heading(22)), {.left = 20, .right = 60, .down = 0});
  const auto write = [label, place = placeName(model.getActiveShip())] {
    label->setText(Global::_ln("welcome_to_station.text") + " " + place);
  };
  write();
  Global::localization->updateText.connect(scope_, write);
  if (!UIFullscreen::isOffered()) return;
  const auto button = greeting_->add(UIUtils::buttonFactory("fullscreen_normal", "fullscreen_hover"),
                                     {.right = kGap, .down = 0});
  button->name = "fullscreen";
  button->setPressedScale(0.95f);
  button->onTriggered(scope_, UIFullscreen::toggleFullscreen);
}

void StationHUD::addCard() {
  const BasePlayer& player = *Global::basePlayer;
  card_ = add(panel("station_hud_1"));
  card_->name = "card";
  card_->add(makeAvatar(), {.left = 14, .top = 14});
  card_->add(fittedLabel(player.getName(), 136, theme::heading(21)), {.left = 120, .top = 14})->name = "name";
  card_->add(fittedLabel(player.getAllianceName(), 136, theme::text(18, theme::kQuiet)),
             {.left = 120, .top = 42});
  const auto faction =
      stationImage(player.getFactionId() == 1 ? "station_fraction_red" : "station_fraction_green");
  card_->add(faction, {.left = 120, .top = 72})->setSize(40, 40);
  const auto star = card_->add(stationImage("station_level"), {.left = 168, .top = 64});
  star->setSize(52, 52);
  const auto level =
      fittedLabel(std::to_string(player.getXPLevel()), 30, theme::heading(18, theme::kText, Align::centre));
  card_->add(level, {.across = 0, .down = 3, .of = star})->name = "level";
}

void StationHUD::addBalances() {
  balances_ = add(make<LayoutGroup>(column()));
  balances_->setBackground(stretchableImage("station_hud_6", 24));
  const auto addRow = [this](Balance& balance, const char* icon, const std::string& named, Rgb color) {
    const auto line = balances_->add(make<LayoutGroup>());
    line->setSize(kBalance.x, kBalance.y);
    line->add(stationImage(icon), {.left = 12, .down = 0});
    // It ends beside its own plus, not beside the other balance.
    balance.label =
        line->add(fittedLabel("", 108, theme::heading(21, color, Align::right)), {.right = 64, .down = 0});
    balance.label->name = named.c_str();
    const auto more =
        line->add(UIUtils::buttonFactory("station_add_up", "station_add_down"), {.right = 16, .down = 0});
    more->name = ("add_" + named).c_str();
    more->setIcon(stationImage("station_add_icon"));
    more->onTriggered(scope_, [] { PopupManager::open(PopupsEnum::SHOP); });
  };
  addRow(solar_, "station_solar", "solar", theme::kGold);
  addRow(credits_, "station_money", "credits", theme::kText);
  count(solar_, Global::basePlayer->getSolar());
  count(credits_, Global::basePlayer->getCredits());
}

/// Phones are wide and fingers thick: there the two stand side by side.
void StationHUD::spreadBalances(bool spread) {
  if (std::exchange(spread_, spread) == spread) return;
  const float stacked = Device::current().touch ? kStackedFingerHeight : kBalance.y;
  balances_->setLayout(spread ? row() : column());
  for (const DisplayObjectPtr& line : balances_->children())
    if (const auto group = std::dynamic_pointer_cast<LayoutGroup>(line))
      group->setSize(kBalance.x, spread ? kFingerHeight : stacked);
}

void StationHUD::count(Balance& balance, int64_t amount) {
  const auto show = [&balance](double value) {
    balance.shown = value;
    balance.label->setText(Utils::numberFormat(std::trunc(value)));
  };
  balance.counting.reset();
  if (!onStage()) return show(double(amount));
  Global::engine->motion.tween(balance.counting, kCountSeconds)
      .change(balance.shown, double(amount), show)
      .ease(Ease::linear);
}

void StationHUD::freezeBalances(Scope& scope) {
  frozen_.emplace(scope, [] {});
  thawing_.reset();
  onFrame(thawing_, [this](double) {
    if (frozen_->live()) return;
    frozen_.reset();
    count(solar_, Global::basePlayer->getSolar());
    count(credits_, Global::basePlayer->getCredits());
    thawing_.reset();
  });
}

void StationHUD::setStateByScreen(Name screen) {
  sliding_.reset();
  Global::engine->motion.tween(sliding_, kSlideSeconds)
      .change(hidden_, screen == ScreenId::MAIN ? 0 : 1,
              [this](double hidden) {
                hidden_ = float(hidden);
                rearrange();
              })
      .ease(Ease::linear);
}

void StationHUD::addNotice(const std::shared_ptr<Control>& notice) {
  // It slides inside a holder that stays in its place.
  notice_ = add(make<Control>());
  notice_->setSize(notice->wantedSize().x, 1);
  notice_->touchable = false;
  notice_->add(notice);
}

void StationHUD::arrange() {
  spreadBalances(Device::current().touch && ownWidth() > kWide);
  const Point card = card_->wantedSize(), balances = balances_->wantedSize();
  const float below = card.y + kGap, away = -below * hidden_;
  card_->moveTo(ownWidth() - card.x, away);
  balances_->moveTo(ownWidth() - balances.x, below + away);
  greeting_->moveTo(kLeft, away);
  greeting_->setWidth(std::max(card_->x - kGap - kLeft, 100.f));
  card_->visible = greeting_->visible = hidden_ < 1;
  line_->moveTo(kLeft, 0);
  line_->setWidth(std::max(balances_->x - kGap - kLeft, 100.f));
  line_->alpha = hidden_;
  if (!notice_) return;
  const float end = (hidden_ < 1 ? card_->x : balances_->x) - kGap;
  const float whole = notice_->wantedSize().x, scale = std::min(1.f, (end - kLeft) / whole);
  const float width = whole * scale;
  notice_->setScale(scale);
  notice_->moveTo(std::max(kLeft, std::min((ownWidth() - width) / 2, end - width)), 0);
}

}  // namespace quennary
