#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/value.h"
#include "display/display_object.h"
#include "game/windows/pay/price.h"
#include "protocol/server_messages.h"

namespace quennary {

/// Everything about one request to the server. Texts are language keys; what is no key is shown as it is.
struct ServerRequest {
  /// Which window asks: the alert, the small dialog of space, or the classic one. The last two take solar
  /// only.
  enum class Dialog { alert, space, classic };

  /// Price::byName(key), unless it is free. Where the server lists no price nothing is offered.
  std::optional<Price> price = Price{};
  bool checksFunds = true;  ///< or the server alone decides whether the money is enough
  std::string title;        ///< of the confirmation; without one the player isn't asked
  std::string description, product;
  std::string okText = "station.shop_buy_button.text";
  Dialog dialog = Dialog::alert;
  DisplayObjectPtr button;  ///< is off while the answer is awaited

  std::function<void()> send;
  ServerMessage answer;  ///< grants it, unless it has a "successful" other than 1
  /// The slot, item or ship that it is about. Requests with the same answer about different ones run side by
  /// side.
  Value about = {};
  /// For `about`, where what was pressed last has to hold: each press is sent, whatever else is under way.
  static Value eachPress();
  std::function<bool(const Value& reply)> isAnswer;  ///< where that message also comes for other reasons
  std::function<void(const Value& reply)> done;
  /// Tells why it was refused. If it returns false, an alert says that it wasn't possible.
  std::function<bool(const Value& reply)> explain;
  /// Nothing has come of it: cancelled, too little money, refused, no answer or no connection. The player has
  /// been told.
  std::function<void()> failed;
};

/// The one way to ask the server for something and to wait for its answer, whether it costs money or not. It
/// asks the player, leads to the shop when the money isn't enough, sends the request once and waits. A
/// refusal or ten silent seconds give the button back with a word.
///
///     sendRequest(scope_, {.price = Price::byName("instance_tickets_refill"), .title = "...",
///                          .button = refill,
///                          .send = [] { Global::requests->refillPvEInstanceTickets(); },
///                          .answer = "onUpdatePvEInstanceTickets"});
///
/// Every caller hears of its own request only. The same request isn't sent again while it is under way, so a
/// double tap pays once, and a window that was opened anew hears how the request of the old one ends.
///
/// When the scope ends the confirmation closes and no callback runs; a request that was sent is still
/// awaited.
void sendRequest(Scope& scope, ServerRequest request);

/// Whether the balance covers a price. If not, an alert says what is missing and leads to the shop.
bool checkFunds(const Price& price);

}  // namespace quennary
