#include "game/shell/no_connection.h"

#include "game/core/global.h"
#include "game/core/version.h"
#include "platform/device.h"

namespace quennary {
namespace {

/// First the link, if there is one to open, then the way to try again.
std::vector<UIErrorDialog::Choice> choices(const std::string& label, const std::string& address,
                                           std::function<void()> again, bool linkFirst) {
  std::vector<UIErrorDialog::Choice> all{{"Retry", std::move(again)}};
  if (!address.empty())
    all.insert(linkFirst ? all.end() : all.begin(), {label, [address] { openAddress(address); }});
  return all;
}

}  // namespace

std::shared_ptr<UIErrorDialog> maintenanceNotice(const Version& version, std::function<void()> again) {
  return make<UIErrorDialog>(
      "Server Maintenance", "Server is down for maintenance - we will be back shortly.",
      choices("Facebook Page", version.address("facebook_likeurl"), std::move(again), false));
}

std::shared_ptr<UIErrorDialog> updateNotice(const Version& version, std::function<void()> again) {
  if (!Device::current().touch)
    return make<UIErrorDialog>("Good News - Update Available!", "We will be back shortly.",
                               choices("", "", std::move(again), true));
  const bool android = Device::current().kind == Device::Kind::android;
  return make<UIErrorDialog>(
      "Good News - Update Available!",
      "Go to the " + std::string(android ? "Play-Store" : "App Store") + " and get the latest Version! (" +
          Version::readable(version.getVersion()) + ")",
      choices("update", version.address(android ? "storeurl_android_kv" : "storeurl_ios"), std::move(again),
              true));
}

void UINewName::build() {
  mainButton("btn", [] {
    const Device& device = Device::current();
    if (!device.touch) return;
    openAddress(
        Global::version->address(device.kind == Device::Kind::android ? "storeurl_android" : "storeurl_ios"));
  });
}

}  // namespace quennary
