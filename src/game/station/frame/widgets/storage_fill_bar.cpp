#include "game/station/frame/widgets/storage_fill_bar.h"

#include <algorithm>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/frame/station_data_events.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

constexpr Point kFloatingSize{560, 42};
constexpr float kMargin = 20, kFloatingGap = 14, kFillHeight = 14;
constexpr float kFloatingTitle = 170, kFloatingAmount = 150;
/// Below the banners of news, and above the tabs that some screens have.
constexpr float kInside = 65, kOutside = -75;
constexpr double kSlideSeconds = 0.5, kMoveSeconds = 1, kStaySeconds = 2;

}  // namespace

StorageFillBar::StorageFillBar(bool floating) : floating_(floating) {
  name = "storage_bar";
  touchable = false;
  const Point size = floating ? kFloatingSize : kSize;
  const float inside = size.x - 2 * kMargin;
  const float titleWidth = floating ? kFloatingTitle : inside * 0.55f;
  const float amountWidth = floating ? kFloatingAmount : inside * 0.45f;
  setSize(size.x, size.y);
  trackLeft_ = kMargin;
  trackLength_ = inside;
  if (!floating) add(stationGround())->setSize(size.x, size.y);
  if (floating) {
    trackLeft_ += titleWidth + kFloatingGap;
    trackLength_ -= titleWidth + amountWidth + 2 * kFloatingGap;
    // Two plates, as the heading below would shine through one.
    for (int plate = 0; plate < 2; ++plate)
      add(stretchableImage("bg_storage_bar", 16))->setSize(size.x, size.y);
    y = kOutside;
    visible = false;
  }
  const float middle = floating ? size.y / 2 : 52, textTop = floating ? 8 : 10;
  bar_ = add(theme::progressBar());
  bar_->setRange(0, 1);
  bar_->setSize(trackLength_, kFillHeight);
  bar_->moveTo(trackLeft_, middle - kFillHeight / 2);
  slider_ = add(stationImage("bg_storage_bar_slider"));
  slider_->centrePivot();
  slider_->moveTo(trackLeft_, middle);
  title_ = add(fittedLabel("", titleWidth, theme::text(20, theme::kQuiet)));
  title_->moveTo(kMargin, textTop);
  amount_ = add(fittedLabel("", amountWidth, theme::heading(20, theme::kText, Align::right)));
  amount_->moveTo(size.x - kMargin - amountWidth, textTop);
}

void StorageFillBar::setTitle(std::string_view text) { title_->setText(text); }

void StorageFillBar::setFill(double part) {
  bar_->setValue(part);
  slider_->x = trackLeft_ + trackLength_ * float(part);
}

void StorageFillBar::show(const StorageChange& fill) {
  const auto partOf = [&](int amount) {
    return fill.max > 0 ? std::clamp(double(amount) / fill.max, 0., 1.) : 0;
  };
  from_ = partOf(fill.pAmount);
  to_ = partOf(fill.nAmount);
  setFill(from_);
  if (floating_) setTitle(Global::_ln(std::string(fill.type) + ".name"));
  amount_->setText(Utils::numberFormat(fill.nAmount) + "/" + Utils::numberFormat(fill.max));
  if (!floating_) return bar_->setPlanned(to_);
  if (arrived_) return moveSlider();
  if (std::exchange(shown_, true)) return;  // on its way in
  visible = true;
  sliding_.reset();
  Global::engine->motion.tween(sliding_, shared_from_this(), kSlideSeconds)
      .to("y", kInside)
      .ease(Ease::backOut)
      .then([this] {
        arrived_ = true;
        moveSlider();
      });
}

void StorageFillBar::moveSlider() {
  moving_.reset();
  Global::engine->motion.tween(moving_, kMoveSeconds)
      .change(from_, to_, [this](double part) { setFill(part); })
      .then([this] { hide(); });
}

void StorageFillBar::hide() {
  if (!floating_) return;
  Global::engine->motion.after(moving_, kStaySeconds, [this] {
    // From here on the next change brings it back in.
    shown_ = arrived_ = false;
    Global::engine->motion.tween(sliding_, shared_from_this(), kSlideSeconds)
        .to("y", kOutside)
        .ease(Ease::backIn)
        .then([this] { visible = false; });
  });
}

}  // namespace quennary
