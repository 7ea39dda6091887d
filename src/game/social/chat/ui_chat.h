#pragma once

#include <memory>

#include "base/scope.h"
#include "controls/layout_group.h"
#include "game/assets/models/clip_sprite.h"

namespace quennary {

class ChatController;
class RoomManager;
class ScrollBox;
class TabBar;
class TextBox;
struct ChatLine;

/// The last lines of the chat, in a strip that hangs from the top edge and can be pulled further down. A
/// press opens all of it.
class UIChatTopDisplay final : public Container {
 public:
  UIChatTopDisplay(ChatController& chat, RoomManager& rooms);
  /// What hangs into the screen; the rest lies above.
  Rect localBounds() const override;

 private:
  void pull(int step);
  void update();

  ChatController& chat_;
  const std::shared_ptr<ClipSprite> art_;
  std::shared_ptr<Container> lines_;
  int step_ = 0;
  Scope scope_;
};

/// All of the chat: the channels, what was said, and the line to write in.
class UIChatFullDisplay final : public LayoutGroup {
 public:
  UIChatFullDisplay(ChatController& chat, RoomManager& rooms);
  /// Opens it, or closes it when it is open.
  static void toggle(ChatController& chat, RoomManager& rooms);

 private:
  void showLines();
  void showChannels();
  void send();

  ChatController& chat_;
  RoomManager& rooms_;
  std::vector<std::string> channels_;
  std::shared_ptr<LayoutGroup> switches_, lines_;
  std::shared_ptr<TabBar> tabs_;
  std::shared_ptr<ScrollBox> box_;
  std::shared_ptr<TextBox> input_;
  Scope switching_, scope_;
};

/// One line: when, where, who, and what, wrapped in a width or cut to it.
DisplayObjectPtr chatLine(const ChatLine& line, float width, bool wrapped = true);

}  // namespace quennary
