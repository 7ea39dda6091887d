#include "game/offers/shop/pack_encashed.h"

#include "game/account/account_authentication.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/offers/friends/invite_popups.h"
#include "game/offers/pack_display.h"
#include "game/offers/shop/shop_popup.h"
#include "game/player/base_player.h"
#include "game/progress/levels/celebration.h"
#include "game/windows/popups/alert.h"
#include "game/windows/popups/popup_manager.h"

namespace quennary {
namespace {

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

/// The item type whose picture shows it; empty for what has none.
std::string pictureOfGift(const Credit& gift) {
  if (gift.type == "solar" || gift.type == "credits") return gift.type;
  const int id = gift.type == "item" ? gift.data["type_parameter"].number() : 0;
  if (!Global::basePlayer->getItems().find(id)) return "";
  const ItemType& type = Global::basePlayer->getItemType(id);
  return type.mainCategory == "ship" ? "" : type.name;
}

}  // namespace

UIPackEncashed::UIPackEncashed()
    : UIWindow(
          {.name = "credited", .atlas = "results_dynamic", .layer = UILayer::popups, .blackout = 0.75f}) {
  ShopController::get().announced.connect(scope_, [this](const Credit& credit) { show(credit); });
}

void UIPackEncashed::show(const Credit& credit) {
  credit_ = credit;
  const bool invite = credit.type == "invite";
  if (!invite && credit.type != "pack" && credit.type != "packencashed") return showServiceItem();
  options.art = invite ? "FBPackEncashedDialog" : "PackEncashedDialog";
  open();
}

void UIPackEncashed::build() {
  if (credit_.type == "invite") return showInvite();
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
  setText("aname2", fmt::format("{}x {}", credit_.data["amount"].integer(), Global::_ln("solar.text")));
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

void UIPackEncashed::showServiceItem() {
  const auto alert = showAlert(alert_, {.title = "serviceaction.title",
                                        .description = "serviceaction.desc",
                                        .content = {.text = nameOfGift(credit_),
                                                    .count = credit_.data["amount"].text() + " x ",
                                                    .isNotTranslate = true,
                                                    .item = pictureOfGift(credit_)}});
  // Not the alert's own callbacks: they stay silent when the program closes it, and the queue would be stuck.
  Global::dispatcher->addEventListener(alert_, PopupEvent::POPUP_CLOSE,
                                       [this, shown = alert.get()](const PopupEvent& event) {
                                         if (event.popup != shown) return;
                                         alert_.reset();
                                         closed();
                                       });
  Global::sounds->play("SFX_JINGLE1");
}

void UIPackEncashed::celebrate(std::string_view pack) {
  showScene(*ui, Scene::treasure);
  showPackPicture(*ui->clip("picture"), pack, 220);
  landEmblem(whileOpen_, ui->part("picture"), *ui->clip("light"), kVictoryLight);
  Global::sounds->play("SFX_JINGLE1");
}

}  // namespace quennary
