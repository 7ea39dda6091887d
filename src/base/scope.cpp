#include "base/scope.h"

namespace quennary {

Scope::Link::Link(Scope& scope) noexcept : scope_(&scope), next_(scope.first_) {
  if (next_) next_->previous_ = this;
  scope.first_ = this;
}

void Scope::Link::leave() noexcept {
  if (!scope_) return;
  (previous_ ? previous_->next_ : scope_->first_) = next_;
  if (next_) next_->previous_ = previous_;
  scope_ = nullptr;
  previous_ = next_ = nullptr;
}

void Scope::reset() noexcept {
  while (first_) {
    Link* gone = first_;
    gone->leave();
    gone->cancelled();
  }
}

}  // namespace quennary
