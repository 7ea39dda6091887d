#include "game/windows/popups/popup_base.h"

#include <fmt/format.h>

#include "game/core/global.h"
#include "game/windows/layout/resizer.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/roots/ui_controller.h"

namespace quennary {

PopupBase::PopupBase(std::string_view title)
    : UIWindow({.frame = Frame::standard, .title = std::string(title), .layer = UILayer::popups}),
      content(setContent(make<LayoutGroup>(column(14, {7, 0, 7, 0}, Align::centre)))) {
  content->name = "content";
}

void PopupBase::loadPopupAssets(std::string_view atlas) {
  options.files.push_back(fmt::format("/ui/popups/{0}/{0}.xml", atlas));
}

float PopupBase::wantedScale() const {
  return Global::resizer->globalScale() * (Global::ui->isSpaceUIVisible() ? defaultScale : 1);
}

/// Beside art the column is empty.
Rect PopupBase::contentArea() { return ui ? ui->part("ground")->boundsIn(this) : UIWindow::contentArea(); }

void PopupBase::opened() {
  UIWindow::opened();
  if (!options.files.empty()) Global::dispatcher->dispatch(PopupEvent::POPUP_OPEN, {className(), this});
}

void PopupBase::closed() {
  scope_.reset();
  Global::dispatcher->dispatch(PopupEvent::POPUP_CLOSE, {className(), this});
}

}  // namespace quennary
