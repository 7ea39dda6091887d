/*
 * Sets out, material by material, what an efficient production buys and what that costs in solar,
 * with a total. The popup and the classic dialog take their figures from the same helpers,
 * boughtPart and solarOf, but the popup builds its rows from tableRow while the dialog fills named
 * clips of its artwork. The dialog also keeps a callback from show, which its button runs after
 * closing.
 */
#include "game/station/factory/efficient_details.h"

#include <cmath>

#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/factory/products.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

constexpr float kTableWidth = 520;

// Three quarters of the need as a whole number, with halves rounded up: 10 gives 7.5 and so 8, and
// 5 gives 3.75 and so 4.
std::string boughtPart(const InventoryItem& need) {
  return Utils::numberFormat(std::round(need.amount * 0.75));
}

// The price is worked out from the need itself and not from the rounded figure of boughtPart. If
// there is none, the amount of a default Price is used.
int64_t solarOf(const InventoryItem& need) {
  return materialPrice(need, ProductionType::PRODUCTION_MINIMAL).value_or(Price()).amount;
}

/// The three columns of text, with room for an icon on either side.
std::shared_ptr<LayoutGroup> tableRow(std::string_view name, std::string_view amount, std::string_view solar,
                                      TextStyle style, float height) {
  // In a row 520 wide, the name takes 96 to 266, the amount 270 to 360 and the solar 370 to 476.
  // The widths given to fittedLabel match these columns, so a change to one needs a look at its
  // neighbours.
  const auto line = make<LayoutGroup>();
  line->setSize(kTableWidth, height);
  line->add(fittedLabel(name, 170, style), {.left = 96, .down = 0});
  // style is passed by value, so turning it to the right affects just the two numbers and not the
  // caller's next row.
  style.align = Align::right;
  line->add(fittedLabel(amount, 90, style), {.left = 270, .down = 0});
  line->add(fittedLabel(solar, 106, style), {.right = 44, .down = 0});
  line->add(stationImage("default_solar_icon_28"), {.right = 10, .down = 0});
  return line;
}

}  // namespace

EffiencyProductionDetailsPopup::EffiencyProductionDetailsPopup(ProductionBlueprint blueprint)
    : PopupBase("effiency_production_details.title"), blueprint_(std::move(blueprint)) {
  options.name = "details";
  options.blackout = 0.4f;
  // Comes after blueprint_ and the options are set, because initPopup reads the blueprint.
  loadPopupAssets("effiencyproductiondetailspopup");
}

void EffiencyProductionDetailsPopup::initPopup() {
  const TextStyle quiet = theme::text(20, theme::kQuiet);
  content->setLayout(column(6, {}, Align::centre));
  content->add(theme::label(Global::_ln("effiency_production_details.text"), quiet, kTableWidth));
  // The heading reuses the row of the materials, so its words stand over their columns; "Material"
  // is added where the rows below have their picture.
  content->add(tableRow(Global::_ln("Name"), Global::_ln("Amount"), Global::_ln("Required"), quiet, 36))
      ->add(fittedLabel(Global::_ln("Material"), 88, quiet), {.left = 4, .down = 0});
  content->add(stationImage("table_header"))->setSize(kTableWidth, 2);
  // Added up in whole numbers; the conversion to double serves just the formatting.
  int64_t sum = 0;
  for (const InventoryItem& need : blueprint_.getItems()) {
    const auto line = content->add(tableRow(Global::_ln(need.itemType->name + ".name"), boughtPart(need),
                                            Utils::numberFormat(double(solarOf(need))), theme::text(22), 56));
    line->setBackground(stretchableImage("bg_table_row"));
    line->add(make<ItemPicture>(ItemPicture::MATERIAL, need.id), {.left = 14, .down = 0})->setSize(50, 50);
    sum += solarOf(need);
  }
  content
      ->add(tableRow(Global::_ln("Total:"), "", Utils::numberFormat(double(sum)),
                     theme::heading(26, theme::kGold), 52))
      ->name = "sum";
  mainButton(content->add(stationButton("ok", "ok_button.text", theme::Role::plain, 200)),
             [this] { hide(); });
}

UIEffiencyProductionDetails::UIEffiencyProductionDetails()
    : UIWindow({.name = "effiencyDetails", .art = "UI_EFFENCIENT_DETAILS"}) {}

void UIEffiencyProductionDetails::show(bool freeSlot, ProductionBlueprint blueprint,
                                       std::function<void()> confirmCallback) {
  // All three values are stored before open, because build reads them.
  freeSlot_ = freeSlot;
  blueprint_ = std::move(blueprint);
  confirmCallback_ = std::move(confirmCallback);
  open();
}

void UIEffiencyProductionDetails::build() {
  constexpr size_t kRows = 6;
  setText("title", Global::_ln("effiency_production_details.title"));
  setText("desc", Global::_ln("effiency_production_details.text"));
  setText("btnlabel", Global::_ln("ok_button.text"));
  const std::vector<InventoryItem> needs = blueprint_.getItems();
  // Without a free slot the sum starts at the price of a temporary one: with 50 for the slot and
  // 120 for the materials, it ends at 170.
  int64_t sum = freeSlot_ ? 0 : Price::byName("temporary_production_slot").value_or(Price()).amount;
  setVisible("tempslot", !freeSlot_);
  ui->clip("tempslot")->text("solaramount")->setText(std::to_string(sum));
  // The artwork's rows are named r1 to r6, and those without a material are hidden. The blueprint
  // must not need more than six, as both the rows and the sum stop there.
  for (size_t i = 0; i < kRows; ++i) {
    const auto line = ui->clip("r" + std::to_string(i + 1));
    line->visible = i < needs.size();
    if (!line->visible) continue;
    const auto picture = line->clip("icon")->add(make<ItemPicture>(ItemPicture::MATERIAL, needs[i].id));
    picture->setSize(44, 44);
    // Centres the picture on the clip's origin and stands it on top: at 44 by 44 it moves to (-22,
    // -44).
    picture->moveTo(-picture->width() / 2, -picture->height());
    line->text("mats")->setText(boughtPart(needs[i]));
    line->text("matname")->setText(Global::_ln(needs[i].itemType->name + ".name"));
    line->text("amount")->setText(Utils::numberFormat(double(solarOf(needs[i]))));
    sum += solarOf(needs[i]);
  }
  setText("sum", std::to_string(sum));
  mainButton("btn", [this] {
    // Taken out before hide, so a second press finds it empty and it runs at most once. As it runs
    // after hide, it may open this window again with a new callback.
    const auto confirm = std::exchange(confirmCallback_, nullptr);
    hide();
    if (confirm) confirm();
  });
}

}  // namespace quennary
