#pragma once

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <webp/encode.h>
#include <zlib.h>

#include <chrono>
#include <filesystem>
#include <map>
#include <mutex>
#include <thread>

#include "base/json.h"
#include "display/engine.h"
#include "display/image.h"
#include "game/assets/assets.h"
#include "game/core/global.h"
#include "platform/files.h"
#include "tests/platform/tiny_server.h"

namespace quennary {

/// A content store of a few files, each of which can be missing, cut, late or something else.
class TestContentStore {
 public:
  struct File {
    std::string body;
    int status = 200;
    size_t sent = SIZE_MAX;  ///< bytes after which the connection breaks
    int asked = 0;
  };

  TestContentStore() : server_([this](TinyConnection& connection) { answer(connection); }) {}
  std::string address() const { return server_.address("/storage"); }
  void change(const std::string& path, const std::function<void(File&)>& change) {
    const std::lock_guard lock(mutex_);
    change(files_[path]);
  }
  void put(const std::string& path, std::string body) {
    change(path, [&](File& file) { file = {std::move(body)}; });
  }
  int asked(const std::string& path) {
    const std::lock_guard lock(mutex_);
    return files_[path].asked;
  }

 private:
  void answer(TinyConnection& connection) {
    const std::string head = connection.readTo("\r\n\r\n");
    if (head.empty()) return;  // whoever connected no longer wants anything
    const size_t from = head.find("/storage/") + 9;
    const std::string path = head.substr(from, head.find_first_of(" ?", from) - from);
    File file{.status = 404};
    {
      const std::lock_guard lock(mutex_);
      if (const auto found = files_.find(path); found != files_.end())
        ++found->second.asked, file = found->second;
    }
    if (file.body.empty()) file.status = 404;
    connection.write(fmt::format("HTTP/1.1 {} Here\r\nContent-Length: {}\r\nConnection: close\r\n\r\n",
                                 file.status, file.body.size()) +
                     file.body.substr(0, file.sent));
  }

  std::mutex mutex_;
  std::map<std::string, File> files_;
  TinyServer server_;
};

/// A texture file of one colour, red or blue, as the content tool writes them. From two pixels a unit on, the
/// graphics memory takes it subsampled.
inline std::string texture(int width, int height, int scale = 1, bool blue = false, int shrunk = 1) {
  constexpr int kRows = 16;
  const auto number = [](size_t value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; ++i) text += char(value >> (8 * i));
    return text;
  };
  std::string headers, strips;
  for (int top = 0; top < height; top += kRows) {
    const int rows = std::min(kRows, height - top);
    std::vector<uint8_t> pixels(size_t(rows) * size_t(width) * 4);
    for (size_t i = 0; i < pixels.size(); i += 4) pixels[i + (blue ? 2 : 0)] = pixels[i + 3] = 255;
    uint8_t* packed = nullptr;
    const size_t size = WebPEncodeLosslessRGBA(pixels.data(), width, rows, width * 4, &packed);
    headers += number(size, 4) + number(crc32(0, packed, uInt(size)), 4);
    strips.append(reinterpret_cast<const char*>(packed), size);
    WebPFree(packed);
  }
  return "QTEX\2" + number(size_t(scale), 1) + number(size_t(shrunk), 1) + number(kRows, 2) +
         number(size_t(width), 2) + number(size_t(height), 2) + number(size_t(height), 2) + headers + strips;
}

/// The content of the game, from a store of its own and kept in a folder that goes with the test.
class AssetsTest : public testing::Test {
 protected:
  AssetsTest()
      : folder_((std::filesystem::temp_directory_path() /
                 fmt::format("assets-test-{}", std::chrono::steady_clock::now().time_since_epoch().count()))
                    .string()) {
    keepFilesUnder(folder_);
    engine.setFrameTime(1 / 60.0);
    cache = std::make_unique<LocalCache>(engine.workers);
    assets = std::make_unique<Assets>(engine, *cache, ContentStore::Addresses{store.address(), ""});
  }
  ~AssetsTest() override {
    assets = nullptr;
    cache = nullptr;
    std::filesystem::remove_all(folder_);
  }

  /// Lets the game run until this is so; false when that takes too long.
  bool until(const std::function<bool()>& done) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!done() && std::chrono::steady_clock::now() < end) {
      engine.step();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return done();
  }

  void wait(Duration time) {
    until([end = engine.clock.now() + time, this] { return engine.clock.now() > end; });
  }

  /// An atlas with these pictures, each 40 by 30, in the table and on the server.
  void addAtlas(const std::string& name, const std::vector<std::string>& pictures, const std::string& use) {
    Value frames = Value::list();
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
  void readTable() {
    store.put("textures/atlases.json", writeJson(Value::object({{"atlases", table_}})));
    std::optional<bool> good;
    assets->textures.createTextureMapping(scope, [&](bool loaded) { good = loaded; });
    ASSERT_TRUE(until([&] { return good.has_value(); }));
    ASSERT_TRUE(*good);
  }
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
  TestContentStore store;
  Engine engine{{.width = 200, .height = 200, .headless = true}};
  std::unique_ptr<LocalCache> cache;
  std::unique_ptr<Assets> assets;
  Scope scope;
};

}  // namespace quennary
