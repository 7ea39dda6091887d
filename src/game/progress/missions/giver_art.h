#pragma once

#include <string>

#include "display/display_object.h"

namespace quennary {

/// The speaker of the talks who gives missions of this kind (Story::Giver); empty for an unknown one.
std::string speakerOfGiver(int giver);
/// Puts the giver, from the chest up, into the middle of a holder.
void showGiverFigure(Container& holder, int giver);
/// The round picture of the head, with its origin in the middle.
DisplayObjectPtr makeGiverHead(int giver);

}  // namespace quennary
