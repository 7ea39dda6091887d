#include "game/windows/roots/ui_controller_gpu.h"

#include <stdexcept>

#include "display/engine.h"
#include "display/image.h"
#include "display/sorted_container.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/roots/interface_rows.h"

namespace quennary {
namespace {

constexpr const char* kLayerNames[] = {"hud", "windows", "jump", "highlight", "popup-windows"};
constexpr float kDimming = 0.1f;
constexpr double kSlide = 1.2;
constexpr double kIntroDelays[] = {0, 0, 1, 1, 2};  // by IntroGroup

/// How far an element that stands at `bounds` has to move to be just outside the screen.
Point wayOut(IntroGroup group, const Rect& bounds, const Stage& stage) {
  if (group == INITTWEEN_GROUP_LEFT) return {-bounds.right(), 0};
  if (group == INITTWEEN_GROUP_RIGHT) return {stage.stageWidth() - bounds.x, 0};
  return {0, group == INITTWEEN_GROUP_TOP ? -bounds.bottom() : stage.stageHeight() - bounds.y};
}

}  // namespace

class UIControllerGpu::BlackoutRequest final : public Scope::Link {
 public:
  BlackoutRequest(Scope& scope, UIControllerGpu& root, float wanted, bool above)
      : Link(scope), opacity(wanted), onTop(above), root_(root) {}
  const float opacity;
  const bool onTop;

 private:
  void cancelled() noexcept override { root_.showBlackout(); }
  UIControllerGpu& root_;
};

UIControllerGpu::UIControllerGpu(Engine& engine)
    : engine_(engine), blackout_(make<Quad>(0.f, 0.f, 0)), highlightQuad_(make<Quad>(0.f, 0.f, 0, kDimming)) {
  name = "interface";
  for (size_t i = 0; i < layers_.size(); ++i) {
    layers_[i] = add(UILayer(i) == UILayer::hud ? make<BatchedContainer>() : make<Container>());
    layers_[i]->name = kLayerNames[i];
  }
  blackout_->name = "blackout";
  highlightQuad_->name = "dimming";
  layer(UILayer::highlight).add(highlightQuad_);
  const auto cover = [this] {
    for (const auto& quad : {blackout_, highlightQuad_})
      quad->setSize(engine_.stage->stageWidth(), engine_.stage->stageHeight());
  };
  engine.stage->resized.connect(scope_, cover);
  // Displays may also leave the highlight layer by themselves.
  engine.layout.connect(scope_, [this] { showDimming(); });
  cover();
  showLayers();
  showDimming();
}

UIControllerGpu::~UIControllerGpu() {
  blackoutRequests_.clear();
  // While the root is still whole, and the newest first: elements may use those that were made before them.
  for (const auto& each : layers_) each->clear();
  while (!made_.empty()) {
    const DisplayObjectPtr last = std::move(made_.back().object);
    made_.pop_back();
  }
}

// Rows.

DisplayObject* UIControllerGpu::lookUp(std::type_index type, bool makes, size_t index) {
  for (const Made& made : made_)
    if (made.type == type && index-- == 0) return made.object.get();
  if (!makes) return nullptr;
  for (const InterfaceRow& row : Global::features->rows<InterfaceRow>())
    if (row.type == type) makeRow(row);
  return lookUp(type, false);
}

DisplayObject& UIControllerGpu::require(std::type_index type) {
  if (DisplayObject* const found = lookUp(type, false)) return *found;
  throw std::logic_error(std::string("The interface has no row for ") + type.name());
}

void UIControllerGpu::makeRow(const InterfaceRow& row) {
  if (std::ranges::any_of(made_, [&](const Made& made) { return made.row == &row; })) return;
  const DisplayObjectPtr object = row.make();
  if (row.placement) {
    Container& hud = layer(UILayer::hud);
    size_t index = hud.children().size();
    for (const Made& made : made_)
      if (made.row && made.row->stacking > row.stacking) index = std::min(index, hud.indexOf(*made.object));
    hud.insert(object, index);
    Global::resizer->registerElementGpu(object, *row.placement);
  }
  made_.push_back({.type = row.type, .object = object, .row = &row});
}

void UIControllerGpu::makeRows(bool hud) {
  // One that fails is reported and leaves the others whole.
  for (const InterfaceRow& row : Global::features->rows<InterfaceRow>())
    if (row.placement.has_value() == hud) guarded("initSpaceUI", [&] { makeRow(row); });
}

void UIControllerGpu::init() { makeRows(false); }

void UIControllerGpu::initSpaceUI() {
  makeRows(true);
  reset();
}

// What is seen.

void UIControllerGpu::showSpaceUI() {
  inSpace_ = true;
  showLayers();
}

void UIControllerGpu::hideSpaceUI() {
  inSpace_ = false;
  showLayers();
}

void UIControllerGpu::showNormalUI() {
  normal_ = true;
  showLayers();
}

void UIControllerGpu::hideNormalUI() {
  normal_ = false;
  showLayers();
}

void UIControllerGpu::showLayers() {
  layer(UILayer::hud).visible = inSpace_ && normal_;
  layer(UILayer::windows).visible = normal_;
}

void UIControllerGpu::reset() {
  intro_.reset();
  for (Made& made : made_) {
    if (!made.row || made.row->intro == INITTWEEN_NONE) continue;
    Global::resizer->setTweenOffset(*made.object, {});
    made.introStart = wayOut(made.row->intro, made.object->boundsIn(nullptr), *engine_.stage);
    Global::resizer->setTweenOffset(*made.object, made.introStart);
  }
}

void UIControllerGpu::display(bool all) {
  for (const Made& made : made_) {
    const IntroGroup group = made.row ? made.row->intro : INITTWEEN_NONE;
    if (group == INITTWEEN_NONE || (!all && group != INITTWEEN_GROUP_TOP)) continue;
    DisplayObject* const object = made.object.get();
    const auto slide = [object, start = made.introStart](double left) {
      Global::resizer->setTweenOffset(*object, start * float(left));
    };
    engine_.motion.tween(intro_, kSlide).delay(kIntroDelays[group]).change(1, 0, slide).then([object] {
      object->raise("tweenComplete");
    });
  }
  engine_.motion.after(intro_, kIntroDelays[INITTWEEN_GROUP_TOP] + kSlide, [] {
    Global::dispatcher->dispatch(InterfaceEvent::TWEEN_READY);
    Global::sounds->play("03_gui_reinfahren_schiff", 0.8);
  });
}

void UIControllerGpu::addInteractiveElement(const DisplayObjectPtr& display, const Placement& placement) {
  Global::resizer->registerElementGpu(layer(UILayer::hud).add(display), placement);
  Global::dispatcher->dispatch(InterfaceEvent::ELEMENT_ADDED);
}

void UIControllerGpu::removeInteractiveElement(DisplayObject& display) {
  Global::resizer->unregisterElement(display);
  if (display.parent() == &layer(UILayer::hud)) display.removeFromParent();
}

// The highlight layer.

void UIControllerGpu::showDimming() {
  highlightQuad_->visible = layer(UILayer::highlight).children().size() > 1;
}

void UIControllerGpu::addHighlightDisplay(const DisplayObjectPtr& display) {
  layer(UILayer::highlight).add(display);
  showDimming();
}

void UIControllerGpu::addHighlightInteractiveElement(const DisplayObjectPtr& display,
                                                     const Placement& placement) {
  addHighlightDisplay(display);
  Global::resizer->registerElementGpu(display, placement);
}

void UIControllerGpu::removeHighlightDisplay(DisplayObject& display) {
  Global::resizer->unregisterElement(display);
  if (display.parent() == &layer(UILayer::highlight)) display.removeFromParent();
  showDimming();
}

void UIControllerGpu::clearHighlightInteractiveElement() {
  revertHighlightDisplay();
  const std::vector<DisplayObjectPtr> displays = layer(UILayer::highlight).children();
  for (const DisplayObjectPtr& display : displays)
    if (display != highlightQuad_) removeHighlightDisplay(*display);
}

void UIControllerGpu::highlightDisplay(const DisplayObjectPtr& display) {
  revertHighlightDisplay();
  lifted_ = {.display = display, .matrix = display->matrix()};
  Container* const home = display->parent();
  if (!home) return addHighlightDisplay(display);
  lifted_.parent = home->weak_from_this();
  lifted_.index = home->indexOf(*display);
  display->moveInto(layer(UILayer::highlight));
  showDimming();
}

void UIControllerGpu::revertHighlightDisplay() {
  const Lifted lifted = std::exchange(lifted_, {});
  const DisplayObjectPtr display = lifted.display.lock();
  if (!display || display->parent() != &layer(UILayer::highlight)) return;
  display->removeFromParent();
  display->setMatrix(lifted.matrix);
  if (const auto home = std::static_pointer_cast<Container>(lifted.parent.lock()))
    home->insert(display, lifted.index);
  showDimming();
}

// The blackout.

void UIControllerGpu::enableBlackout(Scope& scope, float opacity, double fadeTime, double delay, bool onTop) {
  std::erase_if(blackoutRequests_, [](const auto& request) { return !request->live(); });
  blackoutRequests_.push_back(std::make_unique<BlackoutRequest>(scope, *this, opacity, onTop));
  showBlackout();
  if (fadeTime <= 0) return;
  engine_.motion.tween(blackoutFade_, blackout_, fadeTime)
      .from("alpha", 0)
      .to("alpha", opacity)
      .delay(delay)
      .ease(Ease::linear);
}

void UIControllerGpu::showBlackout() {
  blackoutFade_.reset();
  blackout_->removeFromParent();
  const auto newest = std::find_if(blackoutRequests_.rbegin(), blackoutRequests_.rend(),
                                   [](const auto& request) { return request->live(); });
  if (newest == blackoutRequests_.rend()) return;
  blackout_->alpha = (*newest)->opacity;
  layer(UILayer::windows).insert(blackout_, (*newest)->onTop ? SIZE_MAX : 0);
}

}  // namespace quennary
