#include "game/progress/missions/giver_art.h"

#include "game/assets/pictures/pictures.h"
#include "game/progress/missions/mission.h"
#include "game/tutorial/talks/talk_table.h"

namespace quennary {
namespace {

constexpr float kPortraitScale = 0.5f;  // they are drawn with two pixels for each unit

}  // namespace

std::string speakerOfGiver(int giver) {
  if (giver == Story::TUTORIAL) return "girl";
  if (giver == Story::FACTION_LEADER) return "faction";
  return giver == Story::PIRATE ? "pirate" : "";
}

void showGiverFigure(Container& holder, int giver) {
  const std::string speaker = speakerOfGiver(giver);
  holder.touchable = false;
  if (!speaker.empty())
    holder.add(make<LoaderImage>("people", characterOf(speaker).figure, true))->setScale(kPortraitScale);
}

DisplayObjectPtr makeGiverHead(int giver) {
  const std::string speaker = speakerOfGiver(giver);
  if (speaker.empty()) return make<Container>();
  const auto head = make<LoaderImage>("people", std::string(characterOf(speaker).figure) + "_head", true);
  head->setScale(kPortraitScale);
  head->touchable = false;
  return head;
}

}  // namespace quennary
