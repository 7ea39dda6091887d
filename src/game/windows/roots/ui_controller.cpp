#include "game/windows/roots/ui_controller.h"

#include "display/engine.h"
#include "game/core/events.h"
#include "game/core/global.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/popups/notification_popup.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/ui_window.h"

namespace quennary {

UIController::UIController(Engine& engine)
    : s3d(make<UIControllerGpu>(engine)), layer_(make<Container>()), notices_(make<Container>()) {
  // They stand between the scene and the layer of drop-down lists, so touches on them never reach the world.
  Stage& stage = *engine.stage;
  layer_->name = "UI";
  stage.insert(s3d, stage.indexOf(*stage.scene()) + 1);
  stage.insert(layer_, stage.indexOf(*s3d) + 1);
  stage.insert(notices_, stage.indexOf(*layer_) + 1);
  Global::gpuUI = s3d.get();
  Global::ui = this;
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] {
    for (const auto& window : UIWindow::openWindows())
      if (window->options.layer != UILayer::system) window->hide();
    s3d->clearHighlightInteractiveElement();
    s3d->showNormalUI();
  });
  Global::dispatcher->addEventListener(scope_, NotificationEvent::SHOW, [](const NotificationEvent& notice) {
    PopupManager::open<NotificationPopup>(notice);
  });
}

UIController::~UIController() {
  for (const auto& window : UIWindow::openWindows()) window->discard();
  layer_->clear();
  layer_->removeFromParent();
  notices_->removeFromParent();
  s3d->removeFromParent();
  Global::ui = nullptr;
  Global::gpuUI = nullptr;
}

void UIController::addUIElement(const DisplayObjectPtr& display, const std::optional<Placement>& placement) {
  layer_->add(display);
  if (!placement) return;
  const auto& [align, offset, group, bound, scaled] = *placement;
  Global::resizer->registerElement(display, align, offset, group, bound, scaled);
}

void UIController::removeUIElement(DisplayObject& display) {
  Global::resizer->unregisterElement(display);
  if (display.parent() == layer_.get()) display.removeFromParent();
}

void UIController::removePopups() {
  for (const auto& window : UIWindow::openWindows())
    if (window->options.offer) window->hide();
}

void UIController::initSpaceUI() {
  if (!std::exchange(spaceInited_, true)) s3d->initSpaceUI();
}

void UIController::showSpaceUI() {
  initSpaceUI();
  spaceVisible_ = true;
  s3d->showSpaceUI();
}

void UIController::hideSpaceUI() {
  initSpaceUI();
  spaceVisible_ = false;
  s3d->hideSpaceUI();
}

void UIController::display() {
  s3d->reset();
  s3d->display(spaceVisible_);
}

}  // namespace quennary
