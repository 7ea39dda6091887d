#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "game/windows/ui_element.h"

// What several of the groups' windows have in common.
namespace quennary {

class KineticScrollListGpu;
class UIWindow;

inline constexpr char kGroupAtlas[] = "fightgroup_dynamic";

struct GroupColor {
  static constexpr Rgb plain = 0xE8F0F8, good = 0x7CE38B, bad = 0xFF3D6E, plenty = 0xFFB224;
};

/// Hides the window when the player becomes a member of any group.
void closeOnJoining(Scope& whileOpen, UIWindow& window);
/// False if the window was closed already, as it is for the second of two quick taps.
bool hideIfOpen(UIWindow& window);
/// Shows the one of "pirate", "storm", "alert", "faction1" and "faction2" that stands for the objective.
void showObjectiveIcon(ClipSprite& row, std::string_view objective);
/// Fills a holder of that size with one of the groups' scenes.
DisplayObjectPtr showGroupScene(Container& holder, std::string_view scene, Point size);
/// Keeps the player's jump tickets up to date in a raid's art. Without a ticket "confirmbtn" is hidden, and
/// "refillticketsbtn" sells new ones. A pop-up also sells them before the last one is used, by
/// "addticketsbtn".
void showRaidTickets(Scope& whileOpen, const std::shared_ptr<ClipSprite>& art, bool inPopup = false);

/// Rows that scroll in a window's "container", which is as large as its "view". The buttons "scrollup" and
/// "scrolldown" and the shades "darkenertop" and "darkenerbottom" show only where there is more to see.
class GroupRowList final : public UIElementGpu {
 public:
  explicit GroupRowList(ClipSprite& art);
  static std::shared_ptr<GroupRowList> addTo(ClipSprite& art);

  std::shared_ptr<ClipSprite> addRow(std::string_view model);
  void clearRows();

 private:
  const std::shared_ptr<Container> rows_ = make<Container>();
  std::shared_ptr<KineticScrollListGpu> scroller_;
};

}  // namespace quennary
