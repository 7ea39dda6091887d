#pragma once

#include "game/player/record.h"
#include "rules/achievements.h"

namespace quennary {

/// An achievement or a goal of the player's. Its texts are found under "achievement.", its name and ".name".
class Achievement : public Record {
 public:
  using Record::Record;
  std::string name() const { return text("name"); }
  /// The beginning of the name.
  std::string category() const {
    const std::string all = name();
    return all.substr(0, all.find('_'));
  }
  bool isTutorial() const { return isTutorialGoal(name()); }

  int current() const { return whole("current_value"); }
  int max() const { return whole("max_value"); }
  void setCurrent(int value) { data_.set("current_value", value); }
  bool isComplete() const { return *this && current() >= max(); }
  double getProgress() const { return current() >= max() || max() == 0 ? 1 : double(current()) / max(); }

  int getSolarReward() const { return whole("reward_solar"); }
  bool collected() const { return whole("reward_collected") == 1; }
  void setCollected(bool done) { data_.set("reward_collected", int(done)); }

  /// Whether it is one of the goals that the player pursues now.
  bool isActiveMission() const { return data_["pursued"].flag(); }
  void activate() { data_.set("pursued", true); }
  void deactivate() { data_.set("pursued", false); }

  // No caller in the game.
  int unlockedItem() const { return whole("reward_unlock_item_id"); }
};

}  // namespace quennary
