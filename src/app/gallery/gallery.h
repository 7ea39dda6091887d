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
struct GalleryRoom {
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
  void (*build)(GalleryRoom& room);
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
void showWelcome(GalleryRoom& room);
void showButtons(GalleryRoom& room);
void showChoices(GalleryRoom& room);
void showValues(GalleryRoom& room);
void showScrolling(GalleryRoom& room);
void showLists(GalleryRoom& room);
void showForms(GalleryRoom& room);
void showPictures(GalleryRoom& room);
void showScreens(GalleryRoom& room);
void showPopups(GalleryRoom& room);
void showKinetic(GalleryRoom& room);
void showToolkit(GalleryRoom& room);
void showShop(GalleryRoom& room);
void showMotion(GalleryRoom& room);
void showClips(GalleryRoom& room);
void showParticles(GalleryRoom& room);
void showShapes(GalleryRoom& room);
void showMasks(GalleryRoom& room);
void showBlending(GalleryRoom& room);
void showImages(GalleryRoom& room);
void showText(GalleryRoom& room);
void showTextInput(GalleryRoom& room);
void showShips(GalleryRoom& room);
void showSkies(GalleryRoom& room);
void showModels(GalleryRoom& room);
void showWords(GalleryRoom& room);
void showSounds(GalleryRoom& room);

}  // namespace quennary
