#include "game/social/alliances/station/finder_screens.h"

#include <cmath>

#include "controls/tab_bar.h"
#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/social/alliances/station/details_view.h"
#include "game/social/alliances/station/form_view.h"
#include "game/station/frame/screen_ids.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/ui_element.h"

namespace quennary {
namespace {

constexpr float kTabHeight = 56;

using AllianceChosen = std::function<void(const std::string& name)>;

/// One alliance in the finder. All of the row opens its details.
class ListItemRendererAllianceRegular final : public ItemRow<Value> {
 public:
  explicit ListItemRendererAllianceRegular(AllianceChosen chosen)
      : ItemRow(row(12, {14, 10, 14, 10}, Vertical::middle)) {
    setBackground(stretchableImage("station_alliance_list_item"));
    emblem_ = add(make<AllianceEmblem>(66));
    const auto words = add(make<LayoutGroup>(column(0)), {.widthPart = 1});
    name_ = words->add(fittedLabel("", 262, theme::heading(25)));
    type_ = words->add(fittedLabel("", 262));
    members_ = add(make<AllianceFigure>("alliance.member.text", 110));
    const auto level = add(make<LayoutGroup>(row(6, {}, Vertical::middle)));
    level->add(fittedLabel(Global::_ln("alliance.minimum_dp_level_list.text"), 58,
                           theme::text(18, theme::kQuiet, Align::right)));
    minimum_ = level->add(make<LevelHexagon>(LevelHexagon::domination));
    points_ = add(make<AllianceFigure>("dp_points.text", 120, theme::kGold));
    const auto open = [this, chosen] { chosen(name_->text()); };
    add(stationButton("details", "station.shop_details_button.text", theme::Role::plain, 166, 60))
        ->onTriggered(scope_, open);
    onTriggered(scope_, open);
  }

 private:
  void tapped() override { raise("triggered"); }
  void show(const Value& alliance) override {
    const bool open = alliance["invitation_type"].number() == Alliance::OPEN;
    name = alliance["name"].text().c_str();
    emblem_->set(alliance["name"].view());
    name_->setText(alliance["name"].view());
    type_->setText(Global::_ln(open ? "alliance.invitation_type_open_long.text"
                                    : "alliance.invitation_type_closed_long.text"));
    type_->setColor(open ? theme::kSuccess : theme::kQuiet);
    members_->set(fmt::format("{}/{}", alliance["member_count"].number(), Alliance::MAX_MEMBERS));
    minimum_->set(alliance["min_dp"].number());
    points_->setNumber(alliance["alliance_dp"].real());
  }

  std::shared_ptr<AllianceEmblem> emblem_;
  std::shared_ptr<TextField> name_, type_;
  std::shared_ptr<AllianceFigure> members_, points_;
  std::shared_ptr<LevelHexagon> minimum_;
  Scope scope_;
};

/// All alliances, in the server's order.
class AllianceChooseSubUI final : public AllianceSubUI {
 public:
  explicit AllianceChooseSubUI(AllianceChosen chosen) {
    addTitles("find");
    const auto list =
        addList<Value>("alliances", [chosen] { return make<ListItemRendererAllianceRegular>(chosen); });
    AllianceController::get().requestAllianceList(scope_, [this, list](const Value& alliances) {
      std::vector<Value> rows;
      alliances.each([&](const Value& alliance) { rows.push_back(alliance); });
      showEmptyNote(rows.empty() ? "alliance.empty_list.text" : "");
      list->items()->set(std::move(rows));
    });
  }
};

}  // namespace

AllianceScreen::AllianceScreen() {
  addHeading(*this, "menu.headquarter.name");
  Global::engine->layout.connect(scope_, [this] { liftAboveKeyboard(); });
}

void AllianceScreen::liftAboveKeyboard() {
  constexpr float kMargin = 16;
  const Stage& stage = *Global::engine->stage;
  const float keyboard = keyboardRoom_.height();
  const DisplayObjectPtr field = stage.focus();
  float lift = keyboard > 0 ? lift_ : 0;
  if (keyboard > 0 && field && field->kind() == "input" && field->isInside(*this)) {
    const float free = ownHeight() * (1 - keyboard / stage.stageHeight());
    lift = std::max(0.f, std::round(field->boundsIn(this).bottom() + kMargin - free));
  }
  if (std::exchange(lift_, lift) != lift)
    Global::engine->motion.tween(scope_, shared_from_this(), 0.18).to(&DisplayObject::pivotY, lift);
}

std::shared_ptr<TabBar> AllianceScreen::addTabs(const std::vector<std::string>& stems,
                                                std::string_view keyTail) {
  std::vector<std::string> labels;
  for (const std::string& stem : stems)
    labels.push_back(Global::_ln(fmt::format("alliance.{}{}", stem, keyTail)));
  const auto tabs = add(theme::tabs(labels, accentColor()), {.top = kTop, .across = 0});
  tabs->name = "tabs";
  tabs->setStretched(true);
  tabs->setSize(kAllianceWidth, kTabHeight);
  for (size_t i = 0; i < stems.size(); ++i) tabs->tab(i)->name = stems[i].c_str();
  viewTop_ = kTop + kTabHeight + 10;
  return tabs;
}

void AllianceScreen::placeView(const std::shared_ptr<AllianceSubUI>& view) {
  view->visible = views_.empty();
  views_.push_back(add(view, {.top = viewTop_, .bottom = 0, .across = 0}));
}

void AllianceScreen::showView(const AllianceSubUI& wanted) {
  fading_.reset();
  for (const auto& view : views_) {
    view->visible = view.get() == &wanted;
    if (view->visible) Global::engine->motion.tween(fading_, view, 0.25).from("alpha", 0).to("alpha", 1);
  }
}

void AllianceScreen::handOver(const char* screen) { goTo(screen, {ScreenId::MAIN}); }

AllianceListOverviewUI::AllianceListOverviewUI() {
  const auto tabs = addTabs({"find", "create"}, "_menu_button.name");
  const auto finder = addView(make<AllianceChooseSubUI>([this](const std::string& alliance) {
    screenOptions.of<AllianceChoice>().overviewId = alliance;
    goTo(ScreenId::ALLIANCE_DETAILS);
  }));
  const auto form = addView(make<AllianceCreateSubUI>(false));
  form->alpha = 0;
  tabs->onChanged(scope_, [this, &tabs = *tabs, finder, form] {
    if (!form->visible) wish(form).across = ownWidth();
    slide(finder, tabs.selected() == 0 ? 0 : -1);
    slide(form, tabs.selected() == 0 ? 1 : 0);
  });
  form->submitted.connect(scope_, [this, &form = *form] { create(form); });
  Global::dispatcher->addEventListener(scope_, AllianceEvent::JOINED,
                                       [this] { handOver(ScreenId::ALLIANCE); });
}

void AllianceListOverviewUI::slide(const std::shared_ptr<AllianceSubUI>& view, int screens) {
  const bool comes = screens == 0;
  view->visible = true;
  view->touchable = comes;
  Global::engine->motion.stop(view);
  Global::engine->motion.tween(scope_, view, 0.5)
      .change(*wish(view).across, float(screens) * ownWidth(),
              [this, view](double x) { wish(view).across = float(x); })
      .to("alpha", comes ? 1 : 0)
      .ease(Ease::cubicOut)
      .then([view, comes] { view->visible = comes; });
}

void AllianceListOverviewUI::create(AllianceCreateSubUI& form) {
  const AllianceSettings wanted = form.values();
  sendRequest(scope_, {.price = Price::byName(alliance_rules::kCreationPrice),
                       .button = form.submitButton(),
                       .send =
                           [this, wanted] {
                             stationController.allianceCreate(wanted.name, wanted.description, wanted.minDp,
                                                              wanted.type);
                           },
                       .answer = "onAllianceCreated",
                       .explain =
                           [&form](const Value& reply) {
                             const bool taken = reply["name_taken"].flag();
                             if (taken) form.showNameProblem("alliance.name_taken.text");
                             return taken;
                           }});
}

AllianceDetailsOverviewUI::AllianceDetailsOverviewUI() {
  const std::string chosen = screenOptions.of<AllianceChoice>().overviewId;
  const auto view = addView(make<AllianceDetailsSubUI>(false));
  AllianceController& alliances = AllianceController::get();
  alliances.requestAlliance(scope_, chosen,
                            [view](const AlliancePtr& alliance) { view->commitData(*alliance); });
  const auto refresh = [&alliances, chosen, view] {
    if (const AlliancePtr alliance = alliances.getAlliance(chosen)) view->commitData(*alliance);
  };
  alliances.refused.connect(scope_, refresh);
  Global::dispatcher->addEventListener(scope_, AllianceEvent::REQUEST_DECLINED, refresh);
  view->header->joinTriggered.connect(scope_, [this, &alliances, chosen, view,
                                               refresh](const DisplayObjectPtr& button) {
    const AlliancePtr alliance = alliances.getAlliance(chosen);
    const bool joins = alliance && alliance->getType() == Alliance::OPEN;
    sendRequest(
        scope_,
        {.button = button,
         .send =
             [this, joins, chosen] {
               if (joins)
                 stationController.allianceJoin(chosen);
               else
                 stationController.allianceRequestInvite(chosen);
             },
         .answer = joins ? ServerMessage("onMemberAdded") : ServerMessage("onAllianceInvitationRequested"),
         .about = chosen,
         .isAnswer =
             [this](const Value& news) { return news["player"]["id"].number() == player.getServerUID(); },
         .done =
             [joins, view](const Value&) {
               if (!joins) view->header->showRequestSent();
             },
         .explain = [](const Value&) { return true; },  // the model has told it
         .failed = refresh});
  });
  Global::dispatcher->addEventListener(scope_, AllianceEvent::JOINED,
                                       [this] { handOver(ScreenId::ALLIANCE); });
}

}  // namespace quennary
