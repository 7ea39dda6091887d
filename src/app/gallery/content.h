#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "app/gallery/gallery.h"
#include "game/assets/assets.h"
#include "game/core/settings.h"

namespace quennary {

/// The game's content for the pages that show it. It is loaded when the first of them opens, and stays.
class GalleryContent {
 public:
  GalleryContent(Engine& engine, const std::string& server);

  using Build = void (*)(PageContext context, GalleryContent& content);
  /// Builds a page once everything it needs has come, or says in its place why it doesn't.
  void open(const PageContext& context, Build build);

  Assets& assets() { return *assets_; }
  /// Shows the game's words in another language.
  void speak(Scope& scope, const std::string& language, std::function<void()> done);
  const std::vector<std::string>& files() const { return files_; }  ///< all that the content store has

 private:
  void load();
  void finish(const char* problem);

  Engine& engine_;
  Settings settings_;
  LocalCache cache_;
  std::unique_ptr<Assets> assets_;
  std::vector<std::string> files_;
  enum class State { unasked, loading, ready } state_ = State::unasked;
  Signal<const char*> finished_;
  Scope scope_;
};

}  // namespace quennary
