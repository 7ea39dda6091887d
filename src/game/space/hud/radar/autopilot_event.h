#pragma once

#include "game/core/dispatcher.h"

namespace quennary {

/// Notices of an autopilot that flies to a mission. Their names are reserved; nothing raises them.
struct AutoPilotEvent {
  static constexpr Notice<AutoPilotEvent> LINK_MISSION{"onlinkmission"}, UNLINK_MISSION{"onunlinkmission"};
  static constexpr Notice<AutoPilotEvent> AVAILABLE{"onapavailable"}, UNAVAILABLE{"onapunavailable"};
};

}  // namespace quennary
