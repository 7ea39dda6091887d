#pragma once

#include "controls/text_box.h"
#include "game/social/alliances/alliance.h"
#include "game/social/alliances/station/pieces.h"

namespace quennary {

/// The alliance's board: a line to write in, over the messages and notices, the newest first.
class AllianceMessagesSubUI : public AllianceSubUI {
 public:
  AllianceMessagesSubUI();

  void commitData(const std::vector<AllianceMessage>& messages);

  Signal<const std::string&> sendMessage;

  struct Item {
    AllianceMessage message;
    bool isNew;  ///< when it was listed, so that the mark outlasts the look at the board
  };

 private:
  void send();

  std::shared_ptr<TextBox> input_;
  std::shared_ptr<List<Item>> list_;
};

}  // namespace quennary
