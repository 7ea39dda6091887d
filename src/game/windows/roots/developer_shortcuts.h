#pragma once

namespace quennary {

class Console;

/// Adds the console's `dev NAME [NUMBER]`: aids for looking at the interface, and the requests that only a
/// test server answers. It is refused everywhere else.
void addDeveloperShortcuts(Console& console);

}  // namespace quennary
