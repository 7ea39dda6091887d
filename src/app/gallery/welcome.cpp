#include "app/gallery/gallery.h"
#include "display/text.h"

namespace quennary {

void showWelcome(GalleryRoom& room) {
  const auto title = room.area.add(make<TextField>(room.width - 80, 60, "Quennary",
                                                   TextStyle{.font = "heading", .size = 44, .bold = true}));
  title->moveTo(40, 40);
  const auto text = room.area.add(make<TextField>(std::min(room.width - 80, 620.f), 0,
                                                  "Every page shows one thing the engine can do, made with "
                                                  "the calls that a feature of the game would use. "
                                                  "Choose one on the left, or with the up and down keys.",
                                                  TextStyle{.size = 20, .color = 0x9FB2C8, .leading = 6}));
  text->moveTo(40, 110);
}

}  // namespace quennary
