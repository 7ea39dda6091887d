#pragma once

#include "game/player/blueprints.h"
#include "game/station/factory/slots/card_screen.h"
#include "game/station/frame/lesson_lock.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

/// The products that the product view pages through: `screenOptions.of<ProductChoice>()`.
struct ProductChoice {
  std::vector<ProductionBlueprint> currentCategory;
  size_t selectedIndex = 0;
};

/// The eight categories of what the factory makes.
class FactoryProdCatScreenUI : public BasicStationScreen {
 public:
  FactoryProdCatScreenUI();
  /// "clickBasicsCategory" points at the first one and allows no other.
  void tutorialEvent(const TutorialStep& step) override;

 private:
  std::shared_ptr<LayoutGroup> grid_;
  TutorialUIArrowGpu arrow_;
  LessonLock lessonLock_;
  Scope scope_;
};

/// A card for each product that matches the factory's `selectedCategory`, which tells whether the material is
/// there and leads to the product view or to the product's info page.
class FactoryProductSelectScreenUI : public CardScreen {
 public:
  FactoryProductSelectScreenUI();
  /// "clickRepairKit" points at the first repair kit and allows no other product.
  void tutorialEvent(const TutorialStep& step) override;

 private:
  DisplayObjectPtr createCard(size_t index);
  void addLegend();
  void clickRepairKit();

  std::vector<ProductionBlueprint> products_;
  std::vector<std::shared_ptr<Button>> buttons_;  // one for each product
  TutorialUIArrowGpu arrow_;
  LessonLock lessonLock_;
  Scope scope_;
};

}  // namespace quennary
