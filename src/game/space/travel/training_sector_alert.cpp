#include "game/space/travel/training_sector_alert.h"

#include "game/core/global.h"

namespace quennary {
namespace {

constexpr int kSectorAlertRank = 10;
constexpr Duration kSectorAlertFresh = 8s;

}  // namespace

UITrainingSectorAlert::UITrainingSectorAlert() { name = "sector-alerts"; }

void UITrainingSectorAlert::show(const std::string& stem, int number, Duration stays) {
  hide();
  const std::string title = stem + ".title";
  const std::string first =
      number == -1 ? Global::_ln(title) : Global::_lnR(title, "<WAVE>", std::to_string(number));
  const auto banner = make<PlainBanner>(Banner::Options{.name = "sector-alert",
                                                        .art = "UI_TRAININGSECTOR_INFO",
                                                        .stays = std::chrono::duration<double>(stays).count(),
                                                        .rank = kSectorAlertRank,
                                                        .fresh = kSectorAlertFresh},
                                        [first, second = Global::_ln(stem + ".text")](
                                            Scope& /*shown*/, const std::shared_ptr<ClipSprite>& art) {
                                          art->text("words/title")->setText(first);
                                          art->text("words/title2")->setText(second);
                                        });
  banner_ = banner;
  banner->announce();
}

void UITrainingSectorAlert::hide() {
  if (const auto banner = banner_.lock()) banner->end();
}

}  // namespace quennary
