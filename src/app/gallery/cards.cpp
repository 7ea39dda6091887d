/*
 * Lays out a gallery page as a grid of captioned cards under a heading. The constructor works out
 * the size of a cell and of the free space in it, and each next() fills the following cell and
 * returns the container for its example.
 */
#include "app/gallery/cards.h"

#include "controls/theme.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kCardsMargin = 24, kHead = 96, kGap = 10, kPadding = 10;

/// Sizes of a card's two lines: phones show the page at half its size.
struct Caption {
  float title = 16, call = 13;
  // 46.25 with the usual sizes, 60 on touch devices.
  float height() const { return 1.25f * (title + call) + 10; }
};

Caption caption() { return Device::current().touch ? Caption{22, 18} : Caption{}; }

}  // namespace

Cards::Cards(PageContext& context, std::string_view title, std::string_view about, int columns, int rows)
    : area_(context.area), first_{kCardsMargin, kHead}, columns_(columns) {
  // A gap is added because the last card has none after it: 1,000 wide with 5 columns gives steps
  // of 192.4, thus cards of 182.4.
  step_ = {(context.width - 2 * kCardsMargin + kGap) / float(columns),
           (context.height - kHead - kCardsMargin + kGap) / float(rows)};
  width = step_.x - kGap - 2 * kPadding;
  height = step_.y - kGap - kPadding - caption().height();
  const float wide = context.width - 2 * kCardsMargin;
  area_.add(make<TextField>(wide, 36.f, title, theme::heading()))->moveTo(kCardsMargin, 16);
  area_.add(make<TextField>(wide, 30.f, about, theme::text(caption().title + 1, theme::kQuiet)))
      ->moveTo(kCardsMargin, 54);
}

Container& Cards::next(std::string_view title, std::string_view call) {
  const auto card = area_.add(make<Container>());
  // Fills row by row: with 5 columns and count_ at 6, the card goes to column 1 of row 1, counted
  // from 0.
  card->moveTo(first_.x + float(count_ % columns_) * step_.x, first_.y + float(count_ / columns_) * step_.y);
  ++count_;
  card->add(make<Shape>())
      ->fillDown({theme::kPanel}, {theme::kPanelLow})
      .outline(1, theme::kRaised)
      .rect({0, 0, step_.x - kGap, step_.y - kGap}, Corners::cut(10, 0, 10, 0));
  const Caption sizes = caption();
  TextStyle style = theme::text(sizes.title);
  // Each text has to stay on one line, as Caption::height() leaves room for just two.
  style.shrink = true, style.wrap = false;
  card->add(make<TextField>(width, 0.f, title, style))->moveTo(kPadding + 2, 5);
  style.size = sizes.call, style.color = theme::kAccent;
  card->add(make<TextField>(width, 0.f, call, style))->moveTo(kPadding + 2, 3 + 1.25f * sizes.title);
  const auto inside = card->add(make<Container>());
  inside->moveTo(kPadding, sizes.height());
  return *inside;
}

}  // namespace quennary
