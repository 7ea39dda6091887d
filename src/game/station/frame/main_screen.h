#pragma once

#include <vector>

#include "game/station/frame/basic_station_screen.h"
#include "game/station/frame/lesson_lock.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

class MainScreenButton;

/// The hub: a button on each of the six halls that the backdrop shows, the invitation of friends, and the
/// count of running upgrades. Badges are those of the moment it is shown.
class MainScreenUI : public BasicStationScreen {
 public:
  MainScreenUI();

  void onTransitionCompleteHandler() override;
  void tutorialEvent(const TutorialStep& step) override;

  // For the tutorial. One arrow is shown at a time.
  void markFactoryBtn();
  void markHangarBtn();
  void unmark() { arrow_.hide(); }
  /// All six, but the opposite for the one named "factoryButton", "hangarButton", "allianceButton",
  /// "miningBotsButton", "shopButton" or "storageButton".
  void setTouchableForButtons(bool enabled, std::string_view exception = {});

 protected:
  void arrange() override;

 private:
  std::shared_ptr<MainScreenButton> makeButton(size_t index);
  void openReached();
  void addActiveProcesses();
  void enter(std::string_view type);
  void mark(std::string_view type, std::string_view key, Point offset, int direction);

  std::vector<std::shared_ptr<MainScreenButton>> buttons_;  // in the order of the hub's table
  std::shared_ptr<Control> hub_;                            // its origin is the middle of the deck
  TutorialUIArrowGpu arrow_;
  LessonLock lessonLock_;
  Scope upgrades_, scope_;
};

}  // namespace quennary
