#include "server/station/frame/processes.h"

#include <algorithm>
#include <cmath>

#include "base/failure.h"
#include "rules/speed_ups.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/players/wallet.h"

namespace quennary::server {
namespace {

constexpr char kEnded[] = "ended";  // marks a process that waits to be collected

std::vector<const ProcessKind*>& kinds() {
  static std::vector<const ProcessKind*> all;
  return all;
}

/// The information tells the outcome, and nothing may reach the client before it.
void catchUp(Game& game, Player& player, Value&) {
  auto deliver = std::exchange(player.deliver, nullptr);
  ProcessKind::endDue(game, player);
  player.deliver = std::move(deliver);
}

void tick(Game& game, int64_t) {
  for (Player* player : std::vector(game.players.present())) ProcessKind::endDue(game, *player);
}

}  // namespace

int64_t turboPriceFor(int64_t milliseconds) {
  return std::max<int64_t>(std::llround(std::pow(double(std::max<int64_t>(milliseconds, 0)) / 60'000, 0.62)),
                           2);
}

ProcessKind::ProcessKind(const Rules& rules) : rules_(rules) { kinds().push_back(this); }

const std::vector<Value>& ProcessKind::all(const Player& player) const { return player[rules_.list].items(); }

Value ProcessKind::start(Game& game, Player& player, Value fields, int64_t milliseconds, int64_t from) const {
  if (from == 0) from = game.now();
  fields.set("id", game.players.newId());
  fields.set("start_time", from);
  fields.set("end_time", from + milliseconds);
  fields.set("speedup_times", 0);
  if (!fields.has("turbo_price")) fields.set("turbo_price", turboPriceFor(milliseconds));
  player.entry(rules_.list).push(fields);
  return fields;
}

Value ProcessKind::find(const Player& player, std::string_view key, const Value& wanted) const {
  for (const Value& process : all(player))
    if (process[key] == wanted) return process;
  return {};
}

bool ProcessKind::isDue(const Value& process, int64_t now) const {
  return process["end_time"].integer() <= now && !(rules_.halted && rules_.halted(process));
}

Value ProcessKind::speedUp(Game& game, Player& player, Value process) const {
  const int64_t now = game.now(), planned = process["end_time"].integer();
  const int64_t price = process["turbo_price"].integer();
  if (planned <= now || price <= 0 || (rules_.halted && rules_.halted(process))) return {};
  if (!takeSolar(player, price)) return {};
  const int times = process["speedup_times"].number() + 1;
  const int64_t end = endAfterSpeedUp(times, now, planned);
  process.set("speedup_times", times);
  process.set("end_time", end);
  return Value::object({{"process_id", process["id"]}, {"end_time", end}, {"turbo_times", times}});
}

bool ProcessKind::collect(Game& game, Player& player, const Value& process) const {
  const Value wanted = process;
  endDue(game, player);
  const bool listed = std::ranges::any_of(all(player), [&](const Value& one) { return one.same(wanted); });
  if (!listed || !wanted[kEnded].flag()) return false;
  cancel(player, wanted);
  return true;
}

void ProcessKind::prolong(Value process, int64_t end) const {
  process.set("end_time", end);
  process.erase(kEnded);
}

void ProcessKind::cancel(Player& player, const Value& process) const {
  const std::vector<Value>& list = all(player);
  const auto found = std::ranges::find_if(list, [&](const Value& one) { return one.same(process); });
  if (found != list.end()) player.entry(rules_.list).eraseAt(size_t(found - list.begin()));
}

void ProcessKind::endDue(Game& game, Player& player) {
  const int64_t now = game.now();
  // One at a time, since an end may start or cancel others.
  for (;;) {
    const ProcessKind* kind = nullptr;
    Value first;
    for (const ProcessKind* candidate : kinds())
      for (const Value& process : candidate->all(player)) {
        if (process[kEnded].flag() || !candidate->isDue(process, now)) continue;
        if (kind && first["end_time"].integer() <= process["end_time"].integer()) continue;
        kind = candidate;
        first = process;
      }
    if (!kind) return;
    first.set(kEnded, true);
    if (!kind->rules_.collected) kind->cancel(player, first);
    if (kind->rules_.ended) guarded(kind->rules_.list, [&] { kind->rules_.ended(game, player, first); });
  }
}

const Feature processes{.name = "processes", .inform = catchUp, .tick = tick};

}  // namespace quennary::server
