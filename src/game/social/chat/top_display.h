#pragma once

#include <functional>

#include "game/windows/ui_element.h"

namespace quennary {

class UIChatMessageListClassic;

/// The ticker: the last lines of the chat in a strip that hangs from the top edge. Its arrow pulls it down to
/// three and to ten lines, and a press anywhere else opens the full view.
class UIChatTopDisplay final : public UIElementGpu {
 public:
  explicit UIChatTopDisplay(std::function<void()> pressed);

  /// Back to one line.
  void close() { setPosition(1); }
  void setPosition(int step);
  /// The strip that hangs into the screen.
  Rect localBounds() const override;

 private:
  void update();

  const std::shared_ptr<UIChatMessageListClassic> list_;
  int step_ = 1;
  Scope sliding_;
};

}  // namespace quennary
