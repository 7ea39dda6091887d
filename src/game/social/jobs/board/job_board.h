#pragma once

#include "game/social/jobs/board/board_controller.h"
#include "game/social/jobs/board/job_heads.h"
#include "game/social/jobs/board/job_tile.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

class GamePadNavigationHelper;

/// The job board of the HUD: open groups and calls for help, three to a page, with a tab for raids. At home
/// it is always open and has the buttons that create a group or a match. Elsewhere the job-offer head opens
/// it, and it has the button that calls for help. While the player is in a group, the job head stands in its
/// place. Beginners don't see it before they have built their repair beam, unless a lesson points at it.
class UIGroupMissionSelect final : public UIElementGpu {
 public:
  UIGroupMissionSelect();
  ~UIGroupMissionSelect() override;

  /// As at home.
  void show();
  /// As away from home: it stays open or closed, unless `open` says otherwise.
  void showToggle(bool open = false);
  void hide();
  /// Hides the heads too.
  void withdraw();
  void update();
  bool isRevealed() const { return ui->visible; }
  /// Also when only the choice of who should help is there, which takes its place.
  bool isOpen() const { return isRevealed() || uiHelpSelect; }
  /// Until the player has been told about groups.
  bool isLocked() const;

  /// Shows the head of the player's group instead of the board, or refreshes it.
  void activateJob();
  void deactivateJob();
  JobHeads& heads() { return heads_; }

  /// Asks which class of ship should help. Without a callback a group is founded that calls for it.
  void showHelpUnitSelect(std::function<void(int unitClass)> callback = {});

  // For the tutorial.
  Jobs getJobs() const { return controller.getAllJobs(); }
  /// Points at the job, and turns to its page one at a time. Until unMark() nothing but its tile and the help
  /// button react.
  void markJob(const GroupMissionJob& job);
  void unMark();
  /// Lifts the board above a dimmed screen, now or as soon as it is shown, and then calls `onFinish`.
  void highlight(std::function<void()> onFinish = {});
  void removeHighlight();

  void hideGamepadOptions();

  // No caller in the game.
  void showGamepadOptions(bool openedWithHelp = false);
  void updateActiveJob() { controller.check(); }
  int getMaxJobsPerPage() const { return JobRow::kPlaces; }
  bool hasActiveGamePadOptions() const { return gamepadHelper != nullptr; }

 private:
  void reveal();
  void selectTab(bool raids);
  void openDetails(const GroupMissionJob& job);
  /// While a lesson points at a job, all others and most buttons only tell so.
  bool opensLater(std::string_view job = {}) const;
  void callForHelp();
  void closeHelpUnitSelect();
  void pointAtMarkedJob();
  void runHighlight();

  GroupMissionSelectController controller{*this};
  JobHeads heads_{*this};
  std::shared_ptr<JobRow> row_;
  std::shared_ptr<ClipSprite> uiHelpSelect;
  TutorialUIArrowGpu tutorialArrow;
  std::weak_ptr<JobTile> pointedAt_;
  enum class Highlight { none, pending, shown } highlight_ = Highlight::none;
  std::function<void()> onHighlighted_;
  std::unique_ptr<GamePadNavigationHelper> gamepadHelper;
  bool isOpenedWithHelp = false;
};

}  // namespace quennary
