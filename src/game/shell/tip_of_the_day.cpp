#include "game/shell/tip_of_the_day.h"

#include <fmt/format.h>

#include "game/assets/language/localization.h"
#include "game/assets/storage/local_cache.h"
#include "game/core/global.h"

namespace quennary {
namespace {

constexpr char kLast[] = "tipoftheday";
constexpr int kTips = 31;

}  // namespace

std::string tipOfTheDay() {
  const int next = Global::cache->getValue(kLast).number() % kTips + 1;
  const std::string key = fmt::format("tipoftheday.{}.text", next);
  if (!Global::localization || !Global::localization->exists(key)) return {};
  Global::cache->storeValue(kLast, next);
  return Global::localization->translate(key);
}

}  // namespace quennary
