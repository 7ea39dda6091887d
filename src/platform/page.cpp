#include "platform/page.h"

#include <map>

#include "base/json.h"
#include "base/log.h"
#include "platform/page_link.h"

namespace quennary {
namespace {

struct Links {
  std::function<Value(std::string_view, const Value&)> standIn;
  std::map<std::string, CallbackPtr<const Value&, Value&>, std::less<>> offers;
};
Links& links() {
  static Links all;
  return all;
}

Value ask(PageLink::Part part, std::string_view name, const Value& arguments) {
  const auto answer = PageLink::ask(part, std::string(name), writeJson(arguments));
  if (!answer) return {};
  std::string problem;
  if (auto value = parseJson(*answer, &problem)) return *value;
  logWarning("page", "{} answered what is no JSON: {}", name, problem);
  return {};
}

}  // namespace

bool Page::present() { return links().standIn || PageLink::present(); }

std::string Page::parameter(std::string_view name) {
  if (links().standIn) return links().standIn("parameter", name).text();
  return ask(PageLink::Part::parameter, name, {}).text();
}

std::string Page::address() {
  if (links().standIn) return links().standIn("address", {}).text();
  return ask(PageLink::Part::address, {}, {}).text();
}

Value Page::call(std::string_view function, const Value& arguments) {
  if (links().standIn) return links().standIn(function, arguments);
  return ask(PageLink::Part::function, function, arguments);
}

bool Page::has(std::string_view function) {
  if (links().standIn) return links().standIn("has", function).flag();
  return ask(PageLink::Part::has, function, {}).flag();
}

void Page::offer(Scope& scope, std::string_view name, Function function) {
  if (links().offers.empty()) PageLink::open();
  links().offers[std::string(name)] = std::make_shared<Callback<const Value&, Value&>>(
      scope, [function = std::move(function)](const Value& arguments, Value& result) {
        result = function(arguments);
      });
}

Value Page::receive(std::string_view name, const Value& arguments) {
  const auto found = links().offers.find(name);
  Value result;
  if (found == links().offers.end()) return result;
  const auto offer = found->second;  // which may be replaced meanwhile
  (*offer)(arguments, result);
  return result;
}

void Page::standIn(std::function<Value(std::string_view, const Value&)> page) {
  links().standIn = std::move(page);
}

}  // namespace quennary
