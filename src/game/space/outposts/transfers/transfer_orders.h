#pragma once

#include <optional>
#include <string>
#include <vector>

#include "display/display_object.h"
#include "game/player/items.h"

// What the player can order of an outpost's transfer slots. Each order is a ServerRequest; the transfer model
// hears the outcome.
namespace quennary {

struct MaterialTransferSlot;
struct OutpostUpgradeLevel;

/// What one transfer would take of the ship's cargo.
struct TransferOffer {
  CargoItem material;
  int transferCut = 0;  ///< arrives in the station
  int builderCut = 0;   ///< stays with the outpost's builder
};
/// For the last material of which anything would arrive. The builder pays no fee.
std::optional<TransferOffer> transferOffer(const std::vector<CargoItem>& materials,
                                           const OutpostUpgradeLevel& level, bool isBuilder);

/// The station's storage for raw material, with what is on its way there. A capacity of 0 is unknown.
struct RawStorage {
  int stored = 0, capacity = 0;
};
RawStorage rawStorage();
/// Whether it has any room. If not, an alert says so.
bool checkRawStorage();

/// The pop-up asks with alerts. The window asks with the solar dialogs, and names only what has room.
enum class TransferView { popup, window };

/// The orders of one board. A question that is open ends with it.
class TransferOrders {
 public:
  explicit TransferOrders(TransferView view) : view_(view) {}

  void transfer(const TransferOffer& offer, const DisplayObjectPtr& button);
  void temporarySlot(const TransferOffer& offer, const DisplayObjectPtr& button);
  void extraSlot(const DisplayObjectPtr& button);
  void speedUp(const MaterialTransferSlot& slot, const DisplayObjectPtr& button);
  /// The key of the words above a running transfer's bar.
  const char* runningKey() const;

 private:
  int namedAmount(const TransferOffer& offer) const;

  const TransferView view_;
  Scope speedingUp_;  // one transfer, until it has arrived
  Scope scope_;
};

/// The key for what a speed-up brings after so many: "50_", "75_" or "100_" and the stem. Empty after the
/// last.
std::string speedUpName(int times, std::string_view stem);
std::string materialName(int itemTypeId);

}  // namespace quennary
