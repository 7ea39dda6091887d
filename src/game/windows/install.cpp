#include "game/core/features.h"
#include "game/core/global.h"
#include "game/core/keyboard.h"
#include "game/windows/arrows/samples.h"
#include "game/windows/samples.h"
#include "game/windows/ui_window.h"

namespace quennary {

void installWindows(Features& features) {
  // The names of the open windows, from the bottom up.
  features.add(ConsoleValue{"windows", [] {
                              std::string names;
                              for (const auto& window : UIWindow::openWindows())
                                names.append(names.empty() ? "" : ",").append(window->name.text());
                              return Value(names.empty() ? "none" : names);
                            }});
  features.add(ConsoleValue{"keys-locked", [] { return Value(Global::keyboard->locked()); }});
  addWindowSamples(features);
  addArrowSamples(features);
}

}  // namespace quennary
