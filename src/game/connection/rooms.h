#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

namespace quennary {

/// Somebody who is logged in to the game server. Everybody who knows him shares this record, so that a new
/// name is read everywhere at once.
struct User {
  int id = -1;
  std::string name;
};

using UserPtr = std::shared_ptr<User>;

/// A room of the game server: a sector of space, or a chat channel. Its users are known while one is in it.
struct Room {
  int id = -1;
  std::string name;
  bool game = false;  ///< a sector
  bool joined = false;
  int userCount = 0;
  int mostUsers = 0;
  std::vector<UserPtr> users;

  UserPtr user(int id) const {
    const auto found =
        std::find_if(users.begin(), users.end(), [&](const UserPtr& one) { return one->id == id; });
    return found == users.end() ? nullptr : *found;
  }
};

using RoomPtr = std::shared_ptr<const Room>;

}  // namespace quennary
