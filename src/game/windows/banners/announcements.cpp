#include "game/windows/banners/announcements.h"

#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/loading_screen.h"
#include "game/player/base_player.h"
#include "game/player/whereabouts.h"
#include "game/windows/layout/hud_room.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/ui_window.h"

namespace quennary {
namespace {

constexpr Point kAboveShip{0, -172}, kAboveFight{0, -215};
constexpr float kScaleInFight = 0.8f;
constexpr float kReadableBanner = 0.66f;  // the least scale at which its words can be read on a phone
constexpr float kShareOfLayout = 0.85f;   // of the scale that the layout has on this screen
constexpr Point kShipPlace{200, 130};     // with what flies around it, in the middle of the screen
constexpr float kBandFades = 40;          // at its ends nothing is seen of a banner
constexpr double kBetweenSales = 3'600'000;
constexpr double kGlide = 12;  // share of its way in a second, for a banner that gives way

/// Where a part stands in the art once it has grown to its size.
Rect atRest(const DisplayObject& part) {
  const Rect own = part.localBounds();
  return {part.x - part.pivotX + own.x, part.y - part.pivotY + own.y, own.width, own.height};
}

/// The band, as high as the emblem that stands on it.
Rect withEmblem(const Container& art, const Rect& band) {
  const DisplayObjectPtr emblem = art.child("emblem");
  if (!emblem) return band;
  const Rect all = band.joined(atRest(*emblem));
  return {band.x, all.y, band.width, all.height};
}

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
  Global::gpuUI->layer(UILayer::jump).onFrame(scope_, [this](double seconds) {
    advance();
    makeRoom(seconds);
  });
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
  Global::gpuUI->room().showBanner(nullptr);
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

/// A banner shrinks, as far as its words can be read, to fit between what stands left and right of it, and
/// then moves to where there is room. What appears later makes it glide away.
void Announcements::makeRoom(double seconds) {
  const DisplayObjectPtr band = showing_ && showing_->getUI() ? showing_->getUI()->child("band") : nullptr;
  if (!band || showing_->leaving_) return;  // an emblem may fly away when it leaves
  HudRoom& room = Global::gpuUI->room();
  const Container& ui = *showing_->getUI();
  const Rect words = atRest(*band);
  const auto areaOf = [&](const Rect& art) {
    const Point size = Point{art.width - 2 * kBandFades, art.height} * (showing_->scaleX * scaleX);
    const Point middle = toStage({}) + (ui.toStage(art.centre()) - showing_->toStage({}));
    return Rect{middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
  };
  const Rect wanted = areaOf(words), row = room.freeInRow(wanted.y, wanted.bottom(), showing_.get());
  const float least = kReadableBanner / Global::resizer->scaleOf(SCALEGROUP_ORIGINAL);
  showing_->setScale(std::max(std::min(least, showing_->scaleX),
                              showing_->scaleX * std::min(1.f, row.width / wanted.width)));
  const Point screen{float(Global::resizer->getWidth()), float(Global::resizer->getHeight())};
  const Point ship = kShipPlace * Global::resizer->scaleOf(SCALEGROUP_ORIGINAL);
  std::vector<Rect> watched = room.menus();
  watched.insert(watched.begin(), {(screen.x - ship.x) / 2, (screen.y - ship.y) / 2, ship.x, ship.y});
  const auto wayOf = [&](const Rect& area) {
    return room.find(area, *showing_, watched) - Point{area.x, area.y};
  };
  const Rect whole = areaOf(withEmblem(ui, words));
  Point way = wayOf(whole);
  const Rect found{whole.x + way.x, whole.y + way.y, whole.width, whole.height};
  // On a small screen at least the words stand free.
  if (std::ranges::any_of(room.elements(), [&](const Rect& other) { return HudRoom::overlap(found, other); }))
    way = wayOf(areaOf(words));
  way = way * (1 / scaleX);
  const float share = std::exchange(placed_, true) ? float(std::min(1., seconds * kGlide)) : 1;
  const Point now{showing_->x, showing_->y}, next = now + (way - now) * share;
  showing_->moveTo(next.x, next.y);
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
  placed_ = false;
  showing_->begin();
  Global::gpuUI->room().showBanner(showing_);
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
