#include <map>

#include "game/assets/missing.h"
#include "game/assets/pictures/small_displays.h"
#include "game/space/displays/ship_display_gpu.h"
#include "platform/device.h"
#include "tests/game/assets/assets_test.h"

namespace quennary {
namespace {

TEST_F(AssetsTest, PicturesAreFoundByTheirNamesWithoutNumbers) {
  addAtlas("podest_weapons", {"Turret1_G"}, "");
  addAtlas("box", {"lockbox1", "lockbox10", "lockbox18", "lockbox2"}, "");
  addAtlas("storm_swirl", {"swirl_emission_00", "swirl_emission_01", "swirl_emission__27"}, "sector");
  addAtlas("Turrets_G", {"Turret1_G_00", "Turret1_G_01"}, "sector");
  addAtlas("a_fighter_custom_2_G", {"a_fighter_custom_2_G_00", "a_fighter_custom_2_G_01"}, "demand");
  readTable();
  const struct {
    const char* name;
    size_t frames;
    const char* atlas;
  } expected[] = {{"Turret1_G", 2, "Turrets_G"},  // the later atlas has it
                  {"lockbox1", 3, "box"},
                  {"lockbox2", 1, "box"},
                  {"swirl_emission", 3, "storm_swirl"},
                  {"swirl_emission_", 1, "storm_swirl"},
                  {"a_fighter_custom_2_G", 2, "a_fighter_custom_2_G"}};
  for (const auto& [name, frames, atlas] : expected) {
    const FramesPtr found = picture(name);
    EXPECT_TRUE(real(found)) << name;
    EXPECT_EQ(found->size(), frames) << name;
    EXPECT_EQ(assets->textures.atlasOf(name), atlas);
  }
  EXPECT_EQ(store.asked("textures/box.atf"), 1);
}

TEST_F(AssetsTest, WhatIsShownOutlivesItsSector) {
  addAtlas("storm_swirl", {"storm_00", "storm_01"}, "sector");
  addAtlas("home_items", {"moon"}, "sector");
  readTable();
  const FramesPtr moon = picture("moon");
  const std::weak_ptr<const FrameClip::Frames> storm = picture("storm");
  bool ready = false;
  assets->textures.loadRequiredTextures(scope, {.storm = true}, [&] { ready = true; });
  EXPECT_TRUE(ready) << "all it needs was there";
  EXPECT_FALSE(storm.expired());
  assets->textures.clearSectorTextures();
  EXPECT_TRUE(storm.expired());
  EXPECT_TRUE(real(moon)) << "somebody still shows it";
  EXPECT_EQ(picture("moon"), moon);
  EXPECT_TRUE(real(picture("storm"))) << "asked for again";
  EXPECT_EQ(store.asked("textures/storm_swirl.atf"), 1) << "the second time it came from this device";
}

TEST_F(AssetsTest, WhatNobodyShowsMakesRoom) {
  addAtlas("near", {"near"}, "sector");
  addAtlas("far", {"far"}, "sector");
  addAtlas("storm_swirl", {"storm"}, "sector");
  readTable();
  assets->textures.loadRequiredTextures(scope, {.storm = true}, [] {});
  FramesPtr shown = picture("near");
  picture("far");
  EXPECT_NE(assets->textures.getCollection("far"), nullptr) << "it is at hand while there is room";
  EXPECT_NE(assets->textures.getCollection("storm"), nullptr) << "the sector begins with it";
  std::vector<std::shared_ptr<TexturePage>> others;
  for (int i = 0; i < 3; ++i) others.push_back(TexturePage::reserve(4096, 4096));
  EXPECT_TRUE(until(
      [&] { return !assets->textures.getCollection("far") && !assets->textures.getCollection("storm"); }));
  EXPECT_EQ(assets->textures.getCollection("near"), shown);
  others.clear();
  shown = nullptr;
  EXPECT_NE(assets->textures.getCollection("near"), nullptr) << "there is room again";
}

TEST_F(AssetsTest, AShipFarFromTheScreenMakesRoomAndIsDrawnAgain) {
  addAtlas("tank", {"tank_00", "tank_01"}, "demand");
  readTable();
  ShipDisplayGpu ship(engine);
  ship.setDisplay("tank");
  const auto drawn = [&] { return ship.getCurrentShipFrame() != nullptr; };
  ASSERT_TRUE(until(drawn));
  std::vector<std::shared_ptr<TexturePage>> others;
  ship.onOutOfView();
  for (int i = 0; i < 3; ++i) others.push_back(TexturePage::reserve(4096, 4096));
  EXPECT_TRUE(until([&] { return !assets->textures.getCollection("tank"); }));
  others.clear();
  ship.onInView();
  EXPECT_TRUE(until(drawn));
}

TEST_F(AssetsTest, NoLostFileHoldsUpTheGameAndAllOfThemHealWhatIsShown) {
  for (const char* name : {"gone", "cut", "page", "damaged", "fine"}) addAtlas(name, {name}, "preload");
  addAtlas("Ship", {"Ship_00", "Ship_01"}, "demand");
  readTable();
  std::map<std::string, std::string> good;
  for (const char* name : {"gone", "cut", "page", "damaged", "Ship"})
    store.change(fmt::format("textures/{}.atf", name), [&](auto& file) { good[name] = file.body; });
  store.change("textures/gone.atf", [](auto& file) { file.status = 404; });
  store.change("textures/cut.atf", [](auto& file) { file.sent = file.body.size() / 2; });
  store.change("textures/page.atf", [](auto& file) { file.body = "<html>Please log in</html>"; });
  store.change("textures/damaged.atf", [](auto& file) { file.body[file.body.size() - 9] ^= 0x55; });
  store.change("textures/Ship.atf", [](auto& file) { file.status = 500; });
  engine.setFrameTime(0.05);
  size_t steps = 0;
  bool ready = false;
  assets->textures.preload(
      scope, [&] { ++steps; }, [&] { ready = true; });
  EXPECT_TRUE(until([&] { return ready; }));
  EXPECT_EQ(steps, assets->textures.preloadCount());
  EXPECT_TRUE(real(picture("fine")));
  std::map<std::string, FramesPtr> shown;
  for (const auto& [name, body] : good) {
    shown[name] = picture(name);
    EXPECT_FALSE(real(shown[name])) << name;
    EXPECT_EQ(shown[name]->front()->width(), 40) << "it is as large as it will be";
    EXPECT_FALSE(cachedFiles().has(fmt::format("textures/{}.atf", name))) << name;
  }
  const auto image = engine.stage->scene()->add(make<Image>(shown["gone"]->front()));
  for (const auto& [name, body] : good) store.put(fmt::format("textures/{}.atf", name), body);
  EXPECT_TRUE(until([&] {
    return std::ranges::all_of(shown, [](const auto& one) { return real(one.second); });
  })) << "without anybody asking again";
  engine.step();
  EXPECT_GT(engine.renderer.read().at(2, 2)[0], 200) << "who shows it needn't know";
}

TEST_F(AssetsTest, WhatIsLoadedAheadHoldsUpNobody) {
  addAtlas("robots", {"robot"}, "preload");
  addAtlas("explosions", {"blast"}, "preload");
  addAtlas("rocks", {"rock"}, "sector");
  addAtlas("moons", {"moon"}, "sector");
  readTable();
  const auto asked = [&](const char* name) { return store.asked(fmt::format("textures/{}.atf", name)); };
  assets->content.allowAhead(false);
  assets->textures.prepareFights();
  bool loaded = false;
  assets->textures.whenLoaded(scope, [&] { loaded = true; });
  EXPECT_TRUE(loaded) << "a sector can be shown without it";
  EXPECT_TRUE(real(picture("rock")));
  EXPECT_EQ(asked("robots") + asked("explosions"), 0);
  EXPECT_TRUE(real(picture("robot"))) << "somebody needs it now";
  EXPECT_EQ(asked("explosions"), 0);

  // The player leaves a station: what stands in line by then is held, too.
  const TinyServer silent([](TinyConnection& connection) { connection.readTo("never sent"); });
  Scope busy;
  engine.http.send(busy, {.address = silent.address(), .turn = HttpRequest::Turn::download},
                   [](const HttpReply&) {});
  engine.step();
  assets->content.allowAhead(true);
  engine.step();
  assets->content.allowAhead(false);
  busy.reset();
  EXPECT_TRUE(real(picture("moon")));
  EXPECT_EQ(asked("explosions"), 0);

  assets->content.allowAhead(true);
  EXPECT_TRUE(until([&] { return assets->textures.getCollection("blast") != nullptr; }));
}

TEST_F(AssetsTest, PicturesAreCutFromThePageTheyLieOn) {
  constexpr int kWidth = 100, kHeight = 300, kRows = 64, kPage = 128;
  for (const int shrunk : {1, 2}) {
    const auto sheet = std::make_shared<TextureSheet>();
    const bool subsampled = shrunk == 2;
    sheet->setLayout({kWidth, kHeight, kPage, shrunk, subsampled});
    for (int top = 0; top < kHeight; top += kRows) {
      Picture strip(kWidth, std::min(kRows, kHeight - top));
      for (size_t i = 0; i < strip.pixels.size(); i += 4)
        strip.pixels[i] = uint8_t(top / 2), strip.pixels[i + 3] = 255;
      sheet->update(top, {std::move(strip), sheet->format()});
    }
    sheet->settle(true);
    for (const int top : {0, 64, 128, 256}) {
      const float by = float(shrunk);
      const TexturePtr texture = sheet->cut({10 * by, float(top) * by, 20 * by, 40 * by}, {}, 2);
      EXPECT_NEAR(seen(texture)[0], top / 2, subsampled ? 2 : 0);
      EXPECT_EQ(texture->width(), 10 * by) << "on small devices it is as large as on others";
    }
  }
}

TEST_F(AssetsTest, WhatFillsTheScreenComesInPieces) {
  store.put("web/game/bg_near.atf", texture(40, 1200));
  store.put("web/game/moon.atf", texture(40, 1200));
  describe(R"(<Texture path="/game/bg_near" width="40" height="1200"/>
              <Texture path="/game/moon" width="40" height="1200"/>)");
  bool done = false;
  assets->assets.loadAssets(scope, {"/game/bg_near.atf", "/game/moon.atf"}, [&] { done = true; });
  ASSERT_TRUE(until([&] { return done; }));
  const auto heights = [&](const char* name) {
    std::vector<float> all;
    for (const TexturePtr& piece : assets->assets.getPieces(name)) all.push_back(piece->height());
    return all;
  };
  EXPECT_EQ(heights("bg_near"), (std::vector<float>{512, 512, 176}));
  EXPECT_EQ(heights("moon"), std::vector<float>{1200});
  EXPECT_GT(seen(assets->assets.getPieces("bg_near").back())[0], 200);
}

TEST_F(AssetsTest, SmallDevicesLoadTheirOwnFiles) {
  const Device usual = Device::current();
  addAtlas("moons", {"moon"}, "");
  store.put("textures/c_moons.atf", texture(20, 15, 1, true, 2));
  readTable();
  Device::playOnScreen(960, 540);
  const TexturePtr moon = picture("moon")->front();
  Device::playOnScreen(usual.screenWidth, usual.screenHeight);
  EXPECT_EQ(moon->width(), 40);
  EXPECT_GT(seen(moon)[2], 200);
}

TEST_F(AssetsTest, WhatIsShownComesBackAfterTheGraphicsMemoryWasLost) {
  addAtlas("moons", {"moon"}, "");
  addAtlas("suns", {"sun"}, "");
  store.put("textures/suns.atf", texture(40, 30, 2));
  readTable();
  const FramesPtr moon = picture("moon"), sun = picture("sun");
  const auto red = [&](const FramesPtr& frames) {
    const auto colour = seen(frames->front());
    return colour[0] > 200 && colour[1] < 50 && colour[2] < 50;
  };
  EXPECT_TRUE(red(moon) && red(sun));
  TexturePage::contextLost();
  TexturePage::contextRestored();
  EXPECT_LT(seen(moon->front())[0], 50);
  EXPECT_LT(seen(sun->front())[0], 50);
  engine.changed(WindowChange::What::contextRestored);
  EXPECT_TRUE(until([&] { return red(moon) && red(sun); }));
}

TEST_F(AssetsTest, AtlasesKeepTheirOwnPictures) {
  const auto load = [&](const std::string& path) {
    bool done = false;
    assets->assets.loadAssets(scope, {path}, [&] { done = true; });
    EXPECT_TRUE(until([&] { return done; }));
    return assets->assets.haveAssets(path);
  };
  std::string files;
  for (const char* name : {"one", "two"}) {
    store.put(fmt::format("web/{}.atf", name), texture(16, 16));
    files += fmt::format(R"(<TextureAtlas path="/{}" width="16" height="16">
                            <SubTexture name="dot" x="0" y="0" width="8" height="8"/></TextureAtlas>)",
                         name);
  }
  bool waited = false;
  assets->assets.loadAssets(scope, {"/one.xml"}, [&] { waited = true; });
  describe(files);
  EXPECT_TRUE(until([&] { return waited; })) << "it was asked for before anybody knew it";
  EXPECT_TRUE(load("/two.xml"));
  assets->assets.removeAssets({"/two.png"});
  EXPECT_TRUE(assets->assets.haveAssets("dot"));
  assets->assets.removeAssets({"/one.png"});
  EXPECT_FALSE(assets->assets.haveAssets("dot"));

  Scope closedEarly;
  assets->assets.loadAssets(closedEarly, {"/one.xml"});
  closedEarly.reset();
  EXPECT_TRUE(load("/two.xml"));
  EXPECT_FALSE(assets->assets.haveAssets("/one.xml")) << "nobody waits for it any more";
}

TEST_F(AssetsTest, WindowsSurviveWhatNobodyHasDrawn) {
  store.put("ui/textures/modelData",
            R"({"textures":["windows"],"models":{"UI_HELLO":{"t":"dc","n":"UI_HELLO","c":[
            {"t":"i","n":"image","ht":true,"tn":"windows","s":2,"r":{"x":0,"y":0,"w":20,"h":10}},
            {"t":"tf","n":"title","w":100,"h":20,"tx":"Hello"},{"t":"what","n":"new"}]}}})");
  store.put("ui/textures/windows.atf", texture(32, 32, 2));
  std::optional<bool> good;
  assets->models.init(scope, [&](bool loaded) { good = loaded; });
  ASSERT_TRUE(until([&] { return good.has_value(); }) && *good);
  const auto window = assets->models.getClip("UI_HELLO");
  EXPECT_EQ(window->text("title")->text(), "") << "the words of a field without a key are a sample";
  const auto image = window->image("image");
  EXPECT_EQ(image->width(), 10) << "also before its atlas has come";
  EXPECT_TRUE(until([&] { return image->texture()->page()->width() == 32; })) << "it fills by itself";
  window->text("nobody/here")->setText("lost");
  assets->models.getClip("UI_NOWHERE")->button("ok")->setEnabled(false);
  const std::vector<std::string> missing = missingNames();
  for (const char* name : {"part UI_HELLO nobody/here", "model UI_NOWHERE"})
    EXPECT_NE(std::find(missing.begin(), missing.end(), name), missing.end()) << name;
  // Whoever keeps hold of a missing part gets the same one each time, as with a real one.
  const DisplayObject* const part = window->clip("lost").get();
  EXPECT_EQ(window->part("lost").get(), part);
}

TEST_F(AssetsTest, AFilmStartsAfterAMoment) {
  store.put("web/films/orbit.atf", texture(20, 10));
  describe(R"(<TextureAtlas path="/films/orbit" width="20" height="10">
              <SubTexture name="orbit_0" x="0" y="0" width="10" height="10"/>
              <SubTexture name="orbit_1" x="10" y="0" width="10" height="10"/></TextureAtlas>)");
  const auto film = engine.stage->scene()->add(make<ClipVideoPlayer>("films/orbit"));
  int shown = 0;
  film->play([&] { ++shown; });
  film->stop();
  wait(500ms);
  EXPECT_EQ(store.asked("web/films/orbit.atf"), 0) << "stopped before it began";
  film->play();
  EXPECT_TRUE(until([&] { return shown == 1; })) << "and tells whoever asked first";
  film->stop();
  film->play();
  EXPECT_TRUE(until([&] { return shown == 2; }));
  EXPECT_EQ(store.asked("web/films/orbit.atf"), 1);
}

}  // namespace
}  // namespace quennary
