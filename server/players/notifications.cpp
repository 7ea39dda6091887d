#include "server/players/notifications.h"

#include <string>

namespace quennary::server {

Value notificationSettings(const Player& player) {
  Value settings = player["notification_settings"];
  if (settings.isNone())
    for (const char* name : kNotificationSwitches) settings.set(name, 1);
  return settings;
}

Value withNotice(const Player& player, std::string_view kind, const Value& fields) {
  const Value settings = notificationSettings(player), &notice = settings[kind];
  Value told = fields.clone();
  told.set("notice", notice);
  told.set("sound", settings[std::string(kind) + "_sound"].integer(notice.integer()));
  return told;
}

}  // namespace quennary::server
