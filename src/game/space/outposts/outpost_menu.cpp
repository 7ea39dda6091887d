#include "game/space/outposts/outpost_menu.h"

#include <algorithm>

#include "display/engine.h"
#include "game/assets/models/gpu_display_library.h"
#include "game/connection/requests.h"
#include "game/connection/smartfox_manager.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/player/base_player.h"
#include "game/social/alliances/space/stock_windows.h"
#include "game/space/hud/shared/hud_widgets.h"
#include "game/space/outposts/outpost.h"
#include "game/space/outposts/outpost_levels.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/outposts/outpost_upgrade.h"
#include "game/space/travel/menus/world_menu.h"
#include "game/windows/pay/server_request.h"
#include "game/windows/roots/ui_controller_gpu.h"
#include "rules/outposts.h"

namespace quennary {
namespace {

constexpr const char* kOutpostPanels[] = {"buildMenu", "buildMenuBattlestar", "buildprogress",
                                          "ready_options"};
constexpr int kIntoButton = 16;
constexpr float kGroundEnd = 17;  // of the ground's last piece

/// None when the server doesn't know what would be built there.
std::optional<Price> constructionPrice(const OutpostModel& ruins) {
  const auto level = Global::basePlayer->part<OutpostUpgradeBlueprints>().getUpgradeLevel(
      outpost_rules::builtOn(ruins.getType()), 1);
  return level ? std::optional(Price::credits(level.getUpgradeCost())) : std::nullopt;
}

bool isBesieged(const OutpostModel& site) { return site.data["wave"].number() > 0; }

}  // namespace

UIOutpostMenu::UIOutpostMenu(OutPost& outpost)
    : outpost_(outpost), art_(holder_->add(Global::models->getClip("HUD_ASSEMBLE_OUTPOST"))) {
  art_->name = "outpost-menu";
  art_->visible = false;
  keepClearOfHud(tutorialArrow_);
  keepClearOfHud(tutorialArrowOpen_);
  barWidth_ = art_->part("buildprogress/bar")->width();
  siteHeight_ = art_->part("buildprogress/bg/bottom")->y + kGroundEnd;
  for (const char* panel : kOutpostPanels) art_->part(panel)->visible = false;
  onPressed("opener", [this] { open(); });
  onPressed("closer", [this] { close(); });
  onPressed("buildMenu/btn", [this] { build(); });
  onPressed("buildMenuBattlestar/btn", [] { Global::gpuUI->get<UIBattlestarConstructionWindow>().show(); });
  onPressed("buildprogress/speedup", [this] { speedUpConstruction(); });
  for (const char* label : {"buildMenu/label", "buildMenuBattlestar/label", "buildprogress/speeduplabel"})
    art_->part(label)->touchable = false;
  prepareReadyOptions();
  close();
}

void UIOutpostMenu::onPressed(std::string_view button, std::function<void()> action) {
  onPress(scope_, *art_->part(button), std::move(action));
}

void UIOutpostMenu::place(bool near) {
  if (!isVisible_) return;
  if (!near) return WorldMenu::scaleLikeHud(*holder_);
  const DisplayObjectPtr shown = isOpen_ && currentDisplay_ ? currentDisplay_ : art_->part("opener");
  // A button under the pointer is larger by its glow, which must not move the menu away from a press.
  const auto* const opener = dynamic_cast<const SimpleButtonGpu*>(shown.get());
  const DisplayObjectPtr ground = opener ? opener->upState() : currentDisplay_->part("bg");
  WorldMenu::placeOnScreen(*holder_, {ground->width(), shown->y + ground->height()});
}

void UIOutpostMenu::show() {
  if (isVisible_ || isDisabled_) return;
  close();
  isVisible_ = true;
  art_->visible = true;
}

void UIOutpostMenu::hide() {
  if (!std::exchange(isVisible_, false)) return;
  if (auto* const upgrade = Global::gpuUI->existing<UIOutpostUpgrade>()) upgrade->hide();
  art_->visible = false;
  close();
}

void UIOutpostMenu::enable() {
  isDisabled_ = false;
  show();
}

void UIOutpostMenu::disable() {
  isDisabled_ = true;
  hide();
}

void UIOutpostMenu::clear() {
  isDisabled_ = false;
  ticking_.reset();
  progress_ = nullptr;
  close();
  currentDisplay_ = nullptr;
}

void UIOutpostMenu::open() {
  if (!currentDisplay_) return;
  isOpen_ = true;
  art_->part("opener")->visible = false;
  art_->part("closer")->visible = !std::exchange(willOpenWithoutCloser_, false);
  currentDisplay_->visible = true;
  tutorialArrowOpen_.hide();
  unfolding_.reset();
  Global::engine->motion.tween(unfolding_, art_, 0.2).from("scale", 0.6).to("scale", 1).ease(Ease::backOut);
}

void UIOutpostMenu::close() {
  isOpen_ = false;
  art_->part("opener")->visible = true;
  art_->part("closer")->visible = false;
  if (currentDisplay_) currentDisplay_->visible = false;
  if (tutorialArrow_.isVisible())
    tutorialArrowOpen_.showArrow("tutorialarrow.openeoutpostbtn.text", *art_, art_->part("opener"), 0, 0,
                                 TutorialUIArrowGpu::RIGHT_DOWN);
}

void UIOutpostMenu::showChoice(const OutpostMenuChoice& choice) {
  switch (choice.panel) {
    case OutpostPanelKind::none:
      clear();
      return disable();
    case OutpostPanelKind::build:
      showBuildMenu();
      break;
    case OutpostPanelKind::buildBattlestar:
      showBuildMenuBattlestar();
      break;
    case OutpostPanelKind::construction:
      showBuildProcess();
      break;
    case OutpostPanelKind::readyOptions:
      return showReadyOptions();
  }
  // Ruins offer to build at any distance. Showing closes the menu, so it comes first.
  if (choice.panel != OutpostPanelKind::construction) show();
  if (choice.opens) open();
}

void UIOutpostMenu::choosePanel(std::string_view name) {
  clear();
  currentDisplay_ = art_->clip(name);
}

void UIOutpostMenu::endGroundAt(float y) {
  const DisplayObjectPtr bottom = currentDisplay_->part("bg/bottom");
  bottom->y = y - kGroundEnd;
  currentDisplay_->image("bg/mid")->setHeight(bottom->y - currentDisplay_->part("bg/mid")->y);
}

void UIOutpostMenu::showBuildMenu() {
  choosePanel("buildMenu");
  const std::optional<Price> price = constructionPrice(outpost_.getModel());
  art_->button("buildMenu/btn")->setEnabled(price.has_value());
  art_->text("buildMenu/cost")->setText(price ? Utils::numberFormat(double(price->amount)) : "");
}

void UIOutpostMenu::showBuildMenuBattlestar() { choosePanel("buildMenuBattlestar"); }

void UIOutpostMenu::build() {
  const int id = outpost_.getModel().getId();
  sendRequest(scope_, {.price = constructionPrice(outpost_.getModel()),
                       .button = art_->part("buildMenu/btn"),
                       .send = [] { Global::requests->constructOutpost(); },
                       .answer = "onOutpostConstructionStarted",
                       .isAnswer = [id](const Value& news) { return news["outpost"]["id"].number() == id; }});
}

void UIOutpostMenu::showBuildProcess() {
  choosePanel("buildprogress");
  const OutpostModel& model = outpost_.getModel();
  // Where waves of pirates come, beating them finishes it, and no money does.
  const bool besieged = isBesieged(model);
  const bool maySpeedUp = OutpostViewer::of(model).builder && !besieged;
  for (const char* part : {"speedup", "speeduplabel"}) currentDisplay_->part(part)->visible = maySpeedUp;
  const DisplayObjectPtr hint = currentDisplay_->part("hint");
  hint->visible = besieged;
  endGroundAt(besieged || maySpeedUp ? siteHeight_ : hint->y);
  startProgress("buildprogress", model.getConstructionStart(), model.getConstructionTime());
  hideHelp();
}

void UIOutpostMenu::speedUpConstruction() {
  sendRequest(scope_, {.price = Price::byName("turbo_construction_price"),
                       .title = "outpost_construction_speedup.text",
                       .description = "outpost_construction_speedup.desc",
                       .product = "timespeedup.name",
                       .okText = "label.speedup.name",
                       .dialog = ServerRequest::Dialog::space,
                       .button = art_->part("buildprogress/speedup"),
                       .send = [] { Global::requests->boostOutpostConstruction(); },
                       .answer = "onOutpostConstructionSpeededUp"});
}

void UIOutpostMenu::startProgress(std::string_view part, int64_t start, int64_t end) {
  progress_ = art_->clip(part);
  progressLength_ = double(end - start);
  progress_->clip("bar")->setClipWidth(0);
  ticking_.reset();
  Global::engine->clock.every(ticking_, 1s, [this] { showProgress(); });
  showProgress();
}

void UIOutpostMenu::showProgress() {
  if (!progress_) return;
  const OutpostModel& model = outpost_.getModel();
  const bool isSite = progress_ == currentDisplay_;
  const int64_t end = isSite ? model.getConstructionTime() : model.getUpgradeTime();
  const double left = std::max(0., double(end) - Global::server->getServerTime());
  const double done = progressLength_ > 0 ? std::clamp(1 - left / progressLength_, 0., 1.) : 1;
  // The last pirates may hold out longer than the work takes.
  progress_->text("time_label")->setText(left > 0 ? Utils::timeToCountDown(left) : "");
  gliding_.reset();
  Global::engine->motion.tween(gliding_, progress_->part("bar"))
      .to("clipWidth", barWidth_ * done)
      .ease(Ease::linear);
}

void UIOutpostMenu::showHelp() {
  const DisplayObjectPtr build = currentDisplay_ ? currentDisplay_->find("btn") : nullptr;
  if (build)
    tutorialArrow_.showArrow("tutorialarrow.activateoutpostbtn.text", *currentDisplay_, build, kIntoButton,
                             int(build->height()) - kIntoButton, TutorialUIArrowGpu::LEFT_UP);
}

void UIOutpostMenu::hideHelp() {
  tutorialArrow_.hide();
  tutorialArrowOpen_.hide();
}

}  // namespace quennary
