#include "game/space/travel/training_sector_alert.h"

#include "game/assets/sound/sound_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/banners/honours.h"

namespace quennary {
namespace {

constexpr int kSectorAlertRank = 10, kOutpostRank = 30;
constexpr Duration kSectorAlertFresh = 8s, kOutpostFresh = 20s;
constexpr double kOutpostShown = 6;
constexpr float kOutpostPicture = 330;

}  // namespace

UITrainingSectorAlert::UITrainingSectorAlert() { name = "sector-alerts"; }

void UITrainingSectorAlert::show(const std::string& stem, int number, Duration stays) {
  const std::string title = stem + ".title";
  const std::string first =
      number == -1 ? Global::_ln(title) : Global::_lnR(title, "<WAVE>", std::to_string(number));
  announce({.name = "sector-alert",
            .art = "UI_TRAININGSECTOR_INFO",
            .stays = std::chrono::duration<double>(stays).count(),
            .rank = kSectorAlertRank,
            .fresh = kSectorAlertFresh},
           [first, second = Global::_ln(stem + ".text")](Scope& /*shown*/,
                                                         const std::shared_ptr<ClipSprite>& art) {
             art->text("words/title")->setText(first);
             art->text("words/title2")->setText(second);
           });
  // It names no sector, so elsewhere it would be wrong.
  Global::dispatcher->addEventListener(here_, ChangeLevelEvent::onLevelChange, [this] { hide(); });
}

void UITrainingSectorAlert::showOutpost(const std::string& stem, bool fallen) {
  announce({.name = "sector-alert",
            .art = "UI_OUTPOST_NEWS",
            .atlas = "wavedisplay_dynamic",
            .stays = kOutpostShown,
            .rank = kOutpostRank,
            .fresh = kOutpostFresh},
           [stem, fallen, sector = Global::getSector()->getCurrent()->getDisplayName()](
               Scope& shown, const std::shared_ptr<ClipSprite>& art) {
             art->text("words/sector")->setText(sector);
             art->text("words/title")->setText(Global::_ln(stem + ".title"));
             art->text("words/title2")->setText(Global::_ln(stem + ".text"));
             Container& picture = *art->clip("emblem/honour");
             if (fallen)
               showWorldPicture(shown, picture, "pirateoutpost_broken", kOutpostPicture);
             else
               showHonour(shown, picture, Honour::outpost, kOutpostPicture);
             landEmblem(shown, art->part("emblem"), *art->clip("light"),
                        fallen ? kDefeatLight : kVictoryLight);
             Global::sounds->play(fallen ? "SFX_AMBOS" : "SFX_JINGLE1", SoundManager::MID_VOLUME);
           });
}

void UITrainingSectorAlert::announce(Banner::Options options, PlainBanner::Fill fill) {
  hide();
  here_.reset();
  const auto banner = make<PlainBanner>(std::move(options), std::move(fill));
  banner_ = banner;
  banner->announce();
}

void UITrainingSectorAlert::hide() {
  if (const auto banner = banner_.lock()) banner->end();
}

}  // namespace quennary
