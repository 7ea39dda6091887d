#pragma once

#include <array>
#include <string_view>

#include "server/players/players.h"

namespace quennary::server {

/// The switches of the settings window, in the order in which clients send them.
inline constexpr std::array kNotificationSwitches = {
    "factionalert", "factionalert_sound", "recharge",       "recharge_sound", "repair",
    "repair_sound", "refining",           "refining_sound", "production",     "production_sound",
    "outpost",      "outpost_sound",      "member_online",  "transfer",       "transfer_sound"};

/// 1 or 0 for each switch. All are on until the player has changed one.
Value notificationSettings(const Player& player);
/// The fields with "notice" and "sound" added: whether the client shall show a line about this message, and
/// whether it shall be heard. `kind` names the switches that decide: "refining", "transfer".
Value withNotice(const Player& player, std::string_view kind, const Value& fields);

}  // namespace quennary::server
