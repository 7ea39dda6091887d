#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/random.h"
#include "base/value.h"
#include "server/rules/rules.h"

namespace quennary {

class ScriptRunner;
namespace server {
class TestServer;
}

/// Lets the current player buy, make, fit and send things while the line breaks, or the server is killed, at
/// random moments around the request and its answer. Each deal must have been done once or not at all, and
/// after the way back by the shown button the game must know of the same goods as the server.
class BrokenDeals {
 public:
  BrokenDeals(ScriptRunner& script, server::TestServer& server, uint64_t seed);
  /// The same seed makes the same deals; when exactly they break is left to the machine.
  void make(int count);

 private:
  /// How much there is of everything that deals are about: "credits", "stock 97", "refining_processes 3".
  using Goods = std::map<std::string, int64_t>;
  struct Deal {
    std::vector<std::string> way;  ///< lines that lead to the button
    std::string button;            ///< sends the request
    Goods brings;                  ///< or costs, when below 0
    int64_t luck = 0;              ///< how many more credits it may bring
    std::string sector = {};       ///< where the ship is; docked without one
  };

  static Goods goodsIn(const Value& record);
  static Goods difference(const Goods& after, const Goods& before);
  std::vector<Deal> deals() const;
  void prepare(const Deal& deal);
  void pressAndBreak(const Deal& deal);
  /// What the game's screens know.
  Value shown();
  bool isTold(const Goods& before);
  void comeBack();
  void compareScreen();

  ScriptRunner& script_;
  server::TestServer& server_;
  const server::Rules rules_;
  Random chance_;
};

}  // namespace quennary
