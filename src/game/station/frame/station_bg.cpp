/*
 * Draws the living backdrop of the station and moves it towards the hall that the current screen
 * belongs to. The constructor stacks the layers from back to front: sky, passing ships, the deck
 * with its lights and the player's ship, and a shade over everything. A call of look() starts a
 * tween that changes only target_ and nearness_, and arrange() turns these two into scale,
 * position, transparency and visibility. Lasting animations and listeners are tied to scope_,
 * while moving_ and landing_ are reset whenever a new move or landing replaces the old one.
 */
#include "game/station/frame/station_bg.h"

#include <fmt/format.h>

#include <numbers>

#include "display/engine.h"
#include "game/assets/pictures/small_displays.h"
#include "game/assets/textures/global_assets.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/layout/resizer.h"

namespace quennary {
namespace {

constexpr Point kDeckSize{1600, 900};
constexpr Point kHallsSize{1024, 700};  // in its middle; all of them are seen on every screen
// Height beyond this doesn't enlarge the deck, so a taller screen shows more sky instead.
constexpr float kHighestScreen = 768;
constexpr float kDeckDepth = 0.8f;  // circles on the deck are seen as ellipses

// Places on the deck, from its middle; the recipes of world/models/dock have them too.
constexpr Point kPad{40, 20}, kHangar{-175, -172}, kBots{130, -188}, kShop{400, 8}, kAlliance{320, 192},
    kStorage{-90, 220}, kFactory{-310, 56};

// Screens that aren't listed are shown at the hangar, which look() takes as its default. A new
// screen needs a row only if it belongs elsewhere.
constexpr std::pair<ScreenId::Id, Point> kScreenPlaces[] = {{ScreenId::MAIN, {0, 0}},
                                                            {ScreenId::FACTORY, kFactory},
                                                            {ScreenId::FACTORY_SELECT_MATERIAL, kFactory},
                                                            {ScreenId::FACTORY_CATEGORIES, kFactory},
                                                            {ScreenId::FACTORY_SELECT_PRODUCT, kFactory},
                                                            {ScreenId::FACTORY_PRODUCT_VIEW, kFactory},
                                                            {ScreenId::MINING_BOTS, kBots},
                                                            {ScreenId::MINING_BOTS_SELECT, kBots},
                                                            {ScreenId::SHOP_MENU, kShop},
                                                            {ScreenId::SHOP_AMMO, kShop},
                                                            {ScreenId::SHOP_SHIPS, kShop},
                                                            {ScreenId::SHOP_LIST, kShop},
                                                            {ScreenId::LOCK_BOX, kShop},
                                                            {ScreenId::STORAGE, kStorage},
                                                            {ScreenId::ALLIANCE, kAlliance},
                                                            {ScreenId::ALLIANCE_LIST, kAlliance},
                                                            {ScreenId::ALLIANCE_DETAILS, kAlliance}};

constexpr double kApproachSeconds = 0.45;
constexpr float kNearScale = 1.8f;

/// Light that rises and falls over something that shines on the deck.
struct Glow {
  // The place is the light's centre, counted from the middle of the deck. The size is its width,
  // as the height is flattened by kDeckDepth, and the seconds are those of one rise or one fall.
  Point place;
  float size;
  Rgb color;
  double seconds;
};
constexpr Glow kGlows[] = {{{-337, 8}, 90, 0xFF7A20, 1.3},    {{-326, 80}, 90, 0xFF7A20, 1.7},
                           {{388, -2}, 110, 0xFFC94D, 2.6},   {{318, 178}, 100, 0x9AE8FF, 3.2},
                           {{130, -205}, 170, 0x7AE0FF, 2.2}, {kPad, 300, 0xFFFFFF, 3.6}};

/// A ship that passes below the deck, in parts of the screen's size.
struct Flight {
  // 0 is the left or upper edge and 1 the right or lower one. A path from x -0.1 to 1.1 on a
  // screen 1000 wide runs from -100 to 1100, so the ship's centre starts and ends outside.
  Point from, to;
  float scale;
  double seconds, delay;
};
// The first two fly as a pair: both take 26 seconds and have the same pause, so the second stays
// 1.2 seconds behind in each round.
constexpr Flight kFlights[] = {{{-0.1f, 0.98f}, {1.1f, 0.52f}, 0.42f, 26, 0},
                               {{-0.1f, 1.05f}, {1.1f, 0.59f}, 0.34f, 26, 1.2},
                               {{-0.1f, 0.52f}, {1.1f, 0.1f}, 0.2f, 48, 5}};
constexpr double kPauseBetweenFlights = 8, kLandingSeconds = 0.6;
constexpr float kLandsFrom = 46, kLandingScale = 1.16f;

// Faction 1 has its own set of pictures, and every other value falls to the second: "deck" becomes
// "side1_deck" or "side2_deck".
std::string sceneOf(std::string_view part) {
  return fmt::format("side{}_{}", Global::basePlayer->getFactionId() == 1 ? 1 : 2, part);
}

}  // namespace

StationBg::StationBg() : sky_(add(stacked(Global::assets->getPieces(sceneOf("dock"))))) {
  touchable = false;
  addTraffic();
  deck_ = add(make<Container>());
  // Stretches the picture to the deck's units, whatever its own size, and shifts it so that the
  // container's origin is the deck's middle. It then covers x from -800 to 800 and y from -450 to
  // 450, which the places above rely on.
  const auto addDeck = [this](const char* part) {
    const auto view = deck_->add(stacked(Global::assets->getPieces(sceneOf(part))));
    view->setWidth(kDeckSize.x);
    view->setHeight(kDeckSize.y);
    view->moveTo(-kDeckSize.x / 2, -kDeckSize.y / 2);
    return view;
  };
  addDeck("deck");
  lights_ = deck_->add(make<Container>());
  addLights();
  addShip();
  // Added after the lights and the ship so that it lies over them and can cover them as it fades
  // in.
  far_ = addDeck("deck_far");
  shade_ = add(stationImage("station_bg_bg"));
  // Comes last, since the move ends in arrange(), which uses all the layers.
  look(ScreenId::MAIN);
}

StationBg::~StationBg() = default;

// The names must match the parts that the constructor and addTraffic() ask for; a part added there
// has to be loaded from here too.
std::vector<std::string> StationBg::sceneryFiles() {
  std::vector<std::string> files;
  for (const char* part : {"dock", "deck", "deck_far", "wing"})
    files.push_back("/scenes/" + sceneOf(part) + ".png");
  return files;
}

/// On an upright screen all halls stay in sight, with the sky above and below them.
float StationBg::deckScale(Point size) {
  // The scale follows the screen's width, but stays between the size at which the halls just fit
  // and 1.2 times that. For 1920 by 1080 the halls allow 768 / 700 = 1.097 and the width gives
  // 1.2, which is within the limits. For 768 by 1024 the halls allow 0.75 and the width only 0.48,
  // so 0.75 is used and the deck is 675 high.
  const float halls = std::min(size.x / kHallsSize.x, std::min(size.y, kHighestScreen) / kHallsSize.y);
  return std::clamp(size.x / kDeckSize.x, halls, halls * 1.2f);
}

void StationBg::addTraffic() {
  traffic_ = add(make<Container>());
  for (const Flight& flight : kFlights) {
    const auto ship = traffic_->add(stationImage(sceneOf("wing")));
    ship->centrePivot();
    ship->setScale(flight.scale);
    // Stays hidden until its first step has placed it, so a delayed ship doesn't wait in view at
    // an unplaced position.
    ship->visible = false;
    const auto move = [this, &flight, ship = ship.get()](double part) {
      // Worked out from the current screen size at each step, so a flight under way follows a
      // resize. The captured reference is to an entry of the constant table, which outlives the
      // loop.
      const Point place = flight.from + (flight.to - flight.from) * float(part);
      ship->moveTo(place.x * ownWidth(), place.y * ownHeight());
      ship->visible = true;
    };
    Global::engine->motion.tween(scope_, flight.seconds)
        .change(0, 1, move)
        .delay(flight.delay)
        .ease(Ease::linear)
        .repeat(0, kPauseBetweenFlights);
  }
}

void StationBg::addLights() {
  FrameClock& motion = Global::engine->motion;
  const auto ground = lights_->add(make<Container>());
  ground->moveTo(kPad.x, kPad.y);
  // The parent is flattened and not the ring, because the ring turns: flattened itself, it would
  // carry its ellipse round with it.
  ground->scaleY = kDeckDepth;
  const auto ring = ground->add(stationImage("station_bg_circle_rotator"));
  ring->centrePivot();
  motion.tween(scope_, ring, 20).to("rotation", 2 * std::numbers::pi).ease(Ease::linear).repeat(0);
  for (const Glow& glow : kGlows) {
    const auto light = lights_->add(stationImage("station_bg_glow"));
    light->blend = Blend::add;
    light->tint = glow.color;
    light->setSize(glow.size, glow.size * kDeckDepth);
    light->centrePivot();
    light->moveTo(glow.place.x, glow.place.y);
    light->alpha = 0.15f;
    motion.tween(scope_, light, glow.seconds).to("alpha", 0.7).ease(Ease::quadInOut).yoyo();
  }
}

void StationBg::addShip() {
  ship_ = deck_->add(make<ItemPicture>(ItemPicture::DOCKED));
  ship_->alignPivot(0.5f, 0.5f);
  ship_->moveTo(kPad.x, kPad.y - 8);
  ship_->setShadow(DisplayObject::Shadow{.distance = 22, .angle = 0.9f, .alpha = 0.75f, .blur = 10});
  auto& model = Global::basePlayer->part<StationData>();
  // Its picture comes a moment after the deck, or when the player takes another ship.
  ship_->on(scope_, "loaded", [this, rest = ship_->y](Event&) {
    // Drops a landing that is still running, so two of them don't pull at the same properties.
    landing_.reset();
    const auto move = [&](const char* what, double from, double to) {
      Global::engine->motion.tween(landing_, ship_, kLandingSeconds).from(what, from).to(what, to);
    };
    // The resting height was read once, before any landing, so an interrupted one can't shift it.
    // It is 20 - 8 = 12, and the ship comes down to it from 12 - 46 = -34.
    move("y", rest - kLandsFrom, rest);
    move("scale", kLandingScale, 1);
    move("alpha", 0, 1);
  });
  // Asks the model for the active ship instead of using the event's id, so the same function
  // serves the first picture and later changes.
  const auto show = [this, &model] { ship_->setItem(model.getActiveShip().getItemTypeId()); };
  show();
  model.addEventListener(scope_, StationDataEvents::ACTIVE_SHIP_CHANGED, show);
}

void StationBg::look(Name screen) {
  const bool near = screen != ScreenId::MAIN;
  Point aim = near ? kHangar : Point{};
  for (const auto& [id, place] : kScreenPlaces)
    if (screen.text() == id) aim = place;
  // The move starts from the values of this moment, not from the last goal. A change of screen
  // halfway, with nearness at 0.5, therefore goes on from 0.5 without a jump.
  const Point from = target_;
  const float before = nearness_;
  moving_.reset();
  // The start and the goal are captured as copies, because the steps run after look() has
  // returned.
  Global::engine->motion.tween(moving_, kApproachSeconds).change(0, 1, [=, this](double part) {
    target_ = from + (aim - from) * float(part);
    nearness_ = before + (float(near) - before) * float(part);
    rearrange();
  });
}

void StationBg::arrange() {
  // Nearness 0 leaves the base scale, 0.5 gives 1.4 times and 1 gives 1.8 times that.
  const float scale = deckScale({ownWidth(), ownHeight()}) * (1 + (kNearScale - 1) * nearness_);
  Resizer::fitIntoRect(*sky_, {0, 0, ownWidth(), ownHeight()});
  shade_->setSize(ownWidth(), ownHeight());
  shade_->alpha = nearness_;
  deck_->setScale(scale);
  // Its edges stay outside the screen, as far as it is larger than that.
  const auto placed = [scale](float target, float deck, float screen) {
    // Half of what the deck exceeds the screen by is the farthest it may shift. At 1920 by 1080
    // and fully near, the scale is 2.16 and the deck 3456 wide, so the limit is 768. The shop
    // would need 400 * 2.16 = 864, is held at 768, and the deck's right edge meets the screen's
    // exactly. A deck smaller than the screen gets 0 and stays centred.
    const float hidden = std::max(0.f, (deck * scale - screen) / 2);
    return screen / 2 - std::clamp(target * scale, -hidden, hidden);
  };
  deck_->moveTo(placed(target_.x, kDeckSize.x, ownWidth()), placed(target_.y, kDeckSize.y, ownHeight()));
  far_->alpha = nearness_;
  // During a move both sets are visible, so the near picture fades in over the detailed one. At
  // either end the set that isn't wanted is switched off.
  far_->visible = shade_->visible = nearness_ > 0;
  lights_->visible = traffic_->visible = ship_->visible = nearness_ < 1;
}

}  // namespace quennary
