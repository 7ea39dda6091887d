/*
 * Runs the assets of the game against a small server on this machine and checks what a player
 * would see, hear or find stored. A test puts files into the store, asks the assets for something
 * and then steps the engine until a callback or a condition tells that it has come. The store can
 * change or spoil a file at any moment and counts the requests, which shows what came from the
 * cache instead. Each fixture has its own folder on disk, and the last test checks the cipher
 * alone.
 */
#include <gtest/gtest.h>
#include <webp/encode.h>
#include <zlib.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <thread>

#include "base/json.h"
#include "base/log.h"
#include "base/md5.h"
#include "display/engine.h"
#include "display/image.h"
#include "game/assets/assets.h"
#include "game/assets/missing.h"
#include "game/assets/pictures/small_displays.h"
#include "game/core/global.h"
#include "game/space/displays/ship_display_gpu.h"
#include "platform/device.h"
#include "platform/files.h"
#include "tests/platform/tiny_server.h"

namespace quennary {
namespace {

/// A content store of a few files, each of which can be missing, cut, late or something else.
class TestStore {
 public:
  // The announced length stays that of the whole body when fewer bytes are sent, so the client can
  // tell that the file was cut.
  struct File {
    std::string body;
    int status = 200;
    size_t sent = SIZE_MAX;  ///< bytes after which the connection breaks
    int asked = 0;
  };

  TestStore() : server_([this](TinyConnection& connection) { answer(connection); }) {}
  std::string address() const { return server_.address("/storage"); }
  // Runs the change under the lock, so it must not call the store again: the mutex can't be taken
  // twice by one thread. A path that is new gets an empty file, which is answered with 404.
  void change(const std::string& path, const std::function<void(File&)>& change) {
    const std::lock_guard lock(mutex_);
    change(files_[path]);
  }
  // Replaces the whole entry, not just the body: the status is 200 again, nothing is cut and the
  // count of requests starts anew from 0.
  void put(const std::string& path, std::string body) {
    change(path, [&](File& file) { file = {std::move(body)}; });
  }
  // Requests are counted from the moment a path has an entry. Asking here makes one, so a file
  // that was never put is counted after the first look.
  int asked(const std::string& path) {
    const std::lock_guard lock(mutex_);
    return files_[path].asked;
  }

 private:
  void answer(TinyConnection& connection) {
    const std::string head = connection.readTo("\r\n\r\n");
    if (head.empty()) return;  // whoever connected no longer wants anything
    // The 9 is the length of "/storage/". A head that begins "GET /storage/version?x HTTP/1.1"
    // gives "version", as the path ends at the first space or question mark.
    const size_t from = head.find("/storage/") + 9;
    const std::string path = head.substr(from, head.find_first_of(" ?", from) - from);
    File file{.status = 404};
    {
      // The file is copied under the lock and sent after it, so a slow connection doesn't keep a
      // test from changing the store.
      const std::lock_guard lock(mutex_);
      if (const auto found = files_.find(path); found != files_.end())
        ++found->second.asked, file = found->second;
    }
    // An empty body counts as a missing file, whatever its status says. Tests use this to have a
    // lost file whose requests are counted.
    if (file.body.empty()) file.status = 404;
    connection.write(fmt::format("HTTP/1.1 {} Here\r\nContent-Length: {}\r\nConnection: close\r\n\r\n",
                                 file.status, file.body.size()) +
                     file.body.substr(0, file.sent));
  }

  std::mutex mutex_;
  std::map<std::string, File> files_;
  // Comes last, so that the mutex and the files exist before the first request and are still there
  // while the server is being destroyed.
  TinyServer server_;
};

/// A texture file of one colour, red or blue, as the content tool writes them. From two pixels a unit on, the
/// graphics memory takes it subsampled.
std::string texture(int width, int height, int scale = 1, bool blue = false, int shrunk = 1) {
  // The picture is packed in strips of this many rows, and the last one takes what is left: a
  // height of 30 gives strips of 16 and 14 rows.
  constexpr int kRows = 16;
  // Writes the lowest byte first, so 300 in two bytes becomes 0x2C 0x01. Higher bytes that don't
  // fit are dropped, which limits width and height to 65535.
  const auto number = [](size_t value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; ++i) text += char(value >> (8 * i));
    return text;
  };
  std::string headers, strips;
  for (int top = 0; top < height; top += kRows) {
    const int rows = std::min(kRows, height - top);
    std::vector<uint8_t> pixels(size_t(rows) * size_t(width) * 4);
    // Pixels are red, green, blue and alpha. Offset 0 or 2 gets the colour, offset 3 makes it
    // opaque, and the rest stays zero.
    for (size_t i = 0; i < pixels.size(); i += 4) pixels[i + (blue ? 2 : 0)] = pixels[i + 3] = 255;
    uint8_t* packed = nullptr;
    const size_t size = WebPEncodeLosslessRGBA(pixels.data(), width, rows, width * 4, &packed);
    // The sizes and checksums of the strips are gathered apart from the strips, because they stand
    // together in front of them. The checksum covers the packed bytes.
    headers += number(size, 4) + number(crc32(0, packed, uInt(size)), 4);
    strips.append(reinterpret_cast<const char*>(packed), size);
    // The encoder has allocated this buffer, so it has to be given back to that library; the
    // string holds a copy by now.
    WebPFree(packed);
  }
  // The head takes 15 bytes and each strip adds 8 to it, so in a file 30 rows high the first strip
  // starts at byte 31.
  return "QTEX\2" + number(size_t(scale), 1) + number(size_t(shrunk), 1) + number(kRows, 2) +
         number(size_t(width), 2) + number(size_t(height), 2) + number(size_t(height), 2) + headers + strips;
}

// A running game without a window, with a store, a cache and assets of its own. Most tests
// describe files, wait with until() and then look at the result.
class AssetsTest : public testing::Test {
 protected:
  AssetsTest()
      : folder_((std::filesystem::temp_directory_path() /
                 fmt::format("assets-test-{}", std::chrono::steady_clock::now().time_since_epoch().count()))
                    .string()) {
    // Must come before the cache is made, since the cache reads and writes files as soon as it
    // exists.
    keepFilesUnder(folder_);
    // The game's clock moves by this much with each step, however long the step really took. Tests
    // that have to sit out long waits set it higher.
    engine.setFrameTime(1 / 60.0);
    cache = std::make_unique<LocalCache>(engine.workers);
    assets = std::make_unique<Assets>(engine, *cache, ContentStore::Addresses{store.address(), ""});
  }
  ~AssetsTest() override {
    // The assets refer to the cache, so they go first. Both must be gone before the folder is
    // removed, because a cache still writes when it ends.
    assets = nullptr;
    cache = nullptr;
    std::filesystem::remove_all(folder_);
  }

  /// Lets the game run until this is so; false when that takes too long.
  bool until(const std::function<bool()>& done) {
    // The limit is in real time, not in that of the game, so a long frame time doesn't shorten it.
    // The condition is asked once more after the loop, and one that holds from the start costs no
    // step.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!done() && std::chrono::steady_clock::now() < end) {
      engine.step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return done();
  }

  /// An atlas with these pictures, each 40 by 30, in the table and on the server.
  void addAtlas(const std::string& name, const std::vector<std::string>& pictures, const std::string& use) {
    Value frames = Value::list();
    // A frame is its name, left, top, width and height. The pictures lie below each other, so the
    // third one starts at 60.
    for (const std::string& picture : pictures)
      frames.push(Value::list({picture, 0, int(frames.size()) * 30, 40, 30}));
    const int height = int(pictures.size()) * 30;
    store.put("textures/" + name + ".atf", texture(40, height));
    table_.push(Value::object({{"name", name},
                               {"use", Value::list({use})},
                               {"width", 40},
                               {"height", height},
                               {"frames", frames}}));
  }
  // Atlases added before this are on the server but unknown to the game until the table is read. A
  // failed ASSERT leaves just this helper, and the test goes on.
  void readTable() {
    store.put("textures/atlases.json", writeJson(Value::object({{"atlases", table_}})));
    // Stays empty until the answer comes, which tells "not yet" from "failed".
    std::optional<bool> good;
    assets->textures.createTextureMapping(scope, [&](bool loaded) { good = loaded; });
    ASSERT_TRUE(until([&] { return good.has_value(); }));
    ASSERT_TRUE(*good);
  }
  // Waits for the frames, not for their content: a file that can't be had still gives frames, and
  // real() tells the two apart. Whoever keeps the result keeps the frames alive.
  FramesPtr picture(const std::string& name) {
    FramesPtr frames;
    assets->textures.createAtlas(scope, name, [&](const FramesPtr& found) { frames = found; });
    EXPECT_TRUE(until([&] { return frames != nullptr; })) << name;
    return frames;
  }
  static bool real(const FramesPtr& frames) { return frames && frames->front()->filled(); }
  /// Describes these files of the asset store: one line of XML each.
  void describe(const std::string& files) {
    store.put("web/textures.xml", "<Textures>" + files + "</Textures>");
    std::optional<bool> good;
    assets->assets.describe(scope, [&](bool loaded) { good = loaded; });
    ASSERT_TRUE(until([&] { return good.has_value(); }) && *good);
  }

  /// The colour of a texture near its upper edge: red, green, blue, alpha.
  std::array<int, 4> seen(const TexturePtr& texture) {
    const auto image = engine.stage->scene()->add(make<Image>(texture));
    engine.step();
    const Picture picture = engine.renderer.read();
    image->removeFromParent();
    const uint8_t* pixel = picture.at(2, 2);
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
  }

  const std::string folder_;
  Value table_ = Value::list();
  TestStore store;
  Engine engine{{.width = 200, .height = 200, .headless = true}};
  std::unique_ptr<LocalCache> cache;
  std::unique_ptr<Assets> assets;
  Scope scope;
};

TEST_F(AssetsTest, PicturesAreFoundByTheirNamesWithoutNumbers) {
  // The same name comes again in a later atlas below, with two numbered frames instead of this
  // single one.
  addAtlas("podest_weapons", {"Turret1_G"}, "");
  // Lockbox1, 10 and 18 make up the three frames of "lockbox1", while lockbox2 is a picture by
  // itself.
  addAtlas("box", {"lockbox1", "lockbox10", "lockbox18", "lockbox2"}, "");
  // "swirl_emission" takes all three of these, but "swirl_emission_" just the one with two
  // underscores.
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
  // Two names were taken from this atlas, and one request did for both.
  EXPECT_EQ(store.asked("textures/box.atf"), 1);
}

TEST_F(AssetsTest, WhatIsShownOutlivesItsSector) {
  addAtlas("storm_swirl", {"storm_00", "storm_01"}, "sector");
  addAtlas("home_items", {"moon"}, "sector");
  readTable();
  const FramesPtr moon = picture("moon");
  // The pointer that picture() returns is gone at the end of this line, so from here on just the
  // textures themselves can keep the storm alive.
  const std::weak_ptr<const FrameClip::Frames> storm = picture("storm");
  bool ready = false;
  // No step is made before the check, so the callback must have run within this call.
  assets->textures.loadRequiredTextures(scope, {.storm = true}, [&] { ready = true; });
  EXPECT_TRUE(ready) << "all it needs was there";
  EXPECT_FALSE(storm.expired());
  assets->textures.clearSectorTextures();
  EXPECT_TRUE(storm.expired());
  EXPECT_TRUE(real(moon)) << "somebody still shows it";
  // While somebody holds the old frames, asking again gives the very same ones and no second copy
  // in graphics memory.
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
  // Of the three atlases, this is the one whose frames the test holds. Those of "far" are let go
  // at once, and "storm" is merely required by the sector.
  FramesPtr shown = picture("near");
  picture("far");
  EXPECT_NE(assets->textures.getCollection("far"), nullptr) << "it is at hand while there is room";
  EXPECT_NE(assets->textures.getCollection("storm"), nullptr) << "the sector begins with it";
  // Three pages of 4096 by 4096 are about 50 million pixels, enough to make the textures look for
  // something to drop.
  std::vector<std::shared_ptr<TexturePage>> others;
  for (int i = 0; i < 3; ++i) others.push_back(TexturePage::reserve(4096, 4096));
  EXPECT_TRUE(until(
      [&] { return !assets->textures.getCollection("far") && !assets->textures.getCollection("storm"); }));
  EXPECT_EQ(assets->textures.getCollection("near"), shown);
  // The pages go before the last holder does. The other way round, "near" would be held by nobody
  // while memory is still short.
  others.clear();
  shown = nullptr;
  EXPECT_NE(assets->textures.getCollection("near"), nullptr) << "there is room again";
}

TEST_F(AssetsTest, AShipFarFromTheScreenMakesRoomAndIsDrawnAgain) {
  addAtlas("tank", {"tank_00", "tank_01"}, "demand");
  readTable();
  ShipDisplayGpu ship(engine);
  ship.setDisplay("tank");
  // Asked before the atlas is dropped and after it is wanted again; in between the ship must let
  // go of its frames, or nothing could be dropped.
  const auto drawn = [&] { return ship.getCurrentShipFrame() != nullptr; };
  ASSERT_TRUE(until(drawn));
  std::vector<std::shared_ptr<TexturePage>> others;
  // Without this the ship would go on holding the frames, and the atlas would count as shown.
  ship.onOutOfView();
  for (int i = 0; i < 3; ++i) others.push_back(TexturePage::reserve(4096, 4096));
  EXPECT_TRUE(until([&] { return !assets->textures.getCollection("tank"); }));
  others.clear();
  ship.onInView();
  EXPECT_TRUE(until(drawn));
}

TEST_F(AssetsTest, NoLostFileHoldsUpTheGameAndAllOfThemHealWhatIsShown) {
  // These five count for the preload. "Ship" is loaded on demand, so its failure shows up when
  // picture() asks for it.
  for (const char* name : {"gone", "cut", "page", "damaged", "fine"}) addAtlas(name, {name}, "preload");
  addAtlas("Ship", {"Ship_00", "Ship_01"}, "demand");
  readTable();
  // The sound bodies are kept before any is spoiled, to be put back later. "fine" isn't among them
  // because nothing happens to it.
  std::map<std::string, std::string> good;
  for (const char* name : {"gone", "cut", "page", "damaged", "Ship"})
    store.change(fmt::format("textures/{}.atf", name), [&](auto& file) { good[name] = file.body; });
  store.change("textures/gone.atf", [](auto& file) { file.status = 404; });
  store.change("textures/cut.atf", [](auto& file) { file.sent = file.body.size() / 2; });
  store.change("textures/page.atf", [](auto& file) { file.body = "<html>Please log in</html>"; });
  // Changes one byte of the last strip and leaves the length as it was, so just the checksum can
  // give it away.
  store.change("textures/damaged.atf", [](auto& file) { file.body[file.body.size() - 9] ^= 0x55; });
  store.change("textures/Ship.atf", [](auto& file) { file.status = 500; });
  engine.setFrameTime(0.05);
  size_t steps = 0;
  bool ready = false;
  assets->textures.preload(
      scope, [&] { ++steps; }, [&] { ready = true; });
  EXPECT_TRUE(until([&] { return ready; }));
  // A file that fails moves the progress on as well; otherwise the bar would stop short of its
  // end.
  EXPECT_EQ(steps, assets->textures.preloadCount());
  EXPECT_TRUE(real(picture("fine")));
  std::map<std::string, FramesPtr> shown;
  for (const auto& [name, body] : good) {
    shown[name] = picture(name);
    EXPECT_FALSE(real(shown[name])) << name;
    // The size comes from the table, so a layout is right before the picture is there.
    EXPECT_EQ(shown[name]->front()->width(), 40) << "it is as large as it will be";
    EXPECT_FALSE(cachedFiles().has(fmt::format("textures/{}.atf", name))) << name;
  }
  // The image gets the texture while it is still empty and isn't touched again, so the red seen at
  // the end must have come into this same texture.
  const auto image = engine.stage->scene()->add(make<Image>(shown["gone"]->front()));
  // Putting a file also clears its status and the cut, so this heals every kind of failure.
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
  // Comes before prepareFights(), so what that call wants is held back from the start.
  assets->content.allowAhead(false);
  assets->textures.prepareFights();
  bool loaded = false;
  assets->textures.whenLoaded(scope, [&] { loaded = true; });
  EXPECT_TRUE(loaded) << "a sector can be shown without it";
  EXPECT_TRUE(real(picture("rock")));
  EXPECT_EQ(asked("robots") + asked("explosions"), 0);
  // A direct wish goes past the hold, for this one atlas: the other one prepared with it is still
  // not asked for.
  EXPECT_TRUE(real(picture("robot"))) << "somebody needs it now";
  EXPECT_EQ(asked("explosions"), 0);

  // The player leaves a station: what stands in line by then is held, too.
  const TinyServer silent([](TinyConnection& connection) { connection.readTo("never sent"); });
  // This request gets no answer and keeps the line of downloads busy, so that what is allowed next
  // has to wait behind it instead of leaving at once.
  Scope busy;
  engine.http.send(busy, {.address = silent.address(), .turn = HttpRequest::Turn::download},
                   [](const HttpReply&) {});
  engine.step();
  // Allowed for a single step: long enough for "explosions" to get into the line, too short for it
  // to be sent.
  assets->content.allowAhead(true);
  engine.step();
  assets->content.allowAhead(false);
  // Ends the request that blocked the line. Now whatever still stands there could go out, and it
  // must be the moon and not the explosions.
  busy.reset();
  EXPECT_TRUE(real(picture("moon")));
  EXPECT_EQ(asked("explosions"), 0);

  assets->content.allowAhead(true);
  EXPECT_TRUE(until([&] { return assets->textures.getCollection("blast") != nullptr; }));
}

TEST_F(AssetsTest, PicturesAreCutFromThePageTheyLieOn) {
  // Pages of 128 rows split the 300 into 128, 128 and 44, and each page holds up to two strips of
  // 64.
  constexpr int kWidth = 100, kHeight = 300, kRows = 64, kPage = 128;
  // The second round takes a sheet that holds half the pixels each way and is subsampled.
  for (const int shrunk : {1, 2}) {
    const auto sheet = std::make_shared<TextureSheet>();
    const bool subsampled = shrunk == 2;
    sheet->setLayout({kWidth, kHeight, kPage, shrunk, subsampled});
    for (int top = 0; top < kHeight; top += kRows) {
      Picture strip(kWidth, std::min(kRows, kHeight - top));
      // The red value tells which strip a pixel is from: half its top row, so 0, 32, 64, 96 and
      // 128.
      for (size_t i = 0; i < strip.pixels.size(); i += 4)
        strip.pixels[i] = uint8_t(top / 2), strip.pixels[i + 3] = 255;
      sheet->update(top, {std::move(strip), sheet->format()});
    }
    sheet->settle(true);
    // One cut at the start of each page, and one at 64 in the middle of the first. Each is 40 high
    // before scaling and so stays within its strip.
    for (const int top : {0, 64, 128, 256}) {
      const float by = float(shrunk);
      // Places are given in the pixels of the full picture. A width of 20 times 2, at two pixels a
      // unit, makes 20 units, which is 10 times 2.
      const TexturePtr texture = sheet->cut({10 * by, float(top) * by, 20 * by, 40 * by}, {}, 2);
      // Subsampling turns the colour into another form and back, which can round it by a little.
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
  // Both files have the same size, so it is the name that decides which one is split.
  assets->assets.loadAssets(scope, {"/game/bg_near.atf", "/game/moon.atf"}, [&] { done = true; });
  ASSERT_TRUE(until([&] { return done; }));
  const auto heights = [&](const char* name) {
    std::vector<float> all;
    for (const TexturePtr& piece : assets->assets.getPieces(name)) all.push_back(piece->height());
    return all;
  };
  // The pieces are at most 512 high: 512 + 512 + 176 make the whole 1200.
  EXPECT_EQ(heights("bg_near"), (std::vector<float>{512, 512, 176}));
  EXPECT_EQ(heights("moon"), std::vector<float>{1200});
  // The last piece begins at row 1024, so red here proves that the later strips have arrived at
  // their place.
  EXPECT_GT(seen(assets->assets.getPieces("bg_near").back())[0], 200);
}

TEST_F(AssetsTest, SmallDevicesLoadTheirOwnFiles) {
  // The screen belongs to the whole process, so the old size has to be put back or later tests
  // would load small files.
  const Device usual = Device::current();
  addAtlas("moons", {"moon"}, "");
  // The small file is blue and the usual one red, so the colour tells which was loaded.
  store.put("textures/c_moons.atf", texture(20, 15, 1, true, 2));
  readTable();
  Device::playOnScreen(960, 540);
  const TexturePtr moon = picture("moon")->front();
  Device::playOnScreen(usual.screenWidth, usual.screenHeight);
  // The file is 20 wide, but the table says 40, and that is what the layout goes by.
  EXPECT_EQ(moon->width(), 40);
  EXPECT_GT(seen(moon)[2], 200);
}

TEST_F(AssetsTest, WhatIsShownComesBackAfterTheGraphicsMemoryWasLost) {
  addAtlas("moons", {"moon"}, "");
  addAtlas("suns", {"sun"}, "");
  // At two pixels a unit this one is stored subsampled, so both ways of keeping a texture have to
  // be restored.
  store.put("textures/suns.atf", texture(40, 30, 2));
  readTable();
  const FramesPtr moon = picture("moon"), sun = picture("sun");
  // Looks at the other colours too, because a white or wrongly converted picture would also have
  // much red.
  const auto red = [&](const FramesPtr& frames) {
    const auto colour = seen(frames->front());
    return colour[0] > 200 && colour[1] < 50 && colour[2] < 50;
  };
  EXPECT_TRUE(red(moon) && red(sun));
  // The pages are empty after this and stay so until the engine hears of it: the two checks below
  // see dark where there was red.
  TexturePage::contextLost();
  TexturePage::contextRestored();
  EXPECT_LT(seen(moon->front())[0], 50);
  EXPECT_LT(seen(sun->front())[0], 50);
  engine.changed(WindowChange::What::contextRestored);
  EXPECT_TRUE(until([&] { return red(moon) && red(sun); }));
}

TEST_F(AssetsTest, ChangedContentShowsInTheRunningGame) {
  addAtlas("moons", {"moon"}, "");
  addAtlas("suns", {"sun"}, "");
  store.put("version", "1");
  store.put("locale/en.l", R"({"hello":"Hello"})");
  store.put("ui/textures/modelData", R"({"textures":[],"models":{}})");
  store.put("library/library.json", R"({"textures":[],"models":{}})");
  store.put("web/textures.xml", "<Textures/>");
  readTable();
  const FramesPtr moon = picture("moon"), sun = picture("sun");
  // The blue moons have the size of the old ones, the suns do not. That makes the difference
  // between changing a texture in place and cutting a new one.
  const std::string blue = texture(40, 30, 1, true), larger = texture(80, 60, 1, true);
  EXPECT_GT(seen(moon->front())[0], 200);

  store.put("locale/en.l", R"({"hello":"Good day"})");
  // The table is built anew, as addAtlas() would otherwise put a second entry for the moons behind
  // the first.
  table_ = Value::list();
  addAtlas("moons", {"moon"}, "");
  table_.push(Value::object({{"name", "suns"},
                             {"width", 80},
                             {"height", 60},
                             {"frames", Value::list({Value::list({"sun", 20, 0, 60, 60})})}}));
  // Has to follow addAtlas(), which has just put the red file back.
  store.put("textures/moons.atf", blue);
  store.put("textures/suns.atf", larger);
  store.put("textures/atlases.json", writeJson(Value::object({{"atlases", table_}})));
  // The new digests differ from those of the files kept on this device, which shows that these are
  // out of date.
  store.put("files.txt",
            fmt::format("{} textures/moons.atf\n{} textures/suns.atf\n", md5(blue), md5(larger)));
  bool refreshed = false;
  // Connected before the key is pressed, so that the signal can't be missed.
  assets->refreshed.connect(scope, [&] { refreshed = true; });
  engine.stage->handle(KeyInput{Key(116)});  // F5
  ASSERT_TRUE(until([&] { return refreshed; }));
  EXPECT_EQ(Global::_ln("hello"), "Good day");
  // The frames from before the change are looked at, not new ones: with the same layout the
  // texture is filled again where it is.
  EXPECT_TRUE(until([&] { return seen(moon->front())[2] > 200; })) << "where it is seen";
  EXPECT_EQ(picture("sun")->front()->width(), 60) << "it has moved";
  EXPECT_GT(seen(sun->front())[0], 200) << "who shows the old one keeps it";
}

TEST_F(AssetsTest, ADamagedCopyIsReplaced) {
  addAtlas("moons", {"moon"}, "");
  // Written before the table is read, so the first use of the atlas meets this copy and not the
  // server.
  cachedFiles().write("textures/moons.atf", "QTEX half a download");
  readTable();
  EXPECT_TRUE(real(picture("moon")));
  // The damaged text has 20 bytes, so more than 50 means that the download has taken its place.
  EXPECT_GT(cachedFiles().read("textures/moons.atf").value_or("").size(), 50u);
}

TEST_F(AssetsTest, OnlyFilesWithTheListedDigestAreKept) {
  store.put("version", "1");
  // The list names the digest of the whole file, though the store doesn't have that file yet.
  store.put("files.txt", md5("the whole sound") + " beep.mp3\n");
  assets->content.askVersion(scope, [](const std::string&) {});
  ASSERT_TRUE(until([&] { return store.asked("files.txt") == 1; }));
  engine.setFrameTime(0.05);
  // The scope is declared after the result and so ends before it: a late answer can't write into a
  // variable that is gone.
  const auto load = [&] {
    std::optional<std::string> file;
    Scope loading;
    assets->content.load<const std::string>(
        loading, "beep.mp3", ContentStore::Keep::cached, ContentStore::whole(),
        [&](const ContentStore::Bytes& bytes) { file = *bytes; }, [&] { file = "none"; });
    EXPECT_TRUE(until([&] { return file.has_value(); }));
    return file.value_or("");
  };
  // The reply is complete as far as its length goes, so just the digest shows that something is
  // missing.
  store.put("beep.mp3", "the whole");
  EXPECT_EQ(load(), "none");
  EXPECT_FALSE(cachedFiles().has("beep.mp3"));
  EXPECT_TRUE(logged(Level::error, "URLLoader (beep.mp3)"));
  store.put("beep.mp3", "the whole sound");
  // Now the server is right and the copy on the device is wrong, and the copy must not win because
  // it is nearer.
  cachedFiles().write("beep.mp3", "an altered copy");
  EXPECT_EQ(load(), "the whole sound");
}

TEST_F(AssetsTest, AFileThatTricklesInIsGivenUp) {
  // Declared before the server, whose handler still reads it while the server shuts down.
  std::atomic<bool> ended = false;
  TinyServer slow([&](TinyConnection& connection) {
    connection.readTo("\r\n\r\n");
    connection.write("HTTP/1.1 200 Here\r\nContent-Length: 1000000\r\n\r\n");
    // One byte every 10 ms would take almost three hours for the million. As something arrives all
    // the time, a limit on silence alone wouldn't end it.
    for (; connection.good() && !ended; std::this_thread::sleep_for(10ms)) connection.write("x");
  });
  assets->content.setAddresses({slow.address("/storage"), ""});
  // With four steps to a second, 20 seconds of the game pass in 80 steps.
  engine.setFrameTime(0.25);
  std::string heard;
  const Duration begun = engine.clock.now();
  assets->content.load<const std::string>(
      scope, "slow.xml", ContentStore::Keep::fresh, ContentStore::whole(),
      [&](const ContentStore::Bytes&) { heard += "came "; }, [&] { heard += "late "; });
  EXPECT_TRUE(until([&] { return !heard.empty(); }));
  EXPECT_LE(engine.clock.now() - begun, 20s) << "nobody waits longer for a single file";
  store.put("slow.xml", "quick");
  // The same request goes on at the new address: its second callback has run by now, and the first
  // still follows once the file is there.
  assets->content.setAddresses({store.address(), ""});
  EXPECT_TRUE(until([&] { return heard == "late came "; })) << heard;
  // Lets the handler leave its loop, so that the server can be destroyed.
  ended = true;
}

TEST_F(AssetsTest, AtlasesKeepTheirOwnPictures) {
  // Loads one path and tells whether it is there afterwards. Both atlases have a picture called
  // "dot", so removing one must not take away that of the other.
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
  // Nothing describes this path yet. The request has to wait for the description instead of
  // failing.
  assets->assets.loadAssets(scope, {"/one.xml"}, [&] { waited = true; });
  describe(files);
  EXPECT_TRUE(until([&] { return waited; })) << "it was asked for before anybody knew it";
  EXPECT_TRUE(load("/two.xml"));
  // The .png here and the .xml above reach the same atlas, since it goes by the path without its
  // ending.
  assets->assets.removeAssets({"/two.png"});
  EXPECT_TRUE(assets->assets.haveAssets("dot"));
  assets->assets.removeAssets({"/one.png"});
  EXPECT_FALSE(assets->assets.haveAssets("dot"));

  Scope closedEarly;
  assets->assets.loadAssets(closedEarly, {"/one.xml"});
  closedEarly.reset();
  // Loading the other atlas to its end gives the dropped request time to show up, if it were still
  // alive.
  EXPECT_TRUE(load("/two.xml"));
  EXPECT_FALSE(assets->assets.haveAssets("/one.xml")) << "nobody waits for it any more";
}

/// An update of the art while the game runs, which moves the pictures in their atlas.
TEST_F(AssetsTest, NewArtIsTakenOverWithItsDescription) {
  addAtlas("moons", {"moon"}, "");
  addAtlas("suns", {"sun"}, "");
  store.put("version", "1");
  store.put("locale/en.l", R"({"hello":"Hello"})");
  store.put("library/library.json", R"({"textures":[],"models":{}})");
  // Sets how far from the left the panel's picture lies in its atlas. The atlas file itself isn't
  // put until the end of the test, so the image starts out empty.
  const auto describePanel = [&](int left) {
    store.put("ui/textures/modelData",
              fmt::format(R"({{"textures":["panels"],"models":{{"PANEL":{{"t":"dc","n":"PANEL","c":[
                              {{"t":"i","n":"image","ht":true,"tn":"panels",
                                "r":{{"x":{},"y":0,"w":20,"h":10}}}}]}}}}}})",
                          left));
  };
  describePanel(0);
  store.put("web/textures.xml", "<Textures/>");
  // Lists the moons first and the suns second; the new list further down relies on that order. The
  // stars are added later and have no digest in either.
  std::string list;
  for (const char* name : {"moons", "suns"})
    store.change(fmt::format("textures/{}.atf", name),
                 [&](auto& file) { list += fmt::format("{} textures/{}.atf\n", md5(file.body), name); });
  store.put("files.txt", list);
  bool known = false;
  assets->content.askVersion(scope, [&](const std::string&) { known = true; });
  ASSERT_TRUE(until([&] { return known; }));
  addAtlas("stars", {"star"}, "");
  // The stars are described but can't be loaded, so their frames are handed out under the old
  // layout and filled under the new one.
  store.change("textures/stars.atf", [](auto& file) { file.status = 503; });
  readTable();
  const FramesPtr moon = picture("moon"), star = picture("star");
  EXPECT_FALSE(real(star)) << "it is late";
  bool described = false;
  assets->models.init(scope, [&](bool) { described = true; });
  ASSERT_TRUE(until([&] { return described; }));
  const auto panel = assets->models.getClip("PANEL")->image("image");

  const std::string larger = texture(80, 60, 1, true);
  // An atlas of 80 by 60 with its picture at 20 and 60 wide. Under the old table it was 40 wide
  // and began at 0, so a width tells which one was used.
  const auto moved = [](const char* atlas, const char* name) {
    return Value::object({{"name", atlas},
                          {"width", 80},
                          {"height", 60},
                          {"frames", Value::list({Value::list({name, 20, 0, 60, 60})})}});
  };
  describePanel(20);
  store.put("textures/stars.atf", larger);
  store.put("textures/suns.atf", larger);
  store.put("textures/atlases.json",
            writeJson(Value::object(
                {{"atlases", Value::list({table_.at(0), moved("suns", "sun"), moved("stars", "star")})}})));
  // Takes over the first line of the old list, that of the moons, and gives the suns a new digest.
  store.put("files.txt", list.substr(0, list.find('\n') + 1) + md5(larger) + " textures/suns.atf\n");
  // Comes after everything it stands for, so whoever reads the 2 finds the new files and not a
  // mixture.
  store.put("version", "2");
  // The file no longer has the digest that the game knows from version 1, so it can't be taken as
  // a mere part of that version.
  const FramesPtr sun = picture("sun");  // the first file of the new version that the game meets
  EXPECT_TRUE(until([&] { return real(sun); }));
  EXPECT_EQ(sun->front()->width(), 60) << "cut as the new description says";
  EXPECT_EQ(picture("moon"), moon) << "what is the same stays";
  EXPECT_TRUE(until([&] { return real(star); })) << "who shows it needn't know that it has moved";
  EXPECT_EQ(star->front()->width(), 60);
  store.put("ui/textures/panels.atf", larger);
  // The panel was fetched before the update and isn't fetched again; its own image has to be given
  // the new place.
  EXPECT_TRUE(until([&] { return panel->texture()->filled(); })) << "nor does an open window";
  EXPECT_EQ(panel->texture()->region().x, 20);
}

TEST_F(AssetsTest, AFaceIsFetchedWhenItsFirstLetterAppears) {
  // An error page sent with status 200, so it looks like a success until somebody reads it as a
  // font.
  store.put("fonts/mssong.clip", "<html>Not here</html>");
  // Needs the built content under the working folder; value() throws when the file isn't there.
  store.put("fonts/unbom.clip", Folder("build/content").read("fonts/unbom.clip").value());
  // Asking for the glyph is also what starts the loading of a face. Index 0 is by convention the
  // sign for a missing letter.
  const auto drawn = [](char32_t letter) {
    return Fonts::shared().typeface("text", false).glyph(letter).index != 0;
  };
  EXPECT_FALSE(drawn(U'한'));
  EXPECT_TRUE(until([&] { return drawn(U'한'); }));
  // The Korean letter has fetched just its own face and not the other one.
  EXPECT_EQ(store.asked("fonts/mssong.clip"), 0);
  EXPECT_FALSE(drawn(U'中'));
  EXPECT_TRUE(until([&] { return store.asked("fonts/mssong.clip") > 1; })) << "an error page is no font";
  EXPECT_FALSE(cachedFiles().has("fonts/mssong.clip"));
}

TEST_F(AssetsTest, ALoginOutlivesAFirstStartOnWhichTheKeyCouldNotBeWritten) {
  std::filesystem::path key;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_))
    if (entry.path().filename() == "device_key") key = entry.path();
  ASSERT_TRUE(std::filesystem::remove(key));
  // A folder with something in it now lies where the key belongs. No file can be written or moved
  // there, while the rest of the folder works as usual.
  std::filesystem::create_directories(key / "in the way");
  cache = std::make_unique<LocalCache>(engine.workers);
  // The way is free again, though the new cache has already been made without writing its key.
  std::filesystem::remove_all(key);
  cache->saveAccountData({"kit", "swordfish", false});
  // Nothing waits for the workers here, so ending the cache has to see to it that both key and
  // login are on disk.
  cache = nullptr;  // the game ends in the same frame
  EXPECT_EQ(LocalCache(engine.workers).getAccountData().pass, "swordfish");
}

TEST_F(AssetsTest, NothingLeavesTheFolder) {
  // Climbing up, an absolute path, a backslash, a line break and no name at all: each has to end
  // in the second callback and not in silence.
  for (const char* path : {"../secret", "/etc/passwd", "textures/../../x", "a\\b", "a\nb", ""}) {
    std::optional<bool> found;
    assets->content.load<const std::string>(
        scope, path, ContentStore::Keep::cached, ContentStore::whole(),
        [&](const ContentStore::Bytes&) { found = true; }, [&] { found = false; });
    EXPECT_TRUE(until([&] { return found.has_value(); }));
    EXPECT_FALSE(*found) << path;
  }
}

TEST_F(AssetsTest, SpeaksTheLanguageOfThePlayer) {
  const struct {
    // The region is dropped from "pt-BR", "ja" has another name here, and "fr" falls back to "en"
    // because just "en" and "de" are offered. That row is last, since its list stays in force.
    const char *chosen, *all, *language;
  } cases[] = {{"pt-BR", "", "pt"}, {"ja", "", "jp"}, {"de", "", "de"}, {"fr", "en de", "en"}};
  for (const auto& [chosen, all, language] : cases) {
    if (*all) assets->localization.setLanguages(all);
    cache->storeValue("game_language", chosen);
    EXPECT_EQ(assets->localization.getCurrentLanguage(), language) << chosen;
  }
  EXPECT_EQ(Global::_ln("Any.Key"), "") << "there are no words yet";
  store.put("locale/en.l", R"({"hello":"Hello"})");
  std::optional<bool> spoken;
  // There is no Polish file, yet this counts as loaded, because the English words serve in its
  // place.
  assets->localization.load(scope, "pl", [&](bool loaded) { spoken = loaded; });
  ASSERT_TRUE(until([&] { return spoken.has_value(); }) && *spoken);
  EXPECT_EQ(Global::_ln("hello"), "Hello") << "nobody has translated it";
  store.put("locale/de.l", R"({"Hangar.Wave":"Welle <WAVE> von <ALL>"})");
  std::optional<bool> good;
  assets->localization.load(scope, "de", [&](bool loaded) { good = loaded; });
  ASSERT_TRUE(until([&] { return good.has_value(); }) && *good);
  // Keys are found whatever their case, and each name in angle brackets is replaced by its value.
  EXPECT_EQ(Global::_ln2("HANGAR.wave", Value::object({{"WAVE", 3}, {"ALL", 9}})), "Welle 3 von 9");
  // A key without words comes back in small letters, so a gap shows on the screen.
  EXPECT_EQ(Global::_ln("Not.There"), "not.there");
  // A language that can't be had leaves the words that there are.
  assets->localization.load(scope, "tr", [&](bool loaded) { good = loaded; });
  // The variable still says true from the German words, so this waits for the failure to turn it.
  ASSERT_TRUE(until([&] { return !*good; }));
  EXPECT_TRUE(Global::_lnCheck("hangar.wave"));
}

TEST_F(AssetsTest, TheLastSituationHasTheMusic) {
  const std::string tone = Folder("tests/platform").read("tone.mp3").value();
  for (const char* track : {"neutral_2", "boss_instance_1"})
    store.put(fmt::format("sounds/{}.mp3", track), tone);
  assets->music.fade(MusicStream::PVP);
  ASSERT_TRUE(until([&] { return assets->music.track() == "neutral_2"; }));
  // The boss is gone before his music has come.
  assets->music.fade(MusicStream::FIGHT_BOSS_INSTANCE);
  assets->music.fade(MusicStream::PVP);
  // Three seconds are enough for a late boss track to push its way in, if it were still wanted.
  // The result of until() doesn't matter, as just the time has to pass.
  const Duration later = engine.clock.now() + 3s;
  until([&] { return engine.clock.now() > later; });
  EXPECT_EQ(assets->music.track(), "neutral_2");
  // Off and on again within the time of a fade.
  assets->music.setMusicActive(false);
  EXPECT_EQ(assets->music.track(), "");
  assets->music.setMusicActive(true);
  EXPECT_TRUE(until([&] { return assets->music.track() == "neutral_2"; }));
  // One that is lost comes late.
  assets->music.fade(MusicStream::LOADING);
  // Nothing was put under this path. The first look by asked() makes the entry, and requests count
  // from then on.
  ASSERT_TRUE(until([&] { return store.asked("sounds/loading.mp3") > 0; }));
  store.put("sounds/loading.mp3", tone);
  EXPECT_TRUE(until([&] { return assets->music.track() == "loading"; }));
}

TEST_F(AssetsTest, ALostSoundIsNotAskedForAtEveryShot) {
  // An empty body is answered with 404, and the entry makes the requests count from the first one.
  store.put("sounds/sfx/shot.mp3", "");
  engine.setFrameTime(0.05);
  // Ten seconds at 0.05 each are 200 steps and as many shots, of which no more than five may reach
  // the server.
  for (const Duration end = engine.clock.now() + 10s; engine.clock.now() < end;) {
    assets->sounds.play("shot");
    engine.step();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_GT(store.asked("sounds/sfx/shot.mp3"), 1);
  EXPECT_LE(store.asked("sounds/sfx/shot.mp3"), 5);
}

TEST_F(AssetsTest, AVolleyDoesNotPileUp) {
  store.put("sounds/sfx/shot.mp3", Folder("tests/platform").read("tone.mp3").value());
  SoundManager& sounds = assets->sounds;
  // At volume 0 nothing is heard, but the file is fetched. Otherwise the first shots of the test
  // would go missing while it loads.
  sounds.play("shot", 0);  // only loads it
  ASSERT_TRUE(until([&] { return store.asked("sounds/sfx/shot.mp3") && assets->content.loading() == 0; }));
  // The recording has a text file beside it with a line for each sound that starts, and the volume
  // stands at the end of the line.
  const std::string wav = folder_ + "/volley.wav";
  ASSERT_TRUE(engine.speaker.record(wav));
  sounds.play("shot", 0.1);
  // The first is heard at 0.80 and three more at 0.24, which is 0.8 times 0.3. The other two
  // aren't started, and neither are the two far ones after them.
  for (int i = 0; i < 6; ++i) sounds.play("shot", 0.8);
  for (const double distance : {1000, 2000}) sounds.play("shot", sounds.spaceVolume(distance));
  // After a second the volley is over, and the next shot has its full volume again.
  until([end = engine.clock.now() + 1s, this] { return engine.clock.now() > end; });
  sounds.play("shot", 0.8);
  sounds.setEffects(false);
  sounds.play("shot", 0.8);
  // Ends the recording before its text file is read.
  engine.speaker.record("");
  // Each volume is taken together with the space before it, which is why the expected text begins
  // with one.
  std::ifstream labels(wav + ".txt");
  std::string heard, line;
  while (std::getline(labels, line)) heard += line.substr(line.rfind(' '));
  EXPECT_EQ(heard, " 0.10 0.80 0.24 0.24 0.24 0.80") << "the far one makes room for a near one";
}

TEST_F(AssetsTest, NoVersionOfASoundComesTwiceInARow) {
  const std::string tone = Folder("tests/platform").read("tone.mp3").value();
  std::string list;
  for (const char* version : {"shot", "shot.2", "shot.3"}) {
    const std::string path = fmt::format("sounds/sfx/{}.mp3", version);
    store.put(path, tone);
    list += md5(tone) + " " + path + "\n";
  }
  store.put("version", "1");
  // The list names the versions there are, so it has to be known before the sound is first asked
  // for.
  store.put("files.txt", list);
  assets->content.askVersion(scope, [](const std::string&) {});
  ASSERT_TRUE(until([&] { return store.asked("files.txt") == 1; }));
  assets->sounds.play("shot", 0);  // only loads it
  // The last version has been asked for and nothing is under way any more, so all three can be
  // chosen from.
  ASSERT_TRUE(until([&] { return store.asked("sounds/sfx/shot.3.mp3") && assets->content.loading() == 0; }));
  const std::string wav = folder_ + "/versions.wav";
  ASSERT_TRUE(engine.speaker.record(wav));
  for (int i = 0; i < 12; ++i) {
    assets->sounds.play("shot", 0.8);
    // Lets each sound end, so that none is held back or made quieter as in a volley.
    until([end = engine.clock.now() + 1s, this] { return engine.clock.now() > end; });
  }
  engine.speaker.record("");
  std::ifstream labels(wav + ".txt");
  std::set<std::string> heard;
  std::string line, before;
  while (std::getline(labels, line)) {
    const std::string version = line.substr(line.rfind('\t') + 1);
    // Compares with the version before and remembers this one in the same step. The first is
    // compared with an empty text.
    EXPECT_NE(version, std::exchange(before, version));
    heard.insert(version);
  }
  EXPECT_EQ(heard, (std::set<std::string>{"shot 0.80", "shot.2 0.80", "shot.3 0.80"}));
}

TEST_F(AssetsTest, ADriveDoesNotStartAnewAtEveryTap) {
  store.put("sounds/sfx/drive.mp3", Folder("tests/platform").read("tone.mp3").value());
  SoundManager& sounds = assets->sounds;
  const std::string wav = folder_ + "/drive.wav";
  ASSERT_TRUE(engine.speaker.record(wav));
  const auto wait = [this](Duration time) {
    until([end = engine.clock.now() + time, this] { return engine.clock.now() > end; });
  };
  // Counts the lines of the text file beside the recording, which is the number of times the drive
  // has started.
  const auto begun = [&wav] {
    std::ifstream labels(wav + ".txt");
    return std::count(std::istreambuf_iterator<char>(labels), {}, '\n');
  };
  // The sound arrives after it was stopped and must stay silent: the count is still 0.
  sounds.hum("drive", 0.2);
  sounds.hush("drive");  // before it was loaded
  ASSERT_TRUE(until([&] { return store.asked("sounds/sfx/drive.mp3") && assets->content.loading() == 0; }));
  EXPECT_EQ(begun(), 0);
  // In the half second between two taps the drive is still fading, so the next tap takes it up
  // again. Four taps make one start, and the one after the long wait makes the second.
  for (int tap = 0; tap < 4; ++tap) {
    sounds.hum("drive", 0.2);
    wait(200ms);
    sounds.hush("drive");
    wait(500ms);
  }
  wait(1s);  // now it has faded away
  sounds.hum("drive", 0.2);
  engine.speaker.record("");
  EXPECT_EQ(begun(), 2);
}

TEST_F(AssetsTest, WindowsSurviveWhatNobodyHasDrawn) {
  // The last child has a type that nobody knows, and it must not spoil the rest of the window.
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
  // The region is 20 wide at a scale of 2, which makes 10, and both numbers are in the
  // description.
  EXPECT_EQ(image->width(), 10) << "also before its atlas has come";
  EXPECT_TRUE(until([&] { return image->texture()->page()->width() == 32; })) << "it fills by itself";
  // Neither the part nor the model exists. Both calls must go through without harm and leave their
  // names in the list of what is missing.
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
  // Stopped again at once, before any step: the film waits a moment before it loads, so passing
  // over it costs no download.
  film->play([&] { ++shown; });
  film->stop();
  const Duration later = engine.clock.now() + 500ms;
  until([&] { return engine.clock.now() > later; });
  EXPECT_EQ(store.asked("web/films/orbit.atf"), 0) << "stopped before it began";
  // Has no callback of its own, so the one given above must have outlived the stop.
  film->play();
  EXPECT_TRUE(until([&] { return shown == 1; })) << "and tells whoever asked first";
  film->stop();
  // A second start tells the first caller again, and the frames are still there: the store is
  // asked once in all.
  film->play();
  EXPECT_TRUE(until([&] { return shown == 2; }));
  EXPECT_EQ(store.asked("web/films/orbit.atf"), 1);
}

TEST_F(AssetsTest, SettingsAndLoginsAreKeptAndPasswordsHidden) {
  // Older fields that must survive the saving of a login into the same record.
  cache->storeValue(
      "accountdata",
      Value::object({{"username", "kit"}, {"password_device", "open sesame"}, {"hash", "c0ffee"}}));
  cache->saveAccountData({"kit", "swordfish", false});
  // The value belongs to account 7. The cache opened later has no account set and so must not find
  // it.
  cache->account = 7;
  cache->storeAccountValue("session_count", 3);
  cachedFiles().write("textures/old.atf", "x");
  // Another version drops the downloaded files, while settings and logins stay.
  cache->init("2");
  EXPECT_FALSE(cachedFiles().has("textures/old.atf"));

  // The files are written by the workers, so a second cache opened earlier could still read the
  // old state.
  ASSERT_TRUE(until([&] { return engine.workers.idle(); }));
  const LocalCache again(engine.workers);
  EXPECT_EQ(again.getAccountData().pass, "swordfish");
  EXPECT_EQ(again.getValue("accountdata")["password_device"].text(), "open sesame");
  EXPECT_EQ(again.getValue("accountdata")["hash"].text(), "c0ffee");
  EXPECT_TRUE(again.getAccountValue("session_count").isNone()) << "of another account";
  // Goes through every file in the folder, since a secret could also lie in one that the cache
  // doesn't read back.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_))
    if (entry.is_regular_file()) {
      const std::string text =
          Folder(entry.path().parent_path()).read(entry.path().filename().string()).value();
      for (const char* secret : {"open sesame", "c0ffee", "swordfish"})
        EXPECT_EQ(text.find(secret), text.npos) << entry.path();
    }
}

TEST_F(AssetsTest, EachServerOnlyGetsWhatItHasGivenOut) {
  // Reads the login for whichever server the cache is set to at the time of the call.
  const auto login = [this] { return cache->getServerValue("accountdata")["gamenick"].text(); };
  // As an older version of the game has left it, which knew one place for all.
  cache->storeValue("accountdata", Value::object({{"gamenick", "guest_1"},
                                                  {"password_web", "key"},
                                                  {"runtime_base", "https://home.example.org:8443/game"}}));
  // The old record names its own server, and this one isn't it, so the login isn't handed out.
  cache->useServer("", "localhost");
  EXPECT_EQ(login(), "");
  cache->downloads().write("textures/ship.atf", "x");
  cache->useServer("a1", "friend.example.org");
  EXPECT_EQ(login(), "");
  EXPECT_FALSE(cache->downloads().has("textures/ship.atf")) << "it may be another ship there";
  cache->storeServerValue("accountdata", Value::object({{"gamenick", "Kit"}}));
  const std::string device = cache->deviceId();

  cache->useServer("", "home.example.org");
  EXPECT_EQ(login(), "guest_1");
  EXPECT_EQ(cache->deviceId(), Device::current().id) << "as that server knows it";
  // The host is known without an id, so the same entry is found again and from now on has this id.
  cache->useServer("b2", "home.example.org");
  EXPECT_EQ(login(), "guest_1") << "the server has got an id since";
  // The id alone isn't enough: it fits the home server, but the host does not.
  cache->useServer("b2", "friend.example.org");
  EXPECT_EQ(login(), "") << "calls itself like another";
  EXPECT_NE(cache->deviceId(), Device::current().id);

  ASSERT_TRUE(until([&] { return engine.workers.idle(); }));
  LocalCache again(engine.workers);
  again.useServer("a1", "friend.example.org");
  EXPECT_EQ(again.getServerValue("accountdata")["gamenick"].text(), "Kit");
  // The id made up for this server has to be the same after a restart, or the server would take it
  // for another device.
  EXPECT_EQ(again.deviceId(), device);
  again.useServer("b2", "home.example.org");
  EXPECT_EQ(again.getServerValue("accountdata")["password_web"].text(), "key");
}

TEST_F(AssetsTest, TwoGamesOnDifferentServersKeepBothLogins) {
  const Value login = Value::object({{"gamenick", "Kit"}});
  cache->useServer("a1", "home.example.org");
  {
    // A second cache on the same folder, as another running game would have. It writes its login
    // when the block ends, after the first one has already read the file.
    LocalCache other(engine.workers);
    other.useServer("b2", "friend.example.org");
    other.storeServerValue("accountdata", login);
  }
  // The first game knows nothing of the other's login. Writing its own must add to the file and
  // not put its older view of it in place.
  cache->storeServerValue("accountdata", Value::object({{"gamenick", "Tolan"}}));
  cache = nullptr;
  LocalCache again(engine.workers);
  again.useServer("b2", "friend.example.org");
  EXPECT_EQ(again.getServerValue("accountdata"), login);
}

TEST(Secrets, AreTheCipherThatEverybodyKnows) {
  // The example of RFC 8439, 2.4.2.
  std::string key;
  for (int i = 0; i < 32; ++i) key += char(i);
  // The length has to be given, because a plain C string would end at the first zero byte.
  const std::string once("\0\0\0\0\0\0\0\x4a\0\0\0\0", 12);
  const std::string hidden = chacha20(key, once,
                                      "Ladies and Gentlemen of the class of '99: If I could offer you "
                                      "only one tip for the future, sunscreen would be it.",
                                      1);
  EXPECT_EQ(hidden.substr(0, 8), "\x6e\x2e\x35\x9a\x25\x68\xf9\x80");
  // The text is 114 bytes long and the cipher works in blocks of 64, so the end lies in the second
  // block and also proves that the counter moves on.
  EXPECT_EQ(hidden.substr(hidden.size() - 4), "\x5e\x42\x87\x4d");
}

}  // namespace
}  // namespace quennary
