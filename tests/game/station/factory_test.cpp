/*
 * Checks the two rules behind the factory's lists: which slots are shown in which order, and how
 * well the stock covers the amount of a material that is needed.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "game/station/factory/factory_slots.h"
#include "rules/factory.h"

namespace quennary {
namespace {

TEST(Factory, ListsOwnSlotsThenTemporaryOnesThenTheOffer) {
  struct Case {
    int own;
    std::vector<int> busy;
    const char* entries;
  };
  // Slots above the own number are temporary. One is offered only when all own slots are busy,
  // under the lowest free number: with 1, 2 and 4 busy that is 3. Two temporary jobs leave no
  // further offer.
  const Case cases[] = {
      {2, {}, "free1 free2 "},
      {3, {3, 1}, "job1 free2 job3 "},
      {2, {1, 2}, "job1 job2 offer3 "},
      {2, {1, 2, 3}, "job1 job2 job3 offer4 "},
      {2, {1, 2, 4}, "job1 job2 job4 offer3 "},
      {2, {1, 2, 4, 3}, "job1 job2 job3 job4 "},
      {2, {1, 3, 4}, "job1 free2 job3 job4 "},
  };
  for (const Case& one : cases) {
    std::vector<ProductionSlot> jobs;
    for (const int id : one.busy) jobs.emplace_back(Value::object({{"slot_id", id}}));
    std::string entries;
    for (const FactoryEntry& entry : factoryEntries(jobs, one.own))
      entries += fmt::format("{}{} ", entry.job ? "job" : entry.extra ? "offer" : "free", entry.slotId);
    EXPECT_EQ(entries, one.entries);
  }
}

// A quarter of 10 is 2.5, so 3 is yellow and 2 is red. With true as third argument 2 is already
// enough for green.
TEST(Factory, AQuarterOfAMaterialCanBeFilledUp) {
  EXPECT_EQ(materialState(10, 10), MaterialState::green);
  EXPECT_EQ(materialState(10, 3), MaterialState::yellow);
  EXPECT_EQ(materialState(10, 2), MaterialState::red);
  EXPECT_EQ(materialState(1, 0), MaterialState::red);
  EXPECT_EQ(materialState(10, 2, true), MaterialState::green);
  EXPECT_EQ(materialState(10, 1, true), MaterialState::red);
}

}  // namespace
}  // namespace quennary
