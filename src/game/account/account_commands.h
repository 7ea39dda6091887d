#pragma once

namespace quennary {

class Console;
class Features;

/// Lets the console open the account's windows, and play the page and the social network that stand around
/// the game in other places.
void addAccountCommands(Console& console);
/// The same windows for the console's `open`.
void addAccountSamples(Features& features);

}  // namespace quennary
