#include "game/station/factory/need_row.h"

#include <fmt/format.h>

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

/// What could become this material without mining more.
int64_t comingAmount(const StationData& model, int material) {
  const RefinementBlueprint recipe = model.getRefinementBlueprint(material, true);
  int64_t amount = recipe ? model.getInventory().getItem(recipe.getSourceItemId()).amount : 0;
  for (const RefinementSlot& job : model.getRefinementSlots())
    if (job.itemTypeId() == material) amount += job.amount();
  return amount;
}

}  // namespace

FactoryProductNeedItemUI::FactoryProductNeedItemUI(const InventoryItem& need, const StationData& model,
                                                   bool efficient, float height) {
  const float left = height + 16, length = kWidth - left - 52, middle = height / 2;
  const int held = model.getInventory().getItem(need.id).amount;
  const auto target = double(materialTarget(need.amount, efficient));
  const MaterialState state = materialState(need.amount, held, efficient);
  const Rgb color = kNeedColors[int(state) - int(MaterialState::red)];
  name = fmt::format("need{}", need.id).c_str();
  setSize(kWidth, height);
  setBackground(stretchableImage("ressource_table_row"));
  add(make<ItemPicture>(ItemPicture::MATERIAL, need.id), {.left = 8, .down = 0})->setSize(height, height);
  add(fittedLabel(Global::_ln(need.itemType->name + ".name"), length / 2),
      {.left = left, .top = middle - 26});
  add(fittedLabel(Utils::numberFormat(held) + "/" + Utils::numberFormat(target), length / 2,
                  theme::heading(20, color, Align::right)),
      {.left = left + length / 2, .top = middle - 26});
  add(stationImage("status_" + colorName(state)), {.right = 10, .down = 0});

  float top = middle + 1;
  for (const int64_t amount : {int64_t(held), held + comingAmount(model, need.id)}) {
    const auto bar = add(theme::progressBar(color, 10), {.left = left, .top = top});
    bar->setSize(length, 10);
    bar->setRange(0, 1);
    bar->setValue(target > 0 ? std::min(double(amount) / target, 1.0) : 1);
    top += 11;
  }
}

}  // namespace quennary
