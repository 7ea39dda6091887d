#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

class Http;
class Settings;

/// What the account service answered.
struct ServiceAnswer {
  bool good = false;
  Value data;             ///< of its kind for each request; when it refused, only with the code
  Value response;         ///< what comes beside it with some refusals
  std::string errorCode;  ///< why it refused; empty when no answer came or none that can be read
};

/// Everything that is asked of the account service. Each request ends with one call back, whatever happens:
/// refused, lost, unreadable or without an answer for too long. Passwords leave this program only as digests,
/// and neither they nor what else opens an account are ever reported.
class ServiceCalls {
 public:
  using Done = std::function<void(const ServiceAnswer& answer)>;
  /// `gone` is called whenever the service doesn't answer.
  ServiceCalls(Http& http, const Settings& settings, std::function<void()> gone);

  /// The identity is a name, an address or a device.
  void requestLogin(Scope& scope, const std::string& identity, const std::string& password, Done done);
  /// Into the account of a stored record, which may have a name by now that the record doesn't know.
  void requestReturn(Scope& scope, const Value& record, Done done);
  /// The token is the social network's, with which the service can check the id.
  void requestSocialLogin(Scope& scope, const std::string& id, const std::string& token, Done done);
  void requestTokenLogin(Scope& scope, const std::string& token, Done done);

  void requestGuestRegister(Scope& scope, int faction, const std::string& server, Done done);
  /// For an account that was made elsewhere.
  void requestExternalComplete(Scope& scope, const Value& pending, int faction, const std::string& server,
                               Done done);
  /// From now on this device has no account. Nobody waits for it.
  void requestDeleteDeviceLogin(const std::string& account);

  struct Who {
    std::string account, name;
    std::string proof;  ///< the game hash of the login, which shows that the account is the sender's
  };
  void requestEmailCompleteUpdate(Scope& scope, const Who& who, const std::string& email,
                                  const std::string& password, Done done);
  void requestNameCompleteUpdate(Scope& scope, const Who& who, const std::string& nick, Done done);
  /// With what the social network tells of the player.
  void requestFbCompleteUpdate(Scope& scope, const Who& who, const Value& profile, Done done);

  // These answer without saying whether that is good: data holds all of it.
  void requestServerData(Scope& scope, Done done);
  void loadFacebookPaymentParams(Scope& scope, const std::string& user, const std::string& server,
                                 const std::string& product, const std::string& language, Done done);

  /// Hands over what a player has paid for in the device's shop; `data` and `signature` are the shop's.
  /// `user` has bought it, who need not be the sender: a purchase stays on the device until it is confirmed.
  void requestAndroidBuyPack(Scope& scope, const Who& sender, const std::string& user,
                             const std::string& price, const std::string& data, const std::string& signature,
                             Done done);

  std::string facebookPassword(const std::string& id) const;
  std::string devicePassword(const std::string& device) const;
  int running() const { return running_; }  ///< requests whose answer somebody waits for

 private:
  using Fields = std::vector<std::pair<std::string, std::string>>;
  enum class Form { enveloped, bare };
  void send(Scope& scope, Fields fields, Done done, Form form = Form::enveloped);
  Fields login(const std::string& identity, const std::string& password) const;
  Fields registration(const char* method, int faction, const std::string& server) const;

  Http& http_;
  const Settings& settings_;
  std::function<void()> gone_;
  int running_ = 0;
  Scope scope_;
};

}  // namespace quennary
