#pragma once

#include <string>

#include "base/signal.h"
#include "controls/layout_group.h"

namespace quennary {

class Button;
class ItemPicture;

/// The framed picture of a ship, weapon or item, with the icons of its size and class and the buttons of its
/// layout. It is 330 wide, and 324 high in the hangar's layouts and 300 in the others. Its owner decides what
/// a press does.
class ShipCard : public LayoutGroup {
 public:
  enum Type {
    TYPE_HANGAR,       ///< with the buttons "info" and "activate"
    TYPE_HANGAR_SKIN,  ///< also with "skin"
    TYPE_OVERVIEW,     ///< without buttons
    TYPE_UPGRADE,      ///< without buttons; the owner sizes the picture
    TYPE_ITEM_INFO,    ///< with "info"
  };
  enum Trigger { INFO_TRIGGERED, ENABLE_TRIGGERED, SKIN_TRIGGERED };
  /// The class and the size of the starter ship, as far as labels and icons go.
  static constexpr int kStarter = -1;

  explicit ShipCard(Type type = TYPE_HANGAR);

  // Translated labels and the names of textures; empty where there is none.
  static std::string getClassLabel(int classType);
  static std::string getSizeLabel(int size);
  static std::string_view getShipRoleIcon(int classType);
  static std::string_view getShipSizeIcon(int size);

  /// The large picture of an item type; ships have the colours of the player's faction.
  void setImageSource(int itemTypeId);
  void setImageTexture(const TexturePtr& texture);
  void setImageSize(float width, float height);
  void setIconClassSource(int classType) { setIcon(classIcon_, getShipRoleIcon(classType), 60); }
  void setIconSizeSource(int size) { setIcon(sizeIcon_, getShipSizeIcon(size), 10); }
  /// The active ship's button is off and says so.
  void setActiveShip(bool active);
  /// Empties the picture and the icons.
  void clear();
  /// Shows or hides the activate and the info button.
  void toggleContent(bool shown);
  void toggleInfoButton(bool shown);

  Signal<Trigger> triggered;

 private:
  void setIcon(DisplayObjectPtr& icon, std::string_view texture, float top);
  std::shared_ptr<Button> addButton(std::shared_ptr<Button> button, Trigger trigger, LayoutWish place);

  std::shared_ptr<LayoutGroup> box_;
  std::shared_ptr<ItemPicture> picture_;
  DisplayObjectPtr texture_, classIcon_, sizeIcon_;
  std::shared_ptr<Button> info_, activate_;
  Scope scope_;
};

/// The golden button "upgrade", with its word below its sign, which stands beside a row of stars.
std::shared_ptr<Button> makeUpgradeButton();
inline constexpr Point kUpgradeButton{92, 64};
/// The round button "info".
std::shared_ptr<Button> makeInfoButton();

}  // namespace quennary
