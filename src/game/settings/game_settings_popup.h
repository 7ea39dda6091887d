#pragma once

#include <string>
#include <vector>

#include "game/settings/backdrop_popup.h"

namespace quennary {

class TabBar;

/// The settings pop-up: a title, the tabs for notifications, sound and account, and a close button. Whatever
/// is changed goes to the SettingsController at once.
///
/// It is also the frame of other pop-ups with tabs, which replace some of its steps. The steps run in the
/// order in which they are declared.
class GameSettingsPopup : public BackdropPopup {
 public:
  GameSettingsPopup();

 protected:
  void initPopup() override;
  virtual void setLayout();
  virtual void setCloseButton();
  virtual void createLabel();
  virtual void setLabels();
  virtual void createTopMenu();
  virtual void createContent();
  /// Shows the view of the selected tab; it runs again whenever another is selected.
  virtual void initContent();

  /// Where the close button stands below the column; change it after setCloseButton().
  LayoutWish& closeButtonLayoutData() { return content->wish(closeButton_); }

  std::vector<std::string> topButtons;     ///< the labels of the tabs, translated
  std::shared_ptr<LayoutGroup> container;  ///< the centred column
  std::shared_ptr<TextField> popupLabel, popupDescription;
  std::shared_ptr<TabBar> topButtonsTabBar;
  std::vector<DisplayObjectPtr> subViews;  ///< in the order of the tabs

 private:
  DisplayObjectPtr closeButton_;
};

}  // namespace quennary
