#pragma once

#include <map>
#include <string>

#include "base/scope.h"
#include "base/value.h"

namespace quennary {

/// Stands in for the store's kit where the server offers a store of its own (setting "test_store"). It asks
/// the player, says that no money is charged, and gets a receipt from the server. As a real store does, it
/// keeps a purchase on the device until it is consumed, and doesn't sell a product that is still owned.
class TestStore {
 public:
  TestStore();
  ~TestStore();

  /// The purchases that are not consumed yet, by product.
  static Value owned();

 private:
  Value answer(std::string_view operation, const Value& arguments);
  void ask(const std::string& product, const std::string& payload);
  void pay(const std::string& product, const std::string& payload);
  void fail(const std::string& product, const char* why, bool cancelled = false);
  void tell(const char* event, const Value& data = Value::object());

  std::map<std::string, Scope> sales_;  // the question about each product, empty once it is being paid
  Scope scope_;
};

}  // namespace quennary
