#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/value.h"

namespace quennary {

/// A group of missions, and who tells it.
class Story {
 public:
  enum Giver { TUTORIAL = 1, FACTION_LEADER, PIRATE };

  Story(int id, Value data) : id_(id), data_(std::move(data)) {}

  int getId() const { return id_; }
  std::string getName() const { return data_["name"].text(); }
  int getGiver() const { return data_["story_giver"].number(); }

  // No caller in the game.
  int getMissionCount() const { return data_["mission_count"].number(); }

 private:
  int id_;
  Value data_;
};

/// One thing to do for a mission, and how far it has come.
class MissionTask {
 public:
  explicit MissionTask(Value data) : data_(std::move(data)), progress_(data_["current_value"].number()) {}

  std::string getName() const { return data_["name"].text(); }
  int getProgress() const { return progress_; }
  void setProgress(int progress) { progress_ = progress; }
  int getMaxProgress() const { return data_["max_value"].number(); }
  bool isComplete() const { return progress_ >= getMaxProgress(); }
  /// May hold "<COLOR>", which stands for the faction's colour; empty without an icon.
  std::string getImageName() const { return data_["icon_name"].text(); }
  int getSkipCost() const { return data_["skip_cost"].number(); }  ///< in solar
  int getSequenceNumber() const { return data_["sequence_number"].number(); }
  std::string getHelpKey() const { return data_["help_id"].text(); }

 private:
  Value data_;
  int progress_;
};

/// A mission with its first three tasks, in their order. Views share it with the controller, so they see its
/// progress and may keep it after it has been collected.
class Mission : public std::enable_shared_from_this<Mission> {
 public:
  Mission(Story story, Value data);

  std::string getName() const { return data_["name"].text(); }
  const Story& getStory() const { return story_; }
  std::string getStoryName() const { return story_.getName(); }
  int getSequenceNumber() const { return data_["sequence_number"].number(1); }
  bool isFirstMission() const { return getSequenceNumber() == 1; }
  int getCreditsReward() const { return data_["mission_reward"]["reward_credits"].number(); }
  int getXPReward() const { return data_["mission_reward"]["reward_xp"].number(); }
  bool isMissionTutorial() const { return data_["is_tutorial_mission"].flag(); }

  const std::vector<MissionTask>& getTasks() const { return tasks_; }
  int getNumTasks() const { return int(tasks_.size()); }
  int getNumTaskCompleted() const;
  bool isComplete() const { return getNumTaskCompleted() == getNumTasks(); }
  MissionTask* getTaskByName(std::string_view name);

  /// Whether it has a completed task, or this account has opened it on this device.
  bool isViewed() const;
  void markViewed() const;

 private:
  Story story_;
  Value data_;
  std::vector<MissionTask> tasks_;
};

using MissionPtr = std::shared_ptr<Mission>;

}  // namespace quennary
