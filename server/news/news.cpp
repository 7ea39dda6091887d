/*
 * Hooks news into the game as a feature: unseen patch news for a player, a message to players when
 * the day changes, and the command that lists feedback.
 */
#include <algorithm>

#include "server/game/calendar.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/news/feedback.h"

namespace quennary::server {
namespace {

// Day 0 means that no day has been noted yet.
struct Today {
  int64_t day = 0;
};

/// Hands out the patch news that are newer than the player's last login. A new pilot has missed nothing.
void informOfNews(Game& game, Player& player, Value& information) {
  int64_t newest = 0;
  Value unseen = Value::object();
  for (const Value& message : game.rules["patch_news"].rows().items()) {
    const int64_t number = message["seq_no"].integer();
    newest = std::max(newest, number);
    // Without a stored number, each message is compared with its own, which is never greater, so
    // nothing counts as unseen.
    if (number > player["patch_news_seen"].integer(number)) unseen.set(std::to_string(number), message);
  }
  // Stored for new pilots too, so that later news reach them.
  player.set("patch_news_seen", newest);
  information.set("newspaper", Value::object({{"size", unseen.entries().size()}, {"msg", unseen}}));
}

void tellOfNewDay(Game& game, int64_t now) {
  // The first call only notes the day, so a start of the server isn't announced as a new one.
  const int64_t today = dayOf(now), before = std::exchange(game.part<Today>().day, today);
  if (before == 0 || before == today) return;
  game.players.push({"onDayChangedMessage", Value::object()});
}

constexpr Command kNewsCommands[] = {
    {"feedback", listFeedback, "[WORD]", "the stored feedback; with a word, fails unless some holds it"}};

}  // namespace

const Feature news{.name = "news", .inform = informOfNews, .second = tellOfNewDay, .commands = kNewsCommands};

}  // namespace quennary::server
