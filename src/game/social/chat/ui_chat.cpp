#include "game/social/chat/ui_chat.h"

#include <algorithm>
#include <cmath>

#include "base/utf8.h"
#include "controls/scroll_box.h"
#include "controls/tab_bar.h"
#include "controls/text_box.h"
#include "controls/theme.h"
#include "controls/toggle_switch.h"
#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/core/global.h"
#include "game/social/chat/chat_controller.h"
#include "game/social/chat/room_manager.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/windows/toolkit/click_and_touch.h"
#include "game/windows/ui_window.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kTicker = 360, kTickerText = 310, kLine = 24;
constexpr float kTouchHeight = 92;    // the least that a finger can hit
constexpr int kSteps[] = {1, 3, 10};  // lines
constexpr float kWidth = 620, kHeight = 330, kSide = 210;
constexpr float kLowest = -8;  // of the ticker's lines, from its edge
constexpr size_t kLongest = 400;

Rgb colorOf(const ChatLine& line) {
  if (line.privately || line.notice) return theme::kDanger;
  return line.channel == RoomManager::CHANNEL_ALLIANCE ? theme::kGold
         : line.channel == RoomManager::CHANNEL_SECTOR ? theme::kSuccess
                                                       : theme::kAccent;
}

}  // namespace

DisplayObjectPtr chatLine(const ChatLine& line, float width, bool wrapped) {
  const TextStyle style = theme::text(17);
  const auto all = make<Container>();
  const std::string where = line.channel.empty() ? "" : " " + RoomManager::getChannelName(line.channel);
  const auto head =
      all->add(theme::label(line.time + where + "  " + line.sender, theme::text(17, colorOf(line))));
  // The text goes on behind the name, and uses the whole width from its second line on.
  const float from = head->textWidth() + 8, blank = measureText("n n", style).x - measureText("nn", style).x;
  const std::string indent(size_t(std::ceil(from / std::max(1.f, blank))), ' ');
  if (!wrapped) {
    TextStyle single = style;
    single.wrap = false;
    const float room = std::max(0.f, width - from), whole = measureText(line.text, single).x;
    const size_t fits = size_t(float(countCharacters(line.text)) * room / std::max(1.f, whole));
    all->add(theme::label(
                 whole <= room ? line.text : line.text.substr(0, characterOffset(line.text, fits)) + "...",
                 single))
        ->x = from;
    return all;
  }
  all->add(theme::label(indent + line.text, style, width));
  return all;
}

UIChatTopDisplay::UIChatTopDisplay(ChatController& chat, RoomManager& rooms)
    : chat_(chat), art_(add(Global::models->getClip("UI_CHAT_TOP"))), lines_(art_->add(make<Container>())) {
  name = "chat";
  lines_->touchable = false;
  art_->part("infooverlay")->touchable = false;
  const auto open = art_->button("button/open_button"), close = art_->button("button/close_button");
  for (const auto& arrow : {open, close}) widenForFingers(*arrow, {0.85f, 0.88f});  // within the ticker
  ClickAndTouchGpu::add(scope_, *open, ON_PRESSED, [this](TouchEvent&) { pull(step_ + 1); });
  ClickAndTouchGpu::add(scope_, *close, ON_PRESSED, [this](TouchEvent&) { pull(0); });
  ClickAndTouchGpu::add(scope_, *this, ON_PRESSED,
                        [&, open = open.get(), close = close.get()](TouchEvent& event) {
                          if (!event.target->isInside(*open) && !event.target->isInside(*close))
                            UIChatFullDisplay::toggle(chat, rooms);
                        });
  chat.changed.connect(scope_, [this] { update(); });
  pull(0);
}

Rect UIChatTopDisplay::localBounds() const { return {0, 0, kTicker, art_->y}; }

void UIChatTopDisplay::pull(int step) {
  step_ = std::min(step, int(std::size(kSteps)) - 1);
  art_->y = std::max(kLine * float(kSteps[step_]) + 18, Device::current().touch ? kTouchHeight : 0);
  const bool most = step_ + 1 == int(std::size(kSteps));
  art_->part("button/open_button")->visible = !most;
  art_->part("button/close_button")->visible = most;
  update();
}

void UIChatTopDisplay::update() {
  lines_->clear();
  const auto& all = chat_.lastMessages();
  art_->part("infooverlay")->visible = all.empty();
  float y = kLowest;
  for (auto line = all.rbegin(); line != all.rend(); ++line) {
    const DisplayObjectPtr shown = lines_->add(chatLine(*line, kTickerText, step_ > 0));
    const float height = shown->boundsIn(lines_.get()).height;
    if (y < kLowest && height - y > art_->y) return shown->removeFromParent();
    shown->moveTo(12, y -= height);
  }
}

namespace {

/// Holds the full chat at the top of the screen, beside the game.
class ChatWindow final : public UIWindow {
 public:
  explicit ChatWindow(const std::shared_ptr<Control>& view)
      : UIWindow({.modal = false, .align = ALIGN_TOP_CENTER, .offset = {0, 12}}) {
    setContent(view);
  }
  bool pressed(const KeyInput& key) override {
    if (key.key != Key::escape || !key.down) return false;
    close();
    return true;
  }
};

bool closeChatWindow() {
  for (const auto& window : UIWindow::openWindows()) {
    if (!dynamic_cast<ChatWindow*>(window.get())) continue;
    window->close();
    return true;
  }
  return false;
}

}  // namespace

void UIChatFullDisplay::toggle(ChatController& chat, RoomManager& rooms) {
  if (closeChatWindow()) return;
  const auto view = make<UIChatFullDisplay>(chat, rooms);
  make<ChatWindow>(view)->open();
  Global::engine->stage->setFocus(view->input_->field().shared_from_this());
}

UIChatFullDisplay::UIChatFullDisplay(ChatController& chat, RoomManager& rooms)
    : LayoutGroup(column()), chat_(chat), rooms_(rooms) {
  name = "fullchat";
  const auto parts = theme::window(Global::_ln("chat.chat.text"), row(16), accentColor());
  add(parts.window);
  parts.close->name = "closer";
  parts.close->onTriggered(scope_, [] { closeChatWindow(); });

  const auto talk = parts.content->add(make<LayoutGroup>(column(10)));
  tabs_ = talk->add(theme::tabs({}));
  tabs_->name = "channels";
  tabs_->onChanged(scope_, [this] {
    if (tabs_->selected() < channels_.size()) chat_.setSendChannel(channels_[tabs_->selected()]);
  });
  const auto write = make<LayoutGroup>(row(10, {}, Vertical::middle));
  input_ =
      write->add(theme::textBox({.most = kLongest, .prompt = Global::_ln("chat.write_message_input.text")}));
  input_->name = "input";
  input_->setSize(kWidth - 130, 0);
  input_->on(scope_, "entered", [this](Event&) { send(); });
  const auto sends = write->add(theme::button(Global::_ln("chat.send_button.text"), theme::Role::main));
  sends->name = "send";
  sends->setSize(120, 0);
  sends->onTriggered(scope_, [this] { send(); });
  // Above what was said, where no keyboard on the screen covers it.
  talk->add(write);
  box_ = talk->add(make<ScrollBox>());
  box_->setSize(kWidth, kHeight);
  lines_ = make<LayoutGroup>(column(4, {4, 4, 10, 4}));
  box_->setContent(lines_);

  switches_ = parts.content->add(make<LayoutGroup>(column(12)));
  switches_->setSize(kSide, 0);
  rooms.changed.connect(scope_, [this] { showChannels(); });
  chat.changed.connect(scope_, [this] { showLines(); });
  showChannels();
  showLines();
}

void UIChatFullDisplay::send() {
  if (chat_.sendMessage(input_->text())) input_->setText("");
}

void UIChatFullDisplay::showLines() {
  lines_->clear();
  const auto& all = chat_.lastMessages();
  for (auto line = all.rbegin(); line != all.rend(); ++line) lines_->add(chatLine(*line, kWidth - 20));
}

void UIChatFullDisplay::showChannels() {
  const std::vector<std::string> all = rooms_.getChannelList();
  channels_.clear();
  std::vector<std::string> names;
  for (const std::string& channel : all)
    if (!rooms_.isMuted(channel)) {
      channels_.push_back(channel);
      names.push_back(RoomManager::getChannelName(channel));
    }
  const auto current = std::find(channels_.begin(), channels_.end(), chat_.sendChannel());
  const auto selected = size_t(current - channels_.begin());
  tabs_->setTabs(names);
  if (selected < names.size()) tabs_->select(selected);

  switching_.reset();
  switches_->clear();
  const RoomPtr everybody = rooms_.getRoomByChannel(RoomManager::CHANNEL_GLOBAL);
  const std::string online = everybody ? std::to_string(std::max<size_t>(everybody->users.size(), 1)) : "";
  switches_->add(
      theme::label(Global::_ln("chat.pilots_online.text") + " " + online, theme::text(18, theme::kQuiet)));
  for (const std::string& channel : all) {
    const auto line = switches_->add(make<LayoutGroup>(row(10, {}, Vertical::middle)));
    line->add(theme::label(RoomManager::getChannelName(channel), theme::text(18), kSide - 90));
    const auto heard = line->add(theme::toggleSwitch());
    heard->name = Name(channel);
    heard->setOn(!rooms_.isMuted(channel));
    heard->onChanged(switching_, [this, channel, heard = heard.get()] {
      heard->on() ? rooms_.activateChannel(channel) : rooms_.muteChannel(channel);
    });
  }
}

}  // namespace quennary
