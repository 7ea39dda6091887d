/*
 * Fills a page with two views of one made-up log: a list of rows in three shapes and, beside it, a
 * grid of numbered tiles. Both hold the same shared collection, so the buttons that insert, remove
 * or reverse entries work on the data of both at once. In the list an entry's kind gives a name,
 * the name leads to the factory registered under it, and the row made there gets its entry through
 * show().
 */
#include "app/gallery/cards.h"

#include <fmt/format.h>

#include "base/random.h"
#include "controls/list.h"
#include "controls/theme.h"

namespace quennary {
namespace {

// The id belongs to the entry and not to its place: it stays the same when others are inserted or
// removed before it. A day leaves text empty.
struct Entry {
  int id;
  enum class Kind { day, ship, message } kind;
  std::string title, text;
};

class DayRow final : public ItemRow<Entry> {
 public:
  DayRow() : ItemRow(row(12, {4, 16, 4, 6}, Vertical::middle)) {
    title_ = add(theme::label("", theme::heading(18, theme::kAccent)));
    // Takes the width that the title leaves and draws for whatever width it is given, so the line
    // stays 1 high in a row of any width.
    add(make<Skin>(
            [](Shape& shape, float width, float) {
              shape.fill(theme::kRaised).rect({0, 0, width, 1});
            },
            Point{10, 1}),
        {.widthPart = 1});
  }

 private:
  void show(const Entry& entry) override { title_->setText(entry.title); }
  std::shared_ptr<TextField> title_;
};

/// With a button of its own, which doesn't count as a tap on the row.
class ShipRow final : public ItemRow<Entry> {
 public:
  explicit ShipRow(std::function<void(int id)> hail) : ItemRow(row(12, {16, 8, 8, 8}, Vertical::middle)) {
    theme::dress(*this);
    const auto words = add(make<LayoutGroup>(column(2)), {.widthPart = 1});
    title_ = words->add(theme::label(""));
    text_ = words->add(theme::label("", theme::text(18, theme::kQuiet)));
    const auto button = add(theme::button("Hail"));
    button->setSize(92, 44);
    // Reads id_ at the tap and not when the row is built, because show() sets it afterwards and
    // may set it again. The handler holds this, so it is bound to the row's own scope_.
    button->onTriggered(scope_, [this, hail = std::move(hail)] { hail(id_); });
  }

 private:
  void show(const Entry& entry) override {
    id_ = entry.id;
    title_->setText(entry.title);
    text_->setText(entry.text);
  }
  std::shared_ptr<TextField> title_, text_;
  int id_ = 0;
  Scope scope_;
};

/// As high as what it says.
class MessageRow final : public ItemRow<Entry> {
 public:
  MessageRow() : ItemRow(column(4, {16, 10, 16, 12})) {
    theme::dress(*this);
    title_ = add(theme::label("", theme::text(18, theme::kGold)), {.widthPart = 1});
    text_ = add(theme::label("", theme::text(18)), {.widthPart = 1});
  }

 private:
  void show(const Entry& entry) override {
    title_->setText(entry.title);
    text_->setText(entry.text);
  }
  std::shared_ptr<TextField> title_, text_;
};

std::vector<Entry> radioLog(int count) {
  const char* names[] = {"Warden", "Kestrel", "Old Mule", "Lantern", "Vesper", "Halcyon", "Tern", "Marigold"};
  const char* words[] = {
      "Convoy leaves in ten minutes.",
      "Pirates near the belt, at least three of them. Keep your shields up and stay together "
      "until we are through.",
      "Buying ore, good price.",
      "Has anybody seen my drone? It was green, and it still owes me forty tons of ice. Last seen "
      "behind the second moon, heading for the gate with somebody else's cargo."};
  // Starts from a fixed number and not from the time, so the log doesn't differ from one visit to
  // the next.
  Random random(3);
  std::vector<Entry> all;
  for (int id = 0; id < count; ++id) {
    const std::string name = names[random.whole(0, 7)];
    // Entry 0 is "Day 1", 50 is "Day 2" and 9950, the last day among 10,000, is "Day 200". For the
    // rest a draw of 0 makes a message, anything else a ship.
    if (id % 50 == 0)
      all.push_back({id, Entry::Kind::day, fmt::format("Day {}", id / 50 + 1), {}});
    else if (random.whole(0, 2))
      all.push_back({id, Entry::Kind::ship, fmt::format("{} {}", name, id),
                     fmt::format("Level {}, {} km away", random.whole(1, 60), random.whole(2, 900))});
    else
      all.push_back({id, Entry::Kind::message, name, words[random.whole(0, 3)]});
  }
  return all;
}

class ItemTile final : public ItemRow<Entry> {
 public:
  ItemTile() : ItemRow(anchored()) {
    theme::dress(*this, theme::kGold);
    number_ = add(theme::label("", theme::heading(24)), {.across = 0, .down = 0});
    // The same 64 as the laneSize of the list that shows these tiles; change the two together.
    setLimits({64, 64}, {});
  }

 private:
  void show(const Entry& entry) override { number_->setText(fmt::format("{}", entry.id + 1)); }
  std::shared_ptr<TextField> number_;
};

}  // namespace

void showLists(PageContext& context) {
  // A page 800 wide gives the list 480; one of 1,000 gives 520, the limit, which is reached at
  // about 867.
  const float left = 24, top = 96, height = context.height - top - 24,
              width = std::min(520.f, context.width * 0.6f);
  context.area.add(theme::label("Lists", theme::heading()))->moveTo(left, 16);
  const auto heard = context.area.add(theme::label(
      "10,000 entries of three kinds. Rows are made for what is seen.", theme::text(18, theme::kQuiet)));
  heard->moveTo(left, 54);

  const auto entries = std::make_shared<Collection<Entry>>(radioLog(10000));
  const auto list = context.area.add(make<List<Entry>>(ListLines{.gap = 6}));
  list->name = "log";
  list->moveTo(left, top);
  list->setSize(width, height);
  list->setShade();
  list->addRows("ship", [heard] {
    return make<ShipRow>([heard](int id) { heard->setText(fmt::format("You hailed number {}.", id)); });
  });
  list->addRows("message", [] { return make<MessageRow>(); });
  list->addRows("day", [] { return make<DayRow>(); });
  // The names must be those given to addRows above. A new kind without a case here would come out
  // as a message.
  list->chooseRows([](const Entry& entry, size_t) -> Name {
    return entry.kind == Entry::Kind::day ? "day" : entry.kind == Entry::Kind::ship ? "ship" : "message";
  });
  // The key must differ between entries. It goes with the entry, so it still fits after the data
  // has been reversed.
  list->tellApart([](const Entry& entry) { return std::to_string(entry.id); });
  list->setItems(entries);
  // The raw pointer keeps the handler from owning the list it is attached to.
  list->onChanged(context.scope, [heard, list = list.get()] {
    const Entry* chosen = list->selectedItem();
    heard->setText(chosen ? fmt::format("Selected: {}", chosen->title) : "Nothing is selected.");
  });

  const float side = left + width + 24, rest = context.width - side - 24;
  const auto tools = context.area.add(make<LayoutGroup>(column(10)));
  tools->moveTo(side, top);
  tools->setSize(std::min(rest, 300.f), 0);
  const auto tool = [&](const char* label, const char* name, std::function<void()> action) {
    const auto button = tools->add(theme::button(label), {.widthPart = 1});
    button->name = name;
    button->onTriggered(context.scope, std::move(action));
  };
  tool("To entry 5,000", "far", [list = list.get()] { list->showItem(4999, 0.8); });
  tool("Remove one", "remove", [list = list.get(), entries] {
    // With nothing selected, the entry after the first one in sight goes instead.
    entries->remove(list->selected() != ListView::kNone ? list->selected() : list->firstSeen() + 1);
  });
  // New ids begin at 20000, past the 0 to 9999 of the log, and next lives on in the closure, so no
  // id is given twice.
  tool("Insert one", "insert", [list = list.get(), entries, next = 20000]() mutable {
    entries->insert(list->firstSeen() + 1, {next++, Entry::Kind::message, "Somebody", "Just came in."});
  });
  tool("New data", "renew", [entries] {
    // Reverses a copy and hands it over in a single set(). A second press brings the former order
    // back.
    std::vector<Entry> all(entries->begin(), entries->end());
    std::reverse(all.begin(), all.end());
    entries->set(std::move(all));
  });

  // Four buttons at 62 apiece: 96 + 248 + 14 = 358. A fifth button needs a larger factor here.
  const float below = top + 4 * 62 + 14;
  context.area.add(theme::label("Tiles, several selected", theme::text(18, theme::kQuiet)))
      ->moveTo(side, below);
  const auto tiles =
      context.area.add(make<List<Entry>>(ListLines{.lanes = 0, .laneSize = 64, .gap = 8, .laneGap = 8}));
  tiles->name = "tiles";
  tiles->moveTo(side, below + 28);
  tiles->setSize(rest, context.height - below - 28 - 24);
  tiles->addRows("tile", [] { return make<ItemTile>(); });
  tiles->setChoice(ListView::Choice::many);
  tiles->setItems(entries);
  tiles->setShade();
}

}  // namespace quennary
