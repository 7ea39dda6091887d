#include "display/console.h"
#include "game/core/features.h"
#include "game/core/global.h"
#include "game/social/chat/chat_controller.h"
#include "game/social/chat/invite_popup.h"
#include "game/social/chat/room_manager.h"
#include "game/social/chat/ui_chat_main.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {
namespace {

Value readChatLines() {
  Value lines = Value::list();
  if (!Global::chat) return lines;
  for (const UIChatMessage& line : Global::chat->lastMessages()) lines.push(line.sender + ": " + line.text);
  return lines;
}

/// The keys of the joined channels, the send channel, and the names of the pilots who are online.
Value readChannels() {
  if (!Global::chat) return {};
  std::string joined, online;
  for (const std::string& channel : Global::roomManager->getChannelList())
    if (Global::roomManager->getRoomByChannel(channel))
      joined.append(joined.empty() ? "" : ",").append(channel);
  if (const RoomPtr everybody = Global::roomManager->getRoomByChannel(RoomManager::CHANNEL_GLOBAL))
    for (const UserPtr& user : everybody->users) online.append(user->name).append(",");
  return Value::object({{"joined", joined},
                        {"send", Global::chat->sendChannel()},
                        {"online", online},
                        {"lines", Global::chat->lastMessages().size()}});
}

void addChatCommands(Console& console) {
  console.addQuick("private-chat NICK", [](const Console::Words& words) -> Console::Result {
    const UserPtr user =
        Global::userList && !words.empty() ? Global::userList->getUserByName(words[0]) : nullptr;
    if (!user) return {"nobody of that name is online", false};
    Global::roomManager->createPrivateChannel(user.get());
    return {};
  });
}

}  // namespace

void installChat(Features& features) {
  features.add(ConsoleValue{"chat", readChatLines});
  features.add(ConsoleValue{"channels", readChannels});
  features.add(ConsoleCommands{addChatCommands});
  features.add(Sample{"chat.window", [] { Global::gpuUI->get<UIChatMain>().activateFullView(); }});
  features.add(Sample{"chat.invitation", [] {
                        ChatInviteAcceptPopup::ask(
                            std::make_shared<User>(User{.name = "Tolan"}),
                            std::make_shared<Room>(Room{.name = "private:Mira#Tolan"}));
                      }});
}

}  // namespace quennary
