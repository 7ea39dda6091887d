// How long game messages take to read and write, next to a well-known binary format of a JSON library on the
// same objects. Only the ratios mean anything: both take turns in one run.
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <nlohmann/json.hpp>
#include <vector>

#include "base/json.h"
#include "protocol/wire.h"

using namespace quennary;

namespace {

/// An object as the server sends them for ships: 60 fields with short keys, mostly whole numbers.
Value shipRecord(int number) {
  Value ship;
  for (int field = 0; field < 60; ++field) {
    // The last letter tells apart fields with the same first one: field 1 is "bida" and field 27
    // is "bidb". So all 60 keys differ.
    const std::string key =
        std::string(1, char('a' + field % 26)) + (field % 2 ? "id" : "") + char('a' + field / 26);
    // Varies with field and object but is the same in each run: field 1 of object 2 gets 217377 %
    // 100000 = 17377.
    const int value = (field * 7919 + number * 104729) % 100000;
    // The first match wins, so field 29 is a text though it would also pass as a truth value. That
    // makes 6 texts, 4 fractions, 4 truth values and 46 whole numbers.
    if (field % 10 == 9)
      ship.set(key, fmt::format("pilot {}", value % 1000));
    else if (field % 15 == 7)
      ship.set(key, value / 8.0);
    else if (field % 12 == 5)
      ship.set(key, value % 2 == 0);
    else
      ship.set(key, value);
  }
  return ship;
}

template <class Work>
double once(Work&& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::nano>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace

int main() {
  // One timing covers 64 * 40 = 2560 objects, long enough for the clock. The odd number of rounds
  // gives the median a single middle.
  constexpr int kObjects = 64, kRepeats = 40, kRounds = 201;
  std::vector<Value> values;
  std::vector<nlohmann::json> documents;
  std::vector<std::string> messages;
  std::vector<std::vector<uint8_t>> packed;
  size_t bytes = 0, packedBytes = 0;
  for (int i = 0; i < kObjects; ++i) {
    // Each object is kept in four forms under the same index: as Value, as JSON document, and as
    // the bytes of both formats. Decoding starts from the bytes, encoding from the first two.
    values.push_back(shipRecord(i));
    documents.push_back(nlohmann::json::parse(writeJson(values.back())));
    appendObject(messages.emplace_back(), values.back());
    packed.push_back(nlohmann::json::to_msgpack(documents.back()));
    bytes += messages.back().size();
    packedBytes += packed.back().size();
  }

  int64_t sum = 0;  // keeps the compiler from leaving the work out
  // Both buffers are reused, and clear() keeps their memory in practice, so encoding is hardly
  // charged for allocations.
  std::string out;
  std::vector<uint8_t> packedOut;
  const auto each = [&](auto&& work) {
    // `work` is captured by copy, because the parameter is gone when the returned function runs.
    return [&, work] {
      for (int repeat = 0; repeat < kRepeats; ++repeat)
        for (int i = 0; i < kObjects; ++i) work(i);
    };
  };
  const auto decode = each([&](int i) { sum += int64_t(decodeObject(messages[i])->size()); });
  const auto decodeOther =
      each([&](int i) { sum += int64_t(nlohmann::json::from_msgpack(packed[i]).size()); });
  const auto encode = each([&](int i) {
    out.clear();
    appendObject(out, values[i]);
    sum += int64_t(out.size());
  });
  const auto encodeOther = each([&](int i) {
    packedOut.clear();
    nlohmann::json::to_msgpack(documents[i], packedOut);
    sum += int64_t(packedOut.size());
  });

  fmt::print("{} fields, {} bytes ({} as msgpack)\n", values[0].size(), bytes / kObjects,
             packedBytes / kObjects);
  // Each round times both sides right after each other and takes their ratio, so a slow spell on
  // the machine strikes both. With 2 ms against 5 ms the ratio is 2.5. The medians then drop the
  // outliers.
  const auto compare = [&](const char* name, const auto& ours, const auto& theirs) {
    std::vector<double> times, ratios;
    for (int round = 0; round < kRounds; ++round) {
      const double mine = once(ours), other = once(theirs);
      times.push_back(mine / (kRepeats * kObjects));
      ratios.push_back(other / mine);
    }
    const auto middle = [](std::vector<double>& list) {
      // Puts just the middle element in its place, which is all that's needed, and reorders the
      // list that is passed in.
      std::nth_element(list.begin(), list.begin() + list.size() / 2, list.end());
      return list[list.size() / 2];
    };
    fmt::print("{}: {:.0f} ns an object, {:.1f} times as fast\n", name, middle(times), middle(ratios));
  };
  compare("decode", decode, decodeOther);
  compare("encode", encode, encodeOther);
  // Using the sum here makes the results of all the work count, and the exit code is 0 as long as
  // something was handled.
  return sum == 0;
}
