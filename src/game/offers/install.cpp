#include "game/connection/smartfox_manager.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/offers/bonus/daily_login.h"
#include "game/offers/bonus/login_status.h"
#include "game/offers/deals/bundle_windows.h"
#include "game/offers/deals/discount_windows.h"
#include "game/offers/friends/invite_popups.h"
#include "game/offers/shop/pack_encashed.h"
#include "game/offers/shop/shop_main.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/popups/single_popup.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr double kSampleOfferTime = 42'000'000;

Sample discountSample(const char* name, const char* type, const char* regular, const char* cheaper,
                      int amount) {
  return {name, [=] {
            showDiscount(
                DiscountOffer(Value::object({{"type", type},
                                             {"original_package", regular},
                                             {"discount_package", cheaper},
                                             {"end_time", Global::server->getServerTime() + kSampleOfferTime},
                                             {"amount", amount}})));
          }};
}

/// A page of packs that run for a time: one runs, and one is over.
void showRentedPacks(std::string_view page, const char* running, const char* over) {
  constexpr int64_t kRentLeft = 1'100'000'000;
  const int64_t now = int64_t(Global::server->getServerTime());
  auto& rents = Global::basePlayer->part<RentController>();
  rents.add(Global::basePlayer->getItemTypeByName(running).id, now + kRentLeft);
  rents.add(Global::basePlayer->getItemTypeByName(over).id, now);
  UIShopMain::show();
  if (const auto shop = PopupManager::getPopupByClass<UIShopMain>()) shop->setContent(page);
}

Sample creditSample(const char* name, const char* type, const Value& data) {
  return {name, [=] { Global::gpuUI->get<UIPackEncashed>().show({type, data}); }};
}

template <class Kind>
void openSamplePicker() {
  std::vector<Value> friends;
  for (const char* name :
       {"Mira Tolan", "Kest Arden", "Juno Vale", "Oren Pike", "Sable Quinn", "Ida Marsh", "Ren"})
    friends.push_back(Value::object({{"id", friends.size() + 1}, {"name", name}}));
  PopupManager::open<Kind>()->showFriends(friends);
}

void showSampleBonus() {
  Value rewards = Value::list();
  for (const auto& [item, amount] : {std::pair(54, 5), {74, 300}, {231, 5}, {212, 1}}) {
    rewards.push(Value::object({{"pack_id", fmt::format("reward_day_{}", rewards.size() + 1)},
                                {"type", "item"},
                                {"type_parameter", item},
                                {"amount", amount}}));
  }
  const Value keys = Value::object({{"0", 1}, {"1", 3}, {"2", 2}});
  Global::gpuUI->get<UIDailyLogin>().show(
      Value::object({{"reward_day", 3}, {"rewards", rewards}, {"key_reward", keys}}));
}

void showSampleAwayReport() {
  const auto process = [](int type, int item, int first, double endTime = 0) {
    return Value::object({{"process_type", type},
                          {"item_type_id", item},
                          {"first_process_parameter", first},
                          {"second_process_parameter", 1},
                          {"end_time", endTime}});
  };
  Global::gpuUI->get<UILoginStatus>().showNow(
      Value::list({process(8, 28, 5), process(1, 301, 120),
                   process(2, 54, 5, Global::server->getServerTime() + kSampleOfferTime), process(5, 1, 0)}));
}

void addOfferSamples(Features& features) {
  features.add(Sample{"offers.shop", openOnce<ShopPopup>});
  features.add(Sample{"offers.store-shop", UIShopMain::show});
  features.add(
      Sample{"offers.specials", [] { showRentedPacks("special", "special_pack_1", "special_pack_2"); }});
  features.add(Sample{"offers.vip", [] { showRentedPacks("premium", "vip_pack_1", "vip_pack_2"); }});
  features.add(creditSample("offers.credited", "packencashed", Value::object({{"pack_id", "solar_pack_4"}})));
  features.add(creditSample("offers.gift", "solar", Value::object({{"amount", 250}})));
  features.add(creditSample("offers.invite-reward", "invite", Value::object({{"amount", 25}})));
  features.add(discountSample("offers.solar", "solar", "solar_pack_3", "solar_pack_3_5", 2500));
  features.add(discountSample("offers.credits", "credits", "credits_pack_4", "credits_pack_4_3", 175000));
  features.add(discountSample("offers.special", "vip", "vip_pack_1", "vip_pack_1_4", 7));
  features.add(discountSample("offers.level", "level34", "level_34_package", "", 0));
  features.add(Sample{"offers.instant", [] { Global::gpuUI->get<UIInstantOffer>().show(); }});
  features.add(
      Sample{"offers.starter-kit", [] { Global::gpuUI->get<UIStarterKit>().show("starter_kit_1", true); }});
  features.add(Sample{"offers.daily-bonus", showSampleBonus});
  features.add(Sample{"offers.away-report", showSampleAwayReport});
  features.add(Sample{"offers.invite", openOnce<InviteFriendsPopup>});
  features.add(Sample{"offers.invite-options", openOnce<UIInviteFriendsOptions>});
  features.add(Sample{"offers.friends", openSamplePicker<InviteFbUserPopup>});
  features.add(Sample{"offers.sorted-friends", openSamplePicker<UIInviteFBUser>});
  features.add(Sample{"offers.photo", openOnce<FaceBookPhotoPopup>});
}

}  // namespace

void installOffers(Features& features) {
  features.add(playerPart<ShopController>());
  features.add(singlePopup<ShopPopup>(PopupsEnum::SHOP));
  features.add(singlePopup<InviteFriendsPopup>(PopupsEnum::INVITE_FRIENDS));
  features.add(singlePopup<FaceBookPhotoPopup>(PopupsEnum::FACEBOOK_PHOTO));
  features.add(dialog<UIPackEncashed>());
  features.add(dialog<UIDailyLogin>());
  features.add(dialog<DiscountAnnouncer>());
  addOfferSamples(features);
}

}  // namespace quennary
