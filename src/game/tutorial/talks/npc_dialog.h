#pragma once

#include "game/tutorial/talks/npc_story_talk.h"

namespace quennary {

/// One line of a speaker at the bottom left, in three forms. Each replaces what was shown, without its
/// callbacks, and hides the mission heads meanwhile. Texts are language keys; speakers are those of TalkLine.
class UINpcDialog final : public UINpcStoryTalk {
 public:
  UINpcDialog() { options.name = "npcdialog"; }

  /// The next touch anywhere closes it.
  void showSingle(std::string text, std::string speaker, Callback touchCallback);
  /// The faction's leader with an empty bubble, for an input to stand on. It stays until hide().
  /// `bubbleVisible` runs when the bubble begins to grow.
  void showEmpty(Callback bubbleVisible = {});
  void showDialog(std::string title, std::string text, std::string speaker, Callback accept,
                  Callback cancel = {});

 private:
  void show(TalkLine line, Callback complete, Taps taps, std::string_view model, Callback withBubble = {});
  void showBubble() override;
  void addAnswer(std::string_view path, const Callback& callback);

  Callback withBubble_;
};

}  // namespace quennary
