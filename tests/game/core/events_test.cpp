#include "game/core/events.h"

#include <gtest/gtest.h>

#include <optional>

namespace quennary {
namespace {

TEST(Dispatcher, BringsEachEventToThoseWhoAskedForIt) {
  Dispatcher dispatcher;
  Scope scope;
  int cargo = 0, process = 0, outpost = 0;
  dispatcher.addEventListener(scope, CargoEvent::UPDATE, [&] { ++cargo; });
  dispatcher.addEventListener(scope, TransferEvent::COMPLETE, [&](const TransferEvent& event) {
    process = event.processId;
    outpost = event.outpostId;
  });
  // Another family has a notice of the same name.
  struct OtherEvent {};
  dispatcher.dispatch(Notice<OtherEvent>{TransferEvent::COMPLETE.name});
  dispatcher.dispatch(CargoEvent::UPDATE);
  EXPECT_EQ(process, 0);
  dispatcher.dispatch(TransferEvent::COMPLETE, {.processId = 5});
  EXPECT_EQ(process, 5);
  EXPECT_EQ(outpost, -1);
  EXPECT_EQ(cargo, 1);
}

TEST(Dispatcher, FillsEventsWithPresentValuesWhileTheirOwnerLives) {
  Dispatcher dispatcher;
  Scope scope;
  std::optional<Scope> player(std::in_place);
  int64_t solar = 100, shown = -1;
  dispatcher.provide<PlayerUpdateEvent>(*player, [&] { return PlayerUpdateEvent{.solar = solar}; });
  dispatcher.addEventListener(scope, PlayerUpdateEvent::SOLAR_UPDATE,
                              [&](const PlayerUpdateEvent& event) { shown = event.solar; });
  EXPECT_EQ(dispatcher.request<PlayerUpdateEvent>().solar, 100);
  EXPECT_EQ(shown, -1);
  solar = 70;
  dispatcher.dispatch(PlayerUpdateEvent::SOLAR_UPDATE);
  EXPECT_EQ(shown, 70);
  player.reset();
  EXPECT_EQ(dispatcher.request<PlayerUpdateEvent>().solar, 0);
}

}  // namespace
}  // namespace quennary
