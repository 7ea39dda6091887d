#include "game/social/alliances/station/messages_view.h"

#include "base/words.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/social/alliances/alliance_controller.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

std::string noticeText(const AllianceMessage& message) {
  const std::string rest = message.getMessage().substr(alliance_rules::kNoticePrefix.size());
  const size_t mark = rest.find('?');
  const std::string words = Global::_ln(rest.substr(0, mark));
  return trimmedText(mark == rest.npos ? words : words + " " + rest.substr(mark + 1));
}

/// A message with its author, or a notice in amber without one.
class ListItemRendererMessage final : public ItemRow<AllianceMessagesSubUI::Item> {
 public:
  ListItemRendererMessage(bool isNotice, bool isOdd) : ItemRow(row(12, {12, 9, 14, 9})) {
    setBackground(
        stretchableImage(isOdd ? "station_alliance_message_row_odd" : "station_alliance_message_row_even"));
    if (!isNotice) avatar_ = add(make<AvatarImage>(48));
    const auto words = add(make<LayoutGroup>(column(0)), {.widthPart = 1});
    if (!isNotice) author_ = words->add(fittedLabel("", 600, theme::heading(20, theme::kAccent)));
    text_ = words->add(theme::label("", theme::text(21, isNotice ? theme::kGold : theme::kText), 610));
    badge_ = add(theme::badge(Global::_ln("alliance.new_message.text"),
                              theme::mixed(theme::kSuccess, theme::kGround, 0.5f)));
    time_ = add(fittedLabel("", 150, theme::text(18, theme::kQuiet, Align::right)));
  }

 private:
  void show(const AllianceMessagesSubUI::Item& item) override {
    const AllianceMessage& message = item.message;
    const double age = std::max(Global::server->getServerTime() - double(message.getTime()), 0.0);
    time_->setText(Global::_ln2("alliance.ago.text", Value::object({{"TIME", Utils::timeToCountDown(age)}})));
    badge_->visible = item.isNew;
    text_->setText(author_ ? trimmedText(message.getMessage()) : noticeText(message));
    if (!author_) return;
    const AlliancePtr& alliance = AllianceController::get().getCurrent();
    const AllianceMember* const author = alliance ? alliance->getMember(message.getSenderId()) : nullptr;
    author_->setText(author ? author->getName() + ":" : Global::_ln("alliance.former_member.text"));
    avatar_->setData(author);
  }

  std::shared_ptr<AvatarImage> avatar_;
  std::shared_ptr<TextField> author_, text_, time_;
  DisplayObjectPtr badge_;
};

}  // namespace

AllianceMessagesSubUI::AllianceMessagesSubUI() {
  addTitles("messages");
  const auto line = add(make<LayoutGroup>(row(10)));
  input_ = line->add(theme::textBox(
      {.most = alliance_rules::kLongestMessage, .prompt = Global::_ln("alliance.enter_message.text")}));
  input_->name = "message";
  input_->setSize(kAllianceWidth - 190, 56);
  input_->on(scope_, "entered", [this](Event&) { send(); });
  line->add(stationButton("send", "alliance.send_button.name", theme::Role::main, 180, 56))
      ->onTriggered(scope_, [this] { send(); });

  list_ = addList<Item>("board", [] { return make<ListItemRendererMessage>(false, false); });
  list_->addRows("odd", [] { return make<ListItemRendererMessage>(false, true); });
  list_->addRows("admin", [] { return make<ListItemRendererMessage>(true, false); });
  list_->chooseRows([](const Item& item, size_t index) {
    return Name(item.message.isNotice() ? "admin" : index % 2 ? "odd" : "regular");
  });
}

void AllianceMessagesSubUI::commitData(const std::vector<AllianceMessage>& messages) {
  std::vector<Item> items;
  for (const AllianceMessage& message : messages) items.push_back({message, message.isNew()});
  list_->items()->set(std::move(items));
}

void AllianceMessagesSubUI::send() {
  const std::string text = input_->text();
  if (text.empty()) return;
  input_->setText("");
  sendMessage(text);
}

}  // namespace quennary
