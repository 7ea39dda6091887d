#pragma once

#include <functional>
#include <memory>

#include "game/account/error_dialog.h"

namespace quennary {

class Version;

// What stands in the way of playing although the network is fine. Both stay until the player has done
// something about it.

/// The servers are down for maintenance. `again` asks whether they are back.
std::shared_ptr<UIErrorDialog> maintenanceNotice(const Version& version, std::function<void()> again);
/// This program is too old; the device's app store has a newer one.
std::shared_ptr<UIErrorDialog> updateNotice(const Version& version, std::function<void()> again);

/// Says that the game has a new name, and leads to its page in the store. It can't be closed.
class UINewName final : public UIWindow {
 public:
  UINewName()
      : UIWindow({.name = "new-name", .art = "UI_NEWNAME", .closable = false, .layer = UILayer::system}) {}

 private:
  void build() override;
};

}  // namespace quennary
