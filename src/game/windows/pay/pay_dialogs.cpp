#include "game/windows/pay/pay_dialogs.h"

#include <fmt/format.h>

#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/windows/pay/no_currency_dialog.h"
#include "game/windows/pay/price.h"
#include "game/windows/popups/alert.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

const VideoAdProvider* providerFor(const PayRequest& request) {
  const auto& providers = Global::features->rows<VideoAdProvider>();
  return request.video && !providers.empty() ? &providers.front() : nullptr;
}

}  // namespace

void showSolarPrice(const ClipSprite& art, std::string_view price) {
  const auto amount = art.text("solaramount");
  amount->setText(price);
  const float spare = (amount->width() - amount->textWidth()) / 2;
  for (const DisplayObjectPtr& part : {DisplayObjectPtr(amount), art.part("icon")}) part->x += spare;
}

bool PayDialog::show(Scope& scope, PayRequest request) {
  if (isOpen()) return false;
  request_ = std::move(request);
  open();
  hideWith(scope);
  return true;
}

void PayDialog::fillIn() {
  setText("title", textOf(request_.title));
  setText("aname", textOf(request_.name));
  setText("desc", textOf(request_.description));
  setText("buttonname", textOf(request_.buttonName));
  showSolarPrice(*ui, std::to_string(request_.solarPrice));
  mainButton("btn", [this] { buy(); });
}

void PayDialog::buy() {
  if (const int64_t missing = Price::solar(request_.solarPrice).missing()) return showMissing(missing);
  const PayRequest request = std::exchange(request_, {});
  hide();
  if (request.confirmed) request.confirmed();
}

void PayDialog::showMissing(int64_t solar) {
  Global::gpuUI->get<UINoCurrencyDialog>().show(UINoCurrencyDialog::SOLAR, solar);
}

void PayDialog::dismissed() {
  const PayRequest request = std::exchange(request_, {});
  if (request.cancelled) request.cancelled();
}

void UITaskSkipDialogGpu::build() {
  setText("desc", textOf(request_.description));
  setText("aname", textOf(request_.name));
  setText("buy/solarlabel", textOf(request_.buttonName));
  setText("buy/price", std::to_string(request_.solarPrice));
  setVisible("notenoughsolar", false);
  mainButton("buy/getbtn", [this] { buy(); });
  button("notenoughsolar/shop", [] { PopupManager::open(PopupsEnum::SHOP); });
}

void UITaskSkipDialogGpu::showMissing(int64_t) {
  setVisible("buy", false);
  setVisible("notenoughsolar", true);
}

bool UISolarPayDialog::show(Scope& scope, PayRequest request) {
  hide();
  const bool video = providerFor(request) != nullptr;
  options.art = video ? "UI_SOLARORVIDEOPAYDIALOG" : "UI_SOLARPAYDIALOG";
  return PayDialog::show(scope, std::move(request));
}

void UISolarPayDialog::build() {
  visible = true;
  fillIn();
  setVisible("solarinfo", false);
  if (const VideoAdProvider* provider = providerFor(request_)) offerVideo(*provider);
}

void UISolarPayDialog::offerVideo(const VideoAdProvider& provider) {
  const BasePlayer& player = *Global::basePlayer;
  const bool mining = request_.video->upgradeFunction == "turboMiningBotProcess";
  const int watched = mining ? player.getVideoAdsInstantMiningToday() : player.getVideoAdsWatchedToday();
  const int limit = mining ? player.getVideoAdsInstantMiningDailyLimit() : player.getVideoAdsDailyLimit();
  setText("aname2", textOf(request_.video->effect));
  setText("videoamount", fmt::format("{}/{}", watched, limit));
  button("btnWatchVideo", [this, &provider] {
    const PayRequest::Video video = *std::exchange(request_, {}).video;
    hide();
    provider.displayIncentivizedAd(video.upgradeFunction, video.argument);
    if (video.requested) video.requested();
  });
  ui->button("btnWatchVideo")->setEnabled(watched < limit && provider.isAdAvailable());
}

void UISolarPayDialog::setSolarInfo(std::function<void(std::function<void()>)> info) {
  setVisible("solarinfo", true);
  button("solarinfo", [this, info = std::move(info)] {
    visible = false;
    info([this] { visible = true; });
  });
}

void UIVideoWatch::build() {
  if (options.art != "UI_VIDEOWATCH") return;
  button("watchbtn", [this] {
    hide();
    showUnavailable();  // nobody provides videos for free solar
  });
}

}  // namespace quennary
