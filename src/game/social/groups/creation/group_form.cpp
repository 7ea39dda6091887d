#include "game/social/groups/creation/group_form.h"

#include <fmt/format.h>

#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/player/rented_packs.h"
#include "game/social/groups/dialogs/group_widgets.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/social/groups/hud/sector_preview.h"
#include "game/space/ships/player.h"
#include "game/space/world/sector_controller.h"
#include "rules/items.h"

namespace quennary {
namespace {

constexpr int kDifficulties = 3;
constexpr Point kMatchScene{336, 268};
constexpr Rgb kVerdictColors[] = {GroupColor::bad, GroupColor::good, GroupColor::plenty};
constexpr struct {
  int unitClass;
  const char* name;
} kUnitSteppers[] = {
    {UnitClass::tank, "tanks"}, {UnitClass::support, "supporter"}, {UnitClass::damage, "fighter"}};

}  // namespace

GroupForm::GroupForm(std::string sector, std::string objective, GroupCrew& crew)
    : sector_(std::move(sector)), objective_(std::move(objective)), crew_(crew) {
  setArt(isRaid() ? "UI_CREATE_INSTANCE_FIGHTGROUP" : "UI_CREATE_FIGHTGROUP");
  setText("step", "2/2");
  setText("objective", textOf(objective_));
  setVisible("option", false);
  control("minusplayer", [this] { crew_.resize(crew_.size - 1); });
  control("plusplayer", [this] { crew_.resize(crew_.size + 1); });
  for (const auto& stepper : kUnitSteppers) {
    const int unitClass = stepper.unitClass;
    control(fmt::format("special/{}_minus", stepper.name),
            [this, unitClass] { crew_.removeUnit(unitClass); });
    control(fmt::format("special/{}_plus", stepper.name), [this, unitClass] { crew_.addUnit(unitClass); });
  }
  if (isRaid())
    setUpRaid();
  else
    setUpSector();
  refresh();
}

GroupForm::Option GroupForm::offeredOption() const {
  const Player* const ship = Global::getPlayer();
  if (isMatch() && ship && ship->getShipBlueprint().getItemTypeId() == item::kStarterShip)
    return Option::beginners;
  const bool vip = Global::basePlayer->part<RentController>().anyIsActive(
      {Rentables::VIP1, Rentables::VIP2, Rentables::VIP3});
  return vip ? Option::privateGroup : Option::none;
}

void GroupForm::control(const std::string& part, std::function<void()> change) {
  button(part, [this, change = std::move(change)] {
    change();
    refresh();
  });
}

void GroupForm::setUpRaid() {
  crew_.setRaidDifficulty(difficulty_);
  for (int level = 0; level < kDifficulties; ++level)
    control(fmt::format("btndiff{}", level), [this, level] {
      difficulty_ = level;
      crew_.setRaidDifficulty(level);
    });
}

void GroupForm::setUpSector() {
  const SectorPtr sector = Global::getSector()->getSector(sector_);
  for (const char* part : {"sectortitle", "sectorname", "legend"}) setVisible(part, sector != nullptr);
  if (isMatch()) showGroupScene(*ui->get<Container>("versus"), "match", kMatchScene);
  if (!sector) return;
  setText("sectorname", sector->getDisplayName());
  ui->get<Container>("sector")->add(make<GroupSectorPreview>(*sector, GroupSectorPreview::Options{}));
}

void GroupForm::addOption() {
  option_ = offeredOption();
  if (option_ == Option::none) return;
  ticked_ = option_ == Option::beginners;
  setVisible("option", true);
  const char* const keys[][2] = {
      {"fightgroup.privategroup_title.name", "fightgroup.privategroup_subtitle.name"},
      {"fightgroup.only_beginner.name", "fightgroup.only_beginner_subtitle.name"}};
  const auto& [title, subtitle] = keys[option_ == Option::beginners];
  setText("option/closegrouptitle", Global::_ln(title));
  setText("option/closegroupsubtitle", Global::_ln(subtitle));
  control("option/checktrigger", [this] { ticked_ = !ticked_; });
  refresh();
}

void GroupForm::refresh() {
  const bool beginners = ticked_ && option_ == Option::beginners;
  if (beginners) crew_.minimums = {};
  setVisible("special", !beginners);
  setVisible("option/checkmark", ticked_);
  setText("numplayer", isMatch() ? fmt::format("{0} VS {0}", crew_.size) : std::to_string(crew_.size));
  for (const char* part : {"minusplayer", "plusplayer"}) setVisible(part, crew_.smallest < crew_.largest);
  if (!sector_.empty()) ui->text("numplayer")->setColor(kVerdictColors[size_t(crew_.verdict())]);
  for (const auto& [unitClass, stepper] : kUnitSteppers)
    setText(fmt::format("special/num{}", stepper), std::to_string(crew_.minimums[size_t(unitClass)]));
  for (int level = 0; isRaid() && level < kDifficulties; ++level)
    setVisible(fmt::format("diffselected{}", level), level == difficulty_);
}

void GroupForm::send() const {
  const NewFightgroup group{.name = Global::getGroupController()->proposeName(),
                            .goal = objective_,
                            .location = sector_,
                            .isPrivate = ticked_ && option_ == Option::privateGroup,
                            .maxPlayers = crew_.size,
                            .goalType = objectiveTypeOf(objective_),
                            .minTanks = crew_.minimums[UnitClass::tank],
                            .minSupports = crew_.minimums[UnitClass::support],
                            .minFighters = crew_.minimums[UnitClass::damage],
                            .pvpType = isMatch() ? "deathmatch" : "",
                            .isBeginner = ticked_ && option_ == Option::beginners};
  if (isRaid())
    Global::requests->createInstanceFightgroup(group, difficulty_);
  else
    Global::requests->createFightgroup(group);
}

}  // namespace quennary
