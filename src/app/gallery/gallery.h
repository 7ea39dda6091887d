#pragma once

#include <memory>
#include <string>
#include <vector>

#include "display/console.h"
#include "display/engine.h"

namespace quennary {

class GalleryContent;

/// What a page is built on: an area of its own, a scope that ends with the page, and the engine. Its measures
/// are units of the interface; a phone shows them smaller.
struct PageContext {
  Engine& engine;
  Container& area;
  Scope& scope;
  float width, height;
  GalleryContent* content = nullptr;  ///< that of a server, for pages that show the game's own art
};

/// One capability of the engine, shown with the calls a feature would use. A page is a function in a file of
/// its own and a row in the list of gallery.cpp.
struct GalleryPage {
  const char* name;
  const char* title;
  void (*build)(PageContext& context);
};

/// The engine's living manual: `./play --gallery`. Pages are chosen on the left, or with the up and down
/// keys.
class Gallery {
 public:
  /// `server` names the file or address with the settings of the server whose content is shown.
  Gallery(Engine& engine, Console* console, std::string_view first, const std::string& server);
  ~Gallery();
  bool show(std::string_view name);

 private:
  void layOut();
  void choose(size_t page);

  Engine& engine_;
  size_t page_ = 0;
  float menuPlace_ = 0;
  bool resized_ = false;
  const std::unique_ptr<GalleryContent> content_;
  std::shared_ptr<Container> area_;
  std::unique_ptr<Scope> pageScope_;
  Scope scope_;
};

// The pages, each in its own file.
void showWelcome(PageContext& context);
void showButtons(PageContext& context);
void showChoices(PageContext& context);
void showValues(PageContext& context);
void showScrolling(PageContext& context);
void showLists(PageContext& context);
void showForms(PageContext& context);
void showPictures(PageContext& context);
void showScreens(PageContext& context);
void showPopups(PageContext& context);
void showKinetic(PageContext& context);
void showToolkit(PageContext& context);
void showMotion(PageContext& context);
void showClips(PageContext& context);
void showParticles(PageContext& context);
void showShapes(PageContext& context);
void showMasks(PageContext& context);
void showBlending(PageContext& context);
void showImages(PageContext& context);
void showText(PageContext& context);
void showTextInput(PageContext& context);
void showShips(PageContext& context);
void showEffects(PageContext& context);
void showSkies(PageContext& context);
void showModels(PageContext& context);
void showWords(PageContext& context);
void showSounds(PageContext& context);

}  // namespace quennary
