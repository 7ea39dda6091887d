#pragma once

#include "controls/layout_group.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// The base of the pop-ups: windows made of controls, which exist from PopupManager::open() until they close.
/// A pop-up takes its arguments in its constructor and fills `content` in initPopup(). It has the standard
/// frame and a close button unless its options say otherwise.
class PopupBase : public UIWindow {
 public:
  // No caller in the game.
  float scalePopup() const { return scaleX; }

 protected:
  /// `title` is a language key or a text. The constructor of a pop-up may go on to change `options`.
  explicit PopupBase(std::string_view title = {});

  /// Has the pop-up's own atlas, "/ui/popups/NAME/NAME.xml", loaded before it is built.
  void loadPopupAssets(std::string_view atlas);
  /// Runs once, when its files are there.
  virtual void initPopup() = 0;
  void opened() override;
  void closed() override;
  float wantedScale() const override;
  Rect contentArea() override;

  const std::shared_ptr<LayoutGroup> content;  ///< a centred column, until it is given another layout
  float defaultScale = 0.9f;                   ///< of the global scale, in space

 private:
  void build() final { initPopup(); }
};

}  // namespace quennary
