#pragma once

#include <functional>

#include "game/tutorial/talks/talk_table.h"
#include "game/windows/ui_window.h"

namespace quennary {

/// Plays the scripted talks: `Global::gpuUI->get<UINpcStoryTalk>().startTalk("first_blood_intro", done)`. For
/// each line its speaker slides in at a bottom corner, before a small scene, and a bubble grows beside them.
/// A touch anywhere, enter, space or escape goes on. hide() and a newer talk drop the callback.
class UINpcStoryTalk : public UIWindow {
 public:
  using Callback = std::function<void()>;

  UINpcStoryTalk();

  static bool hasDialog(std::string_view id) { return !linesOfTalk(id).empty(); }
  /// `complete` runs once the talk has gone, so it may start the next one; for an unknown id at once. Taps
  /// are ignored for the first `tapBlock` milliseconds.
  void startTalk(std::string_view id, Callback complete = {}, int tapBlock = 0);
  /// Shows the next line, or ends the talk.
  void advanceStep();

  bool pressed(const KeyInput& key) override;

 protected:
  enum class Taps { afterFirstBubble, atOnce, never };

  /// Ends what is shown and begins with these lines.
  void play(std::vector<TalkLine> lines, Callback complete, Taps taps, std::string_view leftModel);
  /// The bubble begins to grow.
  virtual void showBubble();
  void build() override;
  void closed() override;

  std::shared_ptr<ClipSprite> currentSideClip;

 private:
  void place() override;
  void tap();
  void takeTaps();
  void showSpeaker();
  void enter(const TalkCharacter& character);
  void showText() const;
  const TalkLine& line() const { return currentTalk[next_ - 1]; }
  bool isRight() const { return line().position == TalkLine::right; }

  std::vector<TalkLine> currentTalk;
  size_t next_ = 0;
  std::string leftDisplayType;
  Callback completeCallback;
  Taps taps_ = Taps::never;
  bool clickBlock_ = false, bubbleShown_ = false;
  std::shared_ptr<class Quad> anywhere_;
  Scope speaker_, bubble_;
};

}  // namespace quennary
