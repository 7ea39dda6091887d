#include "game/social/pvp/quickmatch_create.h"

#include <algorithm>
#include <cctype>
#include <numeric>

#include "base/words.h"
#include "display/engine.h"
#include "game/assets/pictures/pictures.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/analytics_events.h"
#include "game/social/groups/dialogs/group_widgets.h"
#include "game/social/groups/dialogs/offer_window.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/pvp/quickmatch_search.h"
#include "game/space/ships/player.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/factions.h"

namespace quennary {
namespace {

constexpr int kMatchTypes[] = {1, 3, 5};
constexpr int kLastMatchType = int(std::size(kMatchTypes)) - 1, kLargestTeam = kMatchTypes[kLastMatchType];
constexpr const char* kWantedUnits[] = {"tanks", "supporter", "fighter"};
constexpr const char* kClassOfBox[] = {"A", "A", "B", "C", "A"};
constexpr int kLineUpShip = 110;

}  // namespace

QuickmatchWindow::QuickmatchWindow(const char* scriptName, const char* art)
    : UIWindow(
          {.name = scriptName, .art = art, .atlas = "pvp_quickmatch_dynamic", .frame = Frame::standard}) {}

void QuickmatchWindow::show() {
  if (!isOpen()) open();
}

int QuickmatchWindow::teamSize() const { return kMatchTypes[matchTypeIndex_]; }

void QuickmatchWindow::build() {
  closeOnJoining(whileOpen_, *this);
  setText("title", Global::_ln("pvpmatch.create.title"));
  ui->part("image")->touchable = false;
  for (const auto& [part, step] : {std::pair{"plusplayer", 1}, std::pair{"minusplayer", -1}})
    button(part, [this, step] {
      matchTypeIndex_ = std::clamp(matchTypeIndex_ + step, 0, kLastMatchType);
      updateSize();
    });
  updateSize();
}

void QuickmatchWindow::updateSize() {
  // Among equals the last is lowered first.
  while (std::reduce(minimums_.begin(), minimums_.end()) > teamSize())
    --*std::max_element(minimums_.rbegin(), minimums_.rend());
  setText("numplayer", fmt::format("{0} VS {0}", teamSize()));
  ui->button("minusplayer")->setEnabled(matchTypeIndex_ > 0);
  ui->button("plusplayer")->setEnabled(matchTypeIndex_ < kLastMatchType);
}

void QuickmatchWindow::createMatch() {
  Global::requests->createPvPDeatchMatch(teamSize(), minimums_[0], minimums_[1], minimums_[2],
                                         shipClassType_);
  hide();
  Global::gpuUI->get<UIPVPQuickmatchSearch>().showNewSearch();
}

UIPVPQuickmatchCreate2::UIPVPQuickmatchCreate2()
    : QuickmatchWindow("quickmatch", "UI_CREATE_QUICKMATCH_PVP_2") {
  Global::server->addExtensionListener(scope_, "onRefusedAddToGroup", [this](const Value& news) {
    if (asked_.empty() || news["fightgroup_name"].view() != asked_) return;
    refusedGroups_.insert(std::exchange(asked_, {}));
    searchGroup();
  });
  Global::dispatcher->addEventListener(scope_, FightGroupEvent::PLAYER_JOIN_GROUP,
                                       [this] { asked_.clear(); });
}

void UIPVPQuickmatchCreate2::show() {
  if (!isOpen()) refusedGroups_.clear();
  QuickmatchWindow::show();
}

void UIPVPQuickmatchCreate2::build() {
  const Player* const ship = Global::getPlayer();
  const std::string type = ship ? ship->getShipBlueprint().type() : "";
  const std::string lower = lowerCase(type), first = lower.substr(0, lower.find('_'));
  const bool beginner = lower.ends_with("_noob"), known = first == "a" || first == "b" || first == "c";
  shipClassType_ = known && !beginner ? std::string(1, char(std::toupper(first[0]))) : "";
  setVisible("ship_class", known);
  if (known) ui->get<StateClip>("ship_class")->show(Name(beginner ? "beginner" : first));

  const auto arena = ui->clip("arena");
  const Rect room = arena->localBounds();
  const auto picture = arena->add(make<LoaderImage>("groups", "arena.jpg"));
  picture->setFit(ImageLoader::Fit::cover);
  picture->setSize(room.width, room.height);
  picture->touchable = false;

  const int own = Global::basePlayer->getFactionId();
  for (const auto& [side, faction] : {std::pair{"own", own}, std::pair{"enemy", faction::enemyOf(own)}})
    for (int place = 1; ship && place <= kLargestTeam; ++place)
      showPilotPicture(*ui->get<Container>(fmt::format("{}{}/ship", side, place)),
                       PlayerShipObject(Value::object({{"type", type}, {"faction", faction}})), kLineUpShip,
                       PilotStandIn::ship);
  for (int place = 1; place <= kLargestTeam; ++place) ui->part(fmt::format("enemy{}", place))->scaleX = -1;
  mainButton("start", [this] {
    track("click_search_btn");
    searchGroup();
  });
  QuickmatchWindow::build();
}

void UIPVPQuickmatchCreate2::updateSize() {
  QuickmatchWindow::updateSize();
  setText("hint_text",
          Global::_ln(teamSize() == 1 ? "pvpmatch.create.hinttext" : "pvpmatch.create.hinttext.3v3"));
  for (const char* side : {"own", "enemy"})
    for (int place = 1; place <= kLargestTeam; ++place)
      Global::engine->motion.tween(whileOpen_, ui->part(fmt::format("{}{}", side, place)), 0.18)
          .to("alpha", place <= teamSize() ? 1 : 0.1);
}

void UIPVPQuickmatchCreate2::track(const char* action) const {
  CreatePVPAnalyticsEvent::instance().track(
      Value::object({{"matchType", fmt::format("{0}vs{0}", teamSize())}, {"UIAction", action}}));
}

void UIPVPQuickmatchCreate2::searchGroup() {
  const int ship = Global::basePlayer->getSmartfoxID();
  for (const GroupPtr& group : Global::getGroupController()->getGroupList(true, true)) {
    if (group->hasEnded() || !group->isPVPMatch() || group->getMaxMemberCount() != teamSize() ||
        group->getMemberCount() >= teamSize() || group->isMember(ship) ||
        refusedGroups_.contains(group->getName()))
      continue;
    asked_ = group->getName();
    Global::requests->addShipToPvPFightgroup(asked_, ship);
    return hide();
  }
  createMatch();
}

UIPVPQuickmatchCreate::UIPVPQuickmatchCreate()
    : QuickmatchWindow("custom-match", "UI_CREATE_QUICKMATCH_PVP") {}

void UIPVPQuickmatchCreate::build() {
  setText("confirmlabel", Global::_ln("pvpmatch.create.confirmlabel"));
  for (size_t box = 0; box < std::size(kClassOfBox); ++box) {
    setText(fmt::format("cb_{}/label", box + 1),
            Global::_ln(fmt::format("pvpmatch.create.cb_label_{}", box + 1)));
    setVisible(fmt::format("cb_{}/disabled", box + 1), false);
    button(fmt::format("cb_{}", box + 1), [this, box] { tick(box); });
  }
  tick(0);
  for (size_t unit = 0; unit < minimums_.size(); ++unit) {
    button(fmt::format("{}_plus", kWantedUnits[unit]), [this, unit] { changeMinimum(unit, 1); });
    button(fmt::format("{}_minus", kWantedUnits[unit]), [this, unit] { changeMinimum(unit, -1); });
  }
  mainButton("start", [this] { createMatch(); });
  QuickmatchWindow::build();
}

void UIPVPQuickmatchCreate::tick(size_t box) {
  shipClassType_ = kClassOfBox[box];
  for (size_t other = 0; other < std::size(kClassOfBox); ++other) {
    setVisible(fmt::format("cb_{}/ticked", other + 1), other == box);
    setVisible(fmt::format("cb_{}/unticked", other + 1), other != box);
  }
}

void UIPVPQuickmatchCreate::changeMinimum(size_t unit, int by) {
  minimums_[unit] = std::max(0, minimums_[unit] + by);
  if (std::reduce(minimums_.begin(), minimums_.end()) > teamSize() && matchTypeIndex_ < kLastMatchType)
    ++matchTypeIndex_;
  updateSize();
}

void UIPVPQuickmatchCreate::updateSize() {
  QuickmatchWindow::updateSize();
  for (size_t unit = 0; unit < minimums_.size(); ++unit)
    setText(fmt::format("num{}", kWantedUnits[unit]), std::to_string(minimums_[unit]));
}

}  // namespace quennary
