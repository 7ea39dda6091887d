/*
 * Shows one task of a mission as a row with its icon, progress, help text and, where allowed, a
 * button to skip it. build() draws the row from the task's state, once at the start and once more
 * when completed() finds the task done. Skipping sends a request and leaves the row as it is; it
 * changes when completed() is called after the task's progress has been filled.
 */
#include "game/progress/missions/windows/mission_task_render.h"

#include <fmt/format.h>

#include "display/engine.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/progress/missions/mission_controller.h"
#include "game/services/analytics/simplest_tracker.h"
#include "rules/missions.h"

namespace quennary {
namespace {

constexpr float kTaskIconScale = 0.64f;

std::string iconOfTask(const MissionTask& task) {
  constexpr std::string_view kColour = "<COLOR>";
  std::string icon = task.getImageName();
  // With faction 1, "ship_<COLOR>" becomes "ship_red", and with any other "ship_green". A name
  // without the mark is used unchanged.
  if (const size_t at = icon.find(kColour); at != std::string::npos)
    icon.replace(at, kColour.size(), Global::basePlayer->getFactionId() == 1 ? "red" : "green");
  return icon;
}

}  // namespace

MissionTaskRender::MissionTaskRender(MissionPtr mission, const MissionTask& task,
                                     ServerRequest::Dialog dialog)
    : mission_(std::move(mission)), task_(task), dialog_(dialog) {
  build();
}

void MissionTaskRender::build() {
  // This keeps the state that was drawn, not the current one; completed() compares the two.
  isOpen_ = !task_.isComplete();
  const bool skippable = sellsSkips(mission_->getName(), mission_->isMissionTutorial());
  // The art comes first, because the parts filled below belong to it. The art of a complete task
  // needs no progress, help or buttons, so the method returns early for it.
  setArt(!isOpen_    ? "UI_MISSION_TASK_COMPLETE"
         : skippable ? "UI_MISSION_TASK_OPEN"
                     : "UI_MISSION_TASK_OPEN_NEW");
  setText("placenumber", std::to_string(task_.getSequenceNumber()));
  setText("label", Global::_ln("task." + taskName() + ".text"));
  if (const std::string icon = iconOfTask(task_); !icon.empty())
    ui->clip("icon")->add(make<LoaderImage>("mission_icons", icon, true))->setScale(kTaskIconScale);
  if (!isOpen_) return;

  setText("progress", fmt::format("{}/{}", task_.getProgress(), task_.getMaxProgress()));
  const auto bar = ui->clip("bar");
  // A bar 120 wide at 3 of 4 is clipped to 90. The divisor is kept at 1 or more.
  bar->setClipWidth(bar->width() * float(task_.getProgress()) / float(std::max(task_.getMaxProgress(), 1)));
  setText("help/label", Global::_ln("taskhelp." + task_.getHelpKey() + ".text"));
  hideDescription();
  // Each has a button of its own, or a double tap would close the help at once.
  for (const bool shown : {true, false})
    button(shown ? "info" : "help/close", [this, shown] {
      // The row switches first and then raises its signal, on which the briefing closes the help
      // of the other rows.
      showDescription(shown);
      change();
    });
  if (skippable) button("speedbtn", [this] { skip(); });
}

void MissionTaskRender::completed() {
  // Rebuilding clears isOpen_, so later events neither draw the row again nor repeat the marker's
  // animation.
  if (!isOpen_ || !task_.isComplete()) return;
  build();
  Global::engine->motion.tween(scope_, ui->part("marker"), 0.5).from("scale", 0).ease(Ease::backOut);
}

void MissionTaskRender::showDescription(bool shown) {
  // The help takes the place of the label and icon, so they are switched together. A complete row
  // has no help and is left alone.
  if (!isOpen_) return;
  setVisible("help", shown);
  setVisible("label", !shown);
  setVisible("icon", !shown);
}

void MissionTaskRender::skip() {
  // The names are copied, so the lambda below doesn't need the row.
  const std::string mission = mission_->getName(), task = taskName();
  std::string product = Global::_ln("task." + task + ".text");
  if (dialog_ == ServerRequest::Dialog::classic)
    product = Global::_ln("mission.task_prefix.text") + " " + product;
  sendRequest(scope_, {.price = Price::solar(task_.getSkipCost()),
                       .title = "dialog.skipmissiontask.title",
                       .description = "skipmissiontask.desc",
                       .product = product,
                       .okText = "skipnow.name",
                       .dialog = dialog_,
                       .button = ui->part("speedbtn"),
                       .send =
                           [mission, task] {
                             // skipTask() keeps its default of a paid skip. The tracker counts the
                             // request, whatever the server answers.
                             MissionController::get().skipTask(mission, task);
                             Global::tracker->sendEvent("Mission", "SkipMissionTask", mission + "_" + task,
                                                        "1");
                           },
                       .answer = "onSkippedTask",
                       .about = task});
}

}  // namespace quennary
