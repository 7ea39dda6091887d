#pragma once

#include <cstdint>
#include <string>

#include "base/signal.h"
#include "game/account/account_event.h"

namespace quennary {

class AccountAuthentication;
struct ServiceAnswer;

/// Logs the player in at the account service: by itself with whatever this device or the page offers, by name
/// and password, or through the social network. Each try ends with one of the two signals, unless the player
/// has to decide something first.
class LoginManager {
 public:
  explicit LoginManager(AccountAuthentication& account) : account_(account) {}

  /// Takes the first login that is stored or given, and when that is refused, the next. False when none is
  /// left. What was refused isn't tried again until somebody has logged in.
  bool autoLogin();
  void login(const std::string& identity, const std::string& password);
  void facebookLogin();
  /// Logs in the account that this device has. False when it can have none.
  bool deviceLogin();
  /// Whoever turns to something else isn't logged in by a late answer.
  void cancel() { begin(""); }
  /// Somebody has logged in or registered, and this device may have an account now.
  void forgetRefusals() { spent_ = 0; }

  Signal<const AccountEvent&> loggedIn, failed;
  static constexpr char kSocial[] = "social network";
  /// How the player came in, or tries to: "record", "device", "password", kSocial ...
  const std::string& road() const { return road_; }
  bool wasRefused(std::string_view road) const;  ///< since somebody has logged in

 private:
  struct Road;
  static const Road kRoads[];
  static constexpr int kNone = -1;
  static constexpr int kEarlier = 2;  ///< roads of the login that older versions stored

  void begin(const char* road);
  bool ask(const std::string& identity, const std::string& password);
  bool askForDevice();
  bool askNetwork(bool known);
  void authenticate();
  void answered(const ServiceAnswer& answer);
  void refused(const std::string& code);
  void accept(const Value& data);
  void acceptWhilePlaying(const Value& data);

  AccountAuthentication& account_;
  std::string road_;
  int tried_ = kNone;   // the road that is tried by itself
  uint32_t spent_ = 0;  // a bit for each that was refused
  Value parameters_;    // of the last login that the player made, for whoever counts them
  Scope scope_;
};

}  // namespace quennary
