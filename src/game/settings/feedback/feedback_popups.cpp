/*
 * Leads the player through the feedback pop-ups. The first offers three faces: the sad one opens a
 * message form, which leads on to the support pop-up, the happy one opens the request for a
 * rating, and the normal one ends there. Each path has a place that records the current version as
 * rated, on the server and in the player. The shared base class derives texts, names and pictures
 * from the name of the step, and its helpers build the guide and the main button.
 */
#include "game/settings/feedback/feedback_popups.h"

#include <fmt/format.h>

#include "controls/theme.h"
#include "display/engine.h"
#include "game/account/account_authentication.h"
#include "game/assets/pictures/pictures.h"
#include "game/connection/requests.h"
#include "game/core/game_startup.h"
#include "game/core/global.h"
#include "game/core/version.h"
#include "game/player/base_player.h"
#include "game/windows/popups/popup_manager.h"
#include "game/windows/toolkit/art.h"
#include "game/windows/toolkit/ui_utils.h"
#include "platform/device.h"

namespace quennary {
namespace {

constexpr float kFeedbackWidth = 600;
constexpr Point kGuidePanel{380, 260};

// The server stores the version, and the player object is set too, so that the running game knows
// it without waiting for an answer.
void recordRatedVersion() {
  Global::requests->setLastRatedVersion(Version::GAME_VERSION);
  Global::basePlayer->setLastRatedVersion(Version::GAME_VERSION);
}

// Faction 1 has its own guide; every other id gets the second one.
const char* ownGuide() { return Global::basePlayer->getFactionId() == 1 ? "girl_r" : "girl_g"; }

void openStorePage() {
  const Device::Kind kind = Device::current().kind;
  if (!Device::current().touch) return;
  // Touch devices that aren't Android take the iOS address.
  const std::string address =
      Global::version->address(kind == Device::Kind::android ? "storeurl_android_kv" : "storeurl_ios");
  // The flag below is set only once the store has really been opened. Otherwise the game could
  // wait for a return that doesn't come.
  if (address.empty() || !openAddress(address)) return;
  // The game waits for a player who is in the store, and may pause again after that.
  Global::gamestate->inExternalDialog = true;
  // The handler holds the scope it is connected to, so the connection outlives this function. The
  // first resume or focus clears the flag, and reset() then ends the connection, so later window
  // changes don't touch it.
  const auto away = std::make_shared<Scope>();
  Global::engine->changed.connect(*away, [away](WindowChange::What what) {
    if (what != WindowChange::What::resumed && what != WindowChange::What::focused) return;
    Global::gamestate->inExternalDialog = false;
    away->reset();
  });
}

std::shared_ptr<TextField> feedbackLine(std::string_view key, float width, Rgb color = theme::kText,
                                        float size = 22) {
  return theme::label(Global::_ln(key), theme::text(size, color, Align::centre), width);
}

// The order here is the order on the screen. Each name is also the tile's name and a part of its
// picture's name: "sad" needs feedbackstartpopup_sad_smile.
constexpr struct {
  const char* name;
  void (*chosen)();
} kFaces[] = {
    {"sad", [] { PopupManager::open<FeedbackMessagePopup>(); }},
    {"normal", recordRatedVersion},
    {"happy", [] { PopupManager::open<FeedbackRatePopup>(); }},
};

}  // namespace

// The step "rate" gives the header "feedback.rate.header", the name "feedback-rate" and the assets
// "feedbackratepopup". A new step needs texts and pictures by this pattern.
FeedbackPopup::FeedbackPopup(std::string_view step) : PopupBase(fmt::format("feedback.{}.header", step)) {
  options.name = fmt::format("feedback-{}", step);
  loadPopupAssets(fmt::format("feedback{}popup", step));
  content->add(feedbackLine(fmt::format("feedback.{}.headerdesc", step), kFeedbackWidth, theme::kText, 24));
}

// Puts a square figure of 260 beside a panel of 380 by 260 and returns the panel, which the caller
// fills. `top` is the space inside the panel above its contents.
std::shared_ptr<LayoutGroup> FeedbackPopup::addGuide(std::string_view guide, std::string_view background,
                                                     float top) {
  const auto both = content->add(make<LayoutGroup>(row(14)));
  const auto figure = both->add(make<LoaderImage>("people", guide));
  figure->setFit(ImageLoader::Fit::inside);
  figure->setSize(kGuidePanel.y, kGuidePanel.y);
  const auto panel =
      both->add(make<LayoutGroup>(column(10, {20, top, 20, 10}, Align::centre, Vertical::middle)));
  panel->setSize(kGuidePanel.x, kGuidePanel.y);
  panel->setBackground(widgetImage(background));
  return panel;
}

void FeedbackPopup::addMainButton(LayoutGroup& parent, const char* buttonName, std::string_view key,
                                  std::function<void()> press) {
  const auto made = parent.add(theme::button(Global::_ln(key), theme::Role::main, accentColor()));
  made->name = buttonName;
  made->setSize(260, 56);
  made->onTriggered(scope_, std::move(press));
}

FeedbackStartPopup::FeedbackStartPopup() : FeedbackPopup("start") { options.closable = false; }

void FeedbackStartPopup::initPopup() {
  const auto faces = content->add(make<LayoutGroup>(row(24, {0, 8, 0, 8})));
  for (const auto& face : kFaces) {
    const auto tile =
        faces->add(UIUtils::buttonFactory("feedbackstartpopup_btn", "feedbackstartpopup_btn_hover"));
    tile->name = face.name;
    tile->setIcon(widgetImage(fmt::format("feedbackstartpopup_{}_smile", face.name)));
    // kFaces exists for the whole run of the program, so the handler may keep a reference to its
    // entry. This pop-up hides before the choice runs, because the choice may open the next one.
    tile->onTriggered(scope_, [this, &face] {
      hide();
      face.chosen();
    });
  }
  content->add(feedbackLine("feedback.start.info", kFeedbackWidth, theme::kQuiet));
}

void FeedbackRatePopup::initPopup() {
  const auto panel = addGuide(ownGuide(), "feedbackratepopup_star_bg", 64);
  // The panel has 20 of space on either side, so its texts get 380 - 40 = 340.
  panel->add(feedbackLine("feedback.rate.info", kGuidePanel.x - 40));
  // The button doesn't record the version itself; dismissed() does that for this pop-up.
  addMainButton(*panel, "rate", "feedback.rate.btn_label", [this] {
    close();
    openStorePage();
  });
  panel->add(feedbackLine("feedback.rate.thanks", kGuidePanel.x - 40, theme::kGold));
}

void FeedbackRatePopup::dismissed() { recordRatedVersion(); }

FeedbackMessagePopup::FeedbackMessagePopup() : FeedbackPopup("message") {
  options.closable = false;
  // The base constructor has already asked for the assets of the step, so the list can be emptied
  // only here.
  options.files.clear();  // it is made of plain controls
}

void FeedbackMessagePopup::initPopup() {
  const auto choices = content->add(make<LayoutGroup>(row(48)));
  // The order counts: "tech" becomes 0 and "game" becomes 1, and the send button below tests for
  // 1.
  for (const char* kind : {"tech", "game"}) {
    const auto choice = choices->add(
        theme::radioButton(Global::_ln(fmt::format("feedback.message.option_{}", kind)), accentColor()));
    choice->name = kind;
    kinds_.add(choice);
  }
  const auto input = content->add(theme::textBox(
      {.lines = true, .enterEnds = false, .prompt = Global::_ln("feedback.message.optional_input")}));
  input->name = "input";
  input->setSize(kFeedbackWidth, 180);
  // The box and the button are both inside content, so a bare pointer to the box will do. The text
  // is read before hide(), while the box is sure to exist.
  addMainButton(*content, "send", "feedback.send", [this, input = input.get()] {
    Global::account->site.saveFeedback(
        {.game = kinds_.selected() == 1, .player = Global::basePlayer->getName(), .text = input->text()});
    // Recorded on sending, so the version counts as rated even if the game ends while the support
    // pop-up is open. That pop-up's dismissed() sets the same value again.
    recordRatedVersion();
    hide();
    PopupManager::open<FeedbackSupportPopup>();
  });
}

void FeedbackSupportPopup::initPopup() {
  const auto panel = addGuide(ownGuide(), "feedbacksupportpopup_message_bg", 10);
  panel->add(theme::label(Global::_ln("feedback.support.title"), theme::heading(26)));
  panel->add(feedbackLine("feedback.support.titledesc", kGuidePanel.x - 40, theme::kQuiet));
  panel->add(feedbackLine("feedback.support.addr", kGuidePanel.x - 40, theme::kAccent, 24));
  addMainButton(*panel, "done", "feedback.close", [this] { close(); });
}

void FeedbackSupportPopup::dismissed() { recordRatedVersion(); }

}  // namespace quennary
