/*
 * Runs the gallery: a menu on the left and the chosen page beside it. Menu, arrow keys, console
 * and the constructor's first name lead to choose(), which stores the page and calls layOut().
 * That throws the whole scene away and builds page and menu anew, as it also does after a resize.
 * What has to last longer, such as the menu's scroll place and the loaded content, is kept in the
 * Gallery, while a page's handlers belong to pageScope_ and end with it.
 */
#include "app/gallery/gallery.h"

#include "app/gallery/content.h"
#include "controls/popup_layer.h"
#include "controls/scroll_box.h"
#include "controls/skin.h"
#include "controls/theme.h"
#include "display/image.h"
#include "platform/device.h"

namespace quennary {
namespace {

// The order here is that of the menu and of the arrow keys. The first row opens when no page or an
// unknown one is asked for.
const GalleryPage kPages[] = {
    {"welcome", "Gallery", showWelcome},
    {"buttons", "Buttons", showButtons},
    {"choices", "Choices", showChoices},
    {"values", "Values", showValues},
    {"scrolling", "Scrolling", showScrolling},
    {"lists", "Lists", showLists},
    {"forms", "Forms", showForms},
    {"pictures", "Pictures", showPictures},
    {"screens", "Screens", showScreens},
    {"popups", "Pop-ups", showPopups},
    {"kinetic", "Kinetic", showKinetic},
    {"toolkit", "Toolkit", showToolkit},
    {"motion", "Motion", showMotion},
    {"clips", "Clips", showClips},
    {"particles", "Particles", showParticles},
    {"shapes", "Shapes", showShapes},
    {"masks", "Masks", showMasks},
    {"blending", "Colour and light", showBlending},
    {"images", "Images", showImages},
    {"text", "Text", showText},
    {"input", "Text input", showTextInput},
    {"ships", "Ships and space", showShips},
    {"effects", "Effects", showEffects},
    {"skies", "Skies", showSkies},
    {"models", "Models", showModels},
    {"texts", "Texts", showWords},
    {"sounds", "Sounds", showSounds},
};

constexpr float kMenuWidth = 190, kRow = 34, kTouchRow = 60;

}  // namespace

Gallery::Gallery(Engine& engine, Console* console, std::string_view first, const std::string& server)
    : engine_(engine), content_(std::make_unique<GalleryContent>(engine, server)) {
  // Only noted here and done on the next frame, so several changes within a frame cost one layout.
  // While a pop-up is open the note stays, and the layout follows once the last one has closed.
  engine.stage->resized.connect(scope_, [this] { resized_ = true; });
  engine.stage->frame.connect(scope_, [this](double) {
    // Pop-ups stay where the page that opened them can see them.
    if (resized_ && PopupLayer::of(*engine_.stage).count() == 0) layOut();
  });
  engine.stage->key.connect(scope_, [this](const KeyInput& key) {
    if (PopupLayer::of(*engine_.stage).count() > 0) return;
    const size_t count = std::size(kPages);
    if (key.down && key.key == Key::down) choose((page_ + 1) % count);
    // Adding count first keeps the unsigned number from falling below zero: from page 0 of 27 it
    // goes to 26.
    if (key.down && key.key == Key::up) choose((page_ + count - 1) % count);
    if (key.down && key.key == Key::tab) engine_.stage->moveFocus(key.shift, area_);
  });
  if (console)
    console->addQuick("page NAME", [this](const Console::Words& words) -> Console::Result {
      if (!words.empty() && show(words[0])) return {};
      std::string all;
      for (const GalleryPage& page : kPages) all += std::string(all.empty() ? "" : " ") + page.name;
      return {"the pages are " + all, words.empty()};
    });
  if (first.empty() || !show(first)) choose(0);
}

// Defined here because GalleryContent is incomplete in the header, and the unique_ptr needs the
// whole type to delete it.
Gallery::~Gallery() = default;

bool Gallery::show(std::string_view name) {
  for (size_t i = 0; i < std::size(kPages); ++i)
    if (name == kPages[i].name) {
      choose(i);
      return true;
    }
  return false;
}

void Gallery::choose(size_t page) {
  page_ = page;
  layOut();
}

void Gallery::layOut() {
  resized_ = false;
  Stage& stage = *engine_.stage;
  // Pages are laid out for the interface's usual size; small screens show them smaller.
  const bool touch = Device::current().touch;
  const float fits = std::min(stage.stageWidth() / 1024, stage.stageHeight() / 700);
  // A stage of 512 x 700 gives 0.5, and the page is laid out for 1024 x 1400. At 2048 x 1400 a
  // touch device enlarges by 2, while others stay at 1 and get more room.
  const float unit = touch ? fits : std::min(1.f, fits);
  const float width = stage.stageWidth() / unit, height = stage.stageHeight() / unit;
  const float row = touch ? kTouchRow : kRow;
  // The old page's scope ends first, before its pop-ups close and its objects leave the scene.
  pageScope_ = std::make_unique<Scope>();
  PopupLayer::of(stage).closeAll();
  stage.scene()->clear();
  const auto desk = stage.scene()->add(make<Container>());
  desk->setScale(unit);
  desk->add(make<Quad>(width, height, 0x070B14));

  area_ = desk->add(make<Container>());
  area_->name = "page";
  area_->x = kMenuWidth;
  // Gone when this function returns, so a page that is built later has to copy it, as
  // GalleryContent::open() does.
  PageContext context{engine_, *area_, *pageScope_, width - kMenuWidth, height, content_.get()};
  guarded("gallery page", [&] { kPages[page_].build(context); });

  // The menu comes after the page and covers what reaches out of the area to the left, as the
  // space of the effects page does.
  desk->add(make<Quad>(kMenuWidth, height, 0x0D1726));
  const auto menu = desk->add(make<ScrollBox>());
  menu->name = "menu";
  menu->setSize(kMenuWidth, height);
  menu->setShade();
  const auto rows = make<LayoutGroup>(column(0, {0, 12, 0, 12}));
  for (size_t i = 0; i < std::size(kPages); ++i) {
    const auto entry = rows->add(make<Button>(kPages[i].title));
    entry->name = kPages[i].name;
    entry->setSize(kMenuWidth, row);
    const bool chosen = i == page_;
    for (const Press state : {Press::up, Press::hover})
      entry->setSkin(state, make<Skin>([=](Shape& shape, float w, float h) {
                       const float strength = chosen ? 0.8f : state == Press::hover ? 0.4f : 0;
                       shape.fill(0x24384F, strength).rect({0, 0, w, h});
                       if (chosen) shape.fill(0x5CC8FF).rect({0, 3, 3, h - 6});
                     }));
    entry->setLabelStyle({.size = touch ? 22.f : 18.f, .color = chosen ? 0xE8F0F8u : 0x9FB2C8u});
    entry->setContentAlign(Align::left);
    entry->setPadding({18, 0, 6, 0});
    entry->setPressedScale(1);
    // choose() destroys this very button and its scope, so it mustn't run inside the button's
    // handler. The clock calls it later, under scope_, which outlives the page.
    entry->onTriggered(*pageScope_,
                       [this, i] { engine_.clock.after(scope_, 0ms, [this, i] { choose(i); }); });
  }
  menu->setContent(rows);
  menu->scrollTo({0, menuPlace_});
  // Brings the chosen row into view if the old scroll place hides it, as after an arrow key. The
  // 12 is the padding above the rows: page 10 with rows of 34 starts at 352.
  menu->reveal({0, 12 + float(page_) * row, kMenuWidth, row}, 0);
  menu->onScrolled(*pageScope_, [this, menu = menu.get()] { menuPlace_ = menu->position().y; });
}

}  // namespace quennary
