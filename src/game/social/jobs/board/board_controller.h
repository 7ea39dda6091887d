#pragma once

#include <optional>
#include <string>

#include "base/scope.h"
#include "game/social/jobs/job.h"

namespace quennary {

class UIGroupMissionSelect;

/// Keeps the job board in step with the groups: which jobs there are, which page is shown, and when the
/// server is asked for more. Whatever happens ends in check(), where one table says what each situation of
/// the player shows.
class GroupMissionSelectController {
 public:
  explicit GroupMissionSelectController(UIGroupMissionSelect& board) : ui(board) {}
  void start();
  void check();

  void createJobs();
  const Jobs& getAllJobs() const { return allJobs; }

  // Pages hold only the jobs of the selected tab. There is always one, and the first is 1.
  bool raidGroupsFilter = false;
  std::string markedJob;  // the one that a lesson points at
  int currentPage = 1;
  int maxPages() const;
  void nextPage() { currentPage = currentPage % maxPages() + 1; }
  Jobs jobsOnPage();

  // No caller in the game.
  const Jobs& getAvailableJobs() const { return currentJobs; }
  int getTotalJobCount() const { return int(currentJobs.size()); }
  /// That of the player's own group.
  std::optional<GroupMissionJob> getActiveJob() const;

 private:
  Jobs jobsOfTab() const;
  void firstCheck();
  void arrive();
  void prepareShow();
  bool joinMatch();
  void poll() const;

  UIGroupMissionSelect& ui;
  Jobs allJobs, currentJobs;
  bool firstCheckPassed = false;
  bool isArriving_ = true;  // until the sector is shown; the HUD may be made after the first was entered
  Scope arrival_, scope_;
};

}  // namespace quennary
