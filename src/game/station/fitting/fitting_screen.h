#pragma once

#include <initializer_list>

#include "game/player/ship_object.h"
#include "game/station/frame/basic_station_screen.h"
#include "game/station/frame/station_data_events.h"
#include "protocol/server_messages.h"

namespace quennary {

/// The base of the screens that fit one ship, the one that the screen options name. If the player doesn't
/// have that ship, the screen stays empty and goes back.
///
/// Entries tell their screen of a press by an event that bubbles, with the fields "itemTypeId", "itemId",
/// "slotIndex" and "slotType" as far as the entry knows them.
class FittingScreen : public BasicStationScreen {
 public:
  static constexpr const char* FIT_ITEM = "FIT_ITEM";
  static constexpr const char* SHOW_INFO = "SHOW_INFO";
  static constexpr const char* INSTALL_ITEM = "INSTALL_ITEM";
  static constexpr const char* UNINSTALL_ITEM = "UNINSTALL_ITEM";
  static constexpr const char* UPGRADE_ITEM = "UPGRADE_ITEM";
  static constexpr const char* GET_MORE_ITEMS = "GET_MORE_ITEMS";
  static constexpr const char* PRODUCE_ITEM = "PRODUCE_ITEM";

  void onTransitionCompleteHandler() override;

 protected:
  using ModelNotices = std::initializer_list<Notice<StationDataEvents::Nothing>>;

  FittingScreen();

  /// With the ship's name below the title.
  void addHeader(std::string_view icon, std::string_view titleKey);
  /// Adds a sideways list below the header, and gives the group that takes its entries.
  std::shared_ptr<LayoutGroup> addList(float entryWidth, float above = 0, float below = 0);
  void onEntry(const char* event, std::function<void(const Value&)> handler);
  void onModel(ModelNotices notices, const std::function<void()>& handler);
  /// When the stock has changed, unless a change is under way, whose answer says more.
  void onStock(std::function<void()> handler);

  /// Asks for a change of what is on the ship. Until it is answered no other is sent, so that a double tap
  /// doesn't undo what its first half did.
  void change(ServerMessage answer, std::function<void()> send);

  /// Fades in entries whose buttons have just changed their meaning. They take no touches meanwhile, for the
  /// double tap that is slower than the server.
  void fadeIn(const std::shared_ptr<LayoutGroup>& entries);

  /// Opens the factory with this product, or with all special items of a kind.
  void produce(int itemTypeId, const std::string& kind = {});

  const ShipObject currentShip;
  const std::string sectionType;
  bool changing_ = false;  ///< the answer is awaited
  Scope scope_;
};

}  // namespace quennary
