#pragma once

#include "game/windows/ui_window.h"

namespace quennary {

class Sector;
class ServerMessage;

/// A window that spends an item of the alliance's stock. It asks for the stock, opens when that has come, and
/// follows its changes. A player without an alliance only gets a notification.
class AllianceStockWindow : public UIWindow {
 protected:
  AllianceStockWindow(std::string id, std::string art, std::string atlas = {});
  void showWhenStocked();
  virtual void fill() = 0;

  /// The parts of the art that show one item. Without a `picture`, the art has its own and its name.
  struct ItemParts {
    std::string picture, title, amount;
    std::vector<std::string> withItem, withoutItem;
  };
  /// Item 0 counts as missing.
  void showItem(int item, const ItemParts& parts, float scale = 0.7f);
  /// The button sends a request with this answer and closes the window.
  void confirmButton(std::string_view path, ServerMessage answer, std::function<void()> send);
  void opened() override;
};

class UIBattlestarConstructionWindow final : public AllianceStockWindow {
 public:
  UIBattlestarConstructionWindow();
  void show() { showWhenStocked(); }

 private:
  void build() override;
  void fill() override;
};

/// The next level of the current sector's battlestar, and the kit for it.
class UIBattlestarUpgradeWindow final : public AllianceStockWindow {
 public:
  UIBattlestarUpgradeWindow();
  void show() { showWhenStocked(); }

 private:
  void build() override;
  void fill() override;

  int kit_ = 0;
};

/// Locks the current sector's gate.
class UIInstallJumpgateLock final : public AllianceStockWindow {
 public:
  UIInstallJumpgateLock();
  void show() { showWhenStocked(); }

 private:
  void build() override;
  void fill() override;
};

/// The choice between the two decoders for a locked sector's gate.
class UIDecodeJumpgateLock final : public AllianceStockWindow {
 public:
  UIDecodeJumpgateLock();
  /// Where no decoder can be used now, a notification says why.
  void show(const Sector& sector);

 private:
  void build() override;
  void fill() override;

  int sectorId_ = 0;
};

}  // namespace quennary
