#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

#include "base/value.h"

namespace quennary {

/// An event for the collector: `LevelUpAnalyticsEvent::instance().track(Value::object({...}))`. There is one
/// object of each kind for the whole run. Raising one is always safe; without the collector's key nothing is
/// sent.
class BaseAnalyticsEvent {
 public:
  explicit BaseAnalyticsEvent(std::string_view name) : data_(Value::object({{"eventName", name}})) {}

  /// Sends it with these "eventParams"; without any, with those of the last time.
  void track(const Value& eventParams = {});
  Value& data() { return data_; }

 private:
  Value data_;
};

template <size_t Size>
struct AnalyticsEventName {
  constexpr AnalyticsEventName(const char (&name)[Size]) { std::copy_n(name, Size, text); }
  char text[Size];
};

template <AnalyticsEventName Name>
struct NamedAnalyticsEvent {
  static BaseAnalyticsEvent& instance() {
    static BaseAnalyticsEvent event(Name.text);
    return event;
  }
  /// For events that count once in a run.
  static void trackOnce(const Value& eventParams = {}) {
    if (!std::exchange(isSended, true)) instance().track(eventParams);
  }
  static inline bool isSended = false;
};

// The catalogue.
using AccountConnectAnalyticsEvent = NamedAnalyticsEvent<"accountConnect">;
using AccountLoginAnalyticsEvent = NamedAnalyticsEvent<"accountLogin">;
using BoosterUsedAnalyticsEvent = NamedAnalyticsEvent<"boosterUsed">;  ///< AnalyticsParams::booster
using ClientDeviceAnalyticsEvent = NamedAnalyticsEvent<"clientDevice">;
using CreatePVPAnalyticsEvent = NamedAnalyticsEvent<"createPvp">;  ///< matchType, UIAction
using GameEndedAnalyticsEvent = NamedAnalyticsEvent<"gameEnded">;
using GameStartedAnalyticsEvent = NamedAnalyticsEvent<"gameStarted">;
using LevelUpAnalyticsEvent = NamedAnalyticsEvent<"levelUp">;  ///< AnalyticsParams::levelUp
using LoadCompletedAnalyticsEvent = NamedAnalyticsEvent<"loadCompleted">;
using MissionCompletedAnalyticsEvent = NamedAnalyticsEvent<"missionCompleted">;  ///< AnalyticsParams::mission
using MissionSkippedAnalyticsEvent = NamedAnalyticsEvent<"missionSkipped">;      ///< and missionTaskName
using MissionStartedAnalyticsEvent = NamedAnalyticsEvent<"missionStarted">;
using NewPlayerAnalyticsEvent = NamedAnalyticsEvent<"newPlayer">;
using OptionsAnalyticsEvent = NamedAnalyticsEvent<"options">;  ///< action, option
using PvpHudAnalyticsEvent = NamedAnalyticsEvent<"pvpHud">;
using PvpSuccessAnalyticsEvent = NamedAnalyticsEvent<"pvpSuccess">;      ///< matchType
using SearchingPvpAnalyticsEvent = NamedAnalyticsEvent<"searchingPvp">;  ///< UIAction
using TransactionAnalyticsEvent = NamedAnalyticsEvent<"transaction">;    ///< AnalyticsParams::itemPurchase
using TutorialCompletedAnalyticsEvent = NamedAnalyticsEvent<"tutorialCompleted">;
using TutorialStartedAnalyticsEvent = NamedAnalyticsEvent<"tutorialStarted">;
using TutorialStepCompletedAnalyticsEvent = NamedAnalyticsEvent<"tutorialStepCompleted">;

/// Start-up fills it in; nothing raises it.
struct AppsFlyerAttributionAnalyticsEvent : NamedAnalyticsEvent<"appsFlyerAttribution"> {
  static void setEventParams(std::string_view installReferrer);
  static inline bool isNeedSendAppsFlyerEvent = false;
};

/// The parameters of the events that have more than a few plain ones.
struct AnalyticsParams {
  static Value clientDevice();
  static Value booster(int weaponSlot);
  static Value levelUp(int level, const Value& creditsReward);  ///< none for a level without rewards
  static Value mission(bool isTutorial, int storyId, std::string_view name);

  struct Item {
    int id = 0;
    std::string name, mainCategory;
    int amount = 1;
  };
  /// `price` is that of one unit.
  static Value itemPurchase(const Item& item, int64_t price, bool premium,
                            std::string_view transactionName = "buy Item");
  static Value packPurchase(std::string_view pack, int64_t cents, std::string_view currency);
};

}  // namespace quennary
