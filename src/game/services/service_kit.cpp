#include "game/services/service_kit.h"

#include <map>

#include "base/json.h"
#include "game/core/global.h"
#include "game/core/settings.h"
#include "platform/page.h"

namespace quennary {
namespace {

std::map<std::string, ServiceKit::StandIn> standIns;
Value askedOfScripted = Value::object();

bool isScripted(const std::string& kit) {
  const std::string all = serviceSetting("scripted_kits");
  // The added commas make whole names match: the list "store,shareMail" contains ",shareMail," but
  // not ",share,".
  return !all.empty() && ("," + all + ",").find("," + kit + ",") != std::string::npos;
}

void noteCall(const std::string& kit, std::string_view operation, const Value& arguments) {
  if (operation == "supported") return;
  std::string call = std::string(operation) + (arguments.empty() ? "" : writeJson(arguments));
  // Without quotes and backslashes a call reads like open{id:7}; and needs no escaping inside
  // another JSON text.
  std::erase_if(call, [](char letter) { return letter == '"' || letter == '\\'; });
  askedOfScripted.set(kit, askedOfScripted[kit].text() + call + ";");
}

}  // namespace

std::string serviceSetting(std::string_view name) {
  return Global::settings ? Global::settings->services[name].text() : std::string();
}

bool ServiceKit::present() const { return standIns.contains(name_) || isScripted(name_) || Page::has(name_); }

Value ServiceKit::call(std::string_view operation, Value arguments) const {
  if (const auto found = standIns.find(name_); found != standIns.end())
    return found->second(operation, arguments);
  if (isScripted(name_)) {
    noteCall(name_, operation, arguments);
    return true;
  }
  if (!Page::present()) return {};
  // arguments is this method's own copy, so the caller's value doesn't get the extra key.
  arguments.set("operation", operation);
  return Page::call(name_, arguments);
}

void ServiceKit::listen(Scope& scope, std::function<void(std::string_view, const Value&)> handler) const {
  Page::offer(scope, name_, [handler = std::move(handler)](const Value& data) {
    handler(data["event"].view(), data);
    return Value();
  });
}

void ServiceKit::standIn(const std::string& kit, StandIn answer) {
  if (answer)
    standIns[kit] = std::move(answer);
  else
    standIns.erase(kit);
}

const Value& ServiceKit::scriptedCalls() { return askedOfScripted; }

void ServiceKit::raise(std::string_view kit, std::string_view event, Value data) {
  data.set("event", event);
  Page::receive(kit, data);
}

}  // namespace quennary
