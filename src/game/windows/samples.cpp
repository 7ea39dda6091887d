#include "game/windows/samples.h"

#include "controls/theme.h"
#include "game/connection/requests.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/windows/pay/no_currency_dialog.h"
#include "game/windows/pay/pay_dialogs.h"
#include "game/windows/pay/sell_ship_confirm.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/popups/alert.h"
#include "game/windows/popups/notification_popup.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/popups/station_loader_popup.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/toolkit/video_image_rotator.h"

namespace quennary {
namespace {

/// Shows the frame alone.
class TestPopup final : public PopupBase {
 public:
  TestPopup(std::string_view title, Frame frame) : PopupBase(title) { options.frame = frame; }

 private:
  void initPopup() override {
    content->setSize(480, 200);
    content->setLayout(column(0, {}, Align::centre, Vertical::middle));
    content->add(
        theme::label(Global::_ln("hangar_full.desc"), theme::text(20, theme::kText, Align::centre), 440));
  }
};

/// A picture with a film: the rocks of the sky, one after the other.
class FilmPopup final : public PopupBase {
 private:
  void initPopup() override {
    content->setSize(480, 300);
    const auto rotator = content->add(make<VideoImageRotator>());
    rotator->moveTo(240, 150);
    rotator->setImage("lockbox1", "station/default");
    rotator->setVideo("bg_items-alien1", "game");
    rotator->play();
  }
};

/// Sells the next extra production slot: all that a paid button needs.
class ExtraSlotPopup final : public PopupBase {
 public:
  explicit ExtraSlotPopup(ServerRequest::Dialog dialog)
      : PopupBase("add_extra_productionslot.title"), dialog_(dialog) {}

 private:
  void initPopup() override {
    content->setSize(560, 0);
    const auto buy =
        content->add(theme::button(Global::_ln("addextraslot_pay_button.name"), theme::Role::costly));
    buy->name = "buy";
    mainButton(buy, [this, buy = std::weak_ptr(buy)] {
      const int next = Global::basePlayer->getExtraProductionSlots() + 1;
      sendRequest(whileOpen_, {.price = Price::byName("extra_production_slot_" + std::to_string(next)),
                               .title = "add_extra_productionslot.title",
                               .description = "add_extra_productionslot.desc",
                               .okText = "addextraslot_pay_button.name",
                               .dialog = dialog_,
                               .button = buy.lock(),
                               .send = [] { Global::requests->buyExtraProductionSlot(); },
                               .answer = "onExtraProductionSlotBought",
                               .done = [this](const Value&) { hide(); }});
    });
  }

  const ServerRequest::Dialog dialog_;
};

AlertData alertOf(AlertType type, const std::string& stem, AlertData::Content content = {},
                  std::optional<Price> cost = {}, const char* okText = "ok_button.text") {
  return {.type = type,
          .title = stem + ".title",
          .description = stem + (Global::_lnCheck(stem + ".desc") ? ".desc" : ".text"),
          .content = std::move(content),
          .cost = cost,
          .okText = okText};
}

AlertData sampleAlert(AlertType type) {
  using enum AlertType;
  AlertData alert;
  switch (type) {
    case DEFAULT_ALERT:
      return alertOf(type, "speedup_upgrading", {.text = "50_speedup_boost_amount.text"}, Price::solar(25),
                     "speedup_pay_button.name");
    case TYPE_SELL_SHIP:
      return alertOf(type, "sell_ship_confirm", {.text = "sell_ship_for.text"}, Price::credits(12500),
                     "sell_ship_button.name");
    case HANGAR_SLOT_FULL:
      return alertOf(type, "hangar_full", {.text = "4/4"}, {}, "upgrade_button.text");
    case SOLAR_INFO:
      alert = alertOf(type, "produce_with_minimal_materials", {.text = "lockbox1.name"}, Price::solar(140),
                      "produce_pay_button.name");
      alert.infoOpenCallBack = [] { showAlert(sampleAlert(NEED_ITEM)); };
      return alert;
    case NEED_MORE_CREDITS:
      return alertOf(type, "notenough_credits", {.text = "dialog_youstillneed.text"}, Price::credits(4200),
                     "to_shop_button.text");
    case NEED_MORE_CARDS:
      return alertOf(type, "buy_keys", {.cards = {{"Keycard1", 2}, {"Keycard2", 0}, {"Keycard3", 1}}},
                     Price::solar(30), "buy_keys_button.text");
    case NEED_ITEM:
    case ITEM_ADDED:
      return alertOf(type, type == NEED_ITEM ? "notenough_items" : "serviceaction",
                     {.item = "lockbox1", .name = "lockbox1.name", .count = 1}, {},
                     "to_lockbox_shop_button.text");
    case EXIT_STATION_ALERT:
    case YES_NO_ALERT:
      alert = alertOf(type, "notify.noweaponloaded", {}, {}, "station.mainbutton_leave_station.text");
      alert.noText = "install_weapon_button.text";
      return alert;
    case STORAGE_FULL_ALERT:
      return alertOf(type, "material_storage_full",
                     {.type = "material_storage", .pAmount = 4600, .nAmount = 5350, .max = 5000});
    case INVITE_PURCHASE:
      alert = alertOf(type, "serviceaction.invite", {.text = "50x Solar"}, {},
                      "serviceaction.invite_more_btn.text");
      alert.description2 = "Name: Vega, Orin";
  }
  return alert;
}

template <class Dialog>
void showPayDialog() {
  Dialog& dialog = Global::gpuUI->get<Dialog>();
  dialog.show(dialog.template companion<Scope>(), {.title = "speedup_upgrading.title",
                                                   .name = "50_speedup_boost_amount.text",
                                                   .description = "speedup_upgrading.text",
                                                   .buttonName = "speedup_pay_button.name",
                                                   .solarPrice = 25});
}

}  // namespace

void addWindowSamples(Features& features) {
  const auto add = [&](const std::string& name, std::function<void()> open) {
    features.add(Sample{"windows." + name, std::move(open)});
  };
  // In the order of AlertType.
  constexpr const char* kAlerts[] = {"default",      "sell-ship",  "hangar-full",  "solar-info",
                                     "need-credits", "need-cards", "need-item",    "item-added",
                                     "exit-station", "yes-no",     "storage-full", "invite"};
  for (size_t type = 0; type < std::size(kAlerts); ++type)
    add(std::string("alert-") + kAlerts[type], [type] { showAlert(sampleAlert(AlertType(type))); });

  add("frame", [] { PopupManager::open<TestPopup>("", UIWindow::Frame::standard); });
  add("frame-titled", [] { PopupManager::open<TestPopup>("hangar_full.title", UIWindow::Frame::standard); });
  add("frame-hive", [] { PopupManager::open<TestPopup>("", UIWindow::Frame::hivespawn); });
  add("film", [] { PopupManager::open<FilmPopup>(); });
  add("notification", [] {
    PopupManager::open<NotificationPopup>(
        NotificationEvent{Global::_ln("notify.your_are_new_fightgroup_leader.text")});
  });
  add("station-loader", [] { PopupManager::open<StationLoaderPopup>(false); });
  add("pay-space", showPayDialog<UISolarPayDialogGpu>);
  add("pay-classic", showPayDialog<UISolarPayDialog>);
  add("task-skip", showPayDialog<UITaskSkipDialogGpu>);
  add("no-solar", [] { Global::gpuUI->get<UINoCurrencyDialog>().show(UINoCurrencyDialog::SOLAR, 5); });
  add("paid-action", [] { PopupManager::open<ExtraSlotPopup>(ServerRequest::Dialog::alert); });
  add("paid-action-space", [] { PopupManager::open<ExtraSlotPopup>(ServerRequest::Dialog::space); });
  add("paid-action-classic", [] { PopupManager::open<ExtraSlotPopup>(ServerRequest::Dialog::classic); });
  add("sell-ship", [] { Global::gpuUI->get<UISellShipConfirm>().show(0, 301); });
  add("video", [] { Global::gpuUI->get<UIVideoWatch>().offerVideo(); });
  add("video-limit", [] { Global::gpuUI->get<UIVideoWatch>().noVideo(); });
}

}  // namespace quennary
