#pragma once

#include <functional>

#include "game/social/jobs/job.h"
#include "game/windows/ui_element.h"

namespace quennary {

/// The picture of a material in one of three sizes, with its origin in the middle; nullptr if there is none.
DisplayObjectPtr makeMaterialIcon(std::string_view material, int size);

/// The part "btn" of a group whose other parts are its icon and label, which now let touches through.
DisplayObjectPtr buttonIn(const ClipSprite& group);

/// One job as a card: where the group goes, what can be gained there, how full it is and which ships it
/// lacks. It pulses while the group gathers, and a ring turns once that has started.
class JobTile final : public UIElementGpu {
 public:
  /// The board marks a class of ship when the group is short of it, the strip also when it has none.
  enum class Marks { lacking, absent };
  JobTile(const GroupMissionJob& job, Marks marks);

  const GroupMissionJob& job() const { return job_; }
  /// Whether it has the art for that job, so that show() can take it.
  bool fits(const GroupMissionJob& job) const;
  void show(const GroupMissionJob& job);
  /// A raid for ships of another size, or above the player's level.
  bool isDisabled() const;

 private:
  void showSector(const Group& group);
  void showMarks(const Group& group);
  void pulse(bool on);

  GroupMissionJob job_;
  const Marks marks_;
  const std::string_view art_;
  bool pulses_ = false;
  Scope pulse_;
};

/// Up to three tiles side by side, named "job1" to "job3". A job keeps its tile while it is shown, so that a
/// new list neither restarts its motion nor takes a press away.
class JobRow final : public Container {
 public:
  static constexpr size_t kPlaces = 3;
  using Chosen = std::function<void(const GroupMissionJob&)>;
  JobRow(JobTile::Marks marks, Chosen chosen) : marks_(marks), chosen_(std::move(chosen)) {}

  /// Each of them must have a group.
  void show(const Jobs& jobs);
  const std::vector<std::shared_ptr<JobTile>>& tiles() const { return tiles_; }
  std::shared_ptr<JobTile> tileOf(std::string_view job) const;

 private:
  std::shared_ptr<JobTile> makeTile(const GroupMissionJob& job);

  const JobTile::Marks marks_;
  const Chosen chosen_;
  std::vector<std::shared_ptr<JobTile>> tiles_;
};

}  // namespace quennary
