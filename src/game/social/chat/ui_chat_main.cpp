#include "game/social/chat/ui_chat_main.h"

#include "game/core/events.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/social/chat/full_display.h"
#include "game/social/chat/invite_popup.h"
#include "game/social/chat/room_manager.h"
#include "game/social/chat/top_display.h"
#include "game/windows/roots/interface_rows.h"
#include "game/windows/roots/ui_controller_gpu.h"

namespace quennary {

UIChatMain::UIChatMain()
    : topDisplay_(add(make<UIChatTopDisplay>([this] { activateFullView(); }))),
      fullDisplay_(make<UIChatFullDisplay>([this] { topDisplay_->visible = !disabled_; })) {
  Global::dispatcher->addEventListener(scope_, InterfaceEvent::ELEMENT_ADDED, [this] {
    if (topDisplay_->visible) closeTop();
  });
  Global::dispatcher->addEventListener(scope_, BasePlayerEvent::CLEANUP, [this] { activateTopView(); });
  Global::gamestate->changed.connect(scope_, [this] {
    if (Global::gamestate->isInState(GAMESTATE_STATION)) fullDisplay_->hide();
  });
  RoomManager& rooms = *Global::roomManager;
  rooms.privateChatStarted.connect(scope_, [this](const std::string& channel) { activateFullView(channel); });
  rooms.invited.connect(scope_, [this](const UserPtr& inviter, const RoomPtr& room) {
    if (Global::getPlayer()) ChatInviteAcceptPopup::ask(inviter, room);
  });
}

UIChatMain* UIChatMain::current() { return Global::gpuUI ? Global::gpuUI->existing<UIChatMain>() : nullptr; }

Rect UIChatMain::localBounds() const { return topDisplay_->localBounds(); }

bool UIChatMain::fullViewActive() const { return fullDisplay_->isOpen(); }

void UIChatMain::activateTopView() {
  if (disabled_) return;
  fullDisplay_->hide();
  topDisplay_->visible = true;
}

void UIChatMain::activateFullView(const std::string& channel) {
  if (disabled_ || !Global::gamestate->isInState(GAMESTATE_SPACE)) return;
  topDisplay_->visible = false;
  fullDisplay_->display(channel);
}

void UIChatMain::closeTop() { topDisplay_->close(); }

void UIChatMain::fullCloseTop() { topDisplay_->visible = false; }

void UIChatMain::disable() {
  disabled_ = true;
  fullDisplay_->hide();
  topDisplay_->visible = false;
}

void UIChatMain::enable() {
  if (std::exchange(disabled_, false)) activateTopView();
}

}  // namespace quennary
