#include "game/social/groups/dialogs/group_widgets.h"

#include "controls/press.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/pictures/pictures.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/toolkit/kinetic_scroll_area.h"
#include "game/windows/ui_window.h"
#include "platform/device.h"
#include "rules/groups.h"

namespace quennary {
namespace {

constexpr float kRowGap = 2;
enum ListState { kListAtStart = -1, kListAtEnd = 1, kListFits = 2 };

std::string_view objectiveIconOf(std::string_view objective) {
  if (objective == Objective::pirateConquer) return "pirate";
  if (objective == Objective::storm) return "storm";
  if (objective == Objective::killAlert || objective == Objective::factionAlert) return "alert";
  if (objective == Objective::raid) return "raid";
  const bool first = Global::basePlayer->getFactionId() == 1;
  return first == (objective == Objective::defend) ? "faction1" : "faction2";
}

void showTicketCount(const ClipSprite& art, int tickets) {
  art.text("ticketsamount")->setText(std::to_string(tickets));
  for (const char* part : {"confirmbtn", "confirmlabel"}) art.part(part)->visible = tickets > 0;
  for (const char* part : {"refillticketsbtn", "refilllabel"}) art.part(part)->visible = tickets <= 0;
}

void sellTickets(Scope& whileOpen, const DisplayObjectPtr& button, bool inPopup) {
  onPress(whileOpen, *button, [&whileOpen, button, inPopup] {
    constexpr char kBuy[] = "window_solarpay_jumptickets_button_buy.title";
    sendRequest(whileOpen, {.price = Price::byName("instance_tickets_refill"),
                            .title = inPopup ? kBuy : "window_solarpay_jumptickets.title",
                            .description = "window_solarpay_jumptickets.desc",
                            .product = "window_solarpay_jumptickets_product.name",
                            .okText = kBuy,
                            .dialog = inPopup ? ServerRequest::Dialog::alert : ServerRequest::Dialog::space,
                            .button = button,
                            .send = [] { Global::requests->refillPvEInstanceTickets(); },
                            .answer = "onUpdatePvEInstanceTickets"});
  });
}

}  // namespace

void closeOnJoining(Scope& whileOpen, UIWindow& window) {
  Global::dispatcher->addEventListener(whileOpen, FightGroupEvent::PLAYER_JOIN_GROUP,
                                       [&window] { window.hide(); });
}

bool hideIfOpen(UIWindow& window) {
  const bool wasOpen = window.isOpen();
  window.hide();
  return wasOpen;
}

void showObjectiveIcon(ClipSprite& row, std::string_view objective) {
  for (const char* icon : {"pirate", "storm", "alert", "raid", "faction1", "faction2"})
    if (const DisplayObjectPtr part = row.child(icon)) part->visible = icon == objectiveIconOf(objective);
}

DisplayObjectPtr showGroupScene(Container& holder, std::string_view scene, Point size) {
  const auto picture = holder.add(make<LoaderImage>("groups", scene));
  picture->setFit(ImageLoader::Fit::inside);
  picture->setSize(size.x, size.y);
  return picture;
}

void showRaidTickets(Scope& whileOpen, const std::shared_ptr<ClipSprite>& art, bool inPopup) {
  showTicketCount(*art, Global::basePlayer->getPvEInstanceTickets());
  Global::server->addExtensionListener(whileOpen, "onUpdatePvEInstanceTickets", [art](const Value& news) {
    if (news.has("pveInstanceTickets")) showTicketCount(*art, news["pveInstanceTickets"].number());
  });
  art->part("refilllabel")->touchable = false;
  sellTickets(whileOpen, art->part("refillticketsbtn"), inPopup);
  if (!inPopup) return;
  art->part("addticketsbtn")->visible = true;
  sellTickets(whileOpen, art->part("addticketsbtn"), inPopup);
}

GroupRowList::GroupRowList(ClipSprite& art) {
  const DisplayObjectPtr opening = art.part("view");
  opening->touchable = false;
  const Rect view{0, 0, opening->width(), opening->height()};
  const auto pulled = make<Container>();
  pulled->add(rows_);
  scroller_ = add(make<KineticScrollListGpu>(pulled, view, view, false, true));
  scroller_->resize(0, 0, int(view.width), int(view.height));
  scroller_->getListBounds().height = 0;
  const DisplayObjectPtr up = art.part("scrollup"), down = art.part("scrolldown");
  const DisplayObjectPtr top = art.part("darkenertop"), bottom = art.part("darkenerbottom");
  top->touchable = bottom->touchable = false;
  button(up, [this] { scroller_->scrollBack(); });
  button(down, [this] { scroller_->scrollForward(); });
  const auto follow = [=](int state, int) {
    up->visible = down->visible = state != kListFits && !Device::current().touch;
    top->visible = state != kListFits && state != kListAtStart;
    bottom->visible = state != kListFits && state != kListAtEnd;
  };
  follow(kListFits, 0);
  scroller_->onMoveListener(follow);
}

std::shared_ptr<GroupRowList> GroupRowList::addTo(ClipSprite& art) {
  return art.get<Container>("container")->add(make<GroupRowList>(art));
}

std::shared_ptr<ClipSprite> GroupRowList::addRow(std::string_view model) {
  const auto row = rows_->add(Global::models->getClip(model));
  float& end = scroller_->getListBounds().height;
  row->y = end;
  end += row->part("ground")->height() + kRowGap;
  return row;
}

void GroupRowList::clearRows() {
  rows_->clear();
  scroller_->getListBounds().height = 0;
}

}  // namespace quennary
