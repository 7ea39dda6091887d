#pragma once

#include "game/station/factory/slots/card_screen.h"
#include "game/station/factory/slots/slot_view.h"
#include "game/station/frame/lesson_lock.h"
#include "game/windows/arrows/pointer_arrow.h"

namespace quennary {

class FactorySlotsUI;
struct FactoryEntry;

/// The factory's hub: a tab each for refining and production, with a card for every slot. A free slot leads
/// to the choice of a material or a product. It also guides the tutorial's player from a free slot to the
/// speed-up and on to the collect button, with an arrow that follows the state of the cards.
class FactoryScreenUI : public CardScreen {
 public:
  enum Category { FACTORY_RECYCLING, FACTORY_PRODACTION };

  FactoryScreenUI();
  void onTransitionCompleteHandler() override;

  // For the tutorial.
  /// "markRefiningBtn", "markProduceBtn" or "clearTutorialArrow".
  void tutorialEvent(const TutorialStep& step) override;
  void markRefiningBtn();
  void markProduceBtn();
  void setClickTabBar(bool touchable);
  void clearTutorialArrow() { arrow_.hide(); }
  /// The arrow no longer follows the cards.
  void removeTutorialLiteners();

 private:
  /// What the arrow leads through: the tutorial's two lessons, or the two tasks of the first weapon's
  /// mission.
  enum class Guide { none, refining, production, redrock, rocket };

  void showSlots();
  DisplayObjectPtr cardFor(const FactoryEntry& entry);
  DisplayObjectPtr freeCard(const FactoryEntry& entry);
  void onAddSlotEvent(int slotId, bool extra);
  void updateCounter();

  void guideLater(Guide guide);
  void point();
  void pointAt(std::string_view stem, const DisplayObjectPtr& target);
  std::shared_ptr<SlotView> firstView(SlotView::State state) const;

  Category category_;
  std::shared_ptr<TabBar> tabs_;
  std::shared_ptr<FactorySlotsUI> counter_;
  bool heard_[2] = {};  // the noise of a tab's machines, by category
  Guide guide_ = Guide::none;
  TutorialUIArrowGpu arrow_;
  LessonLock lessonLock_;
  Scope pointing_, scope_;
};

}  // namespace quennary
