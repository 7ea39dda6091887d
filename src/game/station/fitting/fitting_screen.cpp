#include "game/station/fitting/fitting_screen.h"

#include "controls/scroll_box.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/factory/products.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/frame/widgets/paged_list.h"
#include "game/windows/pay/server_request.h"

namespace quennary {

FittingScreen::FittingScreen()
    : currentShip(stationData.getShipById(screenOptions.transitionData.shipId)),
      sectionType(screenOptions.transitionData.type) {
  onEntry(SHOW_INFO, [this](const Value& entry) {
    showInfoPage(*this, player.getItemType(entry["itemTypeId"].number()));
  });
}

void FittingScreen::onTransitionCompleteHandler() {
  if (!currentShip) Global::engine->clock.after(scope_, 0ms, [this] { goBack(); });
}

void FittingScreen::addHeader(std::string_view icon, std::string_view titleKey) {
  const std::string ship = Global::_ln("station.shipname.text") + " " + currentShip.getName();
  add(make<SectionHeader>(icon, Global::_ln(titleKey), ship), SectionHeader::kPlace);
}

std::shared_ptr<LayoutGroup> FittingScreen::addList(float entryWidth, float above, float below) {
  constexpr float kGap = 14;
  const auto entries = make<LayoutGroup>(row(kGap, {kGap / 2, 0, kGap / 2, 0}, Vertical::middle));
  const auto box = make<ScrollBox>(ScrollBox::Ways::across);
  box->setContent(entries);
  add(make<PagedList>(box, entryWidth + kGap), {.left = 0, .top = kTop + above, .right = 0, .bottom = below});
  return entries;
}

void FittingScreen::onEntry(const char* event, std::function<void(const Value&)> handler) {
  on(scope_, event, [handler = std::move(handler)](Event& raised) {
    raised.stop();
    handler(raised.data);
  });
}

void FittingScreen::onModel(ModelNotices notices, const std::function<void()>& handler) {
  for (const auto notice : notices) stationData.addEventListener(scope_, notice, [handler] { handler(); });
}

void FittingScreen::onStock(std::function<void()> handler) {
  stationData.addEventListener(scope_, StationDataEvents::INVENTORY_UPDATE,
                               [this, handler = std::move(handler)] {
                                 if (!changing_) handler();
                               });
}

void FittingScreen::change(ServerMessage answer, std::function<void()> send) {
  if (std::exchange(changing_, true)) return;
  sendRequest(scope_, {.send = std::move(send),
                       .answer = answer,
                       .about = ServerRequest::eachPress(),
                       .done = [this](const Value&) { changing_ = false; },
                       .failed = [this] { changing_ = false; }});
}

void FittingScreen::fadeIn(const std::shared_ptr<LayoutGroup>& entries) {
  // A group with a background takes all touches, even if there is nothing to see of it.
  const auto cover = add(make<LayoutGroup>(), kContent);
  cover->setBackground(make<Control>());
  entries->alpha = 0.3f;
  Global::engine->motion.tween(scope_, entries, 0.35).to("alpha", 1);
  Global::engine->clock.after(scope_, 350ms, [cover] { cover->removeFromParent(); });
}

void FittingScreen::produce(int itemTypeId, const std::string& kind) {
  if (kind.empty())
    screenOptions.factoryScreen = {.singleItem = itemTypeId};
  else
    screenOptions.factoryScreen = {.selectedCategory = {{"special", kind, ""}}};
  goTo(kind.empty() ? ScreenId::FACTORY_PRODUCT_VIEW : ScreenId::FACTORY_SELECT_PRODUCT);
}

}  // namespace quennary
