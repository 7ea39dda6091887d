#pragma once

#include <functional>
#include <vector>

#include "game/assets/models/clip_sprite.h"
#include "game/progress/missions/mission.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

/// The column of round heads below the player's status: up to two missions, and in their place a level-up or
/// a reward that waits to be opened. A level-up that nobody has opened goes with the sector, but outlasts a
/// pause, and waits where no head is seen: in the station, in a raid or in a quick match. Events only change
/// the state; update() decides from it what is seen.
class UIMissionHeads {
 public:
  /// Shows the window of a level-up or reward head, which then disappears.
  using Open = std::function<void()>;

  /// `places` holds the containers of the heads.
  explicit UIMissionHeads(std::shared_ptr<ClipSprite> places);
  /// nullptr before the HUD has been made.
  static UIMissionHeads* current();

  // There is one level-up head at most. The next takes its place, but a domination level leaves that of an
  // experience level there.
  void addLevelUpHead(int level, Open open);
  void addDPLevelUpHead(int level, Open open);
  void addShipLevelUpHead(const DisplayObjectPtr& picture, Open open);  ///< `picture` may be nullptr
  void addWeaponLevelUp(const DisplayObjectPtr& picture, Open open) {
    addShipLevelUpHead(picture, std::move(open));
  }
  void addAlertRewardHead(int winningFaction, Open open);
  void removeAlertHead() { remove(reward_); }

  /// Hides the missions until the heads next change, for a splash that flies to their place.
  void hideAll();
  /// For talks. The job's head stays.
  void setVisible(bool visible);
  /// The job's head takes the first row.
  void setJobShown(bool shown);

  // These are nullptr without such a head.
  DisplayObjectPtr getHeadUI1() const { return heads_.empty() ? nullptr : heads_[0].ui; }
  DisplayObjectPtr getLevelUpUI() const { return levelUp_; }
  void showTutorialArrowOnHead() { point("tutorialarrow.collectmission.text", getHeadUI1()); }
  void showLevelUpArrow() { point("tutorialarrow.collectlevelup.text", levelUp_); }

  /// Removes all but the reward head, and a level-up that nobody could open yet.
  void clear();

  // No caller in the game.
  DisplayObjectPtr getHeadUI2() const { return heads_.size() < 2 ? nullptr : heads_[1].ui; }

 private:
  enum class Flag { none, fresh, progress, complete };
  struct Head {
    MissionPtr mission;
    std::shared_ptr<ClipSprite> ui;
    Flag flag;
  };

  void showMissions();
  Head makeHead(const MissionPtr& mission);
  void openMissionHead(const std::string& name);
  Head* find(const std::string& mission);
  void addPriorityHead(std::shared_ptr<ClipSprite>& place, std::string_view model, Rgb glow,
                       const std::string& label, Open open);
  void remove(std::shared_ptr<ClipSprite>& priorityHead);
  void point(std::string_view key, const DisplayObjectPtr& head);
  void update();
  void arrange();
  DisplayObjectPtr containerOf(size_t head) const;
  static void show(const Head& head);

  const std::shared_ptr<ClipSprite> places_;
  const std::shared_ptr<ClipSprite> firstPlace_ =
      places_->clip("head1");  // a highlight lifts it out of places_
  std::vector<Head> heads_;
  std::shared_ptr<ClipSprite> levelUp_, reward_;
  bool levelUpSeen_ = false;
  bool jobShown_ = false;
  TutorialUIArrowGpu tutorialArrowOnHead;
  Scope scope_;
};

}  // namespace quennary
