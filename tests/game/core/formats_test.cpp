#include <gtest/gtest.h>

#include "game/core/angles.h"
#include "game/core/integer_rectangle.h"
#include "game/core/utils.h"

namespace quennary {
namespace {

TEST(Formats, TellTimes) {
  const Utils::TimeWords words{"d", "h", "m", "s"};
  const auto countDown = [&](double duration, bool isShort = false, bool noSeconds = false) {
    return Utils::timeToCountDown(duration, isShort, noSeconds, words);
  };
  EXPECT_EQ(countDown(90'000'000), "1d 1h");
  EXPECT_EQ(countDown(86'460'000), "1d 1m");
  EXPECT_EQ(countDown(86'400'000), "24h");
  EXPECT_EQ(countDown(172'800'000), "2d");
  EXPECT_EQ(countDown(3'661'000), "1h 1m");
  EXPECT_EQ(countDown(7'200'000), "2h");
  EXPECT_EQ(countDown(61'400), "1m 1s");
  EXPECT_EQ(countDown(61'400, false, true), "1m");
  EXPECT_EQ(countDown(60'700), "1m");
  EXPECT_EQ(countDown(119'600), "1m 60s");
  EXPECT_EQ(countDown(59'000), "59s");
  EXPECT_EQ(countDown(400, true), "0s");
  EXPECT_EQ(countDown(0), "0s");
  EXPECT_EQ(countDown(0, true), "0");
  EXPECT_EQ(countDown(-5000), "0s");

  EXPECT_EQ(Utils::timeToClock(3'725'000), "01:02:05");
  EXPECT_EQ(Utils::timeToClock(3'725'000, true), "2:05");
  EXPECT_EQ(Utils::timeToClock(360'000'000), "100:00:00");

  EXPECT_TRUE(Utils::isFullHour(7'200'999));
  EXPECT_FALSE(Utils::isFullHour(7'201'000));
  EXPECT_FALSE(Utils::isFullHour(0));
  EXPECT_TRUE(Utils::is30MinBefore(1'800'000));
  EXPECT_FALSE(Utils::is30MinBefore(5'400'000));
  EXPECT_TRUE(Utils::is15MinBefore(87'300'000)) << "whole days don't count";
}

TEST(Formats, TellNumbers) {
  EXPECT_EQ(Utils::numberFormat(0), " 0");
  EXPECT_EQ(Utils::numberFormat(12.5), "13");
  EXPECT_EQ(Utils::numberFormat(-2.5), "-2");
  EXPECT_EQ(Utils::numberFormat(999), "999");
  EXPECT_EQ(Utils::numberFormat(-1000), "-1.000");
  EXPECT_EQ(Utils::numberFormat(2'500'000), "2.500.000");
  EXPECT_EQ(Utils::numberFormat(0.0 / 0.0), " 0");
  EXPECT_EQ(countText(1000) + groupedCount(1000) + groupedCount(5), "x1000x1.000x 5");
  EXPECT_EQ(countText(1000, "Fuel") + countText(5, "Fuel", " x "), "1000x Fuel5 x Fuel");

  EXPECT_EQ(Utils::numberToUnit(1000), "1000");
  EXPECT_EQ(Utils::numberToUnit(1500), "1.5K");
  EXPECT_EQ(Utils::numberToUnit(2'560'000), "2.5M");
  EXPECT_EQ(Utils::numberToUnit(5000, 10'000), "5000");
  EXPECT_EQ(Utils::numberToUnit(12'345, 10'000), "12.3K");
  EXPECT_EQ(Utils::numberToUnit(7e12), "7000B");

  const std::string id = Utils::generateUUID();
  ASSERT_EQ(id.size(), 36u);
  EXPECT_EQ(id[14], '4');
  EXPECT_NE(std::string("89ab").find(id[19]), std::string::npos);
}

TEST(Angles, TakeTheShorterWay) {
  constexpr double pi = std::numbers::pi;
  EXPECT_DOUBLE_EQ(MathUtils::simplifyRadian(1.5 * pi), -0.5 * pi);
  EXPECT_DOUBLE_EQ(MathUtils::simplifyRadian(pi), pi);
  EXPECT_DOUBLE_EQ(MathUtils::simplifyRadian(3 * pi), -pi);
  EXPECT_DOUBLE_EQ(MathUtils::simplifyRadian(-3 * pi), pi);
  EXPECT_EQ(MathUtils::getSmallestRotationDirection(0.9 * pi, -0.9 * pi), 1);
  EXPECT_EQ(MathUtils::getSmallestRotationDirection(0, -0.1), -1);
  EXPECT_EQ(MathUtils::getSmallestRotationDirection(0, 0.1, 0.2), 0);
  EXPECT_DOUBLE_EQ(MathUtils::calcAngle({5, 0}, {0, 0}), 180);
  EXPECT_DOUBLE_EQ(MathUtils::calcAngle({0, 0}, {0, -3}), 270);

  EXPECT_EQ(FrameAngle::angleToFrame(359), 95);
  EXPECT_EQ(FrameAngle::frameToAngle(1), 3);
  EXPECT_EQ(FrameAngle::radToFrame(-0.1), -1);

  Vector2D way{6, 8};
  way.truncate(5);
  EXPECT_EQ(way, (Vector2D{3, 4}));
  way = {};
  way.normalize();
  EXPECT_EQ(way, Vector2D());
  EXPECT_EQ((Vector2D{0.6, 0.9}.angleTo({})), 0);
}

TEST(IntegerRectangle, CountsItsEdges) {
  const IntegerRectangle ten(0, 0, 10, 10);
  EXPECT_EQ(ten.intersection({10, 10, 5, 5}), IntegerRectangle(10, 10, 1, 1));
  EXPECT_FALSE(ten.intersection({11, 0, 5, 5}));
  EXPECT_EQ(ten.intersection({2, 2, 0, 0}), IntegerRectangle(2, 2, 0, 0));
  EXPECT_EQ(IntegerRectangle(5, 0, 2, 10).intersection({0, 4, 20, 2}), IntegerRectangle(5, 4, 2, 2));
  EXPECT_EQ(IntegerRectangle(0, 0, -5, 3).width, 5);
}

TEST(Angles, WrapInEveryUnit) {
  EXPECT_EQ(Angle::angleFromDeg(370).deg(), 10);
  EXPECT_EQ(Angle::angleFromDeg(720).deg(), 360);
  EXPECT_EQ(Angle::angleFromDeg(-20).frames(), 23);
  EXPECT_EQ(Angle::angleFromFrames(25).deg(), 15);
  EXPECT_EQ(Angle::angleFromDeg(350).diff(Angle::angleFromDeg(10)), 20);
  EXPECT_EQ(Angle::angleFromDeg(0).diff(Angle::angleFromDeg(180)), 180);
}

}  // namespace
}  // namespace quennary
