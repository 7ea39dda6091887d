#include "game/windows/popups/popup_manager.h"

#include "base/log.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/windows/popups/alert.h"
#include "game/windows/popups/popup_base.h"

namespace quennary {

void PopupManager::open(PopupsEnum id, const Value& argument) {
  for (const PopupRow& row : Global::features->rows<PopupRow>())
    if (row.id == id) return row.open(argument);
  logWarning("windows", "No feature has a row for pop-up {}", int(id));
  showUnavailable();
}

void showStorageFull(const std::string& storage, double holds, double wouldHold, double capacity,
                     std::function<void()> closed) {
  showAlert({.type = AlertType::STORAGE_FULL_ALERT,
             .title = storage + "_full.title",
             .description = storage + "_full.desc",
             .content = {.type = storage, .pAmount = holds, .nAmount = wouldHold, .max = capacity},
             .closeTrigger = std::move(closed)});
}

void showUnavailable() { showAlert({.title = "unavailable.title", .description = "unavailable.desc"}); }

std::vector<std::shared_ptr<PopupBase>> PopupManager::openPopups() {
  std::vector<std::shared_ptr<PopupBase>> popups;
  for (const auto& window : UIWindow::openWindows())
    if (auto popup = std::dynamic_pointer_cast<PopupBase>(window)) popups.push_back(std::move(popup));
  return popups;
}

std::shared_ptr<PopupBase> PopupManager::getCurrentPopup() {
  std::shared_ptr<PopupBase> top;
  for (const auto& popup : openPopups())
    if (popup->options.modal) top = popup;
  return top;
}

void PopupManager::closeCurrentPopup() {
  if (const auto popup = getCurrentPopup()) popup->hide();
}

}  // namespace quennary
