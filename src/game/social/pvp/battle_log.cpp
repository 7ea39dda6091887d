#include "game/social/pvp/battle_log.h"

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/assets/sound/sound_manager.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/banners/honours.h"
#include "game/windows/toolkit/kinetic_scroll_area.h"
#include "game/windows/toolkit/tweens.h"

namespace quennary {
namespace {

constexpr float kOutcomeEmblem = 300;
constexpr float kAboveButton = 30;  // without tables
constexpr double kRowPause = 0.08;  // seconds from one row's entrance to the next

}  // namespace

UIPVPBattleLog::UIPVPBattleLog()
    : UIWindow({.name = "battle-log",
                .art = "UI_BATTLE_LOG",
                .atlas = "battle_log",
                .closable = false,
                .blackout = 0.88f}) {
  Global::server->addExtensionListener(scope_, "pvp_match_ended",
                                       [this](const Value& news) { onMatchEnded(news); });
  Global::server->addExtensionListener(scope_, "pvp_fight_log_data", [this](const Value& news) {
    // The log of a win without enemies is open already, or has been left.
    if (reason_ == PVP_BATLE_WHIP_OUT) return;
    data_ = PVPFightLogData(news);
    showSoon();
  });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::LOGGED_OUT, [this] {
    delay_.reset();
    reason_.clear();
  });
}

void UIPVPBattleLog::onMatchEnded(const Value& news) {
  if (news["nick"].text() == Global::basePlayer->getName()) {
    reason_ = news["reason"].text();
    if (reason_ == PVP_BATLE_WHIP_OUT) show(reason_, PVPFightLogData());
  }
  Global::dispatcher->dispatch(FightGroupEvent::FINISHED_MISSION_TIMER, {});
}

void UIPVPBattleLog::showSoon() {
  Global::engine->clock.after(delay_, SHOW_TIMEOUT, [this] { show(reason_, data_); });
}

void UIPVPBattleLog::closed() {
  if (Global::gamestate->comesBack()) showSoon();
}

void UIPVPBattleLog::show(std::string_view reason, PVPFightLogData data) {
  if (isOpen()) return;
  reason_ = std::string(reason);
  data_ = std::move(data);
  open();
}

void UIPVPBattleLog::build() {
  const bool whipOut = reason_ == PVP_BATLE_WHIP_OUT, lost = reason_ == PVP_BATLE_FAIL;
  const bool won = whipOut || reason_ == PVP_BATLE_VICTORY;
  setVisible("outcome/you_won", won);
  setVisible("outcome/you_lose", lost);
  setVisible("outcome/draw", !won && !lost);
  setVisible("rim", !lost);
  setVisible("rim_lost", lost);
  setVisible("teams", !whipOut);
  if (whipOut) {
    setText("outcome/battle_log", Global::_ln("ui_pvp_log.battle_log.text.whip_out_reason"));
    setText("outcome/you_won", Global::_ln("ui_pvp_log.you_won.text.whip_out_reason"));
    setText("confirmlabel", Global::_ln("window_raid_mission_fail_button_exit.title"));
    // Without tables the window is lower.
    const float unused = ui->part("teams")->height() - kAboveButton;
    ui->part("ground")->setHeight(ui->part("ground")->height() - unused);
    for (const char* part : {"frame", "rim"}) {
      const auto image = ui->image(part);
      image->setSize(image->width(), image->height() - unused);
    }
    for (const char* part : {"btn_exit", "confirmlabel"}) ui->part(part)->y -= unused;
  } else {
    fillTable("teams/your_table", data_.yourTeam);
    fillTable("teams/enemy_table", data_.enemyTeam);
  }
  showScene(*ui, lost ? Scene::loss : Scene::glory);
  const Rgb light = lost ? kDefeatLight : won ? kVictoryLight : accentColor();
  showHonour(whileOpen_, *ui->clip("emblem"), lost ? Honour::defeat : Honour::victory, kOutcomeEmblem);
  landEmblem(whileOpen_, ui->part("emblem"), *ui->clip("light"), light, lost ? 0.7f : 1.1f);
  springIn(whileOpen_, ui->part("outcome"), 1.4, 0.3, 0.25);
  Global::sounds->play(won ? "SFX_JINGLE1" : "SFX_AMBOS", SoundManager::MID_VOLUME);
  mainButton("btn_exit", [this] { exit(); });
}

void UIPVPBattleLog::fillTable(const std::string& table, const std::vector<PVPFightLogDataItem>& items) {
  const auto rows = make<Container>();
  float y = 0;
  for (size_t place = 1; const PVPFightLogDataItem& item : items) {
    const auto row = rows->add(Global::models->getClip("UI_BATTLE_LISTITEM"));
    row->y = y;
    y += row->part("ground")->height();
    row->text("place")->setText(std::to_string(place));
    row->text("playername")->setText(item.name);
    row->text("kills")->setText(item.kills);
    row->text("bonus")->setText(item.timeBonus);
    row->text("total")->setText(item.lp);
    row->part("own")->visible = item.name == Global::basePlayer->getName();
    Tweens::fromTo(whileOpen_, row, {{"alpha", 0}}, {{"alpha", 1}}, 0.3, nullptr,
                   kRowPause * double(place++));
  }
  const DisplayObjectPtr view = ui->part(table + "/view");
  ui->get<Container>(table + "/container")
      ->add(make<KineticScrollArea>(
          rows, Rect{0, 0, view->width(), view->height()},
          KineticScrollArea::Options{
              .horizontal = false, .scrollBars = y > view->height(), .centring = false}))
      ->setBeyond(0);
}

void UIPVPBattleLog::exit() {
  delay_.reset();
  // Whoever reads on after the arena has closed may have joined friends for something else.
  const SectorPtr here = Global::getSector()->getCurrent();
  FightGroupController& groups = *Global::getGroupController();
  if (groups.hasGroup() && here && here->isPVPMatchSector()) groups.leaveCurrent();
  hide();
}

}  // namespace quennary
