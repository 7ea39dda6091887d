#pragma once

#include "game/assets/models/clip_sprite.h"
#include "game/social/jobs/job.h"

namespace quennary {

class UIGroupMissionSelect;

/// The first of the round heads below the player's status. Without a group it is the job-offer head, which
/// opens and closes the board; at home, where the board stays open, it is only a sign. In a group it is the
/// job head: what the group is after, how many it has, and beside it what it needs now: a button to call for
/// help or to fly home, or a short notice.
class JobHeads {
 public:
  enum class Offer { plain, toggle };
  explicit JobHeads(UIGroupMissionSelect& board) : board_(board) {}

  void addJobOfferHead(Offer state);
  /// Hides it and the board until the board is next checked; false if there is none.
  bool hideJobOfferHead();
  void showBoardOpen(bool open) const;

  /// Shows the player's group as it is now. A match has a head only while it waits for pilots.
  void updateJobHead();
  void removeJobHead();
  void clear();

 private:
  /// False if that is the art which it has already.
  bool setHead(std::string_view model, const char* name);
  void addJobHead(const GroupMissionJob& job);
  void showKind(const GroupMissionJob& job) const;
  void showTarget(const Group& group) const;
  void showState(const Group& group);
  void showMiningTime();
  void openGroupWindows() const;

  UIGroupMissionSelect& board_;
  std::shared_ptr<ClipSprite> head_;
  std::string_view model_;
  Group::State noticed_ = Group::State::unset;
  Scope notice_, shown_;
};

}  // namespace quennary
