#include "server/services/services.h"

#include <deque>
#include <map>
#include <stdexcept>

#include "base/json.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/web/web.h"

namespace quennary::server {
namespace {

constexpr size_t kMostKept = 500, kLongestEvent = 8000;

struct Sinks {
  /// As texts, which take less memory than values.
  std::map<std::string, std::deque<std::string>> events{{"collector", {}}, {"events", {}}, {"hits", {}}};
};

void serveSink(Web& web, Game& game, const char* path, const char* sink, Value (*read)(const WebRequest&)) {
  web.serve(path, [&game, sink, read](const WebRequest& request, const Web::Answer& answer) {
    const Value event = request.body.size() + request.query.size() <= kLongestEvent ? read(request) : Value();
    if (!event.isObject()) return answer({400, "text/plain", "", ""});
    std::deque<std::string>& events = game.part<Sinks>().events[sink];
    if (events.size() == kMostKept) events.pop_front();
    events.push_back(writeJson(event));
    answer({.body = "{}"});
  });
}

Value readCollected(const WebRequest& request) { return parseJson(request.body).value_or(Value()); }

Value readEvent(const WebRequest& request) {
  return parseJson(readForm(request.body)["event"]).value_or(Value());
}

Value readHit(const WebRequest& request) {
  Value hit;
  for (const auto& [key, value] : readForm(request.query))
    if (key != "tid") hit.set(key, value);
  return hit;
}

const std::deque<std::string>& sinkOf(CommandCall& call) {
  const auto& all = call.game.part<Sinks>().events;
  const auto found = all.find(call.word(1).text());
  if (found == all.end()) throw std::runtime_error("the sinks are collector, events and hits");
  return found->second;
}

Value listReports(CommandCall& call) {
  Value reports = Value::list();
  for (const std::string& event : sinkOf(call)) reports.push(parseJson(event).value_or(Value()));
  return reports;
}

Value checkReports(CommandCall& call) {
  size_t next = 2;
  for (const std::string& event : sinkOf(call))
    if (next < call.words.size() && event.find(call.word(next).text()) != event.npos) ++next;
  if (next < call.words.size()) throw std::runtime_error("no later event holds " + call.word(next).text());
  return {};
}

constexpr Command kCommands[] = {
    {"reports", listReports, "collector|events|hits", "the usage reports that this sink has got"},
    {"reported", checkReports, "SINK WORD...", "fails unless events with these words came in this order"}};

}  // namespace

void openSinks(Web& web, Game& game) {
  serveSink(web, game, "/collect/api/", "collector", readCollected);
  serveSink(web, game, "/httpapi", "events", readEvent);
  serveSink(web, game, "/collect", "hits", readHit);
}

const Feature services{.name = "services", .commands = kCommands};

}  // namespace quennary::server
