#pragma once

#include <functional>
#include <map>
#include <string_view>
#include <type_traits>
#include <utility>

#include "base/signal.h"

namespace quennary {

/// The name of something that happens in the client, and with it the kind of event its listeners get. Every
/// kind has its names as constants: `TransferEvent::COMPLETE`.
template <class Event>
struct Notice {
  std::string_view name;
};

/// The client's event bus: how parts of the game that don't know each other hear what happened. Listeners run
/// at once, in the order in which they came.
class Dispatcher {
 public:
  /// The handler takes the event, or nothing.
  template <class Event, class Handler>
  void addEventListener(Scope& scope, Notice<Event> notice, Handler handler) {
    signals_[{kindOf<Event>(), notice.name}].connect(
        scope, [handler = std::move(handler)](const void* event) mutable {
          if constexpr (std::is_invocable_v<Handler&, const Event&>)
            handler(*static_cast<const Event*>(event));
          else
            handler();
        });
  }

  template <class Event>
  void dispatch(Notice<Event> notice, const std::type_identity_t<Event>& event) const {
    const auto found = signals_.find({kindOf<Event>(), notice.name});
    if (found != signals_.end()) found->second(&event);
  }
  /// With the present values, if somebody provides them.
  template <class Event>
  void dispatch(Notice<Event> notice) const {
    dispatch(notice, request<Event>());
  }

  /// The present values of a kind of event: what views show until the first notice.
  template <class Event>
  Event request() const {
    Event event;
    const auto source = sources_.find(kindOf<Event>());
    if (source != sources_.end()) (*source->second)(&event);
    return event;
  }
  template <class Event>
  void provide(Scope& scope, std::function<Event()> values) {
    sources_[kindOf<Event>()] = std::make_shared<Callback<void*>>(
        scope, [values = std::move(values)](void* event) { *static_cast<Event*>(event) = values(); });
  }

 private:
  // The address of a variable that every kind has for itself; two kinds may use the same names.
  template <class Event>
  static constexpr char kKind = 0;
  template <class Event>
  static const void* kindOf() noexcept {
    return &kKind<Event>;
  }

  std::map<std::pair<const void*, std::string_view>, Signal<const void*>> signals_;
  std::map<const void*, CallbackPtr<void*>> sources_;
};

}  // namespace quennary
