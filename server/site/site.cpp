#include "server/site/site.h"

#include <fmt/format.h>

#include <filesystem>
#include <unordered_map>

#include "base/json.h"
#include "base/log.h"
#include "server/news/feedback.h"

namespace quennary::server {
namespace {

constexpr size_t kLongestReport = 2000;

std::string optionsFile(const Game& game, const std::string& folder) {
  std::string options = game.rules.file("client.cfg");
  // A later line wins.
  const std::string own = folder + "/client.cfg";
  if (std::filesystem::exists(own)) options += "\n" + readFile(own);
  return options;
}

/// The entry after the one this player saw last.
Value nextNews(const Game& game, const Value& asked, std::unordered_map<int64_t, size_t>& seen) {
  const int64_t who = asked["userid"].integer();
  const auto& news = game.rules["news"].rows().items();
  if (seen.size() > 10'000) seen.clear();
  size_t& next = seen[who];
  if (news.empty()) return Value::object({{"ERROR", "no news"}});
  // A request doesn't tell a first page from a later one, so an end of the list would leave the window shut.
  const Value& entry = news[next++ % news.size()];
  const std::string language = asked["language"].text("en");
  const auto in = [&](const char* key) {
    const Value& texts = entry[key];
    return texts.has(language) ? texts[language] : texts["en"];
  };
  Value told = Value::object({{"title", in("title")}, {"text", in("text")}});
  if (entry.has("link")) told.set("link", entry["link"]);
  return told;
}

Value exchanged(const Game& game, const Value& asked) {
  const double rate = game.rules["exchange"][asked["currency"].view()]["rate"].real(0);
  return Value::object({{"price", fmt::format("{:.2f}", asked["price"].real(0) * rate)},
                        {"currency", "USD"},
                        {"exchangerate", rate}});
}

/// Writes a client's report to the log; it is not stored otherwise.
void report(const WebRequest& request, const char* about, std::initializer_list<const char*> fields) {
  const auto form = readForm(request.body.substr(0, kLongestReport));
  std::string line;
  for (const char* field : fields)
    if (const auto found = form.find(field); found != form.end())
      line += fmt::format("{}{}: {}", line.empty() ? "" : ", ", field, found->second);
  logInfo(about, "{}", line);
}

}  // namespace

void openSite(Web& web, Game& game, const Folders& folders) {
  web.serve("/dev/master/core/service_live/public/client.cfg",
            [&game, folder = folders.data](const WebRequest&, const Web::Answer& answer) {
              answer({200, "text/plain; charset=utf-8", optionsFile(game, folder), ""});
            });
  const auto seen = std::make_shared<std::unordered_map<int64_t, size_t>>();
  web.serve("/whatsup/", [&game, seen](const WebRequest& request, const Web::Answer& answer) {
    answer({.body = writeJson(nextNews(game, parseJson(request.body).value_or(Value()), *seen))});
  });
  web.serve("/exchange2usd/", [&game](const WebRequest& request, const Web::Answer& answer) {
    answer({.body = writeJson(exchanged(game, parseJson(request.body).value_or(Value())))});
  });
  web.serve("/game/service/errorlog.php", [&game](const WebRequest& request, const Web::Answer& answer) {
    if (!game.admitAddress(limits::kReports, request.place)) return answer({.status = 503, .body = "{}"});
    report(request, "client", {"username", "error", "appversion", "stacktrace", "logType"});
    answer({.body = "{}"});
  });
  web.serve("/game/service/feedback.php", [&game](const WebRequest& request, const Web::Answer& answer) {
    if (!game.admitAddress(limits::kReports, request.place)) return answer({.status = 503, .body = "{}"});
    answer({.status = keepFeedback(game, request.body) ? 200 : 507, .body = "{}"});
  });
}

}  // namespace quennary::server
