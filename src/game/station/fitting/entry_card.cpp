#include "game/station/fitting/entry_card.h"

#include "game/core/global.h"
#include "game/station/fitting/fitting_screen.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/station/hangar/widgets/ship_card.h"

namespace quennary {

EntryCard::EntryCard(float height, Value record) : record_(std::move(record)) { setSize(kWidth, height); }

std::shared_ptr<TextField> EntryCard::addLine(std::string_view text, float top, TextStyle style,
                                              float width) {
  style.align = Align::centre;
  return add(fittedLabel(text, width, style), {.top = top, .across = 0});
}

std::shared_ptr<TextField> EntryCard::addName(std::string_view key, float top, Rgb color) {
  TextStyle style = theme::text(22, color);
  style.bold = true;
  return addLine(Global::_ln(key), top, style);
}

std::shared_ptr<ItemPicture> EntryCard::addPicture(int itemTypeId, float top, float height) {
  const auto picture = add(make<ItemPicture>(ItemPicture::PEDESTAL, itemTypeId), {.top = top, .across = 0});
  picture->setSize(kInner, height);
  return picture;
}

std::shared_ptr<Button> EntryCard::addButton(Name id, std::string_view key, float top, const char* event,
                                             theme::Role role) {
  const auto button = add(stationButton(id, key, role, kInner, 60), {.top = top, .across = 0});
  report(*button, event);
  return button;
}

void EntryCard::addInfoButton(float top) {
  report(*add(makeInfoButton(), {.top = top, .right = 2}), FittingScreen::SHOW_INFO);
}

void EntryCard::report(Button& button, const char* event) {
  button.onTriggered(scope_, [this, event] { raise(event, record_, true); });
}

}  // namespace quennary
