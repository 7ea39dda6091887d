#include "game/social/chat/message_list.h"

#include <fmt/format.h>

#include <cmath>
#include <ranges>

#include "base/utf8.h"
#include "controls/theme.h"
#include "game/core/global.h"
#include "game/social/chat/chat_controller.h"
#include "game/social/chat/room_manager.h"

namespace quennary {
namespace {

constexpr Rgb kMessageColor = 0xDDDDDD, kOtherChannelColor = 0x66FFFF;
constexpr float kWordGap = 6;

constexpr std::pair<std::string_view, Rgb> kChannelColors[] = {
    {RoomManager::CHANNEL_FACTION, 0xFFFFFF},       {RoomManager::CHANNEL_ALLIANCE, 0xFFCC00},
    {RoomManager::CHANNEL_SECTOR, 0xFFFF00},        {RoomManager::CHANNEL_GROUP, theme::kSuccess},
    {RoomManager::CHANNEL_PRIVATE, theme::kDanger},
};

Rgb channelColor(std::string_view channel) {
  for (const auto& [key, color] : kChannelColors)
    if (channel.substr(0, channel.find(':')) == key) return color;
  return kOtherChannelColor;
}

/// The end is found by halving: a message from outside can be very long.
std::string cutToWidth(const std::string& text, const TextStyle& style, float width) {
  if (measureText(text, style).x <= width) return text;
  const auto beginning = [&](size_t letters) {
    return text.substr(0, characterOffset(text, letters)) + "...";
  };
  size_t fitting = 0, tooMany = countCharacters(text);
  while (fitting + 1 < tooMany) {
    const size_t middle = (fitting + tooMany) / 2;
    if (measureText(beginning(middle), style).x <= width)
      fitting = middle;
    else
      tooMany = middle;
  }
  return beginning(fitting);
}

}  // namespace

UIChatMessageClassic::UIChatMessageClassic(const UIChatMessage& line, float width, float textSize,
                                           bool wrapped) {
  const bool system = line.type == UIChatMessage::TYPE_SYSTEM;
  TextStyle style =
      theme::text(textSize, system || RoomManager::isPrivate(line.channel) ? theme::kDanger : kMessageColor,
                  system ? Align::centre : Align::left);
  style.wrap = wrapped;
  if (system) {
    add(theme::label(wrapped ? line.text : cutToWidth(line.text, style, width), style, width));
    return;
  }
  float indent = 0;
  const auto addHead = [&](const std::string& text, Rgb color) {
    const auto head = add(theme::label(text, theme::text(textSize, color)));
    head->x = indent;
    indent += head->textWidth() + kWordGap;
  };
  // A line that is cut off needs its room for the words; the colour of the name tells its channel.
  if (wrapped) addHead(fmt::format("[{}-{}]", line.time, line.channelName), channelColor(line.channel));
  addHead(line.sender + ":", wrapped ? theme::kAccent : channelColor(line.channel));
  if (!wrapped) {
    add(theme::label(cutToWidth(line.text, style, width - indent), style))->x = indent;
    return;
  }
  const float blank = measureText("n n", style).x - measureText("nn", style).x;
  add(theme::label(std::string(size_t(std::ceil(indent / std::max(1.f, blank))), ' ') + line.text, style,
                   width));
}

UIChatMessageListClassic::UIChatMessageListClassic(float textSize)
    : LayoutGroup(column(0, {}, Align::left, Vertical::bottom)), textSize_(textSize) {
  name = "lines";
}

void UIChatMessageListClassic::update(Point box, size_t most) {
  clear();
  setLimits(box, {});
  for (const UIChatMessage& line :
       Global::chat->lastMessages() | std::views::reverse | std::views::take(most)) {
    auto shown = make<UIChatMessageClassic>(line, box.x, textSize_);
    // Of a message that stands alone, the end would otherwise be seen without who said it.
    if (most == 1 && shown->height() > box.y)
      shown = make<UIChatMessageClassic>(line, box.x, textSize_, false);
    insert(shown, 0);
  }
}

}  // namespace quennary
