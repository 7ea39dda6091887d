#pragma once

#include "game/settings/backdrop_popup.h"

namespace quennary {

class LoaderImage;
class TabBar;

/// The game's manual: a row of categories, a row of the chosen category's topics, and the topic's page with a
/// picture. The words stand in the language files; a page may end with a paragraph on the device's controls.
class GameHelpPopup final : public BackdropPopup {
 public:
  GameHelpPopup();

 private:
  void initPopup() override;
  void createTopMenu();
  void createContent();
  void createCurrentMenu();
  void showTopic();

  std::shared_ptr<TabBar> categories_, topics_;
  std::shared_ptr<LoaderImage> picture_;
  std::shared_ptr<TextField> title_, text_;
  Scope topicChoice_;
};

}  // namespace quennary
