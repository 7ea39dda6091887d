/*
 * Judges the text of a form field and shows the one bubble that explains what is wrong. Events of
 * the field lead to check, which asks problem for the first bubble that applies, displays it,
 * hides the others and sets the frame. Rules are tested on the spot, while refusals by the service
 * enter through refuse and are kept by text. The last result stays in wrong_, which decides
 * whether each further change is checked at once.
 */
#include "game/account/inside/input_rules.h"

#include <algorithm>
#include <cmath>

#include "base/words.h"
#include "display/engine.h"
#include "game/account/account_event.h"
#include "game/assets/sound/sound_manager.h"
#include "game/core/global.h"
#include "game/windows/android_text_input.h"
#include "game/windows/toolkit/tweens.h"
#include "platform/device.h"
#include "rules/accounts.h"

namespace quennary {
// Bubbles.

namespace {

constexpr double kShow = 0.5, kHide = 1;
constexpr float kRoom = 40;
constexpr float kMost = 400;  // a longer text shrinks, so that the bubble stays on a small screen

}  // namespace

InputErrorField::InputErrorField(std::shared_ptr<ClipSprite> bubble, InputErrorField::Rule rule,
                                 std::string errorCode)
    : rule(rule), errorCode(std::move(errorCode)), bubble_(std::move(bubble)) {
  bubble_->visible = false;
  // Whoever wants to see what lies under it touches it away.
  bubble_->onTouch(scope_, [this](TouchEvent& event) {
    if (event.tapped()) hide();
  });
  // The headline's place has to be noted before fit(), which moves it when there is no second
  // line.
  headerPlace_ = bubble_->text("header")->y;
  fit();
}

void InputErrorField::setText(std::string_view header, std::string_view info) {
  bubble_->text("header")->setText(header);
  bubble_->text("info")->setText(info);
  fit();
}

// Measures both lines unwrapped and unshrunk, then sizes texts and ground by the widest. With a
// headline of 150 and a line of 260, the texts get 151 and 261 and the ground 300. A line of 500
// is held to 400 on a ground of 440.
void InputErrorField::fit() {
  const auto ground = bubble_->image("bg");
  float widest = 0;
  for (const char* line : {"header", "info"}) {
    const auto text = bubble_->text(line);
    TextStyle style = text->style();
    style.shrink = false;
    style.wrap = false;
    widest = std::max(widest, measureText(text->text(), style).x);
    text->setWidth(std::min(widest + 1, kMost));
  }
  ground->setWidth(std::trunc(std::min(widest, kMost) + kRoom));
  // A headline alone stands in the middle.
  const auto header = bubble_->text("header");
  const bool alone = bubble_->text("info")->text().empty();
  header->y = alone ? ground->y + (ground->height() - header->height()) / 2 : headerPlace_;
}

void InputErrorField::display() {
  // Checks may ask for the same bubble at every change of the text; only the first call starts the
  // fade.
  if (std::exchange(shown_, true)) return;
  // It may still be on its way out.
  if (!std::exchange(bubble_->visible, true)) bubble_->alpha = 0;
  motion_.reset();
  Tweens::to(motion_, bubble_, {{"alpha", 1}}, kShow);
}

void InputErrorField::hide() {
  if (!std::exchange(shown_, false)) return;
  motion_.reset();
  // The bubble becomes invisible only at the end of the fade. If display() comes first, its reset
  // drops this tween, so that the end can't hide a bubble that is wanted again.
  Tweens::to(motion_, bubble_, {{"alpha", 0}}, kHide, nullptr, 0, [this] { bubble_->visible = false; });
}

// Fields.

namespace {

struct Known {
  const char* name;
  InputErrorField::Rule rule;
  const char* errorCode;
};

// The order given here is kept and decides which bubble wins when several apply.
RegisterInputValidator::Bubbles bubbles(const ClipSprite& clip, std::initializer_list<Known> all) {
  RegisterInputValidator::Bubbles made;
  for (const auto& [name, rule, code] : all)
    made.push_back(std::make_shared<InputErrorField>(clip.clip(name), rule, code));
  return made;
}

}  // namespace

// A bubble with a rule is found by testing the text, one with a code through refuse(), and
// error_nick_chars by either. error_nick_double has no rule, since only the service can tell that
// a name is taken.
RegisterInputValidator::Bubbles RegisterInputValidator::nickBubbles(const ClipSprite& clip) {
  return bubbles(clip, {{"error_nick", account_rules::hasNickLength, ""},
                        {"error_nick_chars", account_rules::hasNickCharacters, refusal::kNickRefused},
                        {"error_nick_guest", account_rules::isOwnNick, ""},
                        {"error_nick_double", nullptr, refusal::kNickTaken}});
}
RegisterInputValidator::Bubbles RegisterInputValidator::emailBubbles(const ClipSprite& clip) {
  // Spaces around an address don't count against it here, but text() still returns them. The
  // lambda captures nothing, which lets it serve as a plain function pointer.
  const auto isEmail = [](std::string_view text) { return account_rules::isEmail(trimmedText(text)); };
  return bubbles(clip, {{"error_mail", isEmail, refusal::kEmailRefused},
                        {"error_mail_double", nullptr, refusal::kEmailTaken}});
}
RegisterInputValidator::Bubbles RegisterInputValidator::passwordBubbles(const ClipSprite& clip) {
  return bubbles(clip, {{"error_pass", account_rules::isPassword, ""}});
}

constexpr std::tuple<std::string_view, const char*, bool> kAndroidHeadings[] = {
    {"input_nick", "enteryourname_android.name", false},
    {"input_mail", "account.register.entermail", false},
    {"input_pass", "account.register.enterpassword", true},
    {"input_pass2", "account.register.enterpassword", true},
};

RegisterInputValidator::RegisterInputValidator(const ClipSprite& clip, const Parts& parts, Bubbles bubbles)
    : input(clip.input(parts.input)),
      label_(clip.text(parts.label)),
      box_(clip.get<StateClip>(parts.box)),
      bubbles_(std::move(bubbles)) {
  label_->touchable = false;
  for (const auto& [field, heading, password] : kAndroidHeadings)
    if (parts.copied && field == parts.input) AndroidTextInput::attach(*input, heading, password);
  // The frame belongs to the field: for fingers that is as large as it looks.
  box_->onTouch(scope_, [this](TouchEvent& event) {
    if (event.tapped() && input->enabled()) input->stage()->setFocus(input);
  });
  // Where the text is also written above Android's soft keyboard, it isn't selected on entering.
  const bool selects = !parts.copied || Device::current().kind != Device::Kind::android;
  input->on(scope_, "focusIn", [this, sound = parts.sound, selects](Event&) {
    focused_ = true;
    showFrame();
    Global::sounds->play(sound, 0.5);
    // Whoever comes back to a field mostly wants to write it anew.
    select_.reset();
    if (selects) Global::engine->clock.after(select_, 100ms, [this] { input->selectAll(); });
  });
  input->on(scope_, "focusOut", [this](Event&) {
    focused_ = false;
    select_.reset();
    // A field left empty isn't judged, so passing through a form raises no complaints. complete()
    // does judge it.
    if (!text().empty()) check();
    showFrame();
  });
  input->on(scope_, "changed", [this](Event&) {
    // Someone already writing must not have the text selected by the pending timer, or the next
    // key would replace it.
    select_.reset();
    if (wrong_) check();
    showFrame();
  });
  showFrame();
}

void RegisterInputValidator::setText(std::string_view text) {
  input->setText(text);
  showFrame();
}

void RegisterInputValidator::showFrame() {
  label_->visible = text().empty();
  // An error shows even while the field has the focus.
  box_->show(wrong_ ? "error" : focused_ ? "selected" : "default");
}

/// The first bubble that applies, in their order; the service's own refusals come last.
const InputErrorField* RegisterInputValidator::problem() const {
  const std::string now = text();
  for (const auto& bubble : bubbles_)
    if (bubble->rule && !bubble->rule(now)) return bubble.get();
  // Refusals hold for exactly this text. If "abc" was refused, "abcd" is free of it, and going
  // back to "abc" brings the bubble up again without asking the service.
  const auto refused = refused_.find(now);
  if (refused != refused_.end())
    for (const auto& bubble : bubbles_)
      if (bubble->errorCode == refused->second) return bubble.get();
  return nullptr;
}

bool RegisterInputValidator::check() {
  const InputErrorField* const found = problem();
  wrong_ = found != nullptr;
  for (const auto& bubble : bubbles_)
    if (bubble.get() == found)
      bubble->display();
    else
      bubble->hide();
  showFrame();
  return !wrong_;
}

bool RegisterInputValidator::complete() {
  if (!check()) rewrite();
  return !wrong_;
}

// This marks the field as wrong even if no bubble applies. The frame then shows the error until
// the next change, when check() judges the text afresh.
void RegisterInputValidator::rewrite() {
  wrong_ = true;
  showFrame();
  Global::engine->stage->setFocus(input);
  input->selectAll();
}

bool RegisterInputValidator::refuse(const std::string& errorCode) {
  for (const auto& bubble : bubbles_)
    if (!errorCode.empty() && bubble->errorCode == errorCode) {
      // The code is stored under the text now in the field, and before check(), which finds the
      // bubble through it. A broken rule still takes precedence over the refusal.
      refused_[text()] = errorCode;
      check();
      return true;
    }
  return false;
}

}  // namespace quennary
