#include "game/windows/banners/announcements.h"

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/loading_screen.h"
#include "game/player/base_player.h"
#include "game/player/whereabouts.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/ui_window.h"

namespace quennary {
namespace {

constexpr Point kAboveShip{0, -172}, kAboveFight{0, -215};
constexpr float kScaleInFight = 0.8f;
constexpr float kReadableBanner = 0.66f;  // the least scale at which its words can be read on a phone
constexpr float kShareOfLayout = 0.85f;   // of the scale that the layout has on this screen
constexpr double kBetweenSales = 3'600'000;

bool isFighting() { return Global::dispatcher->request<FightStatus>().fighting; }

/// Only the first lessons count, which lead through an hour without a pause. Later ones may wait for days.
bool isAtLeisure() {
  const auto place = Global::dispatcher->request<Whereabouts>();
  const bool safe = place.inHomeSector || Global::gamestate->isInState(GAMESTATE_STATION);
  return safe && !place.inGroup && Global::basePlayer->getValue("in_tutorial").view().empty();
}

/// A wheel or a button is held.
bool isPressing() {
  return std::ranges::any_of(Global::engine->stage->touches(), [](const Touch& touch) {
    return touch.phase != Touch::Phase::hover && touch.phase != Touch::Phase::ended;
  });
}

}  // namespace

Announcements::Announcements() {
  name = "announcements";
  touchable = false;
  Global::gpuUI->layer(UILayer::jump).onFrame(scope_, [this](double) { advance(); });
  // Whoever presses one thing may be about to press the next.
  Global::engine->stage->onTouch(scope_, [this](TouchEvent& event) {
    if (event.changed.phase == Touch::Phase::began) quietSince_ = Global::engine->clock.now();
  });
  Global::engine->stage->key.connect(scope_, [this](const KeyInput& key) {
    if (key.down) quietSince_ = Global::engine->clock.now();
  });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { clearAll(); });
}

Announcements& Announcements::get() { return Global::gpuUI->get<Announcements>(); }

void Announcements::announce(const std::shared_ptr<Banner>& banner) {
  banner->announced_ = Global::engine->clock.now();
  if (!banner->options().every)
    std::erase_if(waiting_, [&](const auto& other) { return other->name == banner->name; });
  const auto lower = [&](const auto& other) { return other->options().rank < banner->options().rank; };
  waiting_.insert(std::ranges::find_if(waiting_, lower), banner);
  advance();
}

void Announcements::withdraw(const Banner& banner) {
  std::erase_if(waiting_, [&](const auto& other) { return other.get() == &banner; });
  if (showing_.get() != &banner) return;
  const auto gone = std::exchange(showing_, nullptr);
  gone->removeFromParent();
}

void Announcements::clearAll() {
  waiting_.clear();
  windows_.clear();
  if (showing_) showing_->end();
}

void Announcements::openWhenQuiet(Scope& scope, std::function<void()> open, Duration quiet) {
  windows_.push_back({std::make_shared<Callback<>>(scope, std::move(open)), quiet});
}

void Announcements::openAtLeisure(Scope& scope, std::function<void()> open, Duration quiet) {
  openWhenQuiet(scope, std::move(open), quiet);
  windows_.back().moment = Moment::leisure;
}

void Announcements::openForSale(Scope& scope, std::function<void()> open) {
  openWhenQuiet(scope, std::move(open));
  windows_.back().moment = Moment::sale;
}

bool Announcements::postpone(UIWindow& window, Duration quiet) {
  if (!window.options.afterFight) return false;
  openWhenQuiet(scope_, window.options.afterFight, quiet);
  window.hide();
  return true;
}

/// A window has the keys and the middle of the screen, and a stranger could choose the moment.
void Announcements::clearForFight() {
  if (!isFighting()) return;
  for (const auto& window : UIWindow::openWindows()) postpone(*window);
}

void Announcements::advance() {
  clearForFight();
  const Duration now = Global::engine->clock.now();
  std::erase_if(waiting_, [&](const auto& other) {
    const Duration fresh = other->options().fresh;
    return fresh > 0s && now - other->announced_ > fresh;
  });
  const bool room = hasRoom();
  if (!room && showing_) interrupt();
  if (room && !showing_ && !waiting_.empty()) showNext();
  std::erase_if(windows_, [](const WaitingWindow& window) { return !window.open->live(); });
  if (!isQuiet() || isPressing()) quietSince_ = now;
  if (std::ranges::any_of(UIWindow::openWindows(), [](const auto& window) { return window->options.offer; }))
    nextSale_ = Global::server->getServerTime() + kBetweenSales;
  const auto next = std::ranges::find_if(windows_, [&](const WaitingWindow& window) {
    return now - quietSince_ >= window.quiet && hasCome(window.moment);
  });
  if (next == windows_.end()) return;
  const CallbackPtr<> open = std::move(next->open);
  windows_.erase(next);
  quietSince_ = now;
  open->last();
}

std::string Announcements::names() const {
  std::string all = showing_ ? std::string(showing_->name.text()) : "";
  for (const auto& banner : waiting_) all.append(all.empty() ? "" : ",").append(banner->name.text());
  return all.empty() ? "none" : all;
}

bool Announcements::isAnnounced(std::string_view name) const {
  const auto isIt = [&](const auto& banner) { return banner && banner->name.text() == name; };
  return isIt(showing_) || std::ranges::any_of(waiting_, isIt);
}

bool Announcements::isCalm() const { return !showing_ && waiting_.empty() && !isFighting(); }

bool Announcements::isQuiet() const {
  return isCalm() && hasRoom() && std::ranges::none_of(UIWindow::openWindows(), [](const auto& window) {
           return window->options.closable;
         });
}

bool Announcements::hasCome(Moment moment) const {
  if (moment >= Moment::leisure && !isAtLeisure()) return false;
  return moment < Moment::sale || Global::server->getServerTime() >= nextSale_;
}

void Announcements::showNext() {
  showing_ = waiting_.front();
  waiting_.pop_front();
  const bool fighting = isFighting();
  // Below every window, so that one which opens also covers an emblem that is still flying to the HUD.
  Global::gpuUI->layer(UILayer::windows).insert(shared_from_this(), 0);
  Global::resizer->registerElementGpu(
      shared_from_this(), {ALIGN_CENTER, fighting ? kAboveFight : kAboveShip, SCALEGROUP_ORIGINAL, Point{}});
  // It grows with the screen, as the ships do, though the HUD around it doesn't.
  const float readable =
      std::max(kShareOfLayout, kReadableBanner / Global::resizer->scaleOf(SCALEGROUP_ORIGINAL));
  add(showing_)->setScale(fighting ? readable * kScaleInFight : readable);
  showing_->begin();
}

/// A banner whose art was still being loaded has told nothing yet, so its turn comes again.
void Announcements::interrupt() {
  const std::shared_ptr<Banner> banner = showing_;
  if (banner->getUI()) return banner->dismiss();
  banner->end();
  waiting_.push_front(banner);
}

/// Neither a window nor anything else that covers the screen is there. A jump hides the HUD until its film is
/// over.
bool Announcements::hasRoom() const {
  const GameStartup& state = *Global::gamestate;
  if (!state.isStateReady() || !Global::gpuUI->isNormalUIShown() || Global::loadingScreen->shown())
    return false;
  if (!state.isInState(GAMESTATE_SPACE) && !state.isInState(GAMESTATE_STATION)) return false;
  if (state.isInState(GAMESTATE_SPACE) && Global::gpuUI->layer(UILayer::hud).alpha < 1) return false;
  const Stage& screen = *Global::engine->stage;
  const Rect middle{screen.stageWidth() * 0.25f, screen.stageHeight() * 0.15f, screen.stageWidth() * 0.5f,
                    screen.stageHeight() * 0.35f};
  return std::ranges::none_of(UIWindow::openWindows(), [&](const auto& window) {
    return window->options.modal || !window->boundsIn(nullptr).common(middle).empty();
  });
}

}  // namespace quennary
