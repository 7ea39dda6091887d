// What the real client costs, which runs in this process against a server of its own.
//
//   bench-crowd fight SHIPS FIRING [SHOT.png]
//
// So many pilots circle on the screen, and some fire once a second.
//
//   bench-crowd enter PILOTS
//
// The player leaves the station into a sector that holds so many.
//
//   bench-crowd moments [windows]
//
// The game starts, leaves the station and enters it again, and opens every window in both places if asked to.
//
// Times are the main thread's processor time for a frame, so other programs disturb them little. Run the
// release build with GALLIUM_NOOP=1, which leaves out the software driver's drawing, from the project's root
// after tools/content.
#include <fmt/format.h>
#include <time.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <numeric>
#include <thread>

#include "app/program.h"
#include "base/json.h"
#include "display/engine.h"
#include "display/picture_file.h"
#include "game/assets/storage/local_cache.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/features.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/space/ships/player.h"
#include "game/space/world/game_world.h"
#include "game/windows/ui_window.h"
#include "platform/files.h"
#include "tests/display/allocations.h"
#include "tests/server/test_server.h"

using namespace quennary;

namespace {

// Sixty frames a second with a move every 12 frames makes five moves a second for each ship.
constexpr int kFirstId = 500000, kFrameRate = 60, kFramesPerMove = 12;
// A ship with speed 120 on a circle of radius 60 turns by two radians a second, so a round takes
// about 3.1 seconds.
constexpr double kCircle = 60, kShipSpeed = 120;
constexpr const char* kShipTypes[] = {"A_Starter", "A_Fighter", "A_Tank", "A_Support",
                                      "B_Starter", "B_Fighter", "B_Tank", "B_Support"};

// Processor time of the calling thread. Sleep and the work of other threads don't count, so a
// difference of two calls tells what this thread did between them.
double threadMilliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
}

// What one call of Game::step() cost. The wait for the next frame isn't part of the time.
struct Frame {
  double milliseconds;
  size_t allocations, draws;
};

/// The game, logged in with a player who is described by `record`.
class Game {
 public:
  Game(server::TestServer& server, const std::string& record)
      : engine({.title = "bench", .width = 1280, .height = 720, .headless = true}),
        program_(engine, nullptr, server.folder() + "/data/settings.json") {
    // The server's answer to the command is the password. It has to lie in the cache before the
    // first step, as nothing later hands it to the client.
    const Value password = server.control("prepare Bench rich " + record);
    Global::cache->storeServerValue(
        "accountdata",
        Value::object({{"gamenick", "Bench"}, {"password_web", password}, {"provider", "dravix"}}));
    engine.setFrameTime(1.0 / kFrameRate);
  }

  /// One frame, which begins with whatever `first` does. It takes at least its time, as on a screen.
  template <class First>
  Frame step(First&& first) {
    // The deadline is set before the work, so the sleep covers just the rest: after 5 ms of work
    // it lasts about 11.7 ms. A frame that takes longer doesn't sleep, and the next one starts
    // with a deadline of its own instead of catching up.
    const auto next = std::chrono::steady_clock::now() + std::chrono::microseconds(1000000 / kFrameRate);
    const double began = threadMilliseconds();
    // `first` runs inside both measurements, so the cost of a message or of opening a window falls
    // on the frame that it begins.
    const size_t allocations = allocationsIn([&] {
      first();
      engine.step();
    });
    // Values in braces are worked out from left to right, so the clock is read before the renderer
    // is asked for its counts.
    const Frame frame{threadMilliseconds() - began, allocations, engine.renderer.lastCounts().draws};
    std::this_thread::sleep_until(next);
    return frame;
  }

  // The condition is asked before each frame, so one that holds already adds no frame. It is
  // called once a round, which the countdown in run() relies on.
  template <class Condition>
  std::vector<Frame> runUntil(Condition&& reached, std::vector<Frame> frames = {}) {
    while (!reached()) {
      frames.push_back(step([] {}));
      // Frames handed in count too. The limit of 3600 is at least a minute, as no frame is shorter
      // than 1/60 s.
      if (frames.size() > 60 * kFrameRate) throw std::runtime_error("the game doesn't get that far");
    }
    return frames;
  }

  /// Its frames come after earlier ones.
  std::vector<Frame> run(int seconds, std::vector<Frame> frames = {}) {
    // For two seconds `left` starts at 120. The comparison sees 120, 119 and so on, and ends the
    // loop at 0, after 120 frames.
    return runUntil([left = seconds * kFrameRate]() mutable { return left-- == 0; }, std::move(frames));
  }

  // Declared before program_, which gets a reference to it: members are built in this order and
  // destroyed in the reverse one.
  Engine engine;

 private:
  Program program_;
};

// Needs a world, so call it after the player has reached space or while leaving the station for
// it.
size_t pilotsAround() { return Global::world->entities.getEntitylistByKind(EntityKind::netPlayer).size(); }

/// The messages of a fight, made here so that every run sees the same and all ships are on the screen.
class Fight {
 public:
  // The middle is the player's position at this moment, so the player must exist, and the circles
  // stay where they are if the player moves later.
  Fight(int ships, int firing) : ships_(ships), firing_(firing), middle_(Global::getPlayer()->position) {}

  Value arrival() const {
    Value all = Value::list();
    for (int i = 0; i < ships_; ++i) {
      // Frame 0 is also where messagesOf() starts, so the first move doesn't make a ship jump.
      const Vector2D place = placeOf(i, 0);
      all.push(Value::object({{"server_uid", kFirstId + i},
                              {"id", kFirstId + i},
                              {"nick", fmt::format("Pilot {}", i)},
                              {"type", kShipTypes[size_t(i) / 2 % std::size(kShipTypes)]},
                              {"size", 1},
                              {"faction", 1 + i % 2},
                              {"alliance_name", i % 3 ? "" : "North Gate"},
                              {"dp_level", 1 + i % 30},
                              {"shield", kShield},
                              {"maxshield", kShield},
                              {"speed", kShipSpeed},
                              {"ready", 1},
                              {"posx", place.x},
                              {"posy", place.y}}));
    }
    return Value::object({{"ships", all}});
  }

  // Depends on nothing but the frame's number and what the constructor got, which is what makes
  // runs comparable.
  std::vector<std::pair<std::string_view, Value>> messagesOf(int frame) const {
    std::vector<std::pair<std::string_view, Value>> messages;
    if (ships_ > 0 && frame % kFramesPerMove == 0) {
      Value moves = Value::object();
      for (int i = 0; i < ships_; ++i) {
        // All ships share one flat object with six values each under running numbers from 2: ship
        // 0 takes "2" to "7", ship 1 takes "8" to "13". The size is read before the value goes in,
        // so it gives the next free number.
        const Vector2D place = placeOf(i, frame);
        for (const double value : {double(kFirstId + i), place.x, place.y, 0.0, 0.0, 0.0})
          moves.set(std::to_string(moves.size() + 2), value);
      }
      messages.emplace_back("onMoveShip", moves);
    }
    // Spreads the shots over the second: ship i fires in frames where frame % 60 equals i % 60. Of
    // 100 ships, 0 and 60 fire in frame 0, and ship 40 fires alone in frame 40.
    for (int i = frame % kFrameRate; i < firing_; i += kFrameRate) {
      const Value hit = Value::object({{"effectId", i % 4 ? 402 : 501}, {"shield", kShield - 1 - frame}});
      // The target is seven ships further on, and the last ones wrap around: of 300 ships, 295
      // hits 2. Seven is odd, so with an even number of ships the two belong to different
      // factions. The remainder needs ships_ above zero, which holds because fight() allows no
      // more shooters than ships.
      messages.emplace_back("onDoAction",
                            Value::object({{"action_id", 1},
                                           {"targeter", kFirstId + i},
                                           {"target", kFirstId + (i + 7) % ships_},
                                           {"targeter_values", Value::object({{"weapon_type", 1}})},
                                           {"target_values", hit}}));
    }
    return messages;
  }

 private:
  // A hit names a shield one lower with each frame. In the last of the 600 frames of a fight that
  // is 2000 - 1 - 599 = 1400, so no ship gets to zero.
  static constexpr int kShield = 2000;

  Vector2D placeOf(int ship, int frame) const {
    // The fractional parts scatter the centres evenly without random numbers, from -650 to 650
    // across and from -350 to 350 down. Ship 1 gets 0.7549 * 1300 - 650, about 331, and 0.5698 *
    // 700 - 350, about 49.
    const Vector2D home{std::fmod(ship * 0.7549, 1) * 1300 - 650, std::fmod(ship * 0.5698, 1) * 700 - 350};
    // The angle grows by 120 / 60 / 60, a thirtieth of a radian each frame, so 0.4 between two
    // moves. Adding the ship's number keeps the ships from circling in step.
    return middle_ + home +
           Vector2D::rotToHeading(ship + frame * kShipSpeed / kCircle / kFrameRate) * kCircle;
  }

  const int ships_, firing_;
  const Vector2D middle_;
};

// Rising order, so that back() is the largest and the element at half the size the median.
template <class Member>
auto sortedBy(const std::vector<Frame>& frames, Member Frame::*member) {
  std::vector<Member> values;
  for (const Frame& frame : frames) values.push_back(frame.*member);
  std::ranges::sort(values);
  return values;
}

// Needs at least one frame, for the mean, the medians and back(). With an even count the median is
// the upper of the two in the middle.
void report(const std::string& what, const std::vector<Frame>& frames) {
  const auto times = sortedBy(frames, &Frame::milliseconds);
  const auto allocations = sortedBy(frames, &Frame::allocations), draws = sortedBy(frames, &Frame::draws);
  const size_t count = frames.size();
  fmt::print(
      "{}: {} frames; ms mean {:.2f}, longest {:.2f}, over 16: {}; draws median {}, most {}; "
      "allocations median {}, frames with none {}\n",
      what, count, std::reduce(times.begin(), times.end()) / double(count), times.back(),
      std::ranges::count_if(times, [](double time) { return time > 16; }), draws[count / 2], draws.back(),
      allocations[count / 2], std::ranges::count(allocations, 0u));
}

void fight(server::TestServer& server, int ships, int firing, const char* screenshot) {
  Game game(server, R"({"docked":0,"room":"1_1_3_3"})");
  game.runUntil([] { return Global::getPlayer() && Global::getPlayer()->isReady(); });
  // Limited to the ships there are, so that each shooter has arrived and none fires when there are
  // no ships.
  const Fight fight(ships, std::min(ships, firing));
  // Messages go straight to the client's handler, so the fight doesn't depend on when the server
  // would send them.
  auto& hear = Global::server->getSFS().extensionResponse;
  hear("onAddOtherShips", fight.arrival());
  game.runUntil([ships] { return pilotsAround() >= size_t(ships); });

  // The first 300 frames get the same kind of messages but aren't recorded. The report covers the
  // 300 after them.
  constexpr int kWarmUp = 5 * kFrameRate, kMeasured = 5 * kFrameRate;
  std::vector<Frame> frames;
  for (int frame = 0; frame < kWarmUp + kMeasured; ++frame) {
    // Made outside step(), so that building the messages counts neither as time nor as allocations
    // of the client.
    const auto messages = fight.messagesOf(frame);
    const Frame cost = game.step([&] {
      for (const auto& [name, message] : messages) hear(name, message);
    });
    if (frame >= kWarmUp) frames.push_back(cost);
  }
  report(fmt::format("fight ships={} firing={}", ships, firing), frames);
  if (!screenshot) return;
  // Drawn and encoded after the report, so the picture costs nothing in the figures.
  game.engine.draw();
  std::ofstream(screenshot, std::ios::binary) << encodePng(game.engine.renderer.read());
}

/// Opens all windows of a place and names those that hold up a frame most.
void openAll(Game& game, Sample::Where place) {
  // Each window stays for 20 frames, and 10 more pass after it closes.
  constexpr int kOpen = kFrameRate / 3, kClosed = kFrameRate / 6;
  std::vector<std::pair<double, std::string>> longest;
  std::vector<Frame> all;
  for (const Sample& sample : Global::features->rows<Sample>()) {
    if (sample.where != place) continue;
    // The first frame contains the opening itself.
    std::vector<Frame> frames{game.step(sample.open)};
    while (frames.size() < kOpen) frames.push_back(game.step([] {}));
    longest.emplace_back(sortedBy(frames, &Frame::milliseconds).back(), sample.name);
    all.insert(all.end(), frames.begin(), frames.end());
    // Closing and the frames after it are left out of the figures and keep one window's end from
    // falling on the next one.
    for (const auto& window : UIWindow::openWindows()) window->close();
    for (int i = 0; i < kClosed; ++i) game.step([] {});
  }
  report(place == Sample::Where::station ? "windows in the station" : "windows in space", all);
  std::ranges::sort(longest, std::greater<>());
  for (size_t i = 0; i < std::min<size_t>(longest.size(), 12); ++i)
    fmt::print("  {:6.2f} {}\n", longest[i].first, longest[i].second);
}

void moments(server::TestServer& server, bool windows) {
  const auto docked = [] {
    return Global::gamestate && Global::gamestate->isInState(GAMESTATE_STATION) &&
           Global::gamestate->isStateReady();
  };
  // No check for a missing gamestate as in `docked`: this is first asked once the station has been
  // reached.
  const auto flying = [] { return Global::world->isRunning() && Global::gamestate->isStateReady(); };
  Game game(server, R"({"docked":1})");
  // What comes late belongs to it too.
  report("from the start into the station", game.run(2, game.runUntil(docked)));
  if (windows) openAll(game, Sample::Where::station);
  Global::requests->leaveStation();
  report("leaving the station", game.run(2, game.runUntil(flying)));
  if (windows) openAll(game, Sample::Where::space);
  Global::requests->enterStation();
  report("entering the station", game.run(2, game.runUntil(docked)));
}

void enter(server::TestServer& server, int pilots) {
  Game game(server, R"({"docked":1})");
  game.runUntil([] { return Global::gamestate && Global::gamestate->isInState(GAMESTATE_STATION); });
  // These three seconds are thrown away, so that late loading in the station doesn't count as
  // leaving it.
  game.run(3);
  // The crowd is in the sector before the player sets out. The first report then ends when the
  // world runs, and the second covers the frames until all pilots are there.
  server.control(fmt::format("pilot Crowd 1_1_3_3 1 {}", pilots));
  Global::requests->leaveStation();
  report("leaving the station", game.runUntil([] { return Global::world->isRunning(); }));
  report(fmt::format("enter pilots={}", pilots),
         game.runUntil([pilots] { return pilotsAround() >= size_t(pilots); }));
}

}  // namespace

int main(int count, char** words) {
  const std::string_view mode = count > 1 ? words[1] : "fight";
  // Gives the usual number if the word is missing. A word that doesn't start with a number counts
  // as 0.
  const auto number = [&](int index, int usual) { return count > index ? std::atoi(words[index]) : usual; };
  server::TestServer server;
  std::filesystem::remove_all(server.folder() + "/content");
  // Making a link fails where something exists already, hence the removal before. The path is
  // absolute because a relative one would be looked up from the link's own folder.
  std::filesystem::create_directory_symlink(std::filesystem::absolute("build/content"),
                                            server.folder() + "/content");
  keepFilesUnder(server.folder() + "/files");
  // At least one pilot: with none the wait in enter() would be over at once and leave report()
  // without frames.
  if (mode == "enter")
    enter(server, std::max(1, number(2, 1000)));
  else if (mode == "moments")
    moments(server, count > 2);
  else
    fight(server, number(2, 300), number(3, 100), count > 4 ? words[4] : nullptr);
}
