#include "game/offers/pack_display.h"

#include "game/account/account_authentication.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/services/billing/billing_service_web.h"
#include "game/services/platform_services.h"

namespace quennary {

std::string regularPack(std::string_view pack) {
  constexpr std::string_view kInfix = "_pack_";
  const size_t infix = pack.find(kInfix);
  return std::string(infix == pack.npos ? pack : pack.substr(0, pack.find('_', infix + kInfix.size())));
}

std::string packName(std::string_view pack) {
  const std::string stem = "shop." + std::string(pack);
  if (Global::_lnCheck(stem + ".name")) return Global::_ln(stem + ".name");
  if (Global::_lnCheck(stem + ".title")) return Global::_ln(stem + ".title");
  return Global::_ln("shop." + regularPack(pack) + ".name");
}

DisplayObjectPtr showPackPicture(Container& holder, std::string_view pack, float size) {
  const std::string model = "pack_" + regularPack(pack);
  const auto picture =
      Global::classloader->getClip(Global::classloader->has(model) ? model : "pack_giftbox1");
  picture->setScale(size / picture->width());
  picture->touchable = false;
  return holder.add(picture);
}

PackInfo listPrice(const std::string& pack) {
  return BillingServiceWeb::priceInRecord(*Global::account, pack).value_or(PackInfo{});
}

PackInfo storePrice(const std::string& pack) {
  const auto& billing = PlatformServices::get().billing;
  const std::optional<PackInfo> info = billing ? billing->getPackInfo(pack) : std::nullopt;
  return info ? *info : listPrice(pack);
}

void showPrice(const ClipSprite& tag, const PackInfo& price) {
  constexpr std::pair<const char*, std::string_view> kCoins[] = {
      {"brisoldecoins", "brisoldecoins"}, {"tulvoicon", "zarnessa"}, {"vkicons", "vk"}};
  tag.text("price")->setText(price.price);
  for (const auto& [part, portal] : kCoins) tag.part(part)->visible = price.portal == portal;
}

}  // namespace quennary
