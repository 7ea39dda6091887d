#pragma once

#include <functional>
#include <string>

#include "base/value.h"

namespace quennary {

class Scope;

/// Where a pilot's own picture can be had: from the social network, or from the web portal.
struct PictureSource {
  /// `pilot` is a record with "picture_visible", "fb_id" and "zarnessa_id".
  static PictureSource of(const Value& pilot);

  std::string socialId;  ///< empty unless the pilot shows that picture
  std::string portalId;

  /// Calls back with its address, at once or later; not at all without one, or when the player allows none.
  void find(Scope& scope, bool large, std::function<void(const std::string& address)> found) const;
};

}  // namespace quennary
