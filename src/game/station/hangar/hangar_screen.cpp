#include "game/station/hangar/hangar_screen.h"

#include <fmt/format.h>

#include "controls/theme.h"
#include "game/core/global.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/paged_list.h"
#include "game/station/hangar/ship_page.h"

namespace quennary {
namespace {

DisplayObjectPtr lastPage(bool full) {
  const char* const key = full ? "no_free_hangar_slots" : "empty_hangar_slot";
  const auto words = make<LayoutGroup>(column(10, {40, 36, 40, 36}, Align::centre));
  words->name = full ? "full" : "free";
  words->setBackground(theme::inset());
  words->add(theme::label(Global::_ln(fmt::format("{}.text", key)), theme::heading(30)));
  words->add(theme::label(Global::_ln(fmt::format("{}.desc", key)),
                          theme::text(20, theme::kQuiet, Align::centre), 420));
  return words;
}

}  // namespace

HangarScreenUI::HangarScreenUI() {
  const std::vector<ShipObject> ships = stationData.getShips();
  const int places = stationData.getHangarPlaces();
  const auto makePage = [ships, places](size_t index) -> DisplayObjectPtr {
    if (index == ships.size()) return lastPage(int(ships.size()) >= places);
    const auto page = make<ShipPage>(ships[index]);
    page->name = fmt::format("ship{}", index + 1).c_str();
    return page;
  };
  const auto list = add(make<PagedList>(ships.size() + 1, makePage), kContent);
  list->showPage(size_t(std::ranges::find_if(ships, &ShipObject::isActive) - ships.begin()));
  const auto text =
      fmt::format("{}  {}/{}", Global::_ln("available_hangar_slots.text"), ships.size(), places);
  add(theme::label(text, theme::text(20, theme::kQuiet)), {.right = 20, .bottom = 12})->name = "places";

  stationData.addEventListener(scope_, StationDataEvents::ACTIVE_SHIP_CHANGED, [list, ships](int chosen) {
    for (size_t i = 0; i < ships.size(); ++i)
      if (const auto page = std::static_pointer_cast<ShipPage>(list->madePage(i)))
        page->setActive(page->shipId() == chosen);
  });
}

}  // namespace quennary
