#include "game/settings/game_settings_popup.h"

#include "controls/theme.h"
#include "display/engine.h"
#include "game/core/global.h"
#include "game/settings/account_sub_screen.h"
#include "game/settings/settings_views.h"

namespace quennary {
namespace {

constexpr float kCloseRoom = 72;

}  // namespace

GameSettingsPopup::GameSettingsPopup()
    : topButtons{Global::_ln("settings.menu.notifications"), Global::_ln("settings.menu.sound"),
                 Global::_ln("settings.menu.other")} {
  options.name = "settings";
}

void GameSettingsPopup::initPopup() {
  setLayout();
  setCloseButton();
  createLabel();
  createTopMenu();
  createContent();
  initContent();
}

void GameSettingsPopup::setLayout() {
  content->setLayout(anchored());
  container = content->add(make<LayoutGroup>(column(8, {0, 0, 0, kCloseRoom}, Align::centre)));
}

void GameSettingsPopup::setCloseButton() {
  const auto closer = theme::button(Global::_ln("close_button.text"));
  closer->name = "closer";
  closer->setSize(240, 56);
  closer->onTriggered(scope_, [this] { close(); });
  closeButton_ = content->add(closer, {.bottom = 0, .across = 0});
}

void GameSettingsPopup::createLabel() {
  TextStyle title = theme::heading(38, theme::kText, Align::centre);
  title.capitals = true;
  title.spacing = 2;
  popupLabel = container->add(theme::label("", title, kSettingsWidth));
  popupDescription =
      container->add(theme::label("", theme::text(20, theme::kQuiet, Align::centre), kSettingsWidth));
  setLabels();
}

void GameSettingsPopup::setLabels() {
  popupLabel->setText(Global::_ln("settings.title"));
  popupDescription->setText(Global::_ln("settings.subtitle"));
}

void GameSettingsPopup::createTopMenu() {
  topButtonsTabBar = container->add(theme::tabs(topButtons, accentColor()));
  topButtonsTabBar->name = "tabs";
  topButtonsTabBar->setStretched(true);
  topButtonsTabBar->setSize(kSettingsWidth, 58);
  topButtonsTabBar->onChanged(scope_, [this] { initContent(); });
}

void GameSettingsPopup::createContent() {
  const auto views = container->add(make<LayoutGroup>());
  views->setSize(kSettingsWidth, kSettingsHeight);
  subViews = {make<NotificationsSubView>(), make<SoundSettingsSubView>(),
              make<AccountSubScreen>([this] { close(); })};
  for (const DisplayObjectPtr& view : subViews) views->add(view);
}

void GameSettingsPopup::initContent() {
  for (size_t i = 0; i < subViews.size(); ++i) {
    const bool selected = i == topButtonsTabBar->selected();
    if (!std::exchange(subViews[i]->visible, selected) && selected)
      Global::engine->motion.tween(scope_, subViews[i], 0.18).from("alpha", 0).to("alpha", 1);
  }
}

}  // namespace quennary
