#include "game/settings/news/announcement.h"

#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/player/base_player.h"
#include "rules/chat.h"

namespace quennary {
namespace {

constexpr char kViewerArt[] = "UI_MODERATOR_MESSAGE", kEditorArt[] = "UI_EDIT_MODERATOR_MESSAGE";

}  // namespace

UIAnnouncement::UIAnnouncement()
    : UIWindow({.name = "announcement", .layer = UILayer::classic, .blackout = 0.6f}) {
  Global::server->addExtensionListener(scope_, "onServerwideMessage", [this](const Value& message) {
    show(message["title"].text(), message["message"].text());
  });
  Global::server->addExtensionListener(scope_, "onDayChangedMessage",
                                       [](const Value&) { Global::basePlayer->clientResetDailyCounters(); });
}

void UIAnnouncement::show(std::string title, std::string text) {
  title_ = std::move(title);
  text_ = std::move(text);
  options.art = kViewerArt;
  open();
}

void UIAnnouncement::showEdit() {
  options.art = kEditorArt;
  open();
}

void UIAnnouncement::build() {
  if (options.art == kEditorArt) return buildEditor();
  setText("title", title_);
  setText("message", text_);
}

void UIAnnouncement::buildEditor() {
  InputField *const title = ui->input("title").get(), *const message = ui->input("message").get();
  const auto update = [=, this] {
    // The server would refuse it, and the text would be lost.
    const bool fits = title->text().size() + message->text().size() <= kLongestAnnouncement;
    setVisible("too_long", !fits);
    ui->button("confirmbtn")->setEnabled(fits);
  };
  for (const auto& [field, promptName] : {std::pair(title, "title_label"), {message, "message_label"}}) {
    DisplayObject* const prompt = ui->part(promptName).get();
    prompt->touchable = false;
    field->setText("");
    field->on(whileOpen_, "changed", [update](Event&) { update(); });
    field->on(whileOpen_, "focusIn", [field, prompt](Event&) {
      prompt->visible = false;
      field->selectAll();
    });
    field->on(whileOpen_, "focusOut", [field, prompt](Event&) { prompt->visible = field->text().empty(); });
  }
  update();
  button("confirmbtn", [=, this] {
    Global::requests->sendAnnouncement(title->text(), message->text());
    hide();
  });
}

}  // namespace quennary
