/*
 * Compares two levels of an outpost side by side and orders the next one for credits. show() picks
 * the outpost and opens the window only if a blueprint is found for its level, so build() can rely
 * on `now`. The next level may be missing: its column then shows placeholder text and the button
 * is disabled.
 */
#include "game/space/outposts/outpost_upgrade.h"

#include <fmt/format.h>

#include "game/connection/requests.h"
#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/space/displays/entity_display_gpu.h"
#include "game/space/outposts/outpost_levels.h"
#include "game/space/outposts/outpost_looks.h"
#include "game/space/outposts/outpost_model.h"
#include "game/space/world/sector_controller.h"
#include "game/windows/pay/server_request.h"

namespace quennary {
namespace {

constexpr Point kOutpostPicture{200, 150};

}  // namespace

UIOutpostUpgrade::UIOutpostUpgrade()
    : UIWindow({.name = "outpost-upgrade",
                .art = "UI_OUPOSTUPGRADE",
                .atlas = "upgrade_outpost_dynamic",
                .frame = Frame::standard}) {}

UIOutpostUpgrade::~UIOutpostUpgrade() = default;

void UIOutpostUpgrade::show(std::shared_ptr<OutpostModel> outpost) {
  outpost_ = outpost ? std::move(outpost) : Global::getSector()->getCurrent()->getOutpost();
  if (outpost_ && OutpostUpgradeBlueprints::of(*outpost_)) open();
}

void UIOutpostUpgrade::build() {
  const OutpostUpgradeLevel now = OutpostUpgradeBlueprints::of(*outpost_);
  const OutpostUpgradeLevel next = OutpostUpgradeBlueprints::of(*outpost_, 1);
  const std::string nextLevel = next ? std::to_string(next.getLevel()) : "MAX";
  setText("currentlevellabel",
          fmt::format("{} ({})", Global::_ln("outpost_currentlevel.title"), now.getLevel()));
  setText("nextlevellabel", fmt::format("{} ({})", Global::_ln("outpost_nextlevel.title"), nextLevel));
  showLevel("current", now);
  showLevel("next", next);
  // build() adds one picture per column, so those of an earlier build have to go first.
  pictures_.clear();
  showArt("art_current", now.getLevel());
  showArt("art_next", now.getLevel() + 1);

  // An extra whose key contains "null" counts as none, just like an empty one.
  const std::string extra = next.getExtra();
  const bool hasExtra = !extra.empty() && extra.find("null") == extra.npos;
  setVisible("extra_label", hasExtra);
  setText("extra_text", hasExtra ? Global::_ln(extra + ".text") : "");
  setText("upgradecost", next ? Utils::numberFormat(next.getUpgradeCost()) : "");
  ui->button("btn")->setEnabled(bool(next));
  // The cost is copied when the window is built. The request hangs on scope_ rather than
  // whileOpen_, because the window is hidden before it is sent.
  mainButton("btn", [this, cost = next.getUpgradeCost()] {
    hide();
    sendRequest(scope_, {.price = Price::credits(cost),
                         .send = [] { Global::requests->upgradeOutpost(); },
                         .answer = "onOutpostUpgradeStarted"});
  });
}

void UIOutpostUpgrade::closed() { pictures_.clear(); }

void UIOutpostUpgrade::showLevel(const std::string& column, const OutpostUpgradeLevel& level) {
  const std::pair<const char*, std::string> values[] = {{"capacity_", Utils::numberFormat(level.getVolume())},
                                                        {"transferfee_", percentText(level.getOwnerFee())},
                                                        {"shield_", Utils::numberFormat(level.getShield())}};
  // A missing level puts the same "maximum" text in all three rows.
  for (const auto& [row, value] : values)
    setText(row + column, level ? value : Global::_ln("maxium_short.text"));
}

void UIOutpostUpgrade::showArt(std::string_view holder, int level) {
  EntityDisplayGpu& picture = *pictures_.emplace_back(std::make_unique<EntityDisplayGpu>(*Global::engine));
  ui->get<Container>(holder)->add(picture.getLayerContainer());
  picture.getInfoHud().setSuppressed(true);
  // Connected before setDisplay(), so that a picture that is ready at once is not missed. The
  // reference stays valid when pictures_ grows, since the vector moves the pointers and not the
  // displays.
  picture.ready.connect(whileOpen_, [&picture] {
    const Rect& size = picture.rect();
    // The smaller ratio makes the whole picture fit: 400 by 200 gives min(0.5, 0.75) = 0.5, so it
    // is drawn 200 by 100.
    picture.scaleOffset(std::min(kOutpostPicture.x / size.width, kOutpostPicture.y / size.height));
  });
  picture.setDisplay(outpostArt(*outpost_, level, 0));
}

}  // namespace quennary
