/*
 * Builds a shop page with two purses, tabs for the kinds of goods, a paged list of cards and a
 * detail column. Control runs in a ring: chooseKind() refills the list and selects its first card,
 * the list's handler passes the selected item to choose(), and showPrice() then decides whether it
 * can be bought. The buy button leads through ask(), which opens a dialog, to buy(), which charges
 * the purse and ends in showPrice() again. The methods share item_, so purse(), total() and what
 * builds on them need choose() to have run first.
 */
#include "app/gallery/gallery.h"

#include <fmt/format.h>

#include "app/gallery/shop_items.h"
#include "controls/page_dots.h"
#include "controls/popup_layer.h"
#include "controls/progress_bar.h"
#include "controls/stepper.h"
#include "controls/tab_bar.h"
#include "controls/theme.h"
#include "display/motion.h"
#include "display/stage.h"

namespace quennary {
namespace {

using Items = Collection<std::shared_ptr<ShopItem>>;
constexpr Rgb kColor = theme::kFaction2;
constexpr float kCardWidth = 200, kCardHeight = 200, kCardGap = 12, kSide = 300;

/// A sum with its coin, which counts to its new value instead of jumping there.
class Balance final : public LayoutGroup {
 public:
  Balance(int start, Rgb color) : LayoutGroup(row(7, {}, Vertical::middle)), amount_(start), shown_(start) {
    add(icon(Icon::coin, 20, color));
    TextStyle style = theme::text(20, color);
    style.bold = style.evenDigits = true;
    text_ = add(theme::label(amount(start), style));
  }
  int amountLeft() const { return amount_; }
  // Lowers amount_ at once, so amountLeft() is right for the next price check, while the text
  // follows over 0.6 seconds. The reset ends a count still running; without it two tweens would
  // write shown_. The new count starts from whatever the text had reached. The group must be on
  // the stage, and the caller must have checked that the sum covers the price.
  void spend(int price) {
    amount_ -= price;
    counting_.reset();
    stage()->motion().tween(counting_, 0.6).change(shown_, amount_, [this](double now) {
      shown_ = now;
      text_->setText(amount(int(now)));
    });
  }

 private:
  int amount_;
  // What the text has counted to so far; it differs from amount_ only while a count runs.
  double shown_;
  std::shared_ptr<TextField> text_;
  Scope counting_;
};

/// Everything on the page. It lives as long as the page's scope does.
class Shop final : public std::enable_shared_from_this<Shop> {
 public:
  Shop(PageContext& context) : engine_(context.engine) {}

  void build(PageContext& context);

 private:
  void buildHead(LayoutGroup& window);
  void buildDetail(LayoutGroup& side);
  void chooseKind(size_t kind);
  void choose(const std::shared_ptr<ShopItem>& item);
  void showPrice();
  void ask();
  void buy();
  void say(std::string_view text);
  const std::shared_ptr<Balance>& purse() const { return item_->premium ? gold_ : credits_; }
  // Fits an int with room to spare: the dearest item sold in numbers costs 88,000, and 99 of them
  // come to 8,712,000.
  int total() const { return item_->price * int(count_->value()); }

  Engine& engine_;
  std::shared_ptr<LayoutGroup> window_, picture_;
  std::shared_ptr<Balance> credits_, gold_;
  std::shared_ptr<List<std::shared_ptr<ShopItem>>> list_;
  std::shared_ptr<Items> items_ = std::make_shared<Items>();
  std::shared_ptr<ShopItem> item_;
  std::shared_ptr<TextField> name_, about_, hint_;
  std::shared_ptr<ProgressBar> bars_[4];
  std::shared_ptr<LayoutGroup> stats_[4];
  std::shared_ptr<Stepper> count_;
  std::shared_ptr<Button> buy_;
  std::shared_ptr<LayoutGroup> note_;
  // Read whenever the list makes a card, so build() works it out before the first items go in.
  float cardWidth_ = kCardWidth;
  // Declared last and therefore destroyed first, before the fields that the handlers reach through
  // their raw this. Notes have a scope of their own, so a new note can cancel the old one's timers
  // without touching the page's handlers.
  Scope scope_, noteScope_;
};

void Shop::build(PageContext& context) {
  const float margin = 20;
  const theme::WindowParts parts = theme::window("Dock market", column(14), kColor, false);
  window_ = parts.window;
  window_->name = "shop";
  window_->moveTo(margin, margin);
  window_->setSize(context.width - 2 * margin, context.height - 2 * margin);
  context.area.add(window_);
  buildHead(*window_);

  const auto tabs = parts.content->add(theme::tabs({"Ships", "Weapons", "Devices", "Packs"}, kColor));
  tabs->name = "kinds";
  tabs->onChanged(scope_, [this, tabs = tabs.get()] { chooseKind(tabs->selected()); });

  const auto below = parts.content->add(make<LayoutGroup>(row(20)), {.widthPart = 1, .heightPart = 1});
  const auto left =
      below->add(make<LayoutGroup>(column(8, {}, Align::centre)), {.widthPart = 1, .heightPart = 1});
  list_ = left->add(
      make<List<std::shared_ptr<ShopItem>>>(ListLines{
          .across = true, .lanes = 0, .laneSize = kCardHeight, .gap = kCardGap, .laneGap = kCardGap}),
      {.widthPart = 1, .heightPart = 1});
  list_->name = "cards";
  list_->addRows("card", [this] {
    const auto card = make<ShopCard>(engine_.renderer);
    card->setSize(cardWidth_, 0);
    return card;
  });
  list_->setBars(ScrollBox::Bars::none);
  list_->setItems(items_);
  list_->onChanged(scope_, [this] {
    // With nothing selected the pointer is null, and the details stay as they are.
    if (const auto* item = list_->selectedItem()) choose(*item);
  });
  left->add(make<PageDots>(list_, kColor));

  const auto side = below->add(make<LayoutGroup>(column(10, 16)), {.heightPart = 1});
  // The column takes 22% of the page between 300 and 380: a page 1500 wide gives 330, one of 1200
  // gives 300.
  side->setSize(std::clamp(context.width * 0.22f, kSide, 380.f), 0);
  side->setBackground(theme::inset());
  buildDetail(*side);

  // Each page shows as many whole cards as have room.
  window_->validate();
  // The list has its width only after the layout above. One gap is added because the last card on
  // a page has none after it. A list 800 wide gives 812 / 212, so 3 cards; each becomes floor(812
  // / 3) - 12 = 258 wide, and a page moves on by 3 x 270 = 810. A very narrow list still gets one
  // card.
  const float page = list_->ownWidth() + kCardGap;
  const float many = std::max(1.f, std::floor(page / (kCardWidth + kCardGap)));
  cardWidth_ = std::floor(page / many) - kCardGap;
  list_->setPaging(true, many * (cardWidth_ + kCardGap));
  // Comes last, because it ends in choose(), which needs the detail column and the laid-out
  // window.
  chooseKind(0);
}

void Shop::buildHead(LayoutGroup& window) {
  const auto purses = make<LayoutGroup>(row(26, {}, Vertical::middle));
  credits_ = purses->add(make<Balance>(184200, theme::kText));
  gold_ = purses->add(make<Balance>(2600, theme::kGold));
  window.add(purses, {.top = 18, .right = 27});
}

void Shop::buildDetail(LayoutGroup& side) {
  TextStyle heading = theme::heading(24);
  heading.shrink = true, heading.wrap = false;
  name_ = side.add(theme::label("", heading), {.widthPart = 1});
  picture_ = side.add(make<LayoutGroup>(), {.widthPart = 1, .heightPart = 1});
  about_ = side.add(theme::label("", theme::text(18, theme::kQuiet)), {.widthPart = 1});
  // Same order as values in choose(), which fills the bars by index.
  const std::pair<const char*, Rgb> kinds[] = {{"Firepower", theme::kGold},
                                               {"Shield", theme::kAccent},
                                               {"Speed", theme::kSuccess},
                                               {"Range", 0xB8C4D0}};
  for (size_t i = 0; i < 4; ++i) {
    stats_[i] = side.add(make<LayoutGroup>(row(10, {}, Vertical::middle)), {.widthPart = 1});
    const auto label = stats_[i]->add(theme::label(kinds[i].first, theme::text(18), 84));
    bars_[i] = stats_[i]->add(theme::progressBar(kinds[i].second, 12), {.widthPart = 1});
    bars_[i]->setRange(0, 100);
  }
  count_ = side.add(theme::stepper(1, 99), {.widthPart = 1});
  count_->name = "count";
  count_->onChanged(scope_, [this] { showPrice(); });
  buy_ = side.add(theme::button("Buy", theme::Role::main, kColor), {.widthPart = 1});
  buy_->name = "buy";
  buy_->setSize(0, 60);
  buy_->onTriggered(scope_, [this] { ask(); });
  hint_ = side.add(theme::label("", theme::text(18, theme::kWarning)), {.widthPart = 1});
}

// The tab index is cast to ShopItem::Kind, so the tab labels in build() must keep the order of
// that enum.
void Shop::chooseKind(size_t kind) {
  items_->set(shopItems(ShopItem::Kind(kind)));
  list_->scrollTo({});
  list_->select(0);
}

// Sets item_ before anything else, since the stepper's handler may call showPrice() as soon as the
// count is put back to 1. The picture's room comes from the last layout, with the height held to
// 230.
void Shop::choose(const std::shared_ptr<ShopItem>& item) {
  item_ = item;
  name_->setText(item->name);
  about_->setText(item->about);
  picture_->Container::clear();
  const Point room{picture_->ownWidth(), std::min(picture_->ownHeight(), 230.f)};
  const auto shown = picture_->add(shopPicture(engine_.renderer, *item, room), {.across = 0, .down = 0});
  window_->validate();
  engine_.stage->motion().tween(scope_, shown, 0.25).from("alpha", 0);
  const double values[] = {item->power, item->shield, item->speed, item->range};
  for (size_t i = 0; i < 4; ++i) {
    // A value of 0 means the stat does not apply, so its row goes: Bulwark shows only Shield and
    // Range.
    stats_[i]->visible = values[i] > 0;
    bars_[i]->fillTo(values[i], 0.35);
  }
  // Ships are sold one at a time. The count is still set to 1 below, because total() reads the
  // stepper even while it is hidden.
  count_->visible = item->kind != ShopItem::Kind::ship;
  count_->setValue(1);
  theme::dress(*buy_, item->premium ? theme::Role::costly : theme::Role::main, kColor);
  picture_->invalidate();
  showPrice();
}

// Holds the rule for buying: the purse must cover the total, and an exact match is enough. For
// Halcyon at 4,900 with 2,600 gold, missing is 2,300, so the button is disabled and the hint names
// that sum. When the purse covers it, missing is zero or negative and the hint is empty.
void Shop::showPrice() {
  const int missing = total() - purse()->amountLeft();
  buy_->setDetail(theme::price(amount(total()), missing > 0 ? theme::kDisabled : 0x0A111C));
  buy_->setEnabled(missing <= 0);
  hint_->setText(missing > 0 ? fmt::format("You need {} more.", amount(missing)) : "");
}

void Shop::ask() {
  const int count = int(count_->value());
  const theme::WindowParts parts = theme::window("Buy it?", column(20), kColor, false);
  parts.window->name = "confirm";
  // The dialog opens in the popup layer, not inside the window, so it has to be given the window's
  // scale on the stage.
  parts.window->setScale(window_->matrixTo(nullptr).scale());
  const auto about = parts.content->add(make<LayoutGroup>(row(20, {}, Vertical::middle)));
  about->add(shopPicture(engine_.renderer, *item_, {150, 96}));
  const auto words = about->add(make<LayoutGroup>(column(4)));
  words->add(
      theme::label(count > 1 ? fmt::format("{} x {}", count, item_->name) : item_->name, theme::heading(22)));
  words->add(theme::label(fmt::format("Costs {}", amount(total())),
                          theme::text(20, item_->premium ? theme::kGold : theme::kText)));
  words->add(theme::label(fmt::format("Leaves you {}", amount(purse()->amountLeft() - total())),
                          theme::text(18, theme::kQuiet)));
  const auto line = parts.content->add(make<LayoutGroup>(row(14)), {.widthPart = 1});
  const auto answer = [&](const char* label, const char* name, theme::Role role, bool yes) {
    const auto button = line->add(theme::button(label, role, kColor), {.widthPart = 0.5f});
    button->name = name;
    // This handler outlives ask(), so it takes its values by copy. The window is held weakly,
    // because it owns the button and a shared pointer would keep the two alive in a ring.
    button->onTriggered(scope_, [this, yes, window = std::weak_ptr<LayoutGroup>(parts.window)] {
      if (const auto open = window.lock()) PopupLayer::of(*engine_.stage).close(*open);
      if (yes) buy();
    });
  };
  answer("Not now", "no", theme::Role::plain, false);
  answer("Buy", "yes", item_->premium ? theme::Role::costly : theme::Role::main, true);
  parts.window->setLimits({420, 0}, {});
  PopupLayer::of(*engine_.stage).open(parts.window);
}

// The count and the total are read before the stepper goes back to 1. The owned number rises
// before updated(), so that the card is shown with the new value.
void Shop::buy() {
  const int count = int(count_->value());
  purse()->spend(total());
  item_->owned += count;
  items_->updated(list_->selected());
  say(count > 1 ? fmt::format("{} x {} are yours.", count, item_->name)
                : fmt::format("{} is yours.", item_->name));
  count_->setValue(1);
  // Called here as well as by the stepper: the purse has shrunk even if the count was 1 already
  // and did not change.
  showPrice();
}

/// A note that comes up in the title bar, stays a moment and goes.
void Shop::say(std::string_view text) {
  // Must come before note_ is replaced. The callbacks below work on whatever note_ holds, so an
  // old timer would fade and remove the new note too early.
  noteScope_.reset();
  if (note_) note_->removeFromParent();
  note_ = make<LayoutGroup>(row(12, {18, 10, 22, 10}, Vertical::middle));
  note_->setBackground(make<Skin>([](Shape& shape, float width, float height) {
    shape.outline(1.5f, theme::kSuccess)
        .fill(0x0C1E1A, 0.96f)
        .rect({0, 0, width, height}, Corners::cut(0, 0, 10, 0));
  }));
  note_->add(icon(Icon::check, 22, theme::kSuccess));
  note_->add(theme::label(text));
  note_->touchable = false;
  window_->add(note_, {.top = 8, .across = 0});
  window_->validate();
  FrameClock& motion = engine_.stage->motion();
  motion.tween(noteScope_, note_, 0.25)
      .from("alpha", 0)
      .from("scale", 0.9)
      .to("scale", 1)
      .ease(Ease::backOut);
  // Counted from the start of the entrance: the note fades after 2.2 seconds and is removed about
  // 0.4 later.
  motion.after(noteScope_, 2.2, [this] {
    engine_.stage->motion().tween(noteScope_, note_, 0.4).to("alpha", 0).then([this] {
      note_->removeFromParent();
    });
  });
}

}  // namespace

// The empty handler is there for its capture. The shop's own handlers hold only a raw this, so
// this shared pointer is what keeps the shop alive after the function returns.
void showShop(PageContext& context) {
  const auto shop = std::make_shared<Shop>(context);
  shop->build(context);
  // Ends with the page.
  context.area.on(context.scope, "left", [shop](Event&) {});
}

}  // namespace quennary
