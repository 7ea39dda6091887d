#include "game/station/factory/slots/slot_view.h"

#include <fmt/format.h>

#include "base/words.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/factory/slots/card_screen.h"
#include "game/station/factory/slots/collector.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/station_ui.h"
#include "game/station/frame/widgets/countdown_row.h"
#include "game/station/frame/widgets/hex_bg.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/popups/alert.h"
#include "rules/factory.h"

namespace quennary {
namespace {

constexpr float kSlotButtonHeight = 64;
/// By SlotView::State.
constexpr const char* kSlotGrounds[] = {"station_slot_running", "station_slot_ready", "station_slot_ready",
                                        "station_slot_damaged"};

Collector& collector() { return StationUI::current()->screenOptions.of<Collector>(); }

}  // namespace

SlotView::SlotView(const SlotKind& kind, TimedProcess process) : kind_(kind), process_(std::move(process)) {
  name = fmt::format("slot{}", slotId()).c_str();
  onFrame(scope_, [this](double) {
    if (gliding_ || !StationUI::current()) return;
    // An answer may come after its wait has ended, so the record is watched, not the purchase.
    if (currentState() == state_ && amount() == shownAmount_) return;
    show();
    changed();
  });
}

void SlotView::draw(Renderer& renderer, const Look& parent) {
  if (size_ > 0) LayoutGroup::draw(renderer, shrunk(*this, size_, parent));
}

int SlotView::slotId() const { return process_.getData()["slot_id"].number(); }
int SlotView::amount() const { return process_.getData()["result_amount"].number(); }
GpuStationController& SlotView::commands() { return StationUI::current()->stationController; }

void SlotView::fillIncrease(ServerRequest& increase, std::string_view resultName, int bought) const {
  const auto price = Price::byName("increase_yield_" + lowerCase(resultName), increaseFactor(bought));
  const int64_t more = increasedAmount(amount());
  const bool fits = storage().empty() || more <= StationUI::current()->stationData.getStorage(storage()).max;
  increase.price =
      price && more > amount() && fits ? std::optional(Price::solar(price->amount)) : std::nullopt;
}

SlotView::State SlotView::currentState() const {
  if (haltedTime()) return State::damaged;
  if (!process_.isComplete()) return State::running;
  return collector().isCollecting(kind_, slotId()) ? State::collecting : State::ready;
}

void SlotView::show() {
  shown_.reset();
  clear();
  gliding_ = false;
  size_ = 1;
  state_ = currentState();
  shownAmount_ = amount();
  dressCard(*this, kSlotGrounds[size_t(state_)]);
  const auto hexagons = add(make<HexBgUI>());
  hexagons->moveTo(kStationCard.x / 2, kStationCard.x / 2);
  hexagons->animate();

  const Content shown = content();
  if (state_ == State::damaged) {
    add(fittedLabel(Global::_ln("station.miningbot_slot_damaged.text"), kCardInside,
                    theme::heading(24, theme::kWarning, Align::centre)));
  } else if (state_ != State::running) {
    add(fittedLabel(Global::_ln("station.slot_complete.text"), kCardInside,
                    theme::heading(24, theme::kSuccess, Align::centre)));
  }
  add(cardTitle(shown.nameKey, state_ == State::damaged ? theme::kDanger : theme::kText));
  const auto stage = addCardStage(*this, shown.pictureItem);
  if (state_ == State::running) return addRunning();
  if (state_ != State::damaged) return addReady(shown, stage);
  stage->add(icon(Icon::warning, 44, theme::kWarning), {.right = 0, .bottom = 0});
  add(cardFact(kind_.workingLabel, Utils::timeToCountDown(*haltedTime())));
  mainButton_ = addOffer("repair");
}

void SlotView::addRunning() {
  add(cardFact(kind_.amountLabel, kind_.runningAmount(amount())))->name = "amount";
  const auto countdown = add(make<CountdownRow>(kCardInside, true));
  countdown->show(process_, Global::_ln(kind_.workingLabel));
  countdown->setGlideSeconds(kind_.glideSeconds);
  mainButton_ = countdown->speedUpButton();
  limitSpeedUps();
  mainButton_->onTriggered(shown_, [this] { speedUp(); });
  addOffer("increase");
}

void SlotView::addReady(const Content& shown, const DisplayObjectPtr& stage) {
  TextStyle large = theme::heading(34, theme::kGold, Align::centre);
  large.capitals = false;
  add(fittedLabel(kind_.readyAmount(amount()), kCardInside, large))->name = "amount";
  if (shown.sourceLabel) {
    const auto source = make<ItemPicture>(ItemPicture::SMALL, shown.sourceItem);
    source->setSize(64, 48);
    add(cardFact(shown.sourceLabel, source));
  }
  if (state_ == State::ready) {
    mainButton_ = add(stationButton("collect", "station.slot_collect_button.text", theme::Role::main,
                                    kCardInside, kSlotButtonHeight));
    mainButton_->onTriggered(shown_, [this] { collect(); });
    return;
  }
  mainButton_ = nullptr;
  const auto word = add(make<LayoutGroup>(row(8, {}, Vertical::middle, Align::centre)));
  word->setSize(kCardInside, kSlotButtonHeight);
  word->add(icon(Icon::check, 24, theme::kSuccess));
  word->add(theme::label(Global::_ln(kind_.collectedLabel), theme::heading(20, theme::kSuccess)));
  FrameClock& motion = Global::engine->motion;
  if (kind_.shrinkSeconds > 0)
    motion.tween(shown_, kind_.shrinkSeconds).delay(Collector::kSeconds).to(size_, 0);
  else
    motion.tween(shown_, stage, Collector::kSeconds).to("alpha", 0).ease(Ease::quadIn);
}

std::shared_ptr<Button> SlotView::addOffer(Name id) {
  std::optional<Offer> offered = offer();
  if (!offered) return nullptr;
  const auto button =
      add(stationButton(id, offered->label, theme::Role::costly, kCardInside, kSlotButtonHeight));
  const std::optional<Price> price = offered->action.price;
  if (!price) {
    turnOff(*button, state_ == State::damaged ? "unavailable.title" : "maximum_short.text");
    return button;
  }
  button->setDetail(theme::price(Utils::numberFormat(double(price->amount))));
  button->onTriggered(shown_, [this, pressed = button.get(), action = std::move(offered->action)] {
    if (!checkFunds(*action.price)) return;
    ServerRequest wanted = action;
    wanted.button = pressed->shared_from_this();
    wanted.about = slotId();
    sendRequest(shown_, std::move(wanted));
  });
  return button;
}

void SlotView::speedUp() {
  const Price price = Price::solar(process_.getTurboPrice());
  if (!checkFunds(price)) return;
  // The confirmation closes with `shown_` when the job ends meanwhile.
  sendRequest(shown_, {.price = price,
                       .title = kind_.speedUpTitle,
                       .description = kind_.speedUpText,
                       .product = CountdownRow::speedUpKey(process_, "speedup_boost_amount.text"),
                       .okText = "speedup_pay_button.name",
                       .button = mainButton_,
                       .send = [this] { (commands().*kind_.speedUp)(slotId()); },
                       .answer = kind_.spedUp,
                       .about = slotId(),
                       .done = [this](const Value&) { glide(); }});
}

void SlotView::glide() {
  gliding_ = true;
  limitSpeedUps();
  changed();
  Global::engine->motion.after(shown_, kind_.glideSeconds, [this] { gliding_ = false; });
}

void SlotView::limitSpeedUps() {
  if (process_.getTurboTimes() < kind_.mostSpeedUps) return;
  turnOff(*mainButton_, "maximum_short.text");
}

void SlotView::collect() {
  if (currentState() != State::ready || !checkStorageRoom()) return;
  collecting();
  collector().collect({&kind_, slotId(), storage(), amount()});
}

bool SlotView::checkStorageRoom() const {
  if (storage().empty()) return true;
  const StorageChange fill = StationUI::current()->stationData.getStorage(storage());
  const double total = double(fill.nAmount) + collector().amountFor(storage()) + amount();
  // Where the capacity isn't known, the server decides.
  if (fill.max == 0 || total <= fill.max) return true;
  showStorageFull(std::string(storage()), fill.nAmount, total, fill.max);
  return false;
}

FactoryEmptySlot::FactoryEmptySlot(std::string_view icon, std::string_view labelKey, bool extra,
                                   RingsAnimationUI::Manner manner) {
  constexpr Point kMiddle{kStationCard.x / 2, 170};
  setSize(kStationCard.x, kStationCard.y);
  setSkin(Press::up, stretchableImage("station_factory_slot_item_bg0001", 24));
  setSkin(Press::hover, stretchableImage("station_factory_slot_item_bg0002", 24));
  setPressedScale(0.97f);
  const auto hexagons = add(make<HexBgUI>());
  hexagons->moveTo(kMiddle.x, kMiddle.y);
  hexagons->animate();
  const auto rings = add(make<RingsAnimationUI>(), {.free = true});
  rings->moveTo(kMiddle.x, kMiddle.y);
  rings->animate(manner);
  add(stationImage(icon), {.across = 0, .down = kMiddle.y - kStationCard.y / 2});
  TextStyle style = theme::heading(25, extra ? theme::kGold : theme::kText, Align::centre);
  style.capitals = false;
  style.wrap = true;
  add(theme::label(Global::_ln(labelKey), style, kCardInside), {.across = 0, .down = 110});
}

}  // namespace quennary
