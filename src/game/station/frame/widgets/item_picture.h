#pragma once

#include "game/assets/pictures/pictures.h"

namespace quennary {

/// The picture of any item type, ships in the colours of the player's faction. It keeps its size while it
/// loads, and lets touches through.
class ItemPicture : public LoaderImage {
 public:
  enum Form {
    SMALL,     ///< 93 x 70, for slots and rows
    NORMAL,    ///< 220 x 155, for tiles
    PEDESTAL,  ///< 320 x 250, for cards and info pages
    MATERIAL,  ///< 185 x 190, for materials only
    DOCKED,    ///< 270 x 216, for ships only, without a ground
  };

  /// setSize() gives it another size than that of its form.
  explicit ItemPicture(Form form = NORMAL, int itemTypeId = 0);
  /// 0 shows nothing.
  void setItem(int itemTypeId);

 private:
  const Form form_;
};

}  // namespace quennary
