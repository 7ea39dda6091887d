#include "app/garble.h"

#include <algorithm>
#include <map>

#include "base/log.h"
#include "display/console.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "protocol/actions.h"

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

/// Nothing, nonsense in place of every plain value, and at last the fields as they are.
std::vector<Value> variantsOf(const Value& model) {
  std::vector<Value> variants{Value::object()};
  for (const Value& leaf : {Value("x"), Value(-1), Value(1e300), Value::list()})
    variants.push_back(withLeaves(model, leaf));
  variants.push_back(model.clone());
  return variants;
}

/// Each time another field is missing or wrong.
std::vector<Value> withOneFault(const Value& model) {
  std::vector<Value> variants;
  for (const auto& [key, field] : model.entries()) {
    for (const Value& wrong : {Value(), Value(-1), Value::list()}) {
      variants.push_back(model.clone());
      variants.back().set(key, wrong);
    }
  }
  return variants;
}

/// The fields of all messages that were recorded, so new features need no list here.
Value allFields(const Recording& recording) {
  Value all = Value::object();
  for (const auto& [name, message] : recording.messages)
    for (const auto& [key, field] : message.entries()) all.set(key, field);
  return all;
}

/// A message that was never recorded gets `others`.
std::vector<Value> variantsOf(std::string_view name, const Recording& recording,
                              const std::vector<Value>& others) {
  std::vector<Value> variants;
  if (const auto recorded = recording.messages.find(name); recorded != recording.messages.end()) {
    variants = withOneFault(recorded->second);
    std::ranges::copy(variantsOf(recorded->second), std::back_inserter(variants));
  } else {
    // Each its own, as the game keeps what it is told and writes into it.
    for (const Value& other : others) variants.push_back(other.clone());
  }
  for (Value& variant : variants) {
    variant.set("cmd", std::string(name));
    variant.set("successful", 1);
  }
  variants.insert(variants.begin(), Value::object());
  return variants;
}

/// What the server says of its rooms and of those in them.
std::vector<Message> roomMessages() {
  const Value sector = Value::list({5, "1_1_3_3", "game", true, false, false, 1, 20}),
              channel = Value::list({6, "global", "default", false, false, false, 1, 20}),
              user = Value::list({7, "Vex", 1});
  std::vector<Message> messages;
  const auto add = [&messages](int action, const Value& fields) {
    for (const Value& variant : variantsOf(fields)) messages.push_back({kSystem, action, variant});
  };
  for (const Value& room : {channel, sector}) {
    const Value id = room.at(0);
    add(kCreateRoom, Value::object({{"r", room}}));
    add(kJoinRoom, Value::object({{"r", room}, {"ul", Value::list({user})}}));
    add(kUserEntersRoom, Value::object({{"r", id}, {"u", user}}));
    add(kUserCount, Value::object({{"r", id}, {"uc", 3}}));
    for (const int kind : {kPublicTalk, kPrivateTalk, kModeratorTalk, kAdministratorTalk})
      add(kTalk, Value::object({{"t", kind}, {"r", id}, {"u", 7}, {"m", "hello"}, {"sd", user}}));
    add(kUserLeavesRoom, Value::object({{"r", id}, {"u", 7}}));
  }
  for (const int action : {kJoinRoom, kCreateRoom})
    add(action, Value::object({{"ec", 1}, {"ep", Value::list({"global"})}}));
  add(kUserGone, Value::object({{"u", 7}}));
  return messages;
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
    if (Global::server)
      for (const Message& message : roomMessages()) Global::server->getSFS().handle(message);
    // One name in each frame, so that the game also runs with what it was told.
    return [recording, names = messagesInOrder(), others = variantsOf(allFields(*recording)),
            next = size_t(0)](double) mutable -> std::optional<Console::Result> {
      if (!Global::server) return Console::Result{"there is no connection yet", false};
      if (next == names.size()) return Console::Result{};
      const std::string_view name = names[next++];
      logInfo("garble", "{}", name);  // after a crash, the last line names the message
      for (const Value& variant : variantsOf(name, *recording, others))
        Global::server->getSFS().handle({kExtension, kCall, Value::object({{"c", name}, {"p", variant}})});
      return std::nullopt;
    };
  });
}

}  // namespace quennary
