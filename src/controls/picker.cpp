/*
 * A button that names the selected item and opens a list of the items in a popup panel. Taps in
 * the list and the arrow keys on the button both go through select(), which raises "changed". The
 * panel, the list and listScope_ are in use from openList() to closeList(), which also runs when
 * the picker is disabled or leaves the stage.
 */
#include "controls/picker.h"

#include "controls/popup_layer.h"
#include "display/image.h"
#include "display/stage.h"

namespace quennary {
namespace {

constexpr float kApart = 4, kEdge = 8;  // between button and list, and around the list

}  // namespace

Picker::Picker(Skins skins) : skins_(std::move(skins)) {}

// The selection is kept by index, not by text, and falls to none when the index is past the new
// end; "changed" isn't raised here.
void Picker::setItems(std::vector<std::string> items) {
  items_->set(std::move(items));
  if (selected_ >= items_->size()) selected_ = SIZE_MAX;
  setLabel(selected_ < items_->size() ? (*items_)[selected_] : std::string());
}

void Picker::setArrow(const DisplayObjectPtr& arrow, float right) {
  arrowRight_ = right;
  replacePart(arrow_, arrow);
}

void Picker::arrange() {
  Button::arrange();
  if (!arrow_) return;
  layoutAt(*arrow_, Point{ownWidth() - arrowRight_ - arrow_->width(), (ownHeight() - arrow_->height()) / 2});
}

void Picker::setEnabled(bool enabled) {
  Button::setEnabled(enabled);
  if (arrow_) arrow_->alpha = enabled ? 1 : 0.3f;
  if (!enabled) closeList();
}

void Picker::select(size_t index) {
  if (index >= items_->size() || index == selected_) return;
  selected_ = index;
  setLabel((*items_)[index]);
  raise("changed");
}

void Picker::tapped() {
  if (isOpen())
    closeList();
  else
    openList();
  trigger();
}

bool Picker::pressed(const KeyInput& key) {
  if (Button::pressed(key)) return true;
  if (key.key != Key::up && key.key != Key::down) return false;
  // select() ignores an index past the end and the one already selected, so down on the last item
  // and up on the first change nothing.
  if (key.down && enabled() && items_->size() > 0)
    select(selected_ == SIZE_MAX  ? 0
           : key.key == Key::down ? selected_ + 1
           : selected_ > 0        ? selected_ - 1
                                  : 0);
  return true;
}

void Picker::openList() {
  Stage* const here = stage();
  if (!here || isOpen() || items_->empty()) return;
  panel_ = make<LayoutGroup>();
  panel_->name = "choices";
  panel_->setBackground(skins_.panel());
  list_ = make<List<std::string>>();
  list_->addRows("choice", skins_.row);
  list_->setItems(items_);
  list_->select(selected_);
  const Edges& edges = skins_.padding;
  panel_->add(list_, {.left = edges.left, .top = edges.top, .right = edges.right, .bottom = edges.bottom});
  list_->tapped.connect(listScope_, [this](size_t index) {
    const DisplayObjectPtr alive = shared_from_this();
    // Closed first, so that listeners to "changed" find the list gone; a tap on the item already
    // selected only closes it.
    closeList();
    select(index);
  });
  PopupLayer& layer = PopupLayer::of(*here);
  panel_->on(listScope_, "closed", [this](Event&) { closeList(); });
  placeList();
  layer.open(
      panel_,
      {.centred = false, .overlay = [] { return make<Quad>(100.f, 100.f, 0, 0.f); }, .dismissed = true});
  list_->validate();
  if (selected_ != SIZE_MAX) list_->showItem(selected_, 0);
  here->setFocus(list_);
  here->resized.connect(listScope_, [this] { placeList(); });
}

void Picker::placeList() {
  const Stage* here = stage();
  if (!here || !panel_) return;
  const Rect button = boundsIn(nullptr);
  const float scale = matrixTo(nullptr).scale();
  // The panel lies in the popup layer, not in the picker, so it is given the picker's scale, and
  // lengths on the stage are divided by it.
  panel_->setScale(scale);
  panel_->setSize(0, 0);
  const float width = std::max(button.width, 80.f) / scale;
  const float above = button.y - kApart - kEdge,
              below = here->stageHeight() - button.bottom() - kApart - kEdge;
  const float wanted = layoutSize(*panel_, button.width).y;
  // Downwards if it fits or there is no less room than above: with 148 below and 588 above, a
  // height of 300 goes up and 100 goes down.
  const bool down = wanted <= below || below >= above;
  const float height = std::min(wanted, std::max(down ? below : above, 60.f));
  panel_->setSize(width, height / scale);
  panel_->validate();
  // The inner max keeps the upper bound from falling under kEdge, as std::clamp demands, when the
  // panel is broader than the stage.
  panel_->moveTo(std::clamp(button.x, kEdge, std::max(kEdge, here->stageWidth() - kEdge - width * scale)),
                 down ? button.bottom() + kApart : button.y - kApart - height);
}

void Picker::closeList() {
  if (!isOpen()) return;
  const std::shared_ptr<LayoutGroup> panel = std::move(panel_);
  panel_ = nullptr;
  list_ = nullptr;
  // Ends before the layer closes the panel, so the panel's "closed" doesn't lead back here.
  listScope_.reset();
  if (Stage* here = panel->stage()) PopupLayer::of(*here).close(*panel);
  // Who chose by keys goes on from here.
  if (Stage* here = stage(); here && here->usesKeys()) here->setFocus(shared_from_this());
}

void Picker::stageChanged(Stage* stage) {
  Button::stageChanged(stage);
  if (!stage) closeList();
}

}  // namespace quennary
