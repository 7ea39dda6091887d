/*
 * Appends feedback forms to a file next to the settings, one JSON object on each line, and reads
 * them back by searching the raw lines.
 */
#include "server/news/feedback.h"

#include <filesystem>
#include <fstream>

#include "base/json.h"
#include "server/game/game.h"
#include "server/web/web.h"

namespace quennary::server {
namespace {

constexpr size_t kLongestForm = 30'000, kLargestFeedbackFile = 20'000'000;

std::filesystem::path feedbackFile(const Game& game) {
  return std::filesystem::path(game.settings.path()).replace_filename("feedback.jsonl");
}

}  // namespace

bool keepFeedback(Game& game, std::string_view form) {
  namespace fs = std::filesystem;
  const fs::path path = feedbackFile(game);
  // Checked before writing, so the last form accepted may take the file slightly over the limit.
  if (fs::exists(path) && fs::file_size(path) > kLargestFeedbackFile) return false;
  // Cut before it is parsed, so a longer form loses its end but is still stored.
  auto fields = readForm(form.substr(0, kLongestForm));
  Value entry = Value::object({{"time", game.now()}});
  for (const char* field : {"username", "appversion", "logType", "model", "message"})
    entry.set(field, fields[field]);
  std::ofstream file(path, std::ios::app);
  std::error_code ignored;
  fs::permissions(path, fs::perms::owner_read | fs::perms::owner_write, ignored);
  // The flush makes a full disk show up in the result.
  return bool(file << writeJson(entry) << std::endl);
}

Value listFeedback(CommandCall& call) {
  const std::string wanted = call.word(1).text();
  Value found = Value::list();
  std::ifstream file(feedbackFile(call.game));
  // An empty word is in every line and lists everything. A line that can't be parsed still counts,
  // as an empty value.
  for (std::string line; std::getline(file, line);)
    if (line.find(wanted) != line.npos) found.push(parseJson(line).value_or(Value()));
  if (!wanted.empty() && found.empty()) throw std::runtime_error("no feedback holds " + wanted);
  return found;
}

}  // namespace quennary::server
