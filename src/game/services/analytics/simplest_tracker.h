#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace quennary {

/// Sends hits to the web analytics (settings "web_analytics" and "web_analytics_id"). `Global::tracker` is
/// always there; it sends nothing before the first player is known, or without a tracking id.
class SimplestTracker {
 public:
  /// From now on the hits are those of this player.
  void begin(std::string coreId) { clientID = std::move(coreId); }

  void sendEvent(std::string_view category, std::string_view action = {}, std::string_view label = {},
                 std::string_view value = {}) const;
  void sendScreenview(std::string_view screenName) const;
  /// Tells once in a run which campaign brought a new player, as soon as that is known.
  void sendUtmData();

  bool isNewPlayer = false;  ///< this is the first login after a registration

 private:
  using Fields = std::vector<std::pair<std::string, std::string>>;
  bool send(const Fields& hit) const;

  std::string clientID;
  bool utmDataSend = false;
};

}  // namespace quennary
