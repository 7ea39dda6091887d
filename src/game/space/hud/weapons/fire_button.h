#pragma once

#include "base/scope.h"

namespace quennary {

class DActionSlot;
class Player;
class UIFireButton;

/// The logic behind one of the two fire buttons. It asks the own ship's weapons to make its weapon the active
/// one or to stop it, follows their notices with the view's state, count and grade, and warns once when paid
/// ammunition runs low.
class FireButton {
 public:
  FireButton(UIFireButton& view, int weaponSlot);

  int type() const { return type_; }
  bool isAutoFireEnabled = false;  ///< this weapon is the active one
  bool hasFlatrate = false;

  void fire(bool silent = false);
  void stop();
  void switchFire();
  void switchWeapon();

 private:
  const DActionSlot* slot() const;
  void bind(Player& ship);
  void listenTo(Player& ship);
  void showAmmo();
  void checkFlatrate();
  void warnOfLowAmmo();

  UIFireButton& view_;
  const int type_;
  bool ammoLowWarning_ = true;  // it is armed
  Scope ship_, scope_;
};

}  // namespace quennary
