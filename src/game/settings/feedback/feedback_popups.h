#pragma once

#include "controls/toggle.h"
#include "game/windows/popups/popup_base.h"

// Once for each version of the client, the player is asked how the game is. Every way through these pop-ups
// ends by recording the version as rated.
namespace quennary {

/// What the four pop-ups share: a title with a line below it, and an atlas of their own.
class FeedbackPopup : public PopupBase {
 protected:
  /// `step` is the middle of their language keys and atlas names: "start", "rate", "message" or "support".
  explicit FeedbackPopup(std::string_view step);
  /// Puts a guide beside a panel with this picture as its background, and returns the panel.
  std::shared_ptr<LayoutGroup> addGuide(std::string_view guide, std::string_view background, float top);
  void addMainButton(LayoutGroup& parent, const char* buttonName, std::string_view key,
                     std::function<void()> press);
};

/// Three faces: the unhappy one leads to the form, the happy one to the store, the neutral one ends it.
class FeedbackStartPopup final : public FeedbackPopup {
 public:
  FeedbackStartPopup();

 private:
  void initPopup() override;
};

/// Invites the player to rate the game in the store.
class FeedbackRatePopup final : public FeedbackPopup {
 public:
  FeedbackRatePopup() : FeedbackPopup("rate") {}

 private:
  void initPopup() override;
  void dismissed() override;
};

/// The form, whose text goes to the site's feedback service.
class FeedbackMessagePopup final : public FeedbackPopup {
 public:
  FeedbackMessagePopup();

 private:
  void initPopup() override;

  ToggleGroup kinds_;
};

/// Thanks for the feedback, and tells where to get help.
class FeedbackSupportPopup final : public FeedbackPopup {
 public:
  FeedbackSupportPopup() : FeedbackPopup("support") {}

 private:
  void initPopup() override;
  void dismissed() override;
};

}  // namespace quennary
