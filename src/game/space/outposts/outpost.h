#pragma once

#include <array>

#include "base/clock.h"
#include "game/space/world/entity.h"

namespace quennary {

class OutpostModel;
class UIOutpostMenu;
struct OutpostEvent;

/// The one structure of a sector that players fight over and build on: of pirates, of a faction, of an
/// alliance. It shows what the sector's OutpostModel says as art, name plate, marker and menu, and raises the
/// shield alerts of the minimap. Hits only move its shield bar; all else changes when the server says so.
class OutPost final : public Entity {
 public:
  OutPost(Engine& engine, Value data);
  ~OutPost() override;

  OutpostModel& getModel() const { return *model_; }
  UIOutpostMenu& getMenu() const { return *menu_; }
  int getFaction() const override;
  /// The fees that wait here for the player, and the most that may.
  int getUsedStorageSpace() const;
  int getMaximumFeeStorageSpace() const;

  void setShield(int shield) override;
  void changeShield(int shield, int most);
  /// For the tutorial: out of sight, with its menu.
  void hide();
  void update(bool slow) override;
  /// Its wreck stays.
  void destruction() override {}

  Signal<> buildMenuOpen;      ///< "buildmenuopen": the ruins of a pirate outpost offer to build
  Signal<> constructionStart;  ///< "constructionstart": it has become a construction site

  // No caller in the game.
  void unHide();

 private:
  void addMenu();
  void bindModel();
  void listenToNotices();
  void listenToUpgrades();
  void showPlate();
  void setState();
  void chooseMenu();
  void checkNearing();
  void raiseShieldAlert();
  void onConstructionStarted();
  void onConstructionFinished();
  void onDestruction();

  std::shared_ptr<OutpostModel> model_;
  std::shared_ptr<UIOutpostMenu> menu_;
  std::array<Duration, 3> alertedAt_{};  // for each band of the shield; the run's first minute is quiet
  bool near_ = false;
};

}  // namespace quennary
