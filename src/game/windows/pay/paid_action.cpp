#include "game/windows/pay/paid_action.h"

#include "base/log.h"
#include "controls/control.h"
#include "display/engine.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/windows/pay/pay_dialogs.h"
#include "game/windows/popups/alert.h"
#include "game/windows/popups/popup_base.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

constexpr Duration kPatience = 10s;
constexpr float kDimmed = 0.5f;

void enable(DisplayObject& button, bool enabled) {
  if (auto* const control = dynamic_cast<Control*>(&button)) return control->setEnabled(enabled);
  if (auto* const art = dynamic_cast<SimpleButtonGpu*>(&button)) return art->setEnabled(enabled);
  button.touchable = enabled;
  button.alpha = enabled ? 1 : kDimmed;
}

/// A payment from its question to its answer. It outlives the window that began it, so that a refusal is
/// still told and a window that is opened again can't pay a second time.
class Payment final : public std::enable_shared_from_this<Payment> {
 public:
  Payment(Scope& owner, PaidAction action)
      : owner_(owner, [] {}),
        scope_(&owner),
        action_(std::move(action)),
        button_(std::exchange(action_.button, nullptr)) {}

  /// Whether another one that waits for this message has to stand back.
  bool blocks(ServerMessage answer) const { return answer == action_.answer && running(); }
  bool belongsTo(const Scope& scope) const { return owner_.live() && scope_ == &scope; }
  bool running() const {
    const auto asking = question_.lock();
    return awaited_ || (asking && asking->isOpen());
  }
  void ask(Scope& owner);
  /// With the stem of a language key the player is told why.
  void fail(std::string_view reason = {});

 private:
  template <class Dialog>
  void askWith(Scope& owner);
  void send();
  void answered(const Value& reply);
  void stopWaiting();

  const Callback<> owner_;  // only asked whether it is live
  const Scope* const scope_;
  PaidAction action_;
  const std::weak_ptr<DisplayObject> button_;
  std::weak_ptr<UIWindow> question_;
  bool awaited_ = false;
  Scope waiting_;
};

struct Payments {
  std::vector<std::shared_ptr<Payment>> all;
};

void Payment::ask(Scope& owner) {
  if (action_.title.empty()) return send();
  const bool solar = action_.price->currency == Currency::solar;
  if (solar && action_.dialog == PaidAction::Dialog::space) return askWith<UISolarPayDialogGpu>(owner);
  if (solar && action_.dialog == PaidAction::Dialog::classic) return askWith<UISolarPayDialog>(owner);
  question_ = showAlert(owner, {.title = action_.title,
                                .description = action_.description,
                                .content = {.text = action_.product},
                                .cost = action_.price,
                                .okText = action_.okText,
                                .okTrigger = [self = shared_from_this()] { self->send(); },
                                .closeTrigger = [self = shared_from_this()] { self->fail(); }});
}

template <class Dialog>
void Payment::askWith(Scope& owner) {
  Dialog& dialog = Global::gpuUI->get<Dialog>();
  const bool shown = dialog.show(owner, {.title = action_.title,
                                         .name = action_.product,
                                         .description = action_.description,
                                         .buttonName = action_.okText,
                                         .solarPrice = action_.price->amount,
                                         .confirmed = [self = shared_from_this()] { self->send(); },
                                         .cancelled = [self = shared_from_this()] { self->fail(); }});
  if (!shown) return fail();
  question_ = std::static_pointer_cast<UIWindow>(dialog.shared_from_this());
}

void Payment::send() {
  question_.reset();
  if (!owner_.live()) return;
  if (!checkFunds(*action_.price)) return fail();
  awaited_ = true;
  if (const DisplayObjectPtr button = button_.lock()) enable(*button, false);
  Global::server->addExtensionListener(waiting_, action_.answer,
                                       [this](const Value& reply) { answered(reply); });
  Global::engine->clock.after(waiting_, kPatience, [this] { fail("payment.no_answer"); });
  Global::dispatcher->addEventListener(waiting_, BasePlayerEvent::CLEANUP, [this] { stopWaiting(); });
  action_.send();
}

void Payment::answered(const Value& reply) {
  const auto kept = shared_from_this();
  // A refusal seldom names what it is about, so it always counts.
  if (reply.has("successful") && !succeeded(reply)) {
    const bool explained = action_.explain && owner_.live() && action_.explain(reply);
    return fail(explained ? "" : "payment.refused");
  }
  if (action_.isAnswer && owner_.live() && !action_.isAnswer(reply)) return;
  stopWaiting();
  if (action_.done && owner_.live()) action_.done(reply);
}

void Payment::stopWaiting() {
  waiting_.reset();
  if (!std::exchange(awaited_, false)) return;
  if (const DisplayObjectPtr button = button_.lock()) enable(*button, true);
}

void Payment::fail(std::string_view reason) {
  const auto kept = shared_from_this();
  question_.reset();
  stopWaiting();
  if (!reason.empty())
    showAlert({.title = std::string(reason) + ".title", .description = std::string(reason) + ".desc"});
  if (action_.failed && owner_.live()) action_.failed();
}

}  // namespace

void pay(Scope& scope, PaidAction action) {
  auto& payments = Global::gpuUI->companion<Payments>().all;
  std::erase_if(payments, [](const auto& payment) { return !payment->running(); });
  const ServerMessage answer = action.answer;
  const bool priced = action.price.has_value();
  const auto payment = std::make_shared<Payment>(scope, std::move(action));
  if (!priced) {
    logWarning("pay", "The server has named no price for {}", answer.name());
    return payment->fail("payment.refused");
  }
  const auto earlier = std::ranges::find_if(payments, [&](const auto& one) { return one->blocks(answer); });
  if (earlier != payments.end()) {
    // A second tap will hear how the first has ended. Anybody else would wait for ever.
    if (!(*earlier)->belongsTo(scope)) payment->fail();
    return;
  }
  payments.push_back(payment);
  payment->ask(scope);
}

bool checkFunds(const Price& price) {
  const int64_t missing = price.missing();
  if (missing == 0) return true;
  const std::string stem = price.currency == Currency::solar ? "notenough_solar" : "notenough_credits";
  showAlert({.type = AlertType::NEED_MORE_CREDITS,
             .title = stem + ".title",
             .description = stem + ".desc",
             .content = {.text = "dialog_youstillneed.text"},
             .cost = Price{price.currency, missing},
             .okText = "to_shop_button.text",
             .okTrigger = [] { PopupManager::open(PopupsEnum::SHOP); }});
  return false;
}

}  // namespace quennary
