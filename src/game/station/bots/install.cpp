/*
 * Registers the bay of the mining bots and the choice of a bot as station screens, with a sample
 * of each and a console command that changes the bay's row.
 */
#include "display/console.h"
#include "game/core/features.h"
#include "game/station/bots/bots_screen.h"
#include "game/station/bots/select_screen.h"
#include "game/station/frame/station_ui.h"

namespace quennary {
namespace {

Console::Result changeBotRow(const Console::Words& words) {
  // Without a station, or with another screen open, bay ends up null and the command answers with
  // its usage text.
  const StationUI* const station = StationUI::current();
  auto* const bay = station ? dynamic_cast<MainMiningBotsUI*>(station->getCurrentScreen()) : nullptr;
  if (!bay || words.empty()) return {"it needs add or remove, and the mining bots on the screen", false};
  // A first word other than "add" drops the last card.
  bay->changeRow(words[0] == "add");
  return {};
}

}  // namespace

void installMiningBots(Features& features) {
  features.add(stationScreen<MainMiningBotsUI>(ScreenId::MINING_BOTS));
  features.add(stationScreen<SelectMiningBotsUI>(ScreenId::MINING_BOTS_SELECT));
  features.add(
      ConsoleCommands{[](Console& console) { console.addQuick("bot-cards add|remove", changeBotRow); }});
  features.add(stationSample("bots.slots", ScreenId::MINING_BOTS));
  features.add(stationSample("bots.select", ScreenId::MINING_BOTS_SELECT));
}

}  // namespace quennary
