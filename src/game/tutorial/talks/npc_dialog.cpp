#include "game/tutorial/talks/npc_dialog.h"

#include "game/core/global.h"
#include "game/progress/missions/heads/mission_heads.h"

namespace quennary {

void UINpcDialog::showSingle(std::string text, std::string speaker, Callback touchCallback) {
  show({.speaker = std::move(speaker), .text = std::move(text)}, std::move(touchCallback), Taps::atOnce,
       "UI_TALKER_LEFT");
}

void UINpcDialog::showEmpty(Callback bubbleVisible) {
  show({.speaker = "faction"}, {}, Taps::never, "UI_TALKER_LEFT_NICKINPUT", std::move(bubbleVisible));
}

void UINpcDialog::showDialog(std::string title, std::string text, std::string speaker, Callback accept,
                             Callback cancel) {
  show({.speaker = std::move(speaker)}, {}, Taps::never, "UI_TALKER_LEFT_DIALOG",
       [this, title, text, accept, cancel] {
         currentSideClip->text("bubble/title")->setText(Global::_ln(title));
         currentSideClip->text("bubble/label")->setText(Global::_ln(text));
         addAnswer("bubble/okbtn", accept);
         addAnswer("bubble/nobtn", cancel);
       });
}

void UINpcDialog::show(TalkLine line, Callback complete, Taps taps, std::string_view model,
                       Callback withBubble) {
  line.pushDownMobile = false;
  withBubble_ = std::move(withBubble);
  play({std::move(line)}, std::move(complete), taps, model);
  if (UIMissionHeads* heads = UIMissionHeads::current()) heads->setVisible(false);
}

void UINpcDialog::showBubble() {
  UINpcStoryTalk::showBubble();
  if (const Callback callback = std::exchange(withBubble_, nullptr)) callback();
}

void UINpcDialog::addAnswer(std::string_view path, const Callback& callback) {
  button(currentSideClip->part(path), [this, callback] {
    hide();
    if (callback) callback();
  });
}

}  // namespace quennary
