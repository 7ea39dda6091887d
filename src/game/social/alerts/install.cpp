/*
 * Registers the alert controller, its reward dialog and a console value, then adds samples that
 * show each alert window or splash on demand. A window sample builds a made-up record, hands it to
 * FactionAlertController::update, opens the window and clears the controller again on closing. A
 * splash sample is built from a kind, and for results a winner, with no record behind it. Times
 * are offsets from the server's clock, so a negative one gives an alert that has already begun.
 */
#include "game/connection/smartfox_manager.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/alerts/alert_splashes.h"
#include "game/social/alerts/alert_windows.h"
#include "game/social/alerts/faction_alert_controller.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/factions.h"

namespace quennary {
namespace {

/// Gives the player an alert as the server would. It starts in `startsIn`
/// milliseconds and runs for half an hour.
void pretendAlert(int kind, double startsIn, int winner = 0) {
  const double start = Global::server->getServerTime() + startsIn;
  Value sectors = Value::list();
  for (const SectorPtr& sector : Global::getSector()->getPVPSectors()) {
    // Counts the sectors taken so far, not those looked at, so a skipped sector leaves no gap. The
    // first three get 4 against 0, 3 against 2 and 2 against 4 pilots.
    const int place = int(sectors.size());
    // Total domination takes every PVP sector; the other kinds stop at three and pass over
    // unclaimed ones.
    if (kind == AlertKind::totalDomination || (place < 3 && !sector->isUnClaimed()))
      sectors.push(Value::object(
          {{"sector_name", sector->getName()}, {"faction_1", 4 - place}, {"faction_2", 2 * place}}));
  }
  FactionAlertController::get().update(
      Value::object({{"type", kind},
                     {"attacking_faction", -2},
                     {"reward", Value::object({{"solar", 5}, {"dp", 60}, {"key", 2}})},
                     {"start_time", start},
                     {"end_time", start + 1'800'000},
                     {"winning_faction", winner},
                     {"sectors", sectors}}));
}

/// The pretended alert ends with its window.
template <class Window>
void showAlertSample(int kind, double startsIn, int winner = 0) {
  pretendAlert(kind, startsIn, winner);
  Window& window = Global::gpuUI->get<Window>();
  // Hooked up before the window opens, so that no close can be missed. Without it the sample would
  // stay the known alert and keep a real new one waiting.
  window.whenClosed([] { FactionAlertController::get().clear(); });
  window.open();
}

// The later tests override the earlier ones, so "won" beats "running", which beats "announced".
// The count of marked sectors shows whether the flags on the map agree with that state.
Value describedAlertState() {
  if (!Global::basePlayer) return {};
  const FactionAlertController& alert = FactionAlertController::get();
  const char* state = alert.hasAlert() ? "announced" : "none";
  if (alert.isRunning()) state = "running";
  if (alert.isWon()) state = "won";
  int marked = 0;
  for (const SectorPtr& sector : Global::getSector()->getSectorList()) marked += sector->hasAlert ? 1 : 0;
  return Value::object({{"state", state}, {"type", alert.getType()}, {"marked", marked}});
}

}  // namespace

void installAlerts(Features& features) {
  features.add(playerPart<FactionAlertController>());
  features.add(dialog<UIFactionAlertCollect>());
  features.add(ConsoleValue{"alert", describedAlertState});
  features.add(
      Sample{"alerts.next", [] { showAlertSample<UINextFactionAlert>(AlertKind::sectors, 540'000); }});
  // Five minutes into the half hour, so 25 minutes are left.
  for (const auto& [name, kind] : {std::pair{"alerts.sectors", AlertKind::sectors},
                                   std::pair{"alerts.domination", AlertKind::totalDomination},
                                   std::pair{"alerts.fleet", AlertKind::battleFleet}})
    features.add(Sample{name, [kind] { showAlertSample<UIFactionAlert>(kind, -300'000); }});
  // Started 2,000 seconds ago and lasting 1,800, the alert ended 200 seconds ago. The player's own
  // faction is the winner.
  features.add(Sample{"alerts.reward", [] {
                        showAlertSample<UIFactionAlertCollect>(AlertKind::sectors, -2'000'000,
                                                               Global::basePlayer->getFactionId());
                      }});
  features.add(Sample{"alerts.begin", [] { make<UINewFactionAlert>(AlertKind::sectors)->announce(); }});
  // Takes a function instead of a number, because the player's faction is read only when the
  // sample runs, not at installation.
  const auto result = [&](const char* name, std::function<int(int own)> winner) {
    features.add(Sample{name, [winner] {
                          const int own = Global::basePlayer->getFactionId();
                          make<UIFactionAlertResult>(AlertKind::sectors, winner(own))->announce();
                        }});
  };
  result("alerts.result", [](int own) { return own; });
  result("alerts.defeat", [](int own) { return faction::enemyOf(own); });
  result("alerts.draw", [](int) { return 0; });
}

}  // namespace quennary
