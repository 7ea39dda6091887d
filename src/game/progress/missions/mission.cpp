#include "game/progress/missions/mission.h"

#include <algorithm>

#include "game/assets/storage/local_cache.h"
#include "game/core/global.h"

namespace quennary {

Mission::Mission(Story story, Value data) : story_(std::move(story)), data_(std::move(data)) {
  constexpr size_t kMostTasks = 3;
  for (const auto& [key, task] : data_.entries())
    if (key.view().starts_with("task_")) tasks_.emplace_back(task);
  std::ranges::stable_sort(tasks_, {}, &MissionTask::getSequenceNumber);
  if (tasks_.size() > kMostTasks) tasks_.erase(tasks_.begin() + kMostTasks, tasks_.end());
}

int Mission::getNumTaskCompleted() const {
  return int(std::ranges::count_if(tasks_, &MissionTask::isComplete));
}

MissionTask* Mission::getTaskByName(std::string_view name) {
  const auto found = std::ranges::find(tasks_, name, &MissionTask::getName);
  return found == tasks_.end() ? nullptr : &*found;
}

bool Mission::isViewed() const {
  return getNumTaskCompleted() > 0 || Global::cache->getAccountValue("missionviewed_" + getName()).flag();
}

void Mission::markViewed() const { Global::cache->storeAccountValue("missionviewed_" + getName(), true); }

}  // namespace quennary
