#pragma once

#include <string>

#include "server/game/feature.h"
#include "server/station/frame/processes.h"

// What refining, production and mining bots share. A job is a process with a "slot_id", which their requests
// name first, a "result_item_type_id" and a "result_amount". Whatever returns false has changed nothing.
namespace quennary::server {

constexpr Request inStation(std::string_view name, Answer answer, int values, bool (*run)(Call&)) {
  return {.name = name, .run = run, .answer = answer, .values = values, .where = Request::Where::station};
}

/// None for a free slot.
Value jobOf(const Call& call, const ProcessKind& kind);
/// The stem and the name of an item type in lower case: "fill_up_redsteel".
std::string priceName(const Rules& rules, std::string_view stem, int64_t item);

/// Answers the request.
bool speedUpJob(Call& call, const ProcessKind& kind);
/// Sells a quarter more of a running job's result, and counts that in the job's field `counter`.
bool increaseResult(Call& call, Value job, std::string_view counter, std::string_view price);
/// Hands out the result of a finished job, if the storage has room for it, and answers the request.
bool collectResult(Call& call, const ProcessKind& kind, const Value& job);

}  // namespace quennary::server
