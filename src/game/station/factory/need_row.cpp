#include "game/station/factory/need_row.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "game/core/global.h"
#include "game/core/utils.h"
#include "game/station/factory/products.h"
#include "game/station/frame/station_data.h"
#include "game/station/frame/widgets/item_picture.h"
#include "game/station/frame/widgets/station_art.h"

namespace quennary {
namespace {

/// From red to green.
constexpr Rgb kNeedColors[] = {theme::kDanger, theme::kWarning, theme::kSuccess};
constexpr float kHighestPicture = 90, kLowRow = 70;

int64_t amountInRefinery(const StationData& model, int material) {
  int64_t amount = 0;
  for (const RefinementSlot& job : model.getRefinementSlots())
    if (job.itemTypeId() == material) amount += job.amount();
  return amount;
}

/// What to do for the missing units of a material that is refined from `ore`.
std::string wayToGet(int64_t missing, int64_t inRefinery, const RefinementBlueprint& recipe,
                     const InventoryItem& ore) {
  if (inRefinery >= missing) return Global::_ln("material_missing.refining.text");
  const std::string name = Global::_ln(ore.itemType->name + ".name");
  const int refined = refinedAmount(ore.amount, ore.amount, std::lround(recipe.getRefiningRate() * 100));
  if (inRefinery + refined >= missing)
    return Global::_ln2("material_missing.refine.text", Value::object({{"ORE", name}}));
  return labelled(Global::_ln("station.slot_material_label.text"), name);
}

}  // namespace

FactoryProductNeedItemUI::FactoryProductNeedItemUI(const InventoryItem& need, const StationData& model,
                                                   bool efficient, float height) {
  constexpr float kWay = 22;
  const int held = model.getInventory().getItem(need.id).amount;
  const int64_t target = materialTarget(need.amount, efficient);
  const MaterialState state = materialState(need.amount, held, efficient);
  const RefinementBlueprint recipe = model.getRefinementBlueprint(need.id, true);
  const InventoryItem ore = model.getInventory().getItem(recipe.getSourceItemId());
  const int64_t inRefinery = amountInRefinery(model, need.id);
  const bool tellsWay = state != MaterialState::green && recipe;

  const float picture = std::min(height, kHighestPicture), left = picture + 16, length = kWidth - left - 52;
  const float caption = height < kLowRow ? 24 : 27, bar = height < kLowRow ? 6 : 10;
  float top = (height - caption - 2 * (bar + 1) - (tellsWay ? kWay : 0)) / 2;
  const Rgb color = kNeedColors[int(state) - int(MaterialState::red)];
  name = fmt::format("need{}", need.id).c_str();
  setSize(kWidth, height);
  setBackground(stretchableImage("ressource_table_row"));
  add(make<ItemPicture>(ItemPicture::MATERIAL, need.id), {.left = 8, .down = 0})->setSize(picture, picture);
  add(fittedLabel(Global::_ln(need.itemType->name + ".name"), length / 2), {.left = left, .top = top});
  add(fittedLabel(Utils::numberFormat(held) + "/" + Utils::numberFormat(double(target)), length / 2,
                  theme::heading(20, color, Align::right)),
      {.left = left + length / 2, .top = top});
  add(stationImage("status_" + colorName(state)), {.right = 10, .down = 0});

  top += caption;
  for (const int64_t amount : {int64_t(held), held + ore.amount + inRefinery}) {
    const auto filled = add(theme::progressBar(color, bar), {.left = left, .top = top});
    filled->setSize(length, bar);
    filled->setRange(0, 1);
    filled->setValue(target > 0 ? std::min(double(amount) / double(target), 1.0) : 1);
    top += bar + 1;
  }
  if (tellsWay)
    add(fittedLabel(wayToGet(target - held, inRefinery, recipe, ore), length,
                    theme::text(18, theme::kAccent)),
        {.left = left, .top = top})
        ->name = "way";
}

}  // namespace quennary
