#pragma once

#include <cstdint>

// The server's time in days and weeks, in milliseconds. Days end at midnight, weeks on Sunday, both in UTC.
namespace quennary::server {

constexpr int64_t kDay = 86'400'000, kWeek = 7 * kDay, kFirstMonday = 4 * kDay;  // after 1970 began

constexpr int64_t dayOf(int64_t time) { return time / kDay; }
constexpr int64_t weekOf(int64_t time) { return (time - kFirstMonday) / kWeek; }

}  // namespace quennary::server
