#include "game/offers/bonus/login_status.h"

#include <algorithm>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/progress/levels/celebration.h"
#include "game/settings/news/patch_news.h"
#include "game/windows/gamepad/gamepad.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/toolkit/kinetic_scroll_area.h"

namespace quennary {
namespace {

/// How a type of process is reported. The keys stand between "loginstatus." and ".text".
struct ProcessReport {
  enum Detail { none, stars, fullShield, amount };
  int type;
  const char *running, *finished, *finishedArt;
  Detail detail;
};
constexpr ProcessReport kProcessReports[] = {
    {8, "upgrading", "upgraded", "UI_STATUS_REPORT_ITEM_UPGRADE", ProcessReport::stars},
    {4, "recharging", "recharged", "UI_STATUS_REPORT_SHIP_UPGRADE", ProcessReport::fullShield},
    {5, "restoring", "restored", "UI_STATUS_REPORT_RESTORED", ProcessReport::none},
    {9, "miningbot_running", "miningbot_completed", "UI_STATUS_REPORT_SHIP_UPGRADE", ProcessReport::amount},
    {1, "refining", "refining_completed", "UI_STATUS_REPORT_SHIP_UPGRADE", ProcessReport::amount},
    {2, "producing", "production_completed", "UI_STATUS_REPORT_SHIP_UPGRADE", ProcessReport::amount},
};
constexpr const char* kStarsOfGrade[] = {"UI_STATUS_STAR_BRONCE", "UI_STATUS_STAR_SIlVER",
                                         "UI_STATUS_STAR_GOLD"};
constexpr float kReportStep = 147, kStarStep = 20;
constexpr Rect kReportView{0, 0, 448, 200};

/// A ship shows its level in stars of its grade. Other items have three places, each with the highest kind of
/// star that was reached there.
void showRating(Container& holder, bool ship, int level, int grade) {
  const auto row = holder.add(make<Container>());
  const auto addStar = [&](int kind, int place) {
    row->add(Global::classloader->getClip(kStarsOfGrade[kind]))->x = kStarStep * float(place);
  };
  if (ship) {
    for (int star = 0; star < std::min(level, 5); ++star) addStar(std::clamp(grade, 1, 3) - 1, star);
  } else {
    for (int star = std::max({level - 3, 3 * (grade - 1), 0}); star < std::min(level, 9); ++star)
      addStar(star / 3, star % 3);
  }
  const Rect stars = row->localBounds();
  row->x = -stars.x - stars.width / 2;
}

std::shared_ptr<ClipSprite> makeReportTile(const ProcessReport& report, const Value& process) {
  const double left = process["end_time"].real() - Global::server->getServerTime();
  const int item = process["item_type_id"].number(), first = process["first_process_parameter"].number();
  const auto tile = Global::classloader->getClip(left > 0 ? "UI_STATUS_REPORT_RUNNING" : report.finishedArt);
  showItem(*tile->clip("icon"), item, {126, 100});
  tile->text("label")->setText(
      Global::_ln(fmt::format("loginstatus.{}.text", left > 0 ? report.running : report.finished)));
  if (left > 0) {
    tile->text("label2")->setText(Utils::timeToCountDown(left));
  } else if (report.detail == ProcessReport::stars) {
    showRating(*tile->clip("container"), Global::basePlayer->getItemType(item).mainCategory == "ship", first,
               process["second_process_parameter"].number());
  } else if (report.detail == ProcessReport::fullShield) {
    tile->text("label2")->setText(Global::_ln("loginstatus.recharge_complete.name"));
  } else if (report.detail == ProcessReport::amount) {
    tile->text("label2")->setText(fmt::format("{}: {}", Global::_ln("amount.text"), first));
  }
  return tile;
}

}  // namespace

UILoginStatus::UILoginStatus()
    : UIWindow(
          {.name = "away-report", .art = "UI_LOGINSTATUS", .layer = UILayer::classic, .blackout = 0.3f}) {
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { delay_.reset(); });
}

void UILoginStatus::show(const Value& processes) {
  if (std::exchange(askedBefore_, true)) return showNow(processes);
  Global::engine->clock.after(delay_, 5s, [this, processes] { showNow(processes); });
}

void UILoginStatus::showNow(const Value& processes) {
  processes_ = processes;
  open();
}

void UILoginStatus::build() {
  Global::gamepad->addGpuTrigger(whileOpen_, mainButton("okbtn", [this] { close(); }), "action_down");
  showChallenge();
  showProcesses();
}

void UILoginStatus::dismissed() { Global::gpuUI->get<UIPatchNews>().showStored(); }

void UILoginStatus::showChallenge() {
  const BasePlayer& player = *Global::basePlayer;
  const int points = player.getDailyDP();
  std::optional<int> next;
  player.getValue("personal_dp_status")["rewards"].each([&](const Value& reward) {
    const int barrier = reward["barrier"].number();
    if (barrier >= points) next = std::min(barrier, next.value_or(barrier));
    const auto box = std::dynamic_pointer_cast<ClipSprite>(ui->find("price" + reward["id"].text()));
    if (!box) return;
    box->part("enabledx")->visible = barrier <= points;
    box->part("icon")->alpha = barrier <= points ? 1 : 0.4f;
    showItem(*box->clip("icon"), reward["reward_item_type_id"].number(), {56, 50});
  });
  setText("nextreward", next ? fmt::format("{}/{}", points, *next) : "-");
  fillBar(*ui->clip("barmask"), points, player.getDailyDPBarrier());
  const auto tick = [this, end = double(player.getDailyDPEndTime())] {
    setText("endtime", Utils::timeToCountDown(end - Global::server->getServerTime()));
  };
  Global::engine->clock.every(whileOpen_, 1s, tick);
  tick();
}

void UILoginStatus::showProcesses() {
  const auto row = make<Container>();
  float count = 0;
  processes_.each([&](const Value& process) {
    const auto report =
        std::ranges::find(kProcessReports, process["process_type"].number(), &ProcessReport::type);
    if (report != std::end(kProcessReports))
      row->add(makeReportTile(*report, process))->x = kReportStep * count++;
  });
  setVisible("noprocesses", count == 0);
  const auto area =
      ui->clip("container")
          ->add(make<KineticScrollArea>(
              row, kReportView, KineticScrollArea::Options{.vertical = false, .centring = count > 3}));
  const DisplayObjectPtr left = button("left", [list = area.get()] { list->scrollBack(); });
  const DisplayObjectPtr right = button("right", [list = area.get()] { list->scrollForward(); });
  left->visible = right->visible = count > 0;
  Global::gamepad->addGpuTrigger(whileOpen_, left, "left_button");
  Global::gamepad->addGpuTrigger(whileOpen_, right, "right_button");
}

}  // namespace quennary
