/*
 * Loads the game's content once for the pages that need it and builds them when it is there.
 * open() either builds at once or leaves a line of text and waits for finished_, and the first to
 * ask starts load(). That reads the settings, asks for the version and then loads seven things
 * side by side. finish() sets the state and tells the waiting pages; after a problem the state is
 * unasked again, so the next page to open tries anew.
 */
#include "app/gallery/content.h"

#include <sstream>

#include "app/program.h"
#include "controls/theme.h"

namespace quennary {

GalleryContent::GalleryContent(Engine& engine, const std::string& server)
    : engine_(engine), settings_(server.empty() ? usualServer() : server), cache_(engine.workers) {}

void GalleryContent::open(const PageContext& context, Build build) {
  if (state_ == State::ready) return build(context, *this);
  const auto line =
      context.area.add(theme::label("Loading ...", theme::text(20, theme::kQuiet), context.width - 80));
  line->moveTo(40, 40);
  // Connected before load() is called, so that a result that comes at once isn't missed.
  finished_.connect(context.scope, [this, context, build, line](const char* problem) {
    if (problem) return line->setText(problem);
    line->removeFromParent();
    build(context, *this);
  });
  if (state_ == State::unasked) load();
}

void GalleryContent::load() {
  state_ = State::loading;
  settings_.load(engine_.http, scope_, [this](bool found) {
    if (!found) return finish("There is no server. ./play --gallery starts one.");
    assets_ = std::make_unique<Assets>(engine_, cache_,
                                       ContentStore::Addresses{settings_.storage, settings_.language});
    assets_->askVersion(scope_, 0, [this] {
      // One for each of the seven loads below, shared by the copies of count. Another load needs a
      // higher number, or the pages are built before it has come.
      const auto left = std::make_shared<int>(7);
      const auto count = [this, left](bool loaded) {
        if (!loaded) finish("The server lacks content; the log tells what.");
        if (loaded && --*left == 0) finish(nullptr);  // also when the last of it comes late
      };
      const std::string language = assets_->localization.getCurrentLanguage();
      assets_->fonts.registerFonts(scope_, language, count);
      assets_->localization.load(scope_, count);
      assets_->textures.createTextureMapping(scope_, count);
      assets_->models.init(scope_, count);
      assets_->classloader.init(scope_, count);
      assets_->assets.describe(scope_, count);
      assets_->content.load<const std::string>(
          scope_, "files.txt", ContentStore::Keep::fresh, ContentStore::whole(),
          [this, count](const ContentStore::Bytes& list) {
            std::istringstream lines(*list);
            // The digest is read and dropped. The path is the rest of the line, so it may contain
            // spaces.
            for (std::string digest, path; lines >> digest && std::getline(lines >> std::ws, path);)
              files_.push_back(path);
            count(true);
          },
          [count] { count(false); });
    });
  });
}

void GalleryContent::finish(const char* problem) {
  state_ = problem ? State::unasked : State::ready;
  finished_(problem);
}

void GalleryContent::speak(Scope& scope, const std::string& language, std::function<void()> done) {
  assets_->localization.load(scope, language, [this, &scope, language, done = std::move(done)](bool) {
    assets_->fonts.registerFonts(scope, language, [done](bool) { done(); });
  });
}

}  // namespace quennary
