#pragma once

#include <vector>

#include "game/windows/ui_window.h"

namespace quennary {

/// The game's news, one entry at a time, beside the running game. Each page forward asks the news service for
/// another entry; paging back shows those that have come. After its last entry the service begins anew, which
/// is where the pages end. It appears with the first entry, and a reply that can't be used changes nothing.
class UIWhatsUpDialog final : public UIWindow {
 public:
  UIWhatsUpDialog();
  void show();
  bool isVisible() const { return isOpen(); }

 private:
  void build() override;
  void closed() override { asking_.reset(); }
  void loadPage(size_t page);
  void received(const Value& reply);
  void showEntry();

  std::vector<Value> loadedData_;
  size_t currentDataIndex_ = 0;
  bool isWhole_ = false;  ///< the service has begun anew
  Scope asking_;
};

/// Opens and closes the news.
class UIWhatsUpButton final : public UIElementGpu {
 public:
  UIWhatsUpButton();
  void show() { setVisible("open_btn", true); }
  void hide() { setVisible("open_btn", false); }
};

}  // namespace quennary
