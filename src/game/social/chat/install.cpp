#include "game/core/features.h"

#include "game/core/global.h"
#include "game/social/chat/chat_controller.h"
#include "game/social/chat/ui_chat.h"

namespace quennary {

void installChat(Features& features) {
  features.add(ConsoleValue{"chat", [] {
                              Value lines = Value::list();
                              if (!Global::chat) return lines;
                              for (const ChatLine& line : Global::chat->lastMessages())
                                lines.push(line.sender + ": " + line.text);
                              return lines;
                            }});
  features.add(Sample{"chat.window", [] { UIChatFullDisplay::toggle(*Global::chat, *Global::roomManager); }});
  // TODO(social/chat): its other rows.
}

}  // namespace quennary
