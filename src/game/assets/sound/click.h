#pragma once

namespace quennary {

/// The sound of every button. Controls that are shown without the game's content stay silent.
void playClick();

}  // namespace quennary
