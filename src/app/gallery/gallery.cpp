#include "app/gallery/gallery.h"

#include "display/image.h"
#include "display/text.h"

namespace quennary {
namespace {

const GalleryPage kPages[] = {
    {"welcome", "Gallery", showWelcome},
    {"buttons", "Buttons", showButtons},
    {"motion", "Motion", showMotion},
    {"clips", "Clips", showClips},
    {"particles", "Particles", showParticles},
    {"shapes", "Shapes", showShapes},
    {"masks", "Masks", showMasks},
    {"blending", "Colour and light", showBlending},
    {"images", "Images", showImages},
};

constexpr float kMenuWidth = 190, kRow = 34;

}  // namespace

Gallery::Gallery(Engine& engine, Console* console, std::string_view first) : engine_(engine) {
  engine.stage->resized.connect(scope_, [this] { layOut(); });
  engine.stage->key.connect(scope_, [this](const KeyInput& key) {
    const size_t count = std::size(kPages);
    if (key.down && key.key == Key::down) choose((page_ + 1) % count);
    if (key.down && key.key == Key::up) choose((page_ + count - 1) % count);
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

bool Gallery::show(std::string_view name) {
  for (size_t i = 0; i < std::size(kPages); ++i)
    if (name == kPages[i].name) return choose(i), true;
  return false;
}

void Gallery::choose(size_t page) {
  page_ = page;
  layOut();
}

void Gallery::layOut() {
  Stage& stage = *engine_.stage;
  const float width = stage.stageWidth(), height = stage.stageHeight();
  pageScope_ = std::make_unique<Scope>();
  stage.scene()->clear();
  stage.scene()->add(make<Quad>(width, height, 0x070B14));

  menu_ = stage.scene()->add(make<Container>());
  menu_->name = "menu";
  menu_->add(make<Quad>(kMenuWidth, height, 0x0D1726));
  for (size_t i = 0; i < std::size(kPages); ++i) {
    const auto row = menu_->add(make<Container>());
    row->name = kPages[i].name;
    row->y = 12 + float(i) * kRow;
    const bool chosen = i == page_;
    if (chosen) row->add(make<Quad>(3, kRow - 6, 0x5CC8FF))->y = 3;
    row->add(make<Quad>(kMenuWidth, kRow, 0x24384F, chosen ? 0.8f : 0));
    const auto label = row->add(make<TextField>(kMenuWidth - 30, kRow, kPages[i].title,
                                                TextStyle{.size = 18,
                                                          .color = chosen ? 0xE8F0F8u : 0x9FB2C8u,
                                                          .vertical = Vertical::middle,
                                                          .wrap = false}));
    label->x = 18;
    label->touchable = false;
    row->setHandCursor(true);
    row->onTouch(*pageScope_, [this, i](TouchEvent& event) {
      if (event.tapped()) engine_.clock.after(scope_, 0ms, [this, i] { choose(i); });
    });
  }

  area_ = stage.scene()->add(make<Container>());
  area_->name = "page";
  area_->x = kMenuWidth;
  GalleryRoom room{engine_, *area_, *pageScope_, width - kMenuWidth, height};
  guarded("gallery page", [&] { kPages[page_].build(room); });
}

}  // namespace quennary
