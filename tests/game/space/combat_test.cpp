/*
 * Checks combat rules on literal data: a ship's visibility, the reading of actions, the course of
 * an effect, the choice of ammunition, cargo and flight keys. Effects and keys answer through
 * signals; their tests append a word to one string for each signal, so a single comparison covers
 * both order and number.
 */
#include <gtest/gtest.h>

#include "base/json.h"
#include "display/engine.h"
#include "game/space/combat/action_slot.h"
#include "game/space/combat/cargo_controller.h"
#include "game/space/displays/presence.h"
#include "game/space/effects/action_effect.h"
#include "game/space/flight/keyboard_controll_input.h"
#include "platform/window.h"

namespace quennary {
namespace {

Value fromJson(std::string_view text) { return parseJson(text).value(); }

// A row sets only the causes it names, so the first relies on a ship being ready by default. What
// hides a ship wins over a state that would show it, but a mist only halves the own ship.
TEST(Presence, NoCauseUndoesAnother) {
  const struct {
    const char* about;
    PresenceCauses causes;
    float alpha, radar;
  } cases[] = {
      {"ready, but in a mist", {.inMist = true}, 0, 0},
      {"protected, but cloaked", {.ready = ReadyState::READY_STATE_INVINCIBLE, .cloaked = true}, 0, 0},
      {"another spectator", {.ready = ReadyState::READY_STATE_SPECTATOR}, 0, 0},
      {"an enemy with a jammer", {.jamsRadar = true}, 1, 0},
      {"the own ship before it is ready", {.own = true, .ready = ReadyState::READY_STATE_NOT_VISIBLE}, 1, 1},
      {"the own ship in a mist", {.own = true, .inMist = true}, 0.5f, 0.5f},
  };
  for (const auto& one : cases) {
    EXPECT_EQ(Presence::of(one.causes).alpha, one.alpha) << one.about;
    EXPECT_EQ(Presence::of(one.causes).radar, one.radar) << one.about;
  }
}

TEST(Actions, ReadRewardsAndSharesAndSurviveWhatIsMissing) {
  // Ship numbers come out of the key names, so credits_ship_id_17 gives 17. The domination points
  // key ends in one too, yet must not enter groupDPReward. Values are converted on reading: 2.7
  // becomes 2 and 9000 becomes text.
  const Action kill(fromJson(R"({"targeter_values": {"credits_ship_reward": 16, "credits_ship_id_17": 1,
      "credits_ship_id_23": 1, "domination_points_level_ship_id_17": 4, "weapon_level": 2.7, "weapon_type": "3"},
      "target_values": {"effectId": 9000, "shield": 0, "projectile_orientation_y": 5}})"));
  EXPECT_EQ(kill.creditsReward, 16);
  EXPECT_EQ(kill.groupCreditsReward, (std::vector{17, 23}));
  EXPECT_TRUE(kill.groupDPReward.empty());
  EXPECT_EQ(kill.weapon_level, 2);
  EXPECT_EQ(kill.weaponType, 3);
  EXPECT_EQ(kill.effectId(), "9000");
  EXPECT_TRUE(kill.destroysTarget());
  EXPECT_FALSE(kill.startPos) << "a projectile without a start begins at its ship";

  const Action empty(Value::object());
  EXPECT_EQ(empty.effectId(), "-1");
  EXPECT_FALSE(empty.destroysTarget());
}

TEST(ActionEffects, CompleteAfterTheLastHitAndEndAfterTheLastPiece) {
  Engine engine({.width = 100, .height = 100, .headless = true});
  const auto layer = make<Container>();
  const EffectRow row;
  EffectContext context{engine};
  // All layers are the same container, so its children show every piece that is left.
  context.layers.fill(layer);
  ActionEffect effect(context, Action::getGenericAction(), row);
  IEffect &first = effect.add<IEffect>(), &second = effect.add<IEffect>(), &tail = effect.add<IEffect>();
  tail.hasImpact = false;
  EXPECT_EQ(layer->children().back(), first.display);
  first.impact();  // at point-blank range, before anybody could listen

  std::string heard;
  Scope scope;
  context.impacted.connect(scope, [&](const ActionEffect&, const IEffect&) { heard += "hit "; });
  context.completed.connect(scope, [&](const ActionEffect&) { heard += "complete "; });
  effect.ended.connect(scope, [&] { heard += "end "; });
  effect.update(false);
  // This is the second impact of the same piece, yet only one hit may be heard in all.
  first.impact();
  EXPECT_EQ(heard, "hit ");
  second.impact();
  EXPECT_EQ(heard, "hit hit complete ");
  EXPECT_EQ(layer->children().size(), 1u);
  // The tail adds no hit, and the end is told once although dispose() follows.
  tail.impact();
  effect.dispose();
  EXPECT_EQ(heard, "hit hit complete end ");
}

TEST(Slots, KeepTheirAmmunitionWhenNoneHasTheGrade) {
  const Value record =
      fromJson(R"({"ammoTypes": {"1000": {"grade": 0}, "74": {"grade": 2, "ammoPerShot": 2}}})");
  DAmmoList counts;
  counts.set(74, 1);
  // The second argument is the grade. Grade 2 selects 74, whose single round is too few for a shot
  // of two. Nothing has grade 1, so 74 stays, while a slot created with the unmatched grade 3 has
  // nothing to keep.
  DActionSlot slot(1, 2, record, counts);
  EXPECT_FALSE(slot.getActiveAmmo()->hasAmmoToShoot());
  slot.setActiveGrade(1);
  EXPECT_EQ(slot.active_ammo_id, 74);
  slot.setActiveGrade(0);
  EXPECT_TRUE(slot.getActiveAmmo()->hasAmmoToShoot());
  EXPECT_EQ(DActionSlot(1, 3, record, counts).getActiveAmmo(), nullptr);
}

TEST(Cargo, OnlyItemsCount) {
  const auto items = CargoController::parseCargo(
      fromJson(R"({"12": 30, "name_12": "Ore", "owner": 5, "13": 1, "name_13": "", "14": 2})"));
  ASSERT_EQ(items.size(), 2u);
  EXPECT_EQ(items[0].name, "Ore");
  EXPECT_EQ(items[0].amount, 30);
  EXPECT_EQ(items[1].id, 14);
}

// W, A, S and D stand for the frames 72, 48, 24 and 0 on a circle of 96. Neighbours give the
// middle: W and A make 60, W and then D make -12, the same heading as 84. An opposite key takes
// over, and a repeated press is ignored.
TEST(FlightKeys, SteerBetweenTheHeldKeysAndBrakeAfterTheLast) {
  // A capital letter goes down, a small one goes up; "!" holds Alt from then on.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"WWw", "72 go stop "},           {"WD", "72 go -12 go "}, {"DW", "0 go 84 go "},
      {"WAwa", "72 go 60 go 48 stop "}, {"WSs", "72 go 24 go "}, {"W!wD", "72 go stop "},
  };
  for (const auto& [presses, expected] : cases) {
    KeyboardControllInput keys;
    std::string heard;
    Scope scope;
    keys.steerCommand.connect(scope, [&](int frame) { heard += std::to_string(frame) + " "; });
    keys.moveCommand.connect(scope, [&] { heard += "go "; });
    keys.brakeCommand.connect(scope, [&] { heard += "stop "; });
    bool alt = false;
    for (const char press : presses) {
      alt |= press == '!';
      // Only isupper() tells down from up, since both cases must give the same key; "!" has no
      // case and arrives as released.
      keys.take({.key = Key(std::toupper(press)), .down = std::isupper(press) != 0, .alt = alt});
    }
    EXPECT_EQ(heard, expected) << presses;
  }
}

}  // namespace
}  // namespace quennary
