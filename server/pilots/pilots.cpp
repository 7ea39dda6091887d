#include "server/pilots/pilots.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <list>
#include <stdexcept>

#include "rules/items.h"
#include "server/game/features.h"
#include "server/game/game.h"
#include "server/pilots/autopilot.h"
#include "server/players/wallet.h"

namespace quennary::server {
namespace {

struct Pilots {
  std::list<Autopilot> all;  // a list, because whoever hears of a kill may send more pilots
};

constexpr double kGoldenAngle = 2.39996;  // its multiples spread evenly around a circle
constexpr int kBattleGun = 28;            // "BatEnergy2"
constexpr std::string_view kTaskNames[] = {"roam", "stay", "go", "follow", "fight", "hunt", "mine"};

Autopilot* autopilotOf(Game& game, const Player& pilot) {
  auto& all = game.part<Pilots>().all;
  const auto found = std::ranges::find(all, &pilot, &Autopilot::player);
  return found == all.end() ? nullptr : &*found;
}

/// The rich start record has the starter ship first and then one ship of each size, whose fitting is taken.
void equip(Game& game, Player& pilot, const Value& blueprint) {
  const size_t size =
      blueprint["id"].integer() == item::kStarterShip ? 0 : size_t(blueprint["size"].number());
  Value ship = pilot["ships"].at(size);
  ship.set("blueprint", blueprint["id"]);
  ship.set("active", 1);
  // Its battle ship is a supporter, whose repair beam would hurt no enemy.
  if (size == 2) ship.entry("slots").set("1", kBattleGun);
  pilot.set("ships", Value::list({ship}));
  pilot.set("item_levels", Value::object());
  for (const char* kind : {"xp", "dp"})
    setPoints(game, pilot, kind, pilot[kind].integer() * int64_t(size * size * size + 1) / 28);
}

void tick(Game& game, int64_t now) {
  for (Autopilot& one : game.part<Pilots>().all) one.step(game, now);
}

Value command(CommandCall& call) {
  const Player& pilot = call.player(1);
  const Order* const current = orderOf(call.game, pilot);
  if (!current) throw std::runtime_error("no such pilot");
  if (call.word(2).isNone()) return kTaskNames[current->task];
  const auto name = std::ranges::find(kTaskNames, call.word(2).view());
  if (name == std::end(kTaskNames)) throw std::runtime_error("no such task");
  Order order{.task = Order::Task(name - std::begin(kTaskNames))};
  if (order.task == Order::go) {
    order.x = call.word(3).real();
    order.y = call.word(4).real();
    order.sector = call.game.world.find(call.word(5).view());
  } else if (order.task == Order::follow || order.task == Order::fight) {
    const Player* const other = call.game.players.byNick(call.word(3).text());
    order.target = other ? other->uid : call.word(3).number();
  }
  orderPilot(call.game, pilot, order);
  return {};
}

Value send(CommandCall& call) {
  const std::string nick = call.word(1).text();
  const int64_t count = std::clamp<int64_t>(call.word(4).integer(1), 1, 2000);
  for (int64_t i = 1; i <= count; ++i)
    sendPilot(call.game, count == 1 ? nick : fmt::format("{}{}", nick, i),
              call.word(3).number(1) == 2 ? 2 : 1, call.word(2).text("1_1_3_3"), call.word(5).integer());
  return {};
}

Value dismiss(CommandCall& call) {
  if (!dismissPilot(call.game, call.word(1).text())) throw std::runtime_error("no such pilot");
  return {};
}

constexpr Command kCommands[] = {
    {"dismiss", dismiss, "PILOT", "takes a scripted pilot out of the game"},
    {"order", command, "PILOT [roam|stay|hunt|mine|go X Y [SECTOR]|follow NICK|fight NICK|ID]",
     "tells a scripted pilot what to do, or asks it"},
    {"pilot", send, "NICK [SECTOR] [FACTION] [COUNT] [BLUEPRINT]", "sends scripted pilots"},
};

}  // namespace

Player& sendPilot(Game& game, std::string_view nick, int faction, std::string_view sector, int64_t blueprint,
                  double distance) {
  Sector* const place = game.world.find(sector);
  if (!place) throw std::runtime_error("there is no sector " + std::string(sector));
  if (game.players.byNick(nick) || game.accounts.byNick(nick))
    throw std::runtime_error("the name is taken: " + std::string(nick));
  Player& player = game.players.createTransient(nick, faction);
  game.players.begin(player, "test_player", game.now());
  // Scripts count on what these ships do by themselves.
  player.set("robots", Value::list());
  player.set("rented_items", Value::object());
  if (blueprint != 0) equip(game, player, game.rules["ships"][blueprint]);
  player.deliver = [](const Push&) {};
  game.players.enter(player);
  player.set("docked", 0);
  if (distance > 0) {
    const Value& arrival = place->row["places"]["arrival"];
    const double angle = kGoldenAngle * double(game.part<Pilots>().all.size());
    player.set("position", Value::object({{"room", place->row["name"]},
                                          {"x", arrival.at(0).real() + distance * std::cos(angle)},
                                          {"y", arrival.at(1).real() + distance * std::sin(angle)}}));
  }
  game.world.arrive(player, *place);
  game.world.setReady(player, ReadyState::READY_STATE_NORMAL);
  game.part<Pilots>().all.emplace_back(player);
  return player;
}

bool dismissPilot(Game& game, std::string_view nick) {
  auto& all = game.part<Pilots>().all;
  const auto found =
      std::find_if(all.begin(), all.end(), [&](const Autopilot& one) { return one.player->nick == nick; });
  if (found == all.end()) return false;
  Player& player = *found->player;
  all.erase(found);
  game.leave(player);
  game.players.forget(player);
  return true;
}

bool orderPilot(Game& game, const Player& pilot, Order order) {
  Autopilot* const autopilot = autopilotOf(game, pilot);
  if (autopilot) autopilot->order = order;
  return autopilot;
}

const Order* orderOf(Game& game, const Player& pilot) {
  const Autopilot* const autopilot = autopilotOf(game, pilot);
  return autopilot ? &autopilot->order : nullptr;
}

const Feature pilots{.name = "pilots", .tick = tick, .commands = kCommands};

}  // namespace quennary::server
