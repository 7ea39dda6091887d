#include "game/social/alliances/station/form_view.h"

#include <span>

#include "base/utf8.h"
#include "base/words.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/frame/widgets/station_art.h"
#include "game/windows/pay/price.h"

namespace quennary {
namespace {

constexpr int kInvitationTypes[] = {Alliance::OPEN, Alliance::INVITATION_ONLY};
constexpr float kFieldWidth = 500;

}  // namespace

ValueStepper::ValueStepper(Kind kind) : LayoutGroup(row(8, {}, Vertical::middle)), kind_(kind) {
  const auto addArrow = [this](const char* id, Icon icon, int way) {
    const auto arrow = add(theme::button(icon));
    arrow->name = id;
    arrow->onTriggered(scope_, [this, way] { step(way); });
  };
  addArrow("previous", Icon::left, -1);
  const auto box = add(make<LayoutGroup>());
  box->setSize(kFieldWidth - 120, 52);
  box->setBackground(theme::inset());
  const Rgb color = kind == ALLIANCE_TYPE ? theme::kText : theme::kGold;
  label_ = box->add(fittedLabel("", 300, theme::heading(23, color, Align::centre)), {.across = 0, .down = 0});
  addArrow("next", Icon::right, 1);
  setRawValue(kind == ALLIANCE_TYPE ? Alliance::OPEN : 0);
}

void ValueStepper::setRawValue(int value) {
  value_ = value;
  label_->setText(kind_ == ALLIANCE_TYPE ? Global::_ln(fmt::format("alliance.type_{}.text", value))
                                         : std::to_string(value));
}

void ValueStepper::step(int way) {
  std::span<const int> values = alliance_rules::kMinimumLevels;
  if (kind_ == ALLIANCE_TYPE) values = kInvitationTypes;
  const int count = int(values.size());
  const int place = int(std::ranges::find(values, value_) - values.begin());
  if (place == count)
    setRawValue(way > 0 ? values.front() : values.back());
  else
    setRawValue(values[size_t((place + way + count) % count)]);
}

AllianceCreateSubUI::AllianceCreateSubUI(bool isEditing) {
  addTitles(isEditing ? "edit" : "create");
  const auto card = add(make<LayoutGroup>(), {.widthPart = 1});
  card->setSize(kAllianceWidth, 440);
  card->setBackground(stretchableImage("station_alliance_alliance_header_back"));
  emblem_ = card->add(make<AllianceEmblem>(180), {.left = 28, .top = 60});
  emblem_->set("");

  const auto fields = card->add(make<LayoutGroup>(column(20)), {.top = 18, .right = 24});
  const auto addField = [&](Name id, const char* key, auto field) {
    const auto line = fields->add(make<LayoutGroup>(row(14, {}, Vertical::middle)));
    line->add(fittedLabel(Global::_ln(key), 170, theme::text(21, theme::kQuiet, Align::right)));
    field->name = id;
    return line->add(field);
  };
  name_ = addField("name", "alliance.name.text",
                   theme::textBox({.most = alliance_rules::kLongestName,
                                   .prompt = Global::_ln("alliance.enter_name.text")}));
  name_->setSize(kFieldWidth, 52);
  name_->setEnabled(!isEditing);
  name_->onChanged(scope_, [this] {
    emblem_->set(trimmedText(name_->text()));
    problem_->setText("");
  });
  description_ = addField("description", "alliance.desc_input.text",
                          theme::textBox({.lines = true,
                                          .most = alliance_rules::kLongestDescription,
                                          .prompt = Global::_ln("alliance.enter_desc.text")}));
  description_->setSize(kFieldWidth, 96);
  type_ = addField("type", "alliance.type_input.text", make<ValueStepper>(ValueStepper::ALLIANCE_TYPE));
  minimum_ =
      addField("level", "alliance.dpneed_input.text", make<ValueStepper>(ValueStepper::ALLIANCE_DP_LEVEL));
  problem_ = card->add(fittedLabel("", 540, theme::text(21, theme::kWarning, Align::right)),
                       {.left = 40, .bottom = 42});
  saved_ = card->add(
      fittedLabel(Global::_ln("alliance.saved.text"), 300, theme::heading(23, theme::kSuccess, Align::right)),
      {.right = 344, .bottom = 40});
  saved_->visible = false;
  addButtons(*card, isEditing);
}

void AllianceCreateSubUI::addButtons(LayoutGroup& card, bool isEditing) {
  const LayoutWish corner{.right = 24, .bottom = 22};
  if (isEditing) {
    card.add(stationButton("leave", "alliance.leave_button.text", theme::Role::danger, 220, 64),
             {.left = 24, .bottom = 22})
        ->onTriggered(scope_, [this] { leaveTriggered(); });
    submit_ =
        card.add(stationButton("save", "alliance.save_button.name", theme::Role::main, 300, 64), corner);
    submit_->onTriggered(scope_, [this] { submitted(); });
    return;
  }
  submit_ =
      card.add(stationButton("found", "alliance.create_button.name", theme::Role::costly, 300, 72), corner);
  const auto price = Price::byName(alliance_rules::kCreationPrice);
  submit_->setEnabled(price.has_value());
  if (price) submit_->setDetail(theme::price(Utils::numberFormat(double(price->amount))));
  submit_->onTriggered(scope_, [this] {
    if (countCharacters(values().name) < alliance_rules::kShortestName)
      showNameProblem("alliance.enter_name.text");
    else
      submitted();
  });
}

void AllianceCreateSubUI::commitData(const Alliance& alliance) {
  const AllianceSettings typed = values();
  const AllianceSettings last = std::exchange(filled_, {alliance.getName(), trimmedText(alliance.getDesc()),
                                                        alliance.getMinimumDP(), alliance.getType()});
  emblem_->set(filled_.name);
  name_->setText(filled_.name);
  if (typed.description == last.description && typed.description != filled_.description)
    description_->setText(filled_.description);
  if (typed.type == last.type) type_->setRawValue(filled_.type);
  if (typed.minDp == last.minDp) minimum_->setRawValue(filled_.minDp);
}

AllianceSettings AllianceCreateSubUI::values() const {
  return {trimmedText(name_->text()), trimmedText(description_->text()), minimum_->getRawValue(),
          type_->getRawValue()};
}

void AllianceCreateSubUI::showSaved() {
  saved_->visible = true;
  saved_->alpha = 1;
  fading_.reset();
  Global::engine->motion.tween(fading_, saved_, 0.4).delay(4).to("alpha", 0);
}

void AllianceCreateSubUI::showNameProblem(std::string_view key) {
  name_->setWrong(true);
  problem_->setText(Global::_ln(key));
}

}  // namespace quennary
