#pragma once

#include "controls/layout_group.h"

namespace quennary {

struct UIChatMessage;

/// One line of the chat: time and channel in the channel's colour, the sender, and the text, which goes on
/// behind the name and uses the whole width from its second line on. What players write is never markup.
class UIChatMessageClassic final : public Container {
 public:
  static constexpr float lineHeight = 24;
  /// Without `wrapped` it is cut off at the end of its first line.
  UIChatMessageClassic(const UIChatMessage& line, float width, float textSize, bool wrapped = true);
};

/// The newest lines of the history, the last one at the bottom.
class UIChatMessageListClassic final : public LayoutGroup {
 public:
  static constexpr size_t MAX_MESSAGES = 25;
  explicit UIChatMessageListClassic(float textSize);

  /// Draws the newest messages anew, for a box that is at least so large. One that is shown alone is cut off
  /// if it doesn't fit.
  void update(Point box, size_t most = MAX_MESSAGES);

 private:
  const float textSize_;
};

}  // namespace quennary
