#pragma once

#include <memory>

#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {

/// The classic root: the layer of the large dialogs, above all of the game's other interface. It owns the
/// other root, tells it when the player enters and leaves space, and closes all windows when the login ends.
/// Everybody reaches it as Global::ui.
class UIController {
 public:
  explicit UIController(Engine& engine);
  ~UIController();

  const std::shared_ptr<UIControllerGpu> s3d;

  /// As UIControllerGpu::get(); a window says itself in which layer it opens.
  template <class Kind>
  Kind& get() {
    return s3d->get<Kind>();
  }
  Container& layer() const { return *layer_; }
  Container& notices() const { return *notices_; }
  /// Closes the offers and the news, to make room for a window of the account.
  void removePopups();

  /// After each login; the dialogs are made at the first.
  void init() { s3d->init(); }
  void showSpaceUI();
  void hideSpaceUI();
  bool isSpaceUIVisible() const { return spaceVisible_; }
  /// Slides the HUD in, from outside also if it has done so before.
  void display();
  void reset() { s3d->reset(); }

  // No caller in the game.
  void removeUIElement(DisplayObject& display);
  /// For plain displays; with an anchor they are kept in place.
  void addUIElement(const DisplayObjectPtr& display, const std::optional<Placement>& placement = {});

 private:
  void initSpaceUI();

  const std::shared_ptr<Container> layer_, notices_;
  bool spaceInited_ = false, spaceVisible_ = false;
  Scope scope_;
};

}  // namespace quennary
