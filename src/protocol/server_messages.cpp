#include "protocol/server_messages.h"

#include <unordered_map>

namespace quennary {

std::optional<ServerMessage> ServerMessage::known(std::string_view name) {
  static const auto places = [] {
    std::unordered_map<std::string_view, uint16_t> all;
    for (const std::string_view message : kServerMessages) all.emplace(message, uint16_t(all.size()));
    return all;
  }();
  const auto found = places.find(name);
  if (found == places.end()) return {};
  return ServerMessage(Place{found->second});
}

}  // namespace quennary
