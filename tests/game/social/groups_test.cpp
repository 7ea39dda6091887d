#include "game/social/groups/fight_group_controller.h"
#include "tests/game/live_player.h"

namespace quennary {
namespace {

class Groups : public LivePlayer {
 protected:
  Groups() { Global::gamestate = &states; }
  ~Groups() override { Global::gamestate = nullptr; }

  SeenStates seen;
  GameStartup states{clock, dispatcher, seen};
};

TEST_F(Groups, TellAChangedSizeOnceForAllCallsOfAGroup) {
  ASSERT_TRUE(logIn());
  FightGroupController groups(*player);
  std::vector<int> told;
  dispatcher.addEventListener(scope, FightGroupEvent::GROUP_UPDATE, [&](const FightGroupEvent& event) {
    told.push_back(event.group->getMaxMemberCount());
  });
  tell("onHelpRequests", R"({"requests":[{"fightgroup":{"name":"a"}},{"fightgroup":{"name":"a"}}]})");
  tell("onFightgroupMinPlayersChanged", R"({"fightgroup_name":"a","min_players":5})");
  ASSERT_TRUE(until([&] { return !told.empty(); }));
  EXPECT_EQ(told, std::vector{5});
  for (const GroupHelpRequest& call : groups.getHelpRequests())
    EXPECT_EQ(call.getGroupData()["min_players"].number(), 5);
}

}  // namespace
}  // namespace quennary
