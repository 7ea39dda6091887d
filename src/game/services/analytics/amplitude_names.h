/*
 * Holds the exact texts that event records are built from, as constants without any logic.
 * AmplitudeTracker puts the general and device keys at the top level of a record, while user
 * properties go into an object nested under "user_properties". Some texts are complete names and
 * others, ending in an underscore, are beginnings that need a number. The receiver sees only the
 * text, so a constant can be renamed freely, whereas a changed text starts a new key or event
 * type.
 */
#pragma once

namespace quennary {

/// The vocabulary of the event API: keys of records, then types of events. Misspelt ones are known so there.
struct AmplitudeNames {
  // Record fields
  static constexpr char KEY_USER_ID[] = "user_id";
  // Filled from a counter that goes up with each record, written as text.
  static constexpr char KEY_EVENT_ID[] = "event_id";
  static constexpr char KEY_EVENT_TYPE[] = "event_type";
  // A fresh UUID for each record made, so sending one record twice repeats the same id.
  static constexpr char KEY_INSERT_ID[] = "insert_id";
  // 0 while there is no player.
  static constexpr char KEY_SESSION_ID[] = "session_id";
  // The server's time, not the device's; 0 while there is no server object.
  static constexpr char KEY_TIME[] = "time";
  // Key of the nested object that AddUserData() writes to. The player's id appears twice in a
  // record with player data: at the top level and in here.
  static constexpr char KEY_USER_PROPERTIES[] = "user_properties";
  // The matching object for facts about the event itself, written by AddEventPropData().
  static constexpr char KEY_EVENT_PROPERTIES[] = "event_properties";
  static constexpr char KEY_APP_VERSION[] = "app_version";

  // Revenue fields
  static constexpr char KEY_REVENUE_PRICE[] = "price";
  static constexpr char KEY_REVENUE_QUANTITY[] = "quantity";
  static constexpr char KEY_REVENUE_REVENUE[] = "revenue";
  // This key and the next are in camel case, unlike the others here. Keys are matched by their
  // exact text, so they can't be evened out.
  static constexpr char KEY_REVENUE_PRODUCT_ID[] = "productId";
  static constexpr char KEY_REVENUE_REVENUE_TYPE[] = "revenueType";

  // Device fields
  static constexpr char KEY_DEVICE_PLATFORM[] = "platform";
  // Holds the whole system text, or on Android just the part before the first blank.
  static constexpr char KEY_DEVICE_OS_NAME[] = "os_name";
  // Set by AddClientData() on Android only, from the part after the first blank.
  static constexpr char KEY_DEVICE_OS_VERSION[] = "os_version";
  // Gets the same text as the manufacturer, and only on Android.
  static constexpr char KEY_DEVICE_BRAND[] = "device_brand";
  static constexpr char KEY_DEVICE_MANUFACTURER[] = "device_manufacturer";
  static constexpr char KEY_DEVICE_MODEL[] = "device_model";
  // Carries the model's text, the same as "device_model".
  static constexpr char KEY_DEVICE_TYPE[] = "device_type";
  static constexpr char KEY_DEVICE_CARRIER[] = "carrier";

  // Location and identity
  static constexpr char KEY_LOCATION_COUNTRY[] = "country";
  static constexpr char KEY_LOCATION_REGION[] = "region";
  static constexpr char KEY_LOCATION_CITY[] = "city";
  static constexpr char KEY_LOCATION_DMA[] = "dma";
  // A top-level key: the game's language once that is loaded, before that the device's.
  static constexpr char KEY_LANGUAGE[] = "language";
  static constexpr char KEY_LOC_LATITUDE[] = "location_lat";
  static constexpr char KEY_LOC_LONGITUDE[] = "location_lng";
  static constexpr char KEY_IP_ADDRESS[] = "ip";
  static constexpr char KEY_IDFA[] = "idfa";
  static constexpr char KEY_ADID[] = "adid";

  // User properties
  static constexpr char KEY_USER_NICKNAME[] = "nickname";
  // AddPlayerData() fills this one from getXPLevel(), as decimal text.
  static constexpr char KEY_USER_LEVEL[] = "player_level";
  static constexpr char KEY_USER_XP_LEVEL[] = "xp_level";
  // The "name" entry of the login data, not a number.
  static constexpr char KEY_USER_GAME_SERVER[] = "gameserver";
  static constexpr char KEY_USER_GAMETIME[] = "game_time";
  static constexpr char KEY_USER_CREDITS[] = "credits_balance";
  static constexpr char KEY_USER_SOLAR[] = "solar_balance";
  // The text already ends in a 0. A day added with two digits, as is done for sectors, would give
  // "dlb_taken_day_003" for day 3.
  static constexpr char KEY_USER_DLB_TAKEN_DAY[] = "dlb_taken_day_0";
  // A beginning that sectorProperty() completes with the two-digit place in its list: "Dione" is
  // third and gives "faction_A_sector_visited_03".
  static constexpr char KEY_USER_FACTION_A_SECTOR_VISITED[] = "faction_A_sector_visited_";
  // Runs from 01 for "Mandis" to 19 for "Byon".
  static constexpr char KEY_USER_FACTION_B_SECTOR_VISITED[] = "faction_B_sector_visited_";
  // Same scheme for the areas, 01 to 14.
  static constexpr char KEY_USER_AREA_SECTOR_VISITED[] = "area_sector_visited_";
  // Differs from the event type "production_started" by the last underscore alone; that one is
  // complete, this one needs an ending. The same holds for "refining_started_" below.
  static constexpr char KEY_USER_PRODUCTION_STARTED[] = "production_started_";
  static constexpr char KEY_USER_REFINING_STARTED[] = "refining_started_";
  static constexpr char KEY_USER_PRIVATE_INVENTATION_ACCEPTED[] = "private_inventation_accepted";
  static constexpr char KEY_USER_FIGHTGROUP_MISSION_CREATED[] = "fightgroup_mission_created";
  static constexpr char KEY_USER_FIGHTGROUP_HELP_CREATED[] = "fightgroup_help_created";
  static constexpr char KEY_USER_PRIVATE_INVENTATION_SENT[] = "private_inventation_sent";
  static constexpr char KEY_USER_LOCKBOX_PURCHASED[] = "lockbox_purchased_";
  // Here the number is part of the constant, so nothing is appended.
  static constexpr char KEY_USER_ITEM_PURCHASED_01[] = "item_purchased_01";
  static constexpr char KEY_USER_ITEM_PURCHASED_02[] = "item_purchased_02";
  static constexpr char KEY_USER_ITEM_PURCHASED_03[] = "item_purchased_03";
  static constexpr char KEY_USER_ITEM_PURCHASED_04[] = "item_purchased_04";
  static constexpr char KEY_USER_ITEM_PURCHASED_05[] = "item_purchased_05";
  static constexpr char KEY_USER_ITEM_PURCHASED_06[] = "item_purchased_06";

  // Shop and purchases
  static constexpr char EVENT_SHOP_OPENED[] = "shop_opened";
  static constexpr char EVENT_SHOP_PACKAGE_SELECTED[] = "shop_package_selected";
  static constexpr char EVENT_SHOP_PURCHASED[] = "shop_purchased";
  // A type of its own beside "shop_purchased"; the two are easily mixed up.
  static constexpr char EVENT_STORE_PURCHASED[] = "store_purchased";
  static constexpr char EVENT_SPEED_UP_PURCHASED[] = "speed_up_purchased";
  static constexpr char EVENT_UPGRADE_PURCHASED[] = "upgrade_purchased";
  static constexpr char EVENT_MYSTERY_BOX_PURCHASED[] = "mystery_box_purchased";
  static constexpr char EVENT_LOCKBOX_OPENED[] = "lockbox_opened";
  static constexpr char EVENT_GIFTBOX_RECEIVED[] = "giftbox_received";

  // Progress
  static constexpr char EVENT_DP_LEVEL_REACHED[] = "dp_level_reached";
  static constexpr char EVENT_LEVEL_UP[] = "level_up";
  static constexpr char EVENT_DAILY_LOGIN_BONUS[] = "daily_login_bonus_taken";

  // World
  static constexpr char EVENT_HANGAR_ENTERED[] = "hangar_visited";
  // The constant says ENTERED but the text says visited. It is an event type, apart from the user
  // properties that contain "sector_visited_".
  static constexpr char EVENT_SECTOR_ENTERED[] = "sector_visited";
  static constexpr char EVENT_SHIP_DESTROYED[] = "ship_destroyed";
  static constexpr char EVENT_STATION_DESTROYED[] = "station_destroyed";
  static constexpr char EVENT_STATION_CONSTRUCTED[] = "station_constructed";
  static constexpr char EVENT_ASTERIODS_SPAWNED[] = "asteriods_spawned";
  static constexpr char EVENT_ENEMY_DROP[] = "enemy_drop";
  static constexpr char EVENT_MINING_DROP[] = "mining_drop";
  static constexpr char EVENT_EVENT_ACTIVATED[] = "event_activated";
  static constexpr char EVENT_FACTION_ALERT_ACTIVATED[] = "faction_alert_activated";

  // Fight groups
  static constexpr char EVENT_FIGHTGROUP_CREATED[] = "fightgroup_created";
  static constexpr char EVENT_FIGHTGROUP_JOINED[] = "fightgroup_joined";

  // Items and factory
  static constexpr char EVENT_ITEM_USED[] = "item_used";
  static constexpr char EVENT_ITEM_RECEIVED[] = "item_received";
  static constexpr char EVENT_REFINING_STARTED[] = "refining_started";
  static constexpr char EVENT_PRODUCTION_STARTED[] = "production_started";

  // Push
  static constexpr char EVENT_PUSH_NOTIFICATION_FOREGROUND[] = "push_notification_foreground";
  static constexpr char EVENT_PUSH_NOTIFICATION_BACKGROUND[] = "push_notification_background";

  // Tutorial
  static constexpr char EVENT_TUTORIAL_ENTERED_FACTORY_AFTER_TRANSFER[] =
      "tut_entered_factory_after_transfer";
  // sendTutorialStep() finds these types through the numbers in kTutorialSteps, not through their
  // order here: "mission_accepted_03" is step 17 and "reward_collected_01", declared after it, is
  // step 16.
  static constexpr char EVENT_TUTORIAL_FACTION_SELECTED[] = "faction_selected";
  static constexpr char EVENT_TUTORIAL_SHIP_MOVED[] = "ship_moved";
  static constexpr char EVENT_TUTORIAL_PIRATES_KILLED[] = "pirates_killed";
  static constexpr char EVENT_TUTORIAL_NUKE_USED[] = "nuke_used";
  static constexpr char EVENT_TUTORIAL_NAME_ENTERED[] = "name_entered";
  // Step 6, and the next two are 7 and 8. AccountReports has constants with these numbers, which
  // must agree with the table.
  static constexpr char EVENT_TUTORIAL_FACEBOOK_CONNECTED[] = "facebook_connected";
  static constexpr char EVENT_TUTORIAL_ACCOUNT_CREATED[] = "account_created";
  static constexpr char EVENT_TUTORIAL_SERVER_SELECTED[] = "server_selected";
  // The ending counts missions, not steps. This is step 9, so the user property sent with it is
  // "step_completed_09".
  static constexpr char EVENT_TUTORIAL_FIRST_MISSION_ACCEPTED[] = "mission_accepted_01";
  static constexpr char EVENT_TUTORIAL_MINING_LASER[] = "mining_laser";
  static constexpr char EVENT_TUTORIAL_ASTEROID_MINED[] = "asteroid_mined";
  static constexpr char EVENT_TUTORIAL_MATERIAL_TRANSFERED[] = "material_transfered";
  static constexpr char EVENT_TUTORIAL_HEALTH_PACK[] = "health_pack";
  static constexpr char EVENT_TUTORIAL_SECOND_MISSION_ACCEPTED[] = "mission_accepted_02";
  static constexpr char EVENT_TUTORIAL_THIRD_MISSION_ACCEPTED[] = "mission_accepted_03";
  // kTutorialSteps has no row for this type, so no step number leads to it.
  static constexpr char EVENT_TUTORIAL_SPEED_UP_PRODUCTION[] = "speed_up_production";
  static constexpr char EVENT_TUTORIAL_REWARD_COLLECTED_FIRST_MISSION[] = "reward_collected_01";
  static constexpr char EVENT_TUTORIAL_REWARD_COLLECTED_SECOND_MISSION[] = "reward_collected_02";
  static constexpr char EVENT_TUTORIAL_REWARD_COLLECTED_THIRD_MISSION[] = "reward_collected_03";
  static constexpr char EVENT_TUTORIAL_INSTRUCTIONS_CLICKED[] = "instructions_clicked";
  static constexpr char EVENT_TUTORIAL_WEAPON_FIRE_CLICKED[] = "weapon_fire_clicked";
  // Again the 01 is no step number; the table has this type as step 22.
  static constexpr char EVENT_TUTORIAL_ENEMY_WAVE_KILLED_01[] = "enemy_wave_killed_01";
  static constexpr char EVENT_TUTORIAL_NUKE_MESSAGE_CLICKED[] = "nuke_message_clicked";
  static constexpr char EVENT_TUTORIAL_PIRATE_KING_MESSAGE_TRIGGERED[] = "pirate_king_message_triggered";
  static constexpr char EVENT_TUTORIAL_MAP_INTRODCUTION[] = "map_introdcution";
  static constexpr char EVENT_TUTORIAL_HOME_STATION_CLICKED[] = "home_station_clicked";
};

}  // namespace quennary
