#include "platform/device.h"

#include "base/json.h"
#include "base/log.h"
#include "platform/addresses.h"
#include "platform/browser/script.h"
#include "platform/device_facts.h"

// In page.js.
extern "C" {
char* web_device_facts();
void web_device_open(const char* address);
void web_device_copy(const char* text);
void web_device_awake(bool awake);
}

namespace quennary {
namespace {

std::string copied;

}  // namespace

Device readDevice() {
  const Value facts = parseJson(takeText(web_device_facts())).value_or(Value());
  Device device;
  device.language = facts["language"].text("en");
  device.system = facts["system"].text();
  device.touch = facts["touch"].flag();
  device.installer = facts["from"].text();
  readScreen(device);
  return device;
}

void readScreen(Device& device) {
  const Value facts = parseJson(takeText(web_device_facts())).value_or(Value());
  device.screenWidth = facts["width"].number();
  device.screenHeight = facts["height"].number();
  device.dotsPerInch = facts["dots"].real(96);
}

bool openAddress(const std::string& address) {
  if (!mayOpen(address)) {
    logWarning("device", "refused to open '{}'", address);
    return false;
  }
  web_device_open(address.c_str());
  return true;
}

void keepAwake(bool awake) { web_device_awake(awake); }

// Pages may only read the clipboard when the player pastes.
std::string clipboardText() { return copied; }

void setClipboardText(const std::string& text) {
  copied = text;
  web_device_copy(text.c_str());
}

}  // namespace quennary
