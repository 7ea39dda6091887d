#include "game/assets/assets.h"

#include <fmt/format.h>

#include "base/log.h"
#include "display/engine.h"
#include "game/assets/pictures/pictures.h"
#include "game/core/global.h"

namespace quennary {
namespace {

constexpr Key kRefresh = Key(int(Key::f1) + 4);
constexpr char kFaction[] = "faction";

}  // namespace

Assets::Assets(Engine& engine, LocalCache& saved, ContentStore::Addresses addresses)
    : cache(saved),
      content(engine, std::move(addresses)),
      localization(content, cache),
      fonts(content),
      sheets(engine, content),
      textures(content, sheets),
      models(content, sheets),
      classloader(content, sheets),
      assets(content, sheets),
      pictures(std::make_shared<PictureCache>(engine.workers, pictureFetch(content, engine.http))),
      sounds(engine, content),
      music(engine, content) {
  Global::localization = &localization;
  Global::textures = &textures;
  Global::models = &models;
  Global::classloader = &classloader;
  Global::assets = &assets;
  Global::pictures = pictures;
  Global::sounds = &sounds;
  Global::music = &music;

  content.changed.connect(scope_, [this] { refresh(); });
  engine.stage->key.connect(scope_, [this](const KeyInput& input) {
    if (input.key == kRefresh && input.down && !input.repeated) refresh();
  });
}

Assets::~Assets() {
  Global::localization = nullptr;
  Global::textures = nullptr;
  Global::models = nullptr;
  Global::classloader = nullptr;
  Global::assets = nullptr;
  Global::pictures = nullptr;
  Global::sounds = nullptr;
  Global::music = nullptr;
}

void Assets::askVersion(Scope& scope, int gameVersion, std::function<void()> done) {
  content.askVersion(scope, [this, gameVersion, done = std::move(done)](const std::string& version) {
    // Without an answer, the cached files are kept.
    if (!version.empty()) cache.init(fmt::format("{}/{}", gameVersion, version));
    done();
  });
}

void Assets::refresh() {
  content.takeOver(scope_, [this](const ContentStore::Paths& files) {
    // Descriptions first: they tell which pictures are still where they were.
    const auto left = std::make_shared<int>(5);
    const auto described = [this, files, left](bool good) {
      if (!good || --*left > 0) return;
      content.settle();
      sheets.refresh(files);
      sounds.refresh(files);
      pictures->clear();
      logInfo("content", "{} files have changed", files.size());
      localization.updateText();
      refreshed();
    };
    localization.load(scope_, described);
    textures.createTextureMapping(scope_, described);
    models.init(scope_, described);
    classloader.init(scope_, described);
    assets.describe(scope_, described);
  });
}

void Assets::setFaction(int faction) {
  if (cache.getValue(kFaction).number() != faction) cache.storeValue(kFaction, faction);
  models.setFaction(faction);
  classloader.setFaction(faction);
  assets.setFaction(faction);
}

void Assets::restoreFaction() { setFaction(cache.getValue(kFaction).number()); }

}  // namespace quennary
