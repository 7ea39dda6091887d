#pragma once

#include <string>

namespace quennary {

class IBillingService;
class Scope;

/// Tells all services of a pack that the server has credited. Those that count in US dollars hear of it when
/// the exchange rate has come.
void reportBoughtPack(Scope& scope, const IBillingService& billing, const std::string& pack);

/// From now on, changes of the balances and purchases of missing keys are reported.
void reportSpending(Scope& scope);

}  // namespace quennary
