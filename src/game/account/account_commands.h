#pragma once

namespace quennary {

class Console;

/// Lets the console open the account's windows, and play the page and the social network that stand around
/// the game in other places.
void addAccountCommands(Console& console);

}  // namespace quennary
