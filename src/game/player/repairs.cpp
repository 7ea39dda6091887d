#include "game/player/repairs.h"

#include "game/player/base_player.h"

namespace quennary {

RepairController::RepairController(BasePlayer& player) {
  player.informed.connect(scope_, [this](const Value& information) {
    updateProcessList(information["recharge_processes"], information["restore_processes"]);
  });
}

void RepairController::updateProcessList(const Value& recharges, const Value& restores) {
  recharges_ = recordsOf<RechargeProcess>(recharges);
  restores_ = recordsOf<RestoreProcess>(restores);
}

void RepairController::put(std::vector<ShieldProcess>& list, const Value& process) {
  const auto known = std::ranges::find(list, process["id"].number(), &ShieldProcess::getId);
  if (known == list.end())
    list.emplace_back(process);
  else
    *known = ShieldProcess(process);
}

}  // namespace quennary
