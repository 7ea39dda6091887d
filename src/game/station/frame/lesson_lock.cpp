/*
 * Disables and dims controls, and answers presses on them with a notice. open() undoes all of it
 * and also runs on destruction, so no control outlives the lock in its closed state.
 */
#include "game/station/frame/lesson_lock.h"

#include "controls/control.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/notifications.h"

namespace quennary {
namespace {

constexpr float kClosedAlpha = 0.45f;
constexpr char kNotice[] = "station.opens_later.text";

}  // namespace

void LessonLock::close(const std::shared_ptr<Control>& control) {
  // A control that is off isn't recorded, so open() won't enable what something else had disabled,
  // and closing twice adds no second press handler.
  if (!control->enabled()) return;
  control->setEnabled(false);
  control->alpha = kClosedAlpha;
  control->onTouch(presses_, [this](TouchEvent& event) {
    if (event.changed.phase == Touch::Phase::ended && !event.cancelled) tell();
  });
  closed_.push_back(control);
}

LessonLock::~LessonLock() { open(); }

void LessonLock::open() {
  presses_.reset();
  // The player has gone on since.
  if (std::exchange(told_, false) && Global::basePlayer)
    Global::basePlayer->part<NotificationController>().withdraw(Global::_ln(kNotice));
  // The list is emptied first, and controls destroyed meanwhile are skipped.
  for (const auto& closed : std::exchange(closed_, {}))
    if (const auto control = closed.lock()) {
      control->setEnabled(true);
      control->alpha = 1;
    }
}

void LessonLock::tell() {
  const std::string text = Global::_ln(kNotice);
  auto& notices = Global::basePlayer->part<NotificationController>();
  // Repeated presses don't stack the same notice.
  if (!notices.holds(text)) notices.show(text);
  told_ = true;
}

}  // namespace quennary
