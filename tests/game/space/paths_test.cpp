/*
 * Checks the paths of shots and bombs one frame at a time, and the reach of a flame. A path's
 * step() moves the Pose and returns true when the flight is over; framesOf() repeats it and
 * counts. Paths that take a Random are held to bounds, not exact values.
 */
#include "game/space/effects/pieces/paths.h"

#include <gtest/gtest.h>

#include "game/core/angles.h"

namespace quennary {
namespace {

/// How many frames the flight takes; -1 if it is still on its way after ten seconds.
template <class Path>
int framesOf(Path path, Pose& pose, Aim aim, Vector2D targetMovement = {}) {
  // Path and aim are copies, so the caller's stay unchanged, but the pose is shared and keeps its
  // last state. The target moves before the step, so the path sees its current place.
  for (int frame = 1; frame <= 600; ++frame) {
    aim.position += targetMovement;
    if (path.step(pose, aim)) return frame;
  }
  return -1;
}

TEST(Paths, BoltsReachTargetsThatAreTinyFarOrFleeing) {
  const struct {
    const char* about;
    Aim aim;
    Vector2D movement;
  } cases[] = {{"without a size", {{300, 0}, 0}, {}},
               {"far away", {{0, -1000}, 60}, {}},
               {"leaving the line of fire unforeseen", {{1500, 0}, 60}, {0, 6}}};
  Random chance;
  for (const auto& one : cases) {
    Pose pose;
    EXPECT_GT(framesOf(HomingPath({}, one.aim.position, {}, chance), pose, one.aim, one.movement), 0)
        << one.about;
  }
}

TEST(Paths, MissilesSwingToTheirSideAndHitShortOfTheMiddle) {
  Random chance;
  for (const auto& [side, sign] : {std::pair(1, 0), std::pair(2, 1), std::pair(3, -1)}) {
    Pose pose;
    const int frames = framesOf(CurvedPath({}, {300, 0}, side, 0.25, chance), pose, {{300, 0}});
    EXPECT_GE(frames, 25);
    EXPECT_LE(frames, 29);
    EXPECT_LT(pose.position.x, 300);
    EXPECT_EQ((pose.position.y > 0) - (pose.position.y < 0), sign);
  }
}

TEST(Paths, BombsKeepTheirTimeEvenWhenItHasPassed) {
  Random chance;
  Pose pose;
  EXPECT_NEAR(framesOf(TimedPath::lobbed({}, {400, 0}, 1, chance), pose, {}), 54, 1);
  // The pose still lies where the last flight ended, so the path must place it by its own start.
  // With zero seconds the first step already has to arrive.
  for (const double seconds : {1.0, 0.0}) {
    EXPECT_NEAR(framesOf(TimedPath{{}, seconds, Vector2D{400, 0}}, pose, {}), seconds * 60, 1);
    EXPECT_EQ(pose.position, (Vector2D{400, 0}));
  }
}

TEST(Paths, MissesFadeByTheirOwnWayWhateverTheShipAdds) {
  for (const int optimal : {400, 500}) {
    // The bolt covers 455 by itself in 42 frames, and the ship's 5 per frame add 210. Only its own
    // way counts for fading: between 400 and 500 that leaves (500 - 455) / 100 = 0.45.
    StrayPath path = StrayPath::bolt({}, 0, {5, 0}, {0, optimal, 500});
    Pose pose;
    for (int frame = 0; frame < 42; ++frame) ASSERT_FALSE(path.step(pose, {}));
    EXPECT_NEAR(pose.position.x, 455 + 210, 0.01);
    EXPECT_NEAR(pose.alpha, optimal == 400 ? 0.45 : 1, 0.01);
    EXPECT_EQ(framesOf(path, pose, {}), 5);
  }
}

TEST(Flames, BurnInANarrowConeAhead) {
  const struct {
    double distance, degrees;
    bool burns;
  } cases[] = {{249, 0, true}, {250.01, 0, false}, {100, 30, true}, {100, -31, false}, {100, 180, false}};
  // Facing 350 makes 30 degrees to the side cross 360, so the angles must be compared on a circle.
  constexpr double kFacing = 350;
  for (const auto& one : cases) {
    const Vector2D place =
        Vector2D::rotToHeading((kFacing + one.degrees) * MathUtils::DEG_TO_RAD) * one.distance;
    EXPECT_EQ(isInFlame({}, kFacing * MathUtils::DEG_TO_RAD, place), one.burns)
        << one.distance << " " << one.degrees;
  }
}

}  // namespace
}  // namespace quennary
