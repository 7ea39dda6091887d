#include "game/station/hangar/hangar_screen.h"

#include <fmt/format.h>

#include <numbers>

#include "controls/page_dots.h"
#include "controls/theme.h"
#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/external_data.h"
#include "game/player/mastery.h"
#include "game/station/hangar/ship_page.h"
#include "game/windows/toolkit/ui_utils.h"

namespace quennary {
namespace {

constexpr int kHangar = 167;  // item type of its places
constexpr float kTop = 104, kFoot = 46;
constexpr double kTurn = 0.5;

int placesOfHangar() {
  const BasePlayer& player = *Global::basePlayer;
  const int level = player.part<MasteryLevelingStatus>().getItemLevel(kHangar);
  const UpgradeBlueprint step = player.part<ExternalDataController>().getUpgradeBlueprint(kHangar, level);
  return step ? step.getValue1() : 1;
}

}  // namespace

HangarScreenUI::HangarScreenUI() {
  const int places = placesOfHangar();
  addPages();
  addLastPage(int(ships_.size()) >= places);
  addButtons();
  addPlaces(places);
  Global::server->addExtensionListener(scope_, "onChangeActiveShip", [this](const Value& news) {
    const int chosen = news["active_ship"]["id"].number();
    for (const auto& page : ships_) page->setActive(page->shipId() == chosen);
  });
}

void HangarScreenUI::addPages() {
  list_->name = "ships";
  list_->setBars(ScrollBox::Bars::none);
  list_->setPaging(true);
  list_->setContent(pages_);
  list_->onScrolled(scope_, [this] { pageTurned(); });
  add(list_, {.left = 0, .top = kTop, .right = 0, .bottom = kFoot});
  for (const ShipObject& ship : recordsOf<ShipObject>(Global::basePlayer->getShips())) {
    ships_.push_back(pages_->add(make<ShipPage>(ship)));
    ships_.back()->name = fmt::format("ship{}", ships_.size()).c_str();
  }
}

void HangarScreenUI::addLastPage(bool full) {
  const char* const key = full ? "no_free_hangar_slots" : "empty_hangar_slot";
  const auto page = pages_->add(make<LayoutGroup>());
  page->name = full ? "full" : "free";
  const auto words =
      page->add(make<LayoutGroup>(column(10, {40, 36, 40, 36}, Align::centre)), {.across = 0, .down = 0});
  words->setBackground(theme::inset());
  words->add(theme::label(Global::_ln(fmt::format("{}.text", key)), theme::heading(30)));
  words->add(theme::label(Global::_ln(fmt::format("{}.desc", key)),
                          theme::text(20, theme::kQuiet, Align::centre), 420));
}

void HangarScreenUI::addButtons() {
  const auto button = [this](const char* named, int pages) {
    const auto made = UIUtils::buttonFactory("station_list_scroll_b_normal", "station_list_scroll_b_hover");
    made->name = named;
    made->onTriggered(scope_, [this, pages] { turn(pages); });
    return made;
  };
  previous_ = add(button("previous", -1), {.left = 0, .down = 0, .of = list_});
  next_ = button("next", 1);
  next_->rotation = std::numbers::pi_v<float>;
  add(next_, {.right = 0, .down = 0, .of = list_});
}

void HangarScreenUI::addPlaces(int places) {
  add(make<PageDots>(list_), {.bottom = 12, .across = 0});
  const auto text =
      fmt::format("{}  {}/{}", Global::_ln("available_hangar_slots.text"), ships_.size(), places);
  add(theme::label(text, theme::text(20, theme::kQuiet)), {.right = 20, .bottom = 12})->name = "places";
}

void HangarScreenUI::arrange() {
  // Every page is as large as the list. What is seen stays so when the screen gets another size.
  const size_t page = list_->page();
  const Point size{ownWidth(), ownHeight() - kTop - kFoot};
  const bool resized = !ships_.empty() && ships_.front()->ownWidth() != size.x;
  for (const DisplayObjectPtr& child : pages_->children())
    static_cast<LayoutGroup&>(*child).setSize(size.x, size.y);
  Screen::arrange();
  if (resized) {
    list_->validate();
    list_->showPage(page, 0);
  }
  pageTurned();
}

void HangarScreenUI::arriving() {
  validate();
  for (size_t i = 0; i < ships_.size(); ++i)
    if (const ShipObject ship(Global::basePlayer->getShips().at(i)); ship.isActive()) list_->showPage(i, 0);
  pageTurned();
}

void HangarScreenUI::turn(int pages) {
  const int last = int(ships_.size());
  list_->showPage(size_t(std::clamp(int(list_->page()) + pages, 0, last)), kTurn);
}

void HangarScreenUI::pageTurned() {
  previous_->visible = list_->page() > 0;
  next_->visible = list_->page() < ships_.size();
}

}  // namespace quennary
