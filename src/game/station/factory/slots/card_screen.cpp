#include "game/station/factory/slots/card_screen.h"

#include <algorithm>

#include "display/engine.h"
#include "game/core/global.h"
#include "game/station/factory/slots/slot_view.h"
#include "game/station/frame/widgets/heading.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/paged_list.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/ui_element.h"

namespace quennary {
namespace {

constexpr float kCardGap = 20, kTabsTop = 108, kFooterRoom = 70;

struct CardFacts {
  std::string text;
};

}  // namespace

void dressCard(LayoutGroup& card, std::string_view background) {
  card.setSize(kStationCard.x, kStationCard.y);
  card.setLayout(column(8, (kStationCard.x - kCardInside) / 2, Align::centre));
  card.setBackground(stretchableImage(background, 24));
}

std::shared_ptr<TextField> cardTitle(std::string_view key, Rgb color) {
  TextStyle style = theme::text(23, color, Align::centre);  // the narrow font: names are long
  style.bold = true;
  return fittedLabel(Global::_ln(key), kCardInside, style);
}

std::shared_ptr<LayoutGroup> cardFact(std::string_view key, const DisplayObjectPtr& value) {
  const auto line = make<LayoutGroup>();
  line->setSize(kCardInside, std::max(value->height(), 28.f));
  line->add(fittedLabel(Global::_ln(key), kCardInside - value->width() - 4, theme::text(20, theme::kQuiet)),
            {.left = 0, .down = 0});
  line->add(value, {.right = 0, .down = 0});
  return line;
}

std::shared_ptr<LayoutGroup> cardFact(std::string_view key, std::string_view value, Rgb color) {
  TextStyle style = theme::heading(21, color);
  style.capitals = false;
  return cardFact(key, theme::label(value, style));
}

std::shared_ptr<LayoutGroup> addCardStage(LayoutGroup& card, int itemTypeId, float above) {
  const auto stage = card.add(make<LayoutGroup>(), {.widthPart = 1, .heightPart = 1});
  stage->add(stationImage("station_card_light"), {.across = 0, .down = 0})->touchable = false;
  stage->add(make<ItemPicture>(ItemPicture::PEDESTAL, itemTypeId),
             {.left = 0, .top = above, .right = 0, .bottom = 0});
  return stage;
}

CardScreen::CardScreen() : box_(make<ScrollBox>(ScrollBox::Ways::across)) {
  row_ = make<LayoutGroup>(row(kCardGap, {kCardGap / 2, 0, kCardGap / 2, 0}, Vertical::middle));
  box_->setContent(row_);
  list_ = add(make<PagedList>(box_, kStationCard.x + kCardGap),
              {.left = 0, .top = kTop, .right = 0, .bottom = kFooterRoom});
  list_->name = "cards";
  list_->setSingleSteps();
  empty_ = add(theme::label("", theme::text(24, theme::kQuiet, Align::centre), SectionHeader::kWidth),
               {.across = 0, .down = 0});
}

void CardScreen::setHeading(std::string_view titleKey, std::string_view descriptionKey) {
  if (heading_) heading_->removeFromParent();
  heading_ = addHeading(*this, titleKey, descriptionKey);
}

std::shared_ptr<TabBar> CardScreen::addTabs(std::initializer_list<std::pair<const char*, const char*>> tabs) {
  std::vector<std::string> labels;
  for (const auto& [id, key] : tabs) labels.push_back(Global::_ln(key));
  const auto bar = add(theme::tabs(labels, accentColor()), {.top = kTabsTop, .across = 0});
  bar->name = "tabs";
  bar->setSize(SectionHeader::kWidth, 56);
  bar->setStretched(true);
  size_t index = 0;
  for (const auto& [id, key] : tabs) bar->tab(index++)->name = id;
  wish(list_).top = kTabsTop + 64;
  return bar;
}

bool CardScreen::setCards(const std::vector<DisplayObjectPtr>& cards, std::string_view emptyKey) {
  empty_->setText(cards.empty() && !emptyKey.empty() ? Global::_ln(emptyKey) : "");
  const std::vector<DisplayObjectPtr> before = row_->children();
  if (cards == before) return false;
  row_->clear();
  double delay = 0;
  for (const DisplayObjectPtr& card : cards) {
    row_->add(card);
    if (std::ranges::find(before, card) != before.end()) continue;
    Global::engine->motion.tween(fading_, card, 0.25).from("alpha", 0).delay(std::min(delay, 0.3));
    delay += 0.05;
  }
  return true;
}

DisplayObjectPtr CardScreen::cardOf(const std::string& facts,
                                    const std::function<DisplayObjectPtr()>& make) const {
  for (const DisplayObjectPtr& card : cards())
    if (card->companion<CardFacts>().text == facts) return card;
  const DisplayObjectPtr card = make();
  card->companion<CardFacts>().text = facts;
  return card;
}

DisplayObjectPtr CardScreen::cardOf(const TimedProcess& job) const {
  for (const DisplayObjectPtr& card : cards()) {
    const auto* const view = dynamic_cast<const SlotView*>(card.get());
    if (view && view->process().getData().same(job.getData())) return card;
  }
  return nullptr;
}

void CardScreen::fadeCards(bool in) {
  Global::engine->motion.tween(fading_, list_, 0.3).to("alpha", in ? 1 : 0);
}

void CardScreen::hidePagingButtons() { list_->hideButtons(); }

void CardScreen::rewind() { box_->scrollTo({}); }

void CardScreen::reveal(const DisplayObject& card) {
  box_->reveal({card.x, card.y, card.width(), card.height()});
}

}  // namespace quennary
