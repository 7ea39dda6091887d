#pragma once

#include <vector>

#include "base/scope.h"
#include "game/player/processes.h"

namespace quennary {

class BasePlayer;

/// The repairs of the player's ships: a recharge fills a shield up to its present maximum, a restore brings a
/// damaged maximum back. Processes that have ended stay until the lists are next replaced.
class RepairController {
 public:
  explicit RepairController(BasePlayer& player);

  void updateProcessList(const Value& recharges, const Value& restores);
  /// In place of a process with the same id.
  void addRechargeProcess(const Value& process) { put(recharges_, process); }
  void addRestoreProcess(const Value& process) { put(restores_, process); }

  RechargeProcess getRechargeProcess(int id) const {
    return firstWith(recharges_, &ShieldProcess::getId, id);
  }
  RestoreProcess getRestoreProcess(int id) const { return firstWith(restores_, &ShieldProcess::getId, id); }
  RechargeProcess getShipRechargeProcess(int ship) const {
    return firstWith(recharges_, &ShieldProcess::getShipId, ship);
  }
  RestoreProcess getShipRestoreProcess(int ship) const {
    return firstWith(restores_, &ShieldProcess::getShipId, ship);
  }

  // No caller in the game.
  const std::vector<RechargeProcess>& getRechargeProcesses() const { return recharges_; }
  const std::vector<RestoreProcess>& getRestoreProcesses() const { return restores_; }

 private:
  static void put(std::vector<ShieldProcess>& list, const Value& process);

  std::vector<ShieldProcess> recharges_, restores_;
  Scope scope_;
};

}  // namespace quennary
