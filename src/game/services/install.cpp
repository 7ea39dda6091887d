#include <algorithm>

#include "base/json.h"
#include "display/console.h"
#include "game/core/features.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/analytics/metrics_tracker.h"
#include "game/services/analytics/report_queue.h"
#include "game/services/analytics/simplest_tracker.h"
#include "game/services/billing/test_store.h"
#include "game/services/platform_services.h"
#include "game/services/service_kit.h"

namespace quennary {
namespace {

/// Features report without asking whether anybody listens, so these two exist before anything else runs.
struct Trackers {
  Trackers() {
    Global::tracker = &tracker;
    Global::metrics = &metrics;
  }
  SimplestTracker tracker;
  MetricsTracker metrics;
} trackers;

using Result = Console::Result;
using Words = Console::Words;

void addCommands(Console& console) {
  console.addQuick("buy PACK", [](const Words& words) -> Result {
    if (words.size() != 1 || !Global::basePlayer) return {"the name of a pack, once the game runs", false};
    PlatformServices::get().billing->purchaseItem(words[0]);
    return {};
  });

  console.offer("kits", [] { return ServiceKit::scriptedCalls(); });
  console.addQuick("kit NAME EVENT [KEY VALUE]...", [](const Words& words) -> Result {
    if (words.size() < 2) return {"the names of a kit and of its event", false};
    Value data = Value::object();
    for (size_t i = 2; i + 1 < words.size(); i += 2) {
      // The console keeps double quotes for itself, so JSON is written with single ones.
      std::string text = words[i + 1];
      std::ranges::replace(text, '\'', '"');
      // An answer is a record; all else stays text, as the kits send it.
      data.set(words[i], words[i] == "answer" ? parseJson(text).value_or(text) : Value(text));
    }
    ServiceKit::raise(words[0], words[1], data);
    return {};
  });
}

}  // namespace

void installServices(Features& features) {
  features.add(playerPart<PlatformServices>());
  features.add(ConsoleCommands{addCommands});
  features.add(ConsoleValue{"paying", [] { return Value(Global::gamestate->inExternalDialog); }});
  features.add(ConsoleValue{"owned-purchases", [] { return Value(TestStore::owned().size()); }});
  features.add(ConsoleValue{"unsent-reports", [] {
                              return Value(Reports::collector.size() + Reports::eventApi.size() +
                                           Reports::webAnalytics.size());
                            }});
}

}  // namespace quennary
