#include "game/shell/debug_panel.h"

#include "controls/layout_group.h"
#include "controls/theme.h"
#include "game/shell/game.h"
#include "platform/device.h"

namespace quennary {

DebugPanel::DebugPanel(Game& game) {
  name = "debugger";
  const auto parts = theme::window("Debugger", column(10));
  const auto addButton = [&](const char* label, std::function<void()> press) {
    const auto button = parts.content->add(theme::button(label));
    button->name = label;
    button->setLimits({260, 52}, {});
    button->onTriggered(scope_, std::move(press));
  };
  addButton("memwarning", [&game] { game.memory.onReceiveMemoryWarning(); });
  addButton("SFR", [&game] { game.logMessages(!game.logsMessages()); });
  parts.close->onTriggered(scope_, [this] {
    const DisplayObjectPtr kept = shared_from_this();
    removeFromParent();
  });
  add(parts.window);
  // Fingers need more room than this plain window gives them.
  if (Device::current().touch) parts.window->setScale(1.5f);
}

}  // namespace quennary
