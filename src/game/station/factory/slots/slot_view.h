#pragma once

#include "base/signal.h"
#include "controls/tile.h"
#include "game/core/utils.h"
#include "game/player/processes.h"
#include "game/station/frame/widgets/rings_animation.h"
#include "game/windows/pay/server_request.h"

namespace quennary {

class Button;
class CountdownRow;
class GpuStationController;

/// What the slots of the refinery, the factory and the mining bots differ in. Texts are language keys.
struct SlotKind {
  using Command = void (GpuStationController::*)(int slotId);

  const char *workingLabel, *amountLabel, *collectedLabel;
  const char *speedUpTitle, *speedUpText;
  Command speedUp;
  ServerMessage spedUp;
  int mostSpeedUps;
  Command collect;
  ServerMessage collected;
  std::string (*runningAmount)(double) = Utils::numberFormat;
  std::string (*readyAmount)(double) = groupedCount;
  double glideSeconds = 1;   ///< of the countdown after a speed-up
  double shrinkSeconds = 0;  ///< a collected card shrinks away before its request leaves
};

/// The card of a slot that holds a job. While the job runs it has a countdown with the button "speedup" and
/// perhaps "increase"; when that is over, "collect"; for a damaged bot, "repair". It follows the job's record
/// and the server's time by itself, and shows no purchase before the server has confirmed it.
class SlotView : public LayoutGroup {
 public:
  /// `collecting` lasts from the tap to the server's answer.
  enum class State { running, ready, collecting, damaged };

  const TimedProcess& process() const { return process_; }
  State state() const { return state_; }
  int result() const { return content().pictureItem; }  ///< the item type that the job makes
  /// The speed-up, collect or repair button, whichever it has now.
  const std::shared_ptr<Button>& mainButton() const { return mainButton_; }
  Signal<> changed;  ///< it has another state, or was sped up

  void draw(Renderer& renderer, const Look& parent) override;

 protected:
  /// What the card shows of its job.
  struct Content {
    std::string nameKey;
    int pictureItem = 0;
    const char* sourceLabel = nullptr;  ///< with the small picture of `sourceItem`, when it is ready
    int sourceItem = 0;
  };
  /// A paid button beside the speed-up. Without a price it is off.
  struct Offer {
    const char* label;
    ServerRequest action;
  };

  SlotView(const SlotKind& kind, TimedProcess process);
  /// For the end of a subclass's constructor.
  void show();
  int slotId() const;
  int amount() const;
  static GpuStationController& commands();
  /// Gives the next increase of the result its price. There is none without a listed price, where it would
  /// add nothing, or where no more fits into the storage even when that is empty.
  void fillIncrease(ServerRequest& increase, std::string_view resultName, int bought) const;

  virtual Content content() const = 0;
  /// While it runs an increase of the result, while it is damaged the repair.
  virtual std::optional<Offer> offer() const { return {}; }
  /// The frozen time of a damaged job in milliseconds; none for one that is whole.
  virtual std::optional<double> haltedTime() const { return {}; }
  /// Where its result needs room; none for what isn't material.
  virtual std::string_view storage() const { return {}; }
  virtual void collecting() {}  ///< at a tap on "collect"

 private:
  State currentState() const;
  void addRunning();
  void addReady(const Content& shown, const DisplayObjectPtr& stage);
  std::shared_ptr<Button> addOffer(Name id);
  void speedUp();
  void glide();
  void limitSpeedUps();
  void collect();
  /// If its storage has no room, an alert shows by how much it hasn't.
  bool checkStorageRoom() const;

  const SlotKind& kind_;
  const TimedProcess process_;
  State state_ = State::running;
  std::shared_ptr<Button> mainButton_;
  int shownAmount_ = 0;
  float size_ = 1;        // as it is drawn; its place in the row stays
  bool gliding_ = false;  // the bar is on its way to a new end
  Scope shown_, scope_;
};

/// A free slot, or the offer of a temporary one: rings that turn around an icon, and what a tap leads to.
class FactoryEmptySlot : public Tile {
 public:
  FactoryEmptySlot(std::string_view icon, std::string_view labelKey, bool extra = false,
                   RingsAnimationUI::Manner manner = RingsAnimationUI::Manner::steady);
};

}  // namespace quennary
