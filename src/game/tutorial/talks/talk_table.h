#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "display/geometry.h"

namespace quennary {

class ClipSprite;

/// One bubble of a talk.
struct TalkLine {
  enum Side { left, right };

  Side position = left;
  /// "faction" and "faction_enemy" (the two leaders), "faction_1", "faction_2", "girl" or "pirate".
  std::string speaker;
  std::string text;            ///< a language key; without one the bubble stays empty
  bool pushDownMobile = true;  ///< the bubble stands lower on phones and tablets
};

/// The lines of a talk; none for an unknown id.
std::vector<TalkLine> linesOfTalk(std::string_view id);

/// Who speaks: the pictures of the figure and of the scene behind it, and the name tag.
struct TalkCharacter {
  const char *figure, *station, *tower, *ship, *tag;
  std::string_view keys;  ///< the stem of the keys of name and role
  Rgb roleColour;

  bool isPirate() const { return keys == "pirate"; }
};

/// What a speaker looks like for the player's faction.
const TalkCharacter& characterOf(std::string_view speaker);
/// Writes "charname" and "title".
void fillNameTag(ClipSprite& tag, const TalkCharacter& character);

}  // namespace quennary
