#pragma once

#include "base/signal.h"
#include "game/progress/missions/mission.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/ui_element.h"

namespace quennary {

/// The row of one task: number, icon, text and progress. A tap on an open one swaps its text for the help,
/// and where the mission allows it a button skips the task for solar.
class MissionTaskRender final : public UIElementGpu {
 public:
  /// `task` is one of the mission's. `dialog` asks before a skip.
  MissionTaskRender(MissionPtr mission, const MissionTask& task, ServerRequest::Dialog dialog);

  std::string taskName() const { return task_.getName(); }
  /// Turns it into a completed row, if its task is complete by now.
  void completed();
  void hideDescription() { showDescription(false); }

  Signal<> change;  ///< the help has been toggled

 private:
  void build();
  void showDescription(bool shown);
  void skip();

  const MissionPtr mission_;
  const MissionTask& task_;
  const ServerRequest::Dialog dialog_;
  bool isOpen_ = true;
};

}  // namespace quennary
