#include "game/station/hangar/widgets/shield_container.h"

#include <cmath>

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/player/repairs.h"
#include "game/station/frame/station_controller.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/countdown_row.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/pay/server_request.h"
#include "rules/speed_ups.h"

namespace quennary {
namespace {

/// The two steps of a repair, in their order.
struct RepairStep {
  ShieldReading::State state;
  const char *label, *title, *question, *button;
  ServerMessage answer;
  void (GpuStationController::*speedUp)(int processId);
};
const RepairStep kRepairSteps[] = {
    {ShieldReading::RECHARGING, "recharge_power.name", "shield_recharging.label", "speedup_shield_recharge",
     "buy_recharge_speedup.name", "onTurboRechargeProcess", &GpuStationController::speedUpRecharging},
    {ShieldReading::RESTORING, "restore_capacity.name", "shield_restoring.label", "speedup_restore_capacity",
     "buy_restore_speedup.name", "onTurboRestoreProcess", &GpuStationController::speedUpRestore}};

const RepairStep& stepOf(ShieldReading::State state) {
  return kRepairSteps[state == ShieldReading::RESTORING];
}

constexpr float kShieldWidth = 330, kPanelTop = 46, kPanelHeight = 92, kStepsWidth = 160;
constexpr float kWaitingAlpha = 0.47f;
constexpr double kSpeedUpSeconds = 0.5;

/// How far a process has brought a value.
double climbed(int from, int to, const ShieldProcess& process, double timeLeft) {
  return repairedTo(from, to, double(process.getEndTime() - process.getStartTime()), process.getTurboTimes(),
                    timeLeft);
}

}  // namespace

ShieldReading ShieldReading::of(const ShipObject& ship, const ShieldProcess& recharge,
                                const ShieldProcess& restore, double now) {
  if (const double left = double(recharge.getEndTime()) - now; recharge && left > 0)
    return {RECHARGING, climbed(ship.shield(), ship.maxshield(), recharge, left), double(ship.maxshield()),
            left};
  if (const double left = double(restore.getEndTime()) - now; restore && left > 0) {
    const double capacity = climbed(ship.maxshield(), ship.fullMaxShield(), restore, left);
    return {RESTORING, capacity, capacity, left};
  }
  return {IDLE, double(ship.shield()), double(ship.fullMaxShield()), 0};
}

ShieldContainer::ShieldContainer() {
  name = "shield";
  setSize(kShieldWidth, kPanelTop + kPanelHeight);
  caption_ =
      add(fittedLabel(Global::_ln("station.shieldbar_label.text"), 140, theme::text(20, theme::kQuiet)),
          {.left = 2, .top = 0});
  TextStyle digits = theme::text(20, theme::kText, Align::right);
  digits.evenDigits = true;
  value_ = add(fittedLabel("", 180, digits), {.top = 0, .right = 2});
  value_->name = "value";

  bar_ = add(make<ProgressBar>(), {.left = 0, .top = 26});
  bar_->setBackground(stretchableImage("station_info_background_progress", 6));
  bar_->setPlannedFill(stretchableImage("hangar_ship_card_line_gray", 3));
  bar_->setFill(stretchableImage("hangar_ship_card_line_green", 3));
  bar_->setInset(2);
  bar_->setSize(kShieldWidth, 14);

  fullPanel_ = add(make<LayoutGroup>(), {.left = 0, .top = kPanelTop, .right = 0, .bottom = 0});
  fullPanel_->setBackground(stretchableImage("hangar_ui_shield_full_back"));
  ready_ = fullPanel_->add(fittedLabel(Global::_ln("ship_full_recharge_restore.text"), kShieldWidth - 30,
                                       theme::heading(22, theme::kSuccess, Align::centre)),
                           {.across = 0, .down = 0});
}

void ShieldContainer::commitData(int shipId, StationData& model, GpuStationController& controller) {
  clear();
  shipId_ = shipId;
  model_ = &model;
  controller_ = &controller;
  model.addEventListener(following_, StationDataEvents::SHIELD_CHANGED, [this] { update(); });
  model.addEventListener(following_, StationDataEvents::RECHARGE_SPEEDUP, [this](const Value& reply) {
    onSpeedup(ShieldReading::RECHARGING, reply["process_id"].number());
  });
  model.addEventListener(following_, StationDataEvents::RESTORE_SPEEDUP, [this](const Value& reply) {
    onSpeedup(ShieldReading::RESTORING, reply["process_id"].number());
  });
  update();
}

void ShieldContainer::hide() {
  clear();
  buildProcessPanel(ShieldReading::IDLE);
  fullPanel_->alpha = 0.5f;
  caption_->visible = value_->visible = ready_->visible = false;
  bar_->setRange(0, 1);
  bar_->setValue(0);
  bar_->setPlanned(1);
  bar_->alpha = 0.5f;
}

void ShieldContainer::clear() {
  timer_.reset();
  following_.reset();
  animating_ = false;
}

ShieldProcess ShieldContainer::processOf(ShieldReading::State state) const {
  const auto& repairs = Global::basePlayer->part<RepairController>();
  return state == ShieldReading::RECHARGING ? repairs.getShipRechargeProcess(shipId_)
                                            : repairs.getShipRestoreProcess(shipId_);
}

ShieldReading ShieldContainer::read() const {
  return ShieldReading::of(model_->getShipById(shipId_), processOf(ShieldReading::RECHARGING),
                           processOf(ShieldReading::RESTORING), Global::server->getServerTime());
}

void ShieldContainer::update() {
  const ShipObject ship = model_->getShipById(shipId_);
  if (animating_ || !ship) return;
  timer_.reset();
  bar_->setRange(0, std::max(ship.fullMaxShield(), 1));
  const ShieldReading reading = read();
  if (reading.state != shown_.state) buildProcessPanel(reading.state);
  show(reading);
  if (reading.state == ShieldReading::IDLE) return;

  const ShieldProcess process = processOf(reading.state);
  speedUp_->visible = process.getTurboPrice() > 0 && process.getTurboTimes() < kFinalSpeedUp;
  speedUp_->setDetail(theme::price(Utils::numberFormat(process.getTurboPrice())));
  Global::engine->clock.after(timer_, 1s, [this] { update(); });
}

void ShieldContainer::show(const ShieldReading& reading) {
  shown_ = reading;
  bar_->setPlanned(reading.capacity);
  bar_->setValue(reading.shield);
  value_->setText(Utils::numberFormat(reading.shield) + "/" + Utils::numberFormat(reading.capacity));
  if (processPanel_) countdown_->setText(Utils::timeToCountDown(reading.timeLeft));
}

void ShieldContainer::buildProcessPanel(ShieldReading::State state) {
  // This also closes the question about a process that has ended meanwhile.
  panelScope_.reset();
  if (processPanel_) std::exchange(processPanel_, nullptr)->removeFromParent();
  fullPanel_->visible = state == ShieldReading::IDLE;
  if (state == ShieldReading::IDLE) return;
  processPanel_ = add(make<LayoutGroup>(row(4)), {.left = 0, .top = kPanelTop});

  const auto steps = processPanel_->add(make<LayoutGroup>(column(12, 6, Align::left, Vertical::middle)));
  steps->setBackground(stretchableImage("hangar_ui_recharging_back"));
  steps->setSize(kStepsWidth, kPanelHeight);
  for (const RepairStep& step : kRepairSteps) {
    const bool running = step.state == state;
    const auto line = steps->add(make<LayoutGroup>(row(2, {}, Vertical::middle)));
    line->add(stationImage("hangar_ui_shiel_recharge_arrow"))->alpha = running ? 1 : kWaitingAlpha;
    line->add(fittedLabel(Global::_ln(step.label), kStepsWidth - 36,
                          theme::text(18, running ? theme::kText : theme::kDisabled)));
  }

  const auto work = processPanel_->add(make<LayoutGroup>());
  work->setBackground(stretchableImage("hangar_ui_restoring_back"));
  work->setSize(kShieldWidth - kStepsWidth - 4, kPanelHeight);
  work->add(fittedLabel(Global::_ln(stepOf(state).title), 88, theme::text(18, theme::kQuiet)),
            {.left = 7, .top = 4});
  countdown_ =
      work->add(fittedLabel("", 64, theme::text(18, theme::kText, Align::right)), {.top = 4, .right = 7});
  countdown_->name = "time";
  speedUp_ = work->add(theme::button(Global::_ln("station.speedup_button_label.text"), theme::Role::costly),
                       {.bottom = 4, .across = 0});
  speedUp_->name = "speedup";
  speedUp_->setPadding({4, 2, 4, 2});
  speedUp_->setSize(kShieldWidth - kStepsWidth - 12, 60);
  speedUp_->onTriggered(panelScope_, [this] { askForSpeedUp(); });
}

void ShieldContainer::askForSpeedUp() {
  const ShieldReading::State state = read().state;
  if (state == ShieldReading::IDLE) return;
  const RepairStep& step = stepOf(state);
  const ShieldProcess process = processOf(state);
  sendRequest(panelScope_, {.price = Price::solar(process.getTurboPrice()),
                            .title = std::string(step.question) + ".title",
                            .description = std::string(step.question) + ".desc",
                            .product = CountdownRow::speedUpKey(process),
                            .okText = step.button,
                            .button = speedUp_,
                            .send = [this, &step, id = process.getId()] { (controller_->*step.speedUp)(id); },
                            .answer = step.answer,
                            .about = process.getId()});
}

void ShieldContainer::onSpeedup(ShieldReading::State state, int processId) {
  const ShipObject ship = model_->getShipById(shipId_);
  if (!ship || processOf(state).getId() != processId) return;
  ShieldReading goal = read();
  if (goal.state != state) {
    // The last speed-up has ended the step.
    const double full = state == ShieldReading::RECHARGING ? ship.maxshield() : ship.fullMaxShield();
    goal = {state, full, full, 0};
  }
  timer_.reset();
  animating_ = true;
  Global::engine->motion.tween(timer_, kSpeedUpSeconds)
      .change(0, 1,
              [this, from = shown_, goal](double part) {
                show({from.state, std::lerp(from.shield, goal.shield, part),
                      std::lerp(from.capacity, goal.capacity, part),
                      std::lerp(from.timeLeft, goal.timeLeft, part)});
              })
      .then([this] {
        animating_ = false;
        update();
      });
}

}  // namespace quennary
