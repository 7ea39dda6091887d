#include "game/social/jobs/board/job_tile.h"

#include <fmt/format.h>

#include <algorithm>
#include <numbers>

#include "base/words.h"
#include "controls/press.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/social/groups/hud/sector_preview.h"
#include "game/space/map/map_rules.h"
#include "game/space/ships/player.h"
#include "game/space/world/sector_controller.h"

namespace quennary {
namespace {

constexpr float kTilePitch = 114;
constexpr double kRingSpeed = std::numbers::pi / 2;  // in a second
constexpr std::pair<const char*, int> kClassMarks[] = {
    {"tank", UnitClass::tank}, {"support", UnitClass::support}, {"fighter", UnitClass::damage}};

std::string_view tileArtOf(const GroupMissionJob& job) {
  if (job.isInstanceMission()) return "UI_GROUPMISSION_HIVESPAWN";
  return job.isLocalGroupJob() ? "UI_GROUPMISSION_JOB_HELP" : "UI_GROUPMISSION_JOB";
}

}  // namespace

DisplayObjectPtr makeMaterialIcon(std::string_view material, int size) {
  const std::string model = fmt::format("material_size_{}_{}", lowerCase(material), size);
  if (!Global::models->has(model)) return nullptr;
  const DisplayObjectPtr icon = Global::models->getDisplay(model);
  icon->centrePivot();
  return icon;
}

DisplayObjectPtr buttonIn(const ClipSprite& group) {
  const DisplayObjectPtr button = group.part("btn");
  for (const DisplayObjectPtr& part : group.children()) part->touchable = part == button;
  return button;
}

JobTile::JobTile(const GroupMissionJob& job, Marks marks)
    : UIElementGpu(tileArtOf(job)), job_(job), marks_(marks), art_(tileArtOf(job)) {
  DisplayObject& ring = *ui->part("rotator");
  ring.onFrame(scope_, [&ring](double seconds) { ring.rotation += float(seconds * kRingSpeed); });
  Global::engine->motion.tween(scope_, ui->part("material"), 0.3).from("scale", 0.4);
}

bool JobTile::fits(const GroupMissionJob& job) const {
  return job.getName() == job_.getName() && tileArtOf(job) == art_;
}

bool JobTile::isDisabled() const {
  if (!job_.isInstanceMission()) return false;
  const Player* const ship = Global::getPlayer();
  return !ship || ship->getShipBlueprint().size() != job_.getGroup()->getLeaderShipSize() ||
         Global::basePlayer->getXPLevel() < kRaidLevel;
}

void JobTile::show(const GroupMissionJob& job) {
  job_ = job;
  const GroupPtr group = job.getGroup();
  setText("members", fmt::format("{}/{}", group->getMemberCount(), group->getMaxMemberCount()));
  setVisible("rotator", group->hasStarted());
  pulse(!group->hasStarted() && !isDisabled());
  showMarks(*group);
  if (!job.isInstanceMission()) return showSector(*group);
  showRaidMarks(*ui, *group);
  setVisible("jobicon", !isDisabled());
  setVisible("jobicon_disabled", isDisabled());
}

void JobTile::showSector(const Group& group) {
  const SectorPtr sector = Global::getSector()->getSector(group.getLocation());
  const bool known = sector && !sector->isInstanceSector();
  const SectorYield yield = known ? yieldOf(*sector) : SectorYield();
  const DisplayObjectPtr icon = makeMaterialIcon(yield.material, yield.amount);
  const auto holder = ui->get<Container>("material");
  holder->clear();
  if (icon) holder->add(icon);
  setVisible("fight", !icon);
  setText("sector", known ? sector->getDisplayName() : "");
}

void JobTile::showMarks(const Group& group) {
  setVisible("pirate", job_.isPirateMission());
  setVisible("storm", job_.isStormMission());
  setVisible("alert", job_.isAlertMission());
  setVisible("beginner", group.isBeginner());
  for (const auto& [mark, unitClass] : kClassMarks) {
    const bool absent = marks_ == Marks::absent && group.membersOf(unitClass) == 0;
    setVisible(mark, !group.isBeginner() && (group.lacks(unitClass) || absent));
  }
}

void JobTile::pulse(bool on) {
  if (std::exchange(pulses_, on) == on) return;
  pulse_.reset();
  ui->alpha = 1;
  if (on) Global::engine->motion.tween(pulse_, ui, 0.5).to("alpha", 0.75).yoyo();
}

std::shared_ptr<JobTile> JobRow::tileOf(std::string_view job) const {
  for (const auto& tile : tiles_)
    if (tile->job().getName() == job) return tile;
  return nullptr;
}

std::shared_ptr<JobTile> JobRow::makeTile(const GroupMissionJob& job) {
  const auto tile = add(make<JobTile>(job, marks_));
  onPress(tile->companion<Scope>(), *tile, [this, &tile = *tile] {
    const GroupMissionJob chosen = tile.job();  // the tile may not outlast the choice
    if (!tile.isDisabled() && chosen.getGroup()) chosen_(chosen);
  });
  return tile;
}

void JobRow::show(const Jobs& jobs) {
  std::vector<std::shared_ptr<JobTile>> shown;
  for (const GroupMissionJob& job : jobs) {
    std::shared_ptr<JobTile> tile = tileOf(job.getName());
    if (!tile || !tile->fits(job)) tile = makeTile(job);
    tile->x = kTilePitch * float(shown.size());
    shown.push_back(tile);
    tile->name = Name(fmt::format("job{}", shown.size()));
    tile->show(job);
  }
  for (const auto& old : std::exchange(tiles_, shown))
    if (std::ranges::count(shown, old) == 0) old->removeFromParent();
}

}  // namespace quennary
