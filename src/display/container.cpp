#include "display/display_object.h"

namespace quennary {

Container::~Container() {
  for (const DisplayObjectPtr& child : children_) child->parent_ = nullptr;
}

void Container::insert(const DisplayObjectPtr& child, size_t index) {
  if (!child || isInside(*child)) return;  // nothing can stand inside itself
  if (child->parent_ == this) {
    const size_t old = indexOf(*child);
    children_.erase(children_.begin() + ptrdiff_t(old));
    children_.insert(children_.begin() + ptrdiff_t(std::min(index, children_.size())), child);
    return;
  }
  Stage* before = child->stage();
  if (child->parent_) {
    Container& old = *child->parent_;
    old.children_.erase(old.children_.begin() + ptrdiff_t(old.indexOf(*child)));
    old.childChanged();
  }
  children_.insert(children_.begin() + ptrdiff_t(std::min(index, children_.size())), child);
  child->parent_ = this;
  childChanged();
  Stage* now = stage();
  if (before != now) {
    if (before) child->stageChanged(nullptr);
    if (now && child->parent_ == this) child->stageChanged(now);
  }
}

void Container::remove(const DisplayObject& child) {
  const size_t index = indexOf(child);
  if (index == SIZE_MAX) return;
  const DisplayObjectPtr gone = children_[index];
  const bool wasShown = onStage();
  children_.erase(children_.begin() + ptrdiff_t(index));
  gone->parent_ = nullptr;
  childChanged();
  if (wasShown) gone->stageChanged(nullptr);
}

void Container::clear() {
  // From a copy: who hears of it may add others, which then stay.
  const std::vector<DisplayObjectPtr> all = children_;
  for (size_t i = all.size(); i-- > 0;) remove(*all[i]);
}

size_t Container::indexOf(const DisplayObject& child) const {
  for (size_t i = 0; i < children_.size(); ++i)
    if (children_[i].get() == &child) return i;
  return SIZE_MAX;
}

DisplayObjectPtr Container::child(Name named) const {
  // The last one wins, as it does in the art's own order.
  for (size_t i = children_.size(); i-- > 0;)
    if (children_[i]->name == named) return children_[i];
  return nullptr;
}

DisplayObjectPtr Container::find(std::string_view path) const {
  const size_t slash = path.find('/');
  const Name first = Name::known(path.substr(0, slash));
  if (first.empty()) return nullptr;  // an unknown name must not match the unnamed children
  const DisplayObjectPtr found = child(first);
  if (slash == std::string_view::npos || !found) return found;
  const auto* inner = dynamic_cast<const Container*>(found.get());
  return inner ? inner->find(path.substr(slash + 1)) : nullptr;
}

Rect Container::localBounds() const {
  Rect all;
  for (const DisplayObjectPtr& child : children_)
    if (child->visible) all = all.joined(child->matrix().around(child->localBounds()));
  return all;
}

bool Container::covers(Point local) const {
  for (const DisplayObjectPtr& child : children_)
    if (child->visible && child->covers(child->matrix().inverse()(local))) return true;
  return false;
}

namespace {

constexpr size_t kFewChildren = 16;

/// How far a place lies beside an object that takes it only because of its margin; 0 when it is on it.
float beside(const DisplayObject& object, const Container& in, Point place) {
  if (object.touchMargin() == Point{}) return 0;
  const Rect bounds = object.localBounds();
  const Point at = object.matrixTo(&in).inverse()(place);
  return std::hypot(std::max({0.f, bounds.x - at.x, at.x - bounds.right()}),
                    std::max({0.f, bounds.y - at.y, at.y - bounds.bottom()}));
}

bool wantsTouches(const DisplayObject* object, const Container& in) {
  for (; object && object != &in; object = object->parent())
    if (object->takesFocus() || object->handCursor()) return true;
  return false;
}

/// Whether something of it takes the touches right there, and not by a margin. Nothing below is reached then:
/// what lies beside a button of a window is that window's ground.
bool closes(const DisplayObject& object, Point local) {
  const auto* const container = dynamic_cast<const Container*>(&object);
  if (!container) return false;
  return std::ranges::any_of(container->children(), [&](const DisplayObjectPtr& child) {
    if (!child->visible || !child->touchable) return false;
    const Point inside = child->matrix().inverse()(local);
    const DisplayObject* const found = child->hit(inside);
    return found && (beside(*found, *container, local) <= 0 || closes(*child, inside));
  });
}

}  // namespace

DisplayObject* Container::hit(Point local) {
  if (!visible || !touchable || masked(local)) return nullptr;
  DisplayObject* near = nullptr;
  float distance = 0;
  for (size_t i = children_.size(); i-- > 0;) {
    DisplayObject& child = *children_[i];
    if (!child.visible || !child.touchable) continue;
    const Point inside = child.matrix().inverse()(local);
    DisplayObject* found = child.hit(inside);
    if (!found) continue;
    // Margins may reach over neighbours, but take nothing from them: the nearest one has it.
    const float away = beside(*found, *this, local);
    if (away <= 0) return !near || wantsTouches(found, *this) ? found : near;
    if (!near || away < distance) {
      near = found;
      distance = away;
    }
    if (closes(child, inside)) return near;
  }
  return near;
}

void Container::draw(Renderer& renderer, const Look& parent) {
  Look look = lookIn(parent);
  if (look.alpha <= 0) return;
  look.packed = look.color();
  // Hundreds of small trees, such as ships, spend most of their time waiting for one child after the other.
  if (children_.size() <= kFewChildren)
    for (const DisplayObjectPtr& child : children_)
      for (const int offset : {0, 64, 128})
        __builtin_prefetch(reinterpret_cast<const char*>(child.get()) + offset);
  for (const DisplayObjectPtr& child : children_)
    if (child->visible) child->render(renderer, look);
}

void Container::stageChanged(Stage* stage) {
  DisplayObject::stageChanged(stage);
  // Listeners may change the children, so they are told from a copy; most objects have neither.
  if (children_.empty()) return;
  const auto tell = [&](const DisplayObjectPtr& child) {
    if (child->parent_ == this && child->onStage() == (stage != nullptr)) child->stageChanged(stage);
  };
  if (children_.size() == 1) return tell(DisplayObjectPtr(children_.front()));
  for (const DisplayObjectPtr& child : std::vector(children_)) tell(child);
}

}  // namespace quennary
