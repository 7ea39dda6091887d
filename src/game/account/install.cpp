/*
 * Registers the account's console commands and samples with the game's features.
 */
#include "game/account/account_commands.h"
#include "game/core/features.h"

namespace quennary {

void installAccount(Features& features) {
  features.add(ConsoleCommands{addAccountCommands});
  addAccountSamples(features);
}

}  // namespace quennary
