/*
 * Builds a scrolling list of servers grouped by continent and reports the player's choice through
 * one callback. fill() stacks headers and rows in a container, which the constructor then puts
 * into a scroll area and measures. That height decides whether the arrows and the overlay at the
 * end are needed.
 */
#include "game/account/inside/server_list.h"

#include <fmt/format.h>

#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/windows/toolkit/display_helpers.h"
#include "game/windows/toolkit/kinetic_scroll_area.h"
#include "platform/device.h"

namespace quennary {
namespace {

// kLastPart is the share of the way scrolled beyond which the overlay disappears.
constexpr float kRow = 78, kAboveHeader = 20, kLastPart = 0.95f;
constexpr float kListWidth = 610, kListHeight = 350;
constexpr float kHalfLine = 13;  // where nothing stands below the name

std::vector<Value> openServers(const Value& servers) {
  std::vector<Value> open;
  servers.each([&](const Value& server) {
    if (server["testing"].number() != 1) open.push_back(server);
  });
  return open;
}

}  // namespace

ServerList::ServerList(AccountAuthentication& account, const Value& continents, const Value& current,
                       std::function<void(const Value&)> chosen)
    : AccountWindow(account, "UI_SELECTSERVER_WINDOW"), chosen_(std::move(chosen)), rows_(make<Container>()) {
  options.blackout = 0;
  // The rows must stand before the scroll area is made and their height is compared with the
  // visible 350.
  fill(continents, current["server_id"].text());
  area_ = make<KineticScrollArea>(rows_, Rect{0, 0, kListWidth, kListHeight},
                                  KineticScrollArea::Options{.horizontal = false});
  ui->clip("listcontainer")->add(area_);
  const DisplayObjectPtr end = ui->find("overlay");
  // The overlay lies over the list and mustn't catch touches meant for the rows.
  end->touchable = false;
  const bool scrolls = rows_->height() > kListHeight;
  // In a list that scrolls, the overlay shows at part 0.9 and is gone at 0.96.
  area_->callOnUpdate = [end, scrolls](double, double part) { end->visible = scrolls && part <= kLastPart; };

  button("scrollup", [this] { area_->scrollBack(); });
  button("scrolldown", [this] { area_->scrollForward(); });
  // Touch screens get no arrows, even for a long list.
  ui->find("scrollup")->visible = ui->find("scrolldown")->visible = scrolls && !Device::current().touch;
  // Going back uses the same callback with an empty record, which the caller has to tell from a
  // server.
  escape = [this] { chosen_({}); };
  button("back_btn", escape);
}

void ServerList::fill(const Value& continents, std::string_view current) {
  float y = 0;
  for (const auto& [code, servers] : continents.entries()) {
    const std::vector<Value> open = openServers(servers);
    // A continent with nothing but test servers gets no header either.
    if (open.empty()) continue;
    const auto header = Global::classloader->getClip("UI_SERVERITEMHEADER");
    header->text("header")->setText(
        Global::_ln("account.selectserver.continent_" + std::string(code.view())));
    // Only headers after the first get the gap. With headers 40 high, three rows end at 40 + 3 *
    // 78 = 274, and the next header stands at 294.
    header->y = y + (y > 0 ? kAboveHeader : 0);
    y = header->y + header->height();
    rows_->add(header);
    for (const Value& server : open) {
      const auto row = rows_->add(Global::classloader->getClip("UI_SERVERITEM"));
      row->name = fmt::format("server{}", server["server_id"].text()).c_str();
      row->y = y;
      y += kRow;
      row->text("servername")->setText(server["name"].text());
      row->text("location")->setText(server["location"].text());
      if (server["location"].view().empty()) row->text("servername")->y += kHalfLine;
      row->find("current")->visible = server["server_id"].view() == current;
      // Any population other than 0 counts as full.
      const bool full = server["population"].number() != 0;
      row->find("flag_us")->visible = server["continent"].view() == "us";
      row->find("flag_eu")->visible = server["continent"].view() == "eu";
      row->find("population_normal")->visible = !full;
      row->find("population_full")->visible = full;
      // The record is captured by value, since `open` ends with this turn of the loop.
      button(row->button("selectbtn"), [this, server] { chosen_(server); });
    }
  }
  // Done once at the end, when all headers and rows are in the container.
  FontUtils::setFont(*rows_);
}

}  // namespace quennary
