#pragma once

#include <functional>

#include "game/windows/popups/popup_base.h"

namespace quennary {

/// Asks whether the player wants to pay for a drop box. It stays open while the solar isn't enough.
class DropboxPopup final : public PopupBase {
 public:
  /// One of the two actions runs after it has closed: `open` for the buy button, `ignore` otherwise.
  explicit DropboxPopup(int price, std::function<void()> open = {}, std::function<void()> ignore = {});

 private:
  void initPopup() override;
  void dismissed() override;
  void buy();

  const int price_;
  const std::function<void()> open_, ignore_;
};

}  // namespace quennary
