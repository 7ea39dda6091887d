#pragma once

#include <cstdint>
#include <string>

namespace quennary {

class Mission;

/// What the analytics services are told about missions.
struct MissionReports {
  static void given(const Mission& mission);
  static void introduced(const Mission& mission);
  static void taskFinished(const Mission& mission, const std::string& task);  ///< any but the last
  static void completed(const Mission& mission);
  static void skipAsked(const Mission& mission, const std::string& task);
  static void skipped(const std::string& mission, const std::string& task, int64_t price);
  static void collectAsked(const Mission& mission);
  static void collected(const std::string& mission);
};

}  // namespace quennary
