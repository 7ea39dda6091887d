#include "game/offers/shop/pack_encashed.h"

#include "game/account/account_authentication.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/offers/friends/invite_popups.h"
#include "game/offers/pack_display.h"
#include "game/offers/shop/shop_popup.h"
#include "game/player/base_player.h"
#include "game/progress/levels/celebration.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {
namespace {

constexpr float kArrivalPicture = 220;
constexpr Point kGiftPicture{290, 204};

/// From the shop the way leads to all channels, and otherwise straight to the friends.
void inviteMore() {
  const auto shop = PopupManager::getPopupByClass<ShopPopup>();
  if (shop) shop->close();
  if (shop || !Global::account->facebook.isFacebookAuthenticated())
    PopupManager::open(PopupsEnum::INVITE_FRIENDS);
  else
    PopupManager::open<UIInviteFBUser>();
}

std::string nameOfGift(const Credit& gift) {
  if (gift.type == "solar" || gift.type == "credits") return Global::_ln(gift.type + ".text");
  if (gift.type != "item") return gift.type;
  const Value& id = gift.data["type_parameter"];
  if (Global::basePlayer->getItems().find(id.number())) return itemName(id.number());
  return fmt::format("{} ({})", Global::_ln("serviceaction.item.text"), id.text());
}

}  // namespace

UIPackEncashed::UIPackEncashed()
    : UIWindow(
          {.name = "credited", .atlas = "results_dynamic", .layer = UILayer::popups, .blackout = 0.75f}) {
  ShopController::get().announced.connect(scope_, [this](const Credit& credit) { show(credit); });
}

void UIPackEncashed::show(const Credit& credit) {
  credit_ = credit;
  options.art = credit.type == "invite" ? "FBPackEncashedDialog" : "PackEncashedDialog";
  open();
}

void UIPackEncashed::build() {
  if (credit_.type == "invite") return showInvite();
  if (credit_.type != "pack" && credit_.type != "packencashed") return showGift();
  if (credit_.type == "pack") return showPack(credit_.data["type_parameter"].text(), "serviceaction");
  const std::string pack = credit_.data["pack_id"].text();
  showPack(pack, "shop.pack_encash_" + pack.substr(0, pack.find('_')));
}

void UIPackEncashed::closed() { ShopController::get().encasheNext(); }

void UIPackEncashed::showPack(const std::string& pack, const std::string& textStem) {
  setText("title", Global::_ln(textStem + ".title"));
  setText("desc", Global::_ln(textStem + ".desc"));
  setText("aname", packName(pack));
  mainButton("btn", [this] { close(); });
  celebrate(pack);
}

void UIPackEncashed::showInvite() {
  setText("title", Global::_ln("serviceaction.invite.title"));
  setText("aname", "");
  setText("aname2", countText(credit_.data["amount"].real(), Global::_ln("solar.text")));
  mainButton("btn", [this] {
    close();
    inviteMore();
  });
  celebrate("solar_pack_1");
  Global::account->facebook.getFriendList(whileOpen_, [this](const Value& answer) {
    for (const Value& known : answer["data"].items()) {
      if (known["uid"].text(known["id"].text()) == credit_.data["type_parameter_2"].text())
        return setText("aname", known["name"].text());
    }
  });
}

void UIPackEncashed::showGift() {
  setText("title", Global::_ln("serviceaction.title"));
  setText("desc", Global::_ln("serviceaction.desc"));
  setText("aname", countText(credit_.data["amount"].real(), nameOfGift(credit_), " x "));
  mainButton("btn", [this] { close(); });
  const int item = credit_.type == "item" ? credit_.data["type_parameter"].number() : 0;
  celebrate(credit_.type == "solar" ? "solar_pack_2" : credit_.type == "credits" ? "credits_pack_2" : "");
  if (Global::basePlayer->getItems().find(item)) showItem(*ui->clip("picture"), item, kGiftPicture);
}

void UIPackEncashed::celebrate(std::string_view pack) {
  showScene(*ui, Scene::treasure);
  showPackPicture(*ui->clip("picture"), pack, kArrivalPicture);
  landEmblem(whileOpen_, ui->part("picture"), *ui->clip("light"), kVictoryLight);
  Global::sounds->play("SFX_JINGLE1");
}

}  // namespace quennary
