#pragma once

#include <functional>

#include "game/windows/layout/keyboard_room.h"
#include "game/windows/ui_window.h"

namespace quennary {

class LayoutGroup;
class ScrollBox;
class TextBox;
class UIChatMessageListClassic;

/// The full view of the chat: the history, the channels with a mute button each, the tabs that choose where
/// the player writes, and the input. It hangs from the top of the screen and fits itself into the room that a
/// soft keyboard leaves. A text that could not be sent stays in the input.
class UIChatFullDisplay final : public UIWindow {
 public:
  /// `hidden` runs whenever it has closed.
  explicit UIChatFullDisplay(std::function<void()> hidden);

  /// Opens it; a key that isn't empty becomes the send channel.
  void display(const std::string& channel);

 private:
  void build() override;
  void buildInput();
  void opened() override;
  void closed() override { hidden_(); }
  void place() override;
  void layOut();
  void showLines();
  void showChannels();
  void setSelectChannelTab();
  void showFilterList();
  void focusInput();
  void keepFocus();
  void send();

  const std::function<void()> hidden_;
  DisplayObjectPtr ground_, messageGround_;
  std::shared_ptr<ClipSprite> filter_;
  std::shared_ptr<ScrollBox> messageBox_, tabBox_, filterBox_;
  std::shared_ptr<UIChatMessageListClassic> messageList_;
  std::shared_ptr<LayoutGroup> tabList_, filterList_;
  std::shared_ptr<TextBox> input_;
  Point size_, messageSize_;
  KeyboardRoom keyboardRoom_;
  bool tallKeyboard_ = false;  // once seen, for good
  Scope channelButtons_;
};

}  // namespace quennary
