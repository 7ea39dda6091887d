#include "game/windows/banners/announcements.h"

#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "game/windows/ui_window.h"

namespace quennary {
namespace {

constexpr Point kAboveShip{0, -172}, kAboveFight{0, -215};
constexpr float kScaleInFight = 0.8f, kNoticeHeight = 70, kGapAbove = 6;
constexpr float kReadableBanner = 0.66f;  // the least scale at which its words can be read on a phone
constexpr float kShareOfLayout = 0.85f;   // of the scale that the layout has on this screen
constexpr float kStatusColumn = 246, kRadarColumn = 134;  // of the HUD, left and right of the banners
constexpr float kBandFades = 40;                          // at its ends nothing is seen of a banner
constexpr double kGlide = 12;  // share of its way in a second, for a banner that gives way
constexpr Duration kQuietBeforeWindow = 1s;

bool isFighting() { return Global::dispatcher->request<FightStatus>().fighting; }

}  // namespace

Announcements::Announcements() {
  name = "announcements";
  touchable = false;
  Global::gpuUI->layer(UILayer::jump).onFrame(scope_, [this](double seconds) {
    advance();
    makeRoom(seconds);
  });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { clearAll(); });
}

Announcements& Announcements::get() { return Global::gpuUI->get<Announcements>(); }

void Announcements::announce(const std::shared_ptr<Banner>& banner) {
  const auto sameName = [&](const Waiting& other) { return other.banner->name == banner->name; };
  if (!banner->options().every) std::erase_if(waiting_, sameName);
  const auto lower = [&](const Waiting& other) {
    return other.banner->options().rank < banner->options().rank;
  };
  waiting_.insert(std::ranges::find_if(waiting_, lower), {banner, Global::engine->clock.now()});
  advance();
}

void Announcements::withdraw(const Banner& banner) {
  std::erase_if(waiting_, [&](const Waiting& other) { return other.banner.get() == &banner; });
  if (showing_.get() != &banner) return;
  const auto gone = std::exchange(showing_, nullptr);
  gone->removeFromParent();
  bannerShown(false);
}

void Announcements::clearAll() {
  waiting_.clear();
  windows_.clear();
  notices_.clear();
  if (showing_) showing_->end();
}

void Announcements::openWhenQuiet(Scope& scope, std::function<void()> open) {
  windows_.push_back(std::make_shared<Callback<>>(scope, std::move(open)));
}

void Announcements::showNotice(std::function<void()> open) {
  notices_.push_back(std::move(open));
  advance();
}

void Announcements::stayBelow(const DisplayObjectPtr& object) {
  const auto isGone = [&](const auto& other) { return other.expired() || other.lock() == object; };
  std::erase_if(above_, isGone);
  above_.push_back(object);
}

/// Either may come first, so a banner that shows glides away from what appears above it.
void Announcements::makeRoom(double seconds) {
  const DisplayObjectPtr band = showing_ && showing_->getUI() ? showing_->getUI()->child("band") : nullptr;
  if (!band) return;
  stayBetweenColumns(band->localBounds().width - 2 * kBandFades);
  const float top = band->boundsIn(nullptr).y - showing_->toStage({}).y + toStage({}).y;
  const float middle = showing_->toStage({}).x;
  const float half = (band->localBounds().width / 2 - kBandFades) * showing_->scaleX * scaleX;
  const float bottom = std::max(top, takenAtTop(middle - half, middle + half));
  const float target = (bottom - top) / scaleY;
  showing_->y += (target - showing_->y) * float(std::min(1., seconds * kGlide));
}

float Announcements::takenAtTop(float left, float right) const {
  float bottom = 0;
  for (const auto& one : above_) {
    const DisplayObjectPtr object = one.lock();
    if (!object || !object->visible || !object->onStage()) continue;
    const Rect area = object->boundsIn(nullptr);
    if (area.x < right && area.right() > left) bottom = std::max(bottom, area.bottom() + kGapAbove);
  }
  return bottom;
}

/// On a narrow screen it shrinks, as far as its words can be read, and moves over to the radar's side.
void Announcements::stayBetweenColumns(float width) {
  const float screen = Global::engine->stage->stageWidth(), hud = Global::resizer->scaleOf(SCALEGROUP_HUD);
  const float left = kStatusColumn * hud, right = screen - kRadarColumn * hud;
  const float least = kReadableBanner / Global::resizer->scaleOf(SCALEGROUP_ORIGINAL);
  showing_->setScale(std::min(wantedScale_, std::max(least, (right - left) / (width * scaleX))));
  const float half = width * showing_->scaleX * scaleX / 2;
  const float middle = std::max(left + half, std::min(screen / 2, right - half));
  showing_->x = (middle - screen / 2) / scaleX;
}

void Announcements::giveWay(Scope& scope, DisplayObject& object) {
  struct Fading {
    Scope scope;
  };
  bannerShown.connect(scope, [&object](bool shown) {
    object.touchable = !shown;
    Scope& fading = object.companion<Fading>().scope;
    fading.reset();
    Global::engine->motion.tween(fading, object.shared_from_this(), 0.18).to("alpha", shown ? 0 : 1);
  });
}

void Announcements::advance() {
  const Duration now = Global::engine->clock.now();
  if (!notices_.empty() && hasRoomAtTop()) {
    const auto open = std::move(notices_.front());
    notices_.pop_front();
    open();
  }
  std::erase_if(waiting_, [&](const Waiting& other) {
    const Duration fresh = other.banner->options().fresh;
    return fresh > 0s && now - other.since > fresh;
  });
  const bool room = hasRoom();
  if (!room && showing_) showing_->dismiss();
  if (room && !showing_ && !waiting_.empty()) showNext();
  std::erase_if(windows_, [](const auto& open) { return !open->live(); });
  if (!isQuiet()) quietSince_ = now;
  if (windows_.empty() || now - quietSince_ < kQuietBeforeWindow) return;
  const auto open = std::move(windows_.front());
  windows_.pop_front();
  quietSince_ = now;
  open->last();
}

std::string Announcements::names() const {
  std::string all = showing_ ? std::string(showing_->name.text()) : "";
  for (const Waiting& waiting : waiting_)
    all.append(all.empty() ? "" : ",").append(waiting.banner->name.text());
  return all.empty() ? "none" : all;
}

bool Announcements::isWaiting(std::string_view name) const {
  return std::ranges::any_of(waiting_, [&](const Waiting& one) { return one.banner->name.text() == name; });
}

bool Announcements::isCalm() const { return !showing_ && waiting_.empty() && !isFighting(); }

void Announcements::showNext() {
  showing_ = waiting_.front().banner;
  waiting_.pop_front();
  const bool fighting = isFighting();
  // Below every window, so that one which opens also covers an emblem that is still flying to the HUD.
  Global::gpuUI->layer(UILayer::windows).insert(shared_from_this(), 0);
  Global::resizer->registerElementGpu(
      shared_from_this(), {ALIGN_CENTER, fighting ? kAboveFight : kAboveShip, SCALEGROUP_ORIGINAL, Point{}});
  // It grows with the screen, as the ships do, though the HUD around it doesn't.
  const float readable =
      std::max(kShareOfLayout, kReadableBanner / Global::resizer->scaleOf(SCALEGROUP_ORIGINAL));
  wantedScale_ = fighting ? readable * kScaleInFight : readable;
  add(showing_)->setScale(wantedScale_);
  showing_->begin();
  bannerShown(true);
}

bool Announcements::hasRoomAtTop() const {
  // On a phone a banner stands right below the edge.
  return isTopFree() && (!showing_ || showing_->boundsIn(nullptr).y >= kNoticeHeight);
}

bool Announcements::isTopFree() {
  return std::ranges::none_of(UIWindow::openWindows(), [](const auto& window) {
    const Rect area = window->boundsIn(nullptr);
    return area.y < kNoticeHeight && area.height > 2 * kNoticeHeight;
  });
}

/// Neither a window nor anything else that covers the screen is there.
bool Announcements::hasRoom() const {
  const GameStartup& state = *Global::gamestate;
  if (!state.isStateReady() || !Global::gpuUI->isNormalUIShown()) return false;
  if (!state.isInState(GAMESTATE_SPACE) && !state.isInState(GAMESTATE_STATION)) return false;
  const Stage& screen = *Global::engine->stage;
  const Rect middle{screen.stageWidth() * 0.25f, screen.stageHeight() * 0.15f, screen.stageWidth() * 0.5f,
                    screen.stageHeight() * 0.35f};
  return std::ranges::none_of(UIWindow::openWindows(), [&](const auto& window) {
    return window->options.modal || window->boundsIn(nullptr).common(middle).width > 0;
  });
}

}  // namespace quennary
