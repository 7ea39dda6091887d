#include "app/garble.h"

#include <algorithm>
#include <map>

#include "base/log.h"
#include "display/console.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"

namespace quennary {
namespace {

struct Recording {
  std::map<std::string_view, Value> messages;
  Scope scope;
};

/// The same objects and lists, with every plain value in them replaced.
Value withLeaves(const Value& value, const Value& leaf) {
  if (!value.isObject() && !value.isList()) return leaf.clone();
  Value altered = value.isList() ? Value::list() : Value::object();
  if (value.isList()) {
    for (const Value& item : value.items()) altered.push(withLeaves(item, leaf));
    return altered;
  }
  for (const auto& [key, field] : value.entries()) altered.set(key, withLeaves(field, leaf));
  return altered;
}

/// A message that was never recorded gets the fields of all that were, so new features need no list here.
std::vector<Value> variantsOf(std::string_view name, const Recording& recording) {
  Value model = Value::object();
  const bool recorded = recording.messages.contains(name);
  for (const auto& [other, message] : recording.messages) {
    if (recorded && other != name) continue;
    for (const auto& [key, field] : message.entries()) model.set(key, field);
  }
  std::vector<Value> variants{Value::object()};
  for (const Value& leaf : {Value("x"), Value(-1), Value::list()})
    variants.push_back(withLeaves(model, leaf));
  variants.push_back(model.clone());
  for (Value& variant : variants) {
    variant.set("cmd", std::string(name));
    variant.set("successful", 1);
  }
  variants.insert(variants.begin(), Value::object());
  return variants;
}

/// Those that move the player come last, so that all others meet the state which the script has set up.
std::vector<std::string_view> messagesInOrder() {
  std::vector<std::string_view> names(std::begin(kServerMessages), std::end(kServerMessages));
  for (const std::string_view last :
       {"onSetShip", "onEnterStation", "onLeaveStation", "onPlayerInfo", "onLogin"})
    std::ranges::stable_partition(names, [last](std::string_view name) { return name != last; });
  return names;
}

}  // namespace

void addGarbleCommands(Console& console) {
  const auto recording = std::make_shared<Recording>();
  console.addQuick("record-messages", [recording](const Console::Words&) -> Console::Result {
    if (!Global::server) return {"there is no connection yet", false};
    for (const std::string_view name : kServerMessages) {
      Global::server->addExtensionListener(recording->scope, *ServerMessage::known(name),
                                           [&messages = recording->messages, name](const Value& message) {
                                             if (!messages.contains(name)) messages[name] = message.clone();
                                           });
    }
    return {};
  });
  console.add("garble-messages", [recording](const Console::Words&) -> Console::Job {
    recording->scope.reset();
    // One name in each frame, so that the game also runs with what it was told.
    return [recording, names = messagesInOrder(),
            next = size_t(0)](double) mutable -> std::optional<Console::Result> {
      if (!Global::server) return Console::Result{"there is no connection yet", false};
      if (next == names.size()) return Console::Result{};
      const std::string_view name = names[next++];
      logInfo("garble", "{}", name);  // after a crash, the last line names the message
      for (const Value& variant : variantsOf(name, *recording))
        Global::server->getSFS().extensionResponse(name, variant);
      return std::nullopt;
    };
  });
}

}  // namespace quennary
