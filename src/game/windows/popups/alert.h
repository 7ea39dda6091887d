#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/windows/pay/price.h"

namespace quennary {

class PopupBase;
class Scope;

/// What an alert shows in its box, and which buttons it has.
enum class AlertType {
  DEFAULT_ALERT,       ///< content.text; the price stands on the button
  TYPE_SELL_SHIP,      ///< content.text and what the player gets (cost)
  HANGAR_SLOT_FULL,    ///< content.text, large
  SOLAR_INFO,          ///< as the default one, with an info button
  NEED_MORE_CREDITS,   ///< content.text and what is missing (cost), of either currency
  NEED_MORE_CARDS,     ///< content.cards; the price stands on the button
  NEED_ITEM,           ///< content.item, name and count
  ITEM_ADDED,          ///< the same without a button
  EXIT_STATION_ALERT,  ///< two buttons, of which the second is the advised one
  YES_NO_ALERT,        ///< two buttons
  STORAGE_FULL_ALERT,  ///< a bar of content.type, pAmount, nAmount and max; no button
  INVITE_PURCHASE,     ///< as the default one, with description2
};

/// Everything is optional. Texts are language keys; what is no key is shown as it is.
struct AlertData {
  struct Card {
    std::string item;  ///< the name of its item type
    int needAmount = 0;
  };
  struct Content {
    std::string text;
    std::string item, name;  ///< the name of an item type, for its picture, and what to call it
    int count = 0;           ///< of that item
    std::vector<Card> cards;
    std::string type;                          ///< of a storage; with ".name" the title of its bar
    double pAmount = 0, nAmount = 0, max = 0;  ///< its fill now, the fill it would have, its size
  };

  AlertType type = AlertType::DEFAULT_ALERT;
  std::string title, description, description2;
  Content content;
  std::optional<Price> cost;
  std::string okText = "ok_button.text", noText;
  /// The alert has closed when one of these three runs; closeTrigger is for the close button and escape.
  std::function<void()> okTrigger, noTrigger, closeTrigger;
  std::function<void()> infoOpenCallBack;  ///< leaves it open
};

/// Opens a DefaultAlertPopup: `showAlert({.title = "hangar_full.title", .description = "hangar_full.desc"})`.
/// Its callbacks must not depend on anything that may go while it is open; else use the second form.
std::shared_ptr<PopupBase> showAlert(AlertData alert);
/// The same for as long as the scope lasts: when that ends, the alert closes without a callback.
std::shared_ptr<PopupBase> showAlert(Scope& scope, AlertData alert);
/// For a storage, "material_storage" or "asteroid_storage", that lacks room.
void showStorageFull(const std::string& storage, double holds, double wouldHold, double capacity,
                     std::function<void()> closed = {});
/// Tells a player who has asked for a screen or pop-up that no feature has installed it.
void showUnavailable();

}  // namespace quennary
