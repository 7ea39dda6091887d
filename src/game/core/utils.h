#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace quennary {

class DisplayObject;
class Scope;
class TextField;

/// How the game writes times and amounts, everywhere the same. Durations are in milliseconds; what is over
/// counts as 0.
struct Utils {
  /// The words for units of time, by default those of the player's language.
  struct TimeWords {
    std::string day, hour, minute, second;
    static TimeWords translated();
  };
  /// The two largest units with their words: "1d 1h", "3m 20s". Seconds only show in the last hour, and with
  /// `noSecondsWithMinus` only in the last minute. The short form leaves out the unit of a bare 0.
  static std::string timeToCountDown(double duration, bool isShort = false, bool noSecondsWithMinus = false,
                                     const TimeWords& words = TimeWords::translated());
  /// "01:02:05"; the short form "2:05" is for less than an hour.
  static std::string timeToClock(double duration, bool isShort = false);

  /// A whole number in groups of three, at least two characters wide so that columns line up: " 5", "1.000".
  static std::string numberFormat(double value);
  /// Short enough for a button: "999", "1.5K", "2.5M". Numbers up to the limit are written out.
  static std::string numberToUnit(double value, int limit = 1000);

  /// After a speed-up: runs the field's countdown from the old to the new remaining time within 600 ms.
  static void countDownTime(Scope& scope, const std::shared_ptr<TextField>& field, double newTime,
                            double oldTime, double factor = 1);
  static void scaleSize(DisplayObject& object, float width, float height);

  // The second of a countdown in which players are reminded.
  static bool isFullHour(double duration) { return duration >= 3'600'000 && sinceHour(duration) == 0; }
  static bool is30MinBefore(double duration) { return wholeSeconds(duration) == 1800; }
  static bool is15MinBefore(double duration) { return wholeSeconds(duration) % 86'400 == 900; }
  static bool is5MinBefore(double duration) { return wholeSeconds(duration) == 300; }

  /// Both ends included. For looks only: what matters is drawn by the server.
  static int rand(int least, int most);
  /// A name that nobody else has.
  static std::string generateUUID();

  // No caller in the game.
  /// Sets the text, and shrinks the field's letters if they are wider than the field.
  static void autoSizeText(TextField& field, std::string_view text);
  /// Whether one of the object's ancestors has this name.
  static bool findParent(const DisplayObject& object, std::string_view name);
  /// Scales it to this width and keeps its proportions.
  static void scalePropX(DisplayObject& object, float width);
  /// Rounded to so many decimal places, halves upwards.
  static double setPrecision(double value, int places);

 private:
  static int64_t wholeSeconds(double duration) { return int64_t(duration / 1000); }
  static int64_t sinceHour(double duration) { return wholeSeconds(duration) % 3600; }
};

/// How many there are in a dialog, a pack or a box: "x5", "x1000".
std::string countText(double number);
/// How many are held, made or earned: "x 5", "x1.000".
std::string groupedCount(double number);
/// In words: "5x Fuel", and with " x " between them "5 x Fuel".
std::string countText(double number, std::string_view thing, std::string_view between = "x ");
/// What is won in space: "+5", "+1000".
std::string gainText(double number);
/// What a window promises or hands out: "+ 5", "+1.000".
std::string groupedGain(double number);
/// "Shield: 1.500", as the language sets it.
std::string labelled(std::string_view label, std::string_view value);
/// "15%", as the language sets it.
std::string percentText(std::string_view number);
std::string percentText(double number);
/// A pilot's place among all, a dash for one who has none yet: "5", "1000".
std::string rankText(int64_t rank);
/// The same in lists and their columns, also for the points that led there: " 5", "1.000".
std::string groupedRank(int64_t rank);

}  // namespace quennary
