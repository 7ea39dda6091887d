/*
 * Plugs the station's frame into the game: installStationFrame hands Features the player parts,
 * the main screen, two console values, a console command and a set of samples. The functions above
 * it are only passed on there, not called, so whatever they need is looked up afresh through
 * StationUI::current() and Global::basePlayer on each run. The two describe functions turn live
 * state into Value trees, navigate drives the shown screen, and the samples put the main screen
 * into states that are otherwise reached by playing.
 */
#include "display/console.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/mastery.h"
#include "game/player/mining_bots.h"
#include "game/player/repairs.h"
#include "game/player/transfers.h"
#include "game/station/frame/active_missions.h"
#include "game/station/frame/docking.h"
#include "game/station/frame/main_screen.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"

namespace quennary {
namespace {

/// "screen" is empty outside the station, "history" has commas between its ids, "stock" is by item type id.
Value describeStation() {
  // Without a station view the result has the one key "screen" and no others, so a reader has to
  // check that before asking for the rest.
  const StationUI* const view = StationUI::current();
  if (!view) return Value::object({{"screen", ""}});
  const StationData& model = view->stationData;
  std::string history;
  // The comma goes before each id but the first: ids a, b and c give "a,b,c", and an empty history
  // gives "".
  for (const Name id : model.screensHistory) history += (history.empty() ? "" : ",") + std::string(id.text());
  Value stock = Value::object();
  // Lists the whole catalogue, so a type that the player has none of appears with 0.
  // describeBelongings leaves such types out.
  Global::basePlayer->getItemTypes().each([&](const Value& type) {
    stock.add(type["id"].text(), model.getInventory().getItem(type["id"].number()).amount);
  });
  const auto& repairs = Global::basePlayer->part<RepairController>();
  // The recharge and restore entries below are looked up by this ship's id, so the last three
  // values describe the same ship.
  const ShipObject ship = model.getActiveShip();
  return Value::object({{"screen", view->getCurrentScreenID().text()},
                        {"history", history},
                        {"stock", stock},
                        {"ships", model.getShips().size()},
                        {"ship", ship.getData()},
                        {"recharge", repairs.getShipRechargeProcess(ship.getId()).getData()},
                        {"restore", repairs.getShipRestoreProcess(ship.getId()).getData()}});
}

// Works for any element type with a getData(). The order is kept, and no processes give an empty
// list, not a missing value.
template <class Kind>
Value recordsIn(const std::vector<Kind>& processes) {
  Value list = Value::list();
  for (const Kind& process : processes) list.push(process.getData());
  return list;
}

/// What the player owns and has under way, in the form in which the server keeps it. In space nothing is
/// known of the ships in the hangar and of the factory.
Value describeBelongings() {
  // Gives an empty Value when there is no player, since everything below is read from one.
  if (!Global::basePlayer) return {};
  const BasePlayer& player = *Global::basePlayer;
  const StationData& station = player.part<StationData>();
  Value stock = Value::object();
  player.getItemTypes().each([&](const Value& type) {
    const int amount = station.getInventory().getItem(type["id"].number()).amount;
    // Types with nothing in stock get no key, so a missing id means 0.
    if (amount != 0) stock.add(type["id"].text(), amount);
  });
  Value all =
      Value::object({{"solar", player.getSolar()},
                     {"credits", player.getCredits()},
                     {"station_inventory", stock},
                     {"upgrade_processes", recordsIn(player.part<MasteryLevelingStatus>().getProcesses())},
                     {"miningbot_processes", recordsIn(player.part<MiningBotStatus>().getSlots())},
                     {"transfer_processes", recordsIn(player.part<MaterialTransfers>().getRunningSlots())}});
  // In space the three keys below are absent instead of empty. That keeps "not known" apart from
  // "has none".
  if (!StationUI::current()) return all;
  Value ships = Value::list();
  for (const ShipObject& ship : station.getShips()) {
    Value slots = Value::object();
    // Keyed by slot number as text. A ship with only its second slot in use gets the single key
    // "2", and one with both free gets an empty object.
    for (const int slot : {1, 2})
      if (ship.isSlotUsed(slot)) slots.set(std::to_string(slot), ship.getSlot(slot).getItemTypeId());
    ships.push(Value::object({{"id", ship.getId()}, {"ammo", ship.getData()["ammo"]}, {"slots", slots}}));
  }
  all.set("ships", ships);
  all.set("refining_processes", recordsIn(station.getRefinementSlots()));
  all.set("production_processes", recordsIn(station.getProductionSlots()));
  return all;
}

/// Lets the screen that is shown move on: "screen ID", "screen ID history ID" or "screen ID clear ID".
Console::Result navigate(const Console::Words& words) {
  // Null both outside the station and when the station shows no screen yet; the check below covers
  // the two cases at once.
  BasicStationScreen* const screen =
      StationUI::current() ? StationUI::current()->getCurrentScreen() : nullptr;
  if (!screen || words.empty()) return {"it needs the id of a screen, and the player in the station", false};
  // The middle word counts only when an id follows it. "screen ID history" without the last id, or
  // an unknown middle word, ends in a plain goTo.
  const std::string_view how = words.size() > 2 ? std::string_view(words[1]) : "";
  if (how == "history")
    screen->goTo(words[0], {words[2]});
  else
    screen->goTo(words[0]);
  // Comes after goTo, and is asked of the screen fetched at the top, not of whichever one goTo has
  // brought up.
  if (how == "clear") screen->clearNavigationToStep(words[2]);
  return {};
}

// Adds one mission per row to the station's mission display, so that the sample shows different
// givers and progress side by side.
void showSampleMissions(ScreenOptions&, StationData&) {
  // "completed" counts finished tasks from the first one on. The last row has 2 of 2 done, the
  // second has 3 tasks with none done.
  constexpr struct {
    int giver, number, tasks, completed;
  } kSamples[] = {{Story::TUTORIAL, 1, 1, 0}, {Story::FACTION_LEADER, 2, 3, 0}, {Story::PIRATE, 1, 2, 2}};
  for (const auto& [giver, number, tasks, completed] : kSamples) {
    Value data = Value::object({{"name", fmt::format("sample{}", giver)}, {"sequence_number", number}});
    for (int task = 0; task < tasks; ++task)
      data.set(fmt::format("task_{}", task),
               Value::object({{"max_value", 1}, {"current_value", int(task < completed)}}));
    // Dereferences the current station view, so this may run only once the sample's screen is up.
    StationUI::current()->missions()->addMission(
        std::make_shared<Mission>(Story(0, Value::object({{"story_giver", giver}})), data));
  }
}

// A null step marks the button for leaving the station; any other goes to the main screen as a
// tutorial event.
Sample arrowSample(std::string name, const char* step) {
  // Keeps the bare pointer, not a copy of the text, so a step has to outlive the sample. The
  // string literals passed below do.
  const auto open = [step] {
    StationUI* const view = StationUI::current();
    if (!view || !view->getCurrentScreen()) return;
    // Clears the mark on the back button before moving, so that the new arrow isn't shown together
    // with it.
    view->unmarkBackBtn();
    view->openFromMain(ScreenId::MAIN);
    // Asks for the current screen again, because openFromMain may have replaced the one checked
    // above.
    if (step) return view->getCurrentScreen()->tutorialEvent({ScreenId::MAIN, step});
    view->markLeaveStationBtn();
  };
  return {std::move(name), open, Sample::Where::station};
}

}  // namespace

void installStationFrame(Features& features) {
  features.add(playerPart<StationData>());
  features.add(playerPart<Docking>());
  features.add(stationScreen<MainScreenUI>(ScreenId::MAIN));
  features.add(ConsoleValue{"station", describeStation});
  features.add(ConsoleValue{"belongings", describeBelongings});
  features.add(ConsoleCommands{
      [](Console& console) { console.addQuick("screen ID [history|clear] [ID]", navigate); }});
  features.add(stationSample("station.main", ScreenId::MAIN));
  // The same screen as the sample before it, with showSampleMissions as the extra step that fills
  // it.
  features.add(stationSample("station.missions", ScreenId::MAIN, showSampleMissions));
  // The step names must match the strings that MainScreenUI::tutorialEvent compares with. It
  // ignores others, and the sample would then show no arrow.
  features.add(arrowSample("station.factory-hint", "markFactoryBtn"));
  features.add(arrowSample("station.hangar-hint", "markHangarBtn"));
  features.add(arrowSample("station.leave-hint", nullptr));
}

}  // namespace quennary
