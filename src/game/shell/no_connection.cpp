#include "game/shell/no_connection.h"

#include "game/core/global.h"
#include "game/core/version.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr const char* kPage = "facebook_likeurl";

/// The way to try again and the link, if there is one to open. The advised one comes last.
std::vector<UIErrorDialog::Choice> choices(const std::string& label, const std::string& address,
                                           std::function<void()> again, bool linkAdvised) {
  std::vector<UIErrorDialog::Choice> all{{noticeText("retry_button.text", "Retry"), std::move(again)}};
  if (!address.empty())
    all.insert(linkAdvised ? all.end() : all.begin(), {label, [address] { openAddress(address); }});
  return all;
}

}  // namespace

struct UINoConnection::Wording {
  std::string title, text, linkLabel, address;
  bool linkAdvised = false;
};

UINoConnection::Wording UINoConnection::wordingOf(Reason reason) {
  const Version& version = *Global::version;
  if (reason == Reason::noConnection)
    return {noticeText("connect_error.title", "No Internet-Connection"),
            noticeText("connect_error.text", "Please make sure you have an active Internet-Connection.")};
  if (reason == Reason::maintenance)
    return {"Server Maintenance", "Server is down for maintenance - we will be back shortly.",
            "Facebook Page", version.hasOption(kPage) ? version.address(kPage) : ""};
  constexpr const char* kUpdate = "Good News - Update Available!";
  if (!Device::current().touch) return {kUpdate, "We will be back shortly."};
  const bool android = Device::current().kind == Device::Kind::android;
  return {kUpdate,
          "Go to the " + std::string(android ? "Play-Store" : "App Store") +
              " and get the latest Version! (" + Version::readable(version.getVersion()) + ")",
          "update", version.address(android ? "storeurl_android_kv" : "storeurl_ios"), true};
}

UINoConnection::UINoConnection(Reason reason, std::function<void()> again)
    : UINoConnection(wordingOf(reason), std::move(again)) {}

UINoConnection::UINoConnection(const Wording& wording, std::function<void()> again)
    : UIErrorDialog(wording.title, wording.text,
                    choices(wording.linkLabel, wording.address, std::move(again), wording.linkAdvised)) {}

void UINewName::build() {
  mainButton("btn", [] {
    const Device& device = Device::current();
    if (!device.touch) return;
    openAddress(
        Global::version->address(device.kind == Device::Kind::android ? "storeurl_android" : "storeurl_ios"));
  });
}

}  // namespace quennary
