#include "app/gallery/cards.h"

#include "controls/theme.h"

namespace quennary {
namespace {

constexpr float kMargin = 24, kHead = 96, kGap = 10, kPadding = 10, kCaption = 46;

}  // namespace

Cards::Cards(GalleryRoom& room, std::string_view title, std::string_view about, int columns, int rows)
    : area_(room.area), first_{kMargin, kHead}, columns_(columns) {
  step_ = {(room.width - 2 * kMargin + kGap) / float(columns),
           (room.height - kHead - kMargin + kGap) / float(rows)};
  width = step_.x - kGap - 2 * kPadding;
  height = step_.y - kGap - kPadding - kCaption;
  const float wide = room.width - 2 * kMargin;
  area_.add(make<TextField>(wide, 36.f, title, theme::heading()))->moveTo(kMargin, 16);
  area_.add(make<TextField>(wide, 26.f, about, theme::text(17, theme::kQuiet)))->moveTo(kMargin, 54);
}

Container& Cards::next(std::string_view title, std::string_view call) {
  const auto card = area_.add(make<Container>());
  card->moveTo(first_.x + float(count_ % columns_) * step_.x, first_.y + float(count_ / columns_) * step_.y);
  ++count_;
  card->add(make<Shape>())
      ->fillDown({theme::kPanel}, {theme::kPanelLow})
      .outline(1, theme::kRaised)
      .rect({0, 0, step_.x - kGap, step_.y - kGap}, Corners::cut(10, 0, 10, 0));
  TextStyle style = theme::text(16);
  style.shrink = true, style.wrap = false;
  card->add(make<TextField>(width, 20.f, title, style))->moveTo(kPadding + 2, 5);
  style.size = 13, style.color = theme::kAccent;
  card->add(make<TextField>(width, 16.f, call, style))->moveTo(kPadding + 2, 23);
  const auto inside = card->add(make<Container>());
  inside->moveTo(kPadding, kCaption);
  return *inside;
}

}  // namespace quennary
