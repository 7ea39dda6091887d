/*
 * Starts the outside services while the player's part is constructed, and turns events of the game
 * into reports for them. The constructor chooses the billing service, starts analytics, push
 * messages and attribution in that order, and then subscribes to logins, sector changes, packs and
 * new groups. Those subscriptions hang on scope_, while the delayed messages to the server hang on
 * registration_, which can be dropped without touching the rest. Without an account the
 * constructor stops early, so billing, push messages and attribution stay null and nothing is
 * subscribed.
 */
#include "game/services/platform_services.h"

#include <fmt/format.h>

#include "game/account/account_authentication.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/core/version.h"
#include "game/player/base_player.h"
#include "game/services/analytics/account_reports.h"
#include "game/services/analytics/amplitude_tracker.h"
#include "game/services/analytics/analytics_events.h"
#include "game/services/analytics/analytics_manager.h"
#include "game/services/analytics/mix_panel_helper.h"
#include "game/services/analytics/purchase_reports.h"
#include "game/services/analytics/report_queue.h"
#include "game/services/analytics/simplest_tracker.h"
#include "game/services/billing/billing_service_android.h"
#include "game/services/billing/billing_service_web.h"
#include "game/services/billing/test_store.h"
#include "game/services/device_words.h"
#include "game/services/platform/apps_flyer_manager.h"
#include "game/services/platform/chart_boost_helper.h"
#include "game/services/platform/easy_push_notification.h"
#include "game/services/platform/game_services.h"
#include "game/services/platform/sharing.h"
#include "game/services/surroundings.h"
#include "game/social/groups/fight_group_controller.h"
#include "game/space/hud/shared/own_ship.h"
#include "game/space/world/sector_controller.h"
#include "platform/device.h"
#include "platform/page.h"
#include "platform/page_link.h"

namespace quennary {
namespace {

// A group made for an instance sends the first event and no more. For a deathmatch with maxPlayers
// 3 the others are "3VS3" and "pvp_3v3_joined"; a group with another goal skips the PVP event and
// sends the fixed mission key to Amplitude.
void reportNewGroup(const NewFightgroup& group, bool ofInstance) {
  Global::tracker->sendEvent("Fightgroup", "Create", group.goal, "1");
  if (ofInstance) return;
  const bool match = group.goal == "fightgroup.pvpdeathmatch.name";
  if (match) Global::tracker->sendEvent("Fightgroup", "PVP", fmt::format("{0}VS{0}", group.maxPlayers), "1");
  AmplitudeTracker::sendWithPlayer(AmplitudeTracker::EVENT_FIGHTGROUP_CREATED,
                                   match ? fmt::format("pvp_{0}v{0}_joined", group.maxPlayers)
                                         : AmplitudeTracker::KEY_USER_FIGHTGROUP_MISSION_CREATED);
}

}  // namespace

PlatformServices::PlatformServices(BasePlayer& player)
    : googleGames(std::make_unique<GoogleGamesManager>()),
      mail(std::make_unique<MailControllerMobile>()),
      other(std::make_unique<GenericMessageControllerMobile>()) {
  // Tests of other features have a player without an account, and need none of this.
  if (!Global::account) return;
  // A store kit decides first. Without one, a game inside a page gets the web billing, and one
  // outside a page gets the Android billing, with a TestStore made before it if the setting
  // "test_store" isn't empty.
  const bool hasStore = ServiceKit("store").supported();
  if (PageLink::present() && !hasStore) {
    billing = std::make_unique<BillingServiceWeb>(*Global::account);
  } else {
    if (!hasStore && !serviceSetting("test_store").empty()) testStore_ = std::make_unique<TestStore>();
    billing = std::make_unique<BillingServiceAndroid>(Global::account->calls);
  }

  ChartBoostHelper::initAndroid();
  AnalyticsManager::instance().init();
  GameStartedAnalyticsEvent::instance().track(Value::object({{"clientVersion", Version::readable()}}));
  // The device is described when the timer fires, not now, because clientDevice() is called inside
  // the function.
  player.clock.after(scope_, 500ms,
                     [] { ClientDeviceAnalyticsEvent::instance().track(AnalyticsParams::clientDevice()); });
  // find() returns 0 just when the system's name begins with "Android 5", so "Android 5.1" gets no
  // push service while "Android 15" does. The pointer then stays null, which is why its users test
  // it.
  if (Device::current().system.find("Android 5") != 0) {
    easyPushNotification = std::make_unique<EasyPushNotification>(player.clock);
    easyPushNotification->init();
  }
  // Gets null where push messages are left out. The member is declared after easyPushNotification
  // and is therefore destroyed before the object it was given.
  attribution_ = std::make_unique<AppsFlyerManager>(easyPushNotification.get());
  // The referrer may be known already or arrive later, so the update is both connected to the
  // change and called once by hand.
  Global::referrer->changed.connect(scope_, [this] { updateMarketingIdentifier(); });
  updateMarketingIdentifier();
  Global::account->facebook.resumeLogin();

  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::REINIT, [this] { loggedIn(); });
  Global::dispatcher->addEventListener(scope_, ChangeLevelEvent::onLevelChange, [this] { enteredSector(); });
  Global::server->addExtensionListener(scope_, "onPackEncashed",
                                       [this](const Value& news) { packArrived(news); });
  reportSpending(scope_);
  Global::requests->fightgroupCreated.connect(scope_, reportNewGroup);
  Page::offer(scope_, "onCloseGame", [](const Value&) {
    Global::getGroupController()->leaveCurrent();
    return Value();
  });
}

// The analytics manager and the report queues are static and outlive the player, so they have to
// be disconnected and emptied here.
PlatformServices::~PlatformServices() {
  AnalyticsManager::instance().disconnect();
  Reports::eventApi.clear();
  Reports::webAnalytics.clear();
}

PlatformServices& PlatformServices::get() { return Global::basePlayer->part<PlatformServices>(); }

// An empty text means that no referrer is known yet; the next change signal brings another try.
void PlatformServices::updateMarketingIdentifier() {
  const std::string referrer = Surroundings::installReferrer();
  if (referrer.empty()) return;
  Global::tracker->sendUtmData();
  AppsFlyerAttributionAnalyticsEvent::setEventParams(referrer);
  MixPanelHelper::init();
}

// Runs at each REINIT, so it may run more than once for one player. billing needs no test, as the
// constructor sets it before it adds this listener.
void PlatformServices::loggedIn() {
  AccountReports::enteredGame();
  billing->init();
  if (gameCenter) gameCenter->authenticateUser();
  if (easyPushNotification) easyPushNotification->addPlayerTags();
}

void PlatformServices::enteredSector() {
  const SectorPtr& sector = Global::getSector()->getCurrent();
  AmplitudeTracker::sendWithPlayer(AmplitudeTracker::EVENT_SECTOR_ENTERED,
                                   AmplitudeTracker::sectorProperty(sector->getDisplayName()));
}

void PlatformServices::shipArrived() {
  Surroundings::logSocialEvent(hasFoughtFirstFight() ? "join_sector" : "join_tutorial_sector", 0,
                               Value::object({{"kv_sector", Surroundings::sectorName()}}));
  if (easyPushNotification) easyPushNotification->addPlayerTags();
  // Drops the timers of an earlier arrival. With arrivals at 0 s and 3 s, the name goes out once,
  // at 8 s, and the client at 13 s.
  registration_.reset();
  Clock& clock = Global::basePlayer->clock;
  // Devices without touch send the name and the client. Touch devices register for push messages
  // instead, and do nothing here if they have no push service.
  if (!Device::current().touch) {
    clock.after(registration_, 5s,
                [] { Global::requests->updateServerName(Surroundings::loginData()["name"].text()); });
    clock.after(registration_, 10s, [] { Global::requests->setClient(DeviceWords::client()); });
  } else if (easyPushNotification) {
    clock.after(registration_, 20s, [this] { easyPushNotification->registerDevice(); });
  }
}

void PlatformServices::packArrived(const Value& news) {
  // The news alone is not enough for a report: the player must also hold a pack of this id.
  const std::string pack = news["pack_id"].text();
  if (!Global::basePlayer->getPack(pack).isNone()) reportBoughtPack(scope_, *billing, pack);
}

}  // namespace quennary
