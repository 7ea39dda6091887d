#include "protocol/wire.h"

#include <gtest/gtest.h>

#include "base/json.h"

namespace quennary {
namespace {

using namespace std::string_literals;

const Value kShip =
    parseJson(R"({"ship":{"id":-7,"nick":"Vela \u00e4","speed":3.25,"ready":true,"alliance":null,
  "time":1766700000123,"slots":[1,"two",[],{}]},"list":[{"item":5}]})")
        .value();

TEST(Wire, MessagesArriveWholeHoweverTheStreamIsCut) {
  Value large = Value::object({{"text", std::string(100000, 'x')}});
  Value noise;  // does not compress, and needs the long length
  std::string random;
  for (uint32_t i = 0, state = 1; i < 70000; ++i)
    random.push_back(char((state = state * 1664525 + 1013904223) >> 24));
  noise.set("text", random);
  const Value sent[] = {kShip, large, Value::object(), noise, kShip};
  std::string stream;
  for (const Value& parameters : sent) appendMessage(stream, {1, 13, parameters});
  ASSERT_LT(stream.size(), 75000u) << "large messages travel compressed";

  for (const size_t piece : {size_t(1), size_t(2), size_t(1000), stream.size()}) {
    MessageReader reader;
    std::vector<Message> received;
    for (size_t at = 0; at < stream.size(); at += piece) {
      reader.feed(std::string_view(stream).substr(at, piece));
      while (auto message = reader.next()) received.push_back(std::move(*message));
    }
    ASSERT_EQ(received.size(), std::size(sent)) << reader.broken();
    for (size_t i = 0; i < received.size(); ++i) {
      EXPECT_EQ(received[i].controller, 1);
      EXPECT_EQ(received[i].action, 13);
      EXPECT_EQ(received[i].parameters, sent[i]);
    }
  }
}

TEST(Wire, ReadsEveryKindOfValue) {
  // clang-format off
  const std::string bytes =
      "\x12\x00\x0f"
      "\x00\x01" "a" "\x00"
      "\x00\x01" "b" "\x01\x01"
      "\x00\x01" "c" "\x02\xff"
      "\x00\x01" "d" "\x03\xff\xfe"
      "\x00\x01" "e" "\x06\x3f\xc0\x00\x00"
      "\x00\x01" "f" "\x08\x00\x02hi"
      "\x00\x01" "g" "\x09\x00\x02\x01\x00"
      "\x00\x01" "h" "\x0a\x00\x00\x00\x02\x01\xff"
      "\x00\x01" "i" "\x0b\x00\x01\x01\x00"
      "\x00\x01" "j" "\x0c\x00\x01\x00\x00\x00\x05"
      "\x00\x01" "k" "\x0d\x00\x01\x00\x00\x00\x01\x00\x00\x00\x00"
      "\x00\x01" "l" "\x0e\x00\x01\x3f\xc0\x00\x00"
      "\x00\x01" "m" "\x0f\x00\x01\x3f\xf8\x00\x00\x00\x00\x00\x00"
      "\x00\x01" "n" "\x10\x00\x02\x00\x01x\x00\x00"
      "\x00\x01" "o" "\x14\x00\x00\x00\x01y"s;
  // clang-format on
  std::string error;
  const auto value = decodeObject(bytes, {}, &error);
  ASSERT_TRUE(value) << error;
  EXPECT_EQ(
      writeJson(*value),
      R"({"a":null,"b":true,"c":-1,"d":-2,"e":1.5,"f":"hi","g":[true,false],"h":[1,-1],"i":[256],"j":[5],)"
      R"("k":[4294967296],"l":[1.5],"m":[1.5],"n":["x",""],"o":"y"})");
}

TEST(Wire, RefusesWhatCostsTooMuch) {
  const auto nested = [](int depth) {
    Value value = Value::object();
    for (int i = 1; i < depth; ++i) value = Value::object({{"x", value}});
    return value;
  };
  std::string bytes;
  appendObject(bytes, nested(32));
  EXPECT_TRUE(decodeObject(bytes));
  EXPECT_FALSE(decodeObject(bytes, {.deepest = 31}));
  EXPECT_THROW(appendObject(bytes, nested(33)), std::length_error);

  Value many = Value::list();
  for (int i = 0; i < 32768; ++i) many.push(i);
  const std::string before = bytes;
  EXPECT_THROW(appendObject(bytes, Value::object({{"first", 1}, {"many", many}})), std::length_error);
  EXPECT_EQ(bytes, before);

  struct Case {
    std::string name, stream;
    WireLimits limits;
  };
  const std::string bomb = encodeMessage({1, 13, Value::object({{"text", std::string(1 << 20, 'x')}})});
  ASSERT_LT(bomb.size(), 10000u);
  const std::string valid = encodeMessage({1, 13, kShip});
  const Case cases[] = {
      {"unpacks to more than allowed", bomb, {.mostBytes = 100000}},
      {"announces more than allowed", "\x88\x7f\xff\xff\xff"s, {}},
      {"many values", valid, {.mostValues = 5}},
      {"a list longer than its bytes", "\x80\x00\x09\x12\x00\x01\x00\x01x\x11\xff\xff"s, {}},
      {"text instead of a frame", "GET / HTTP/1.1\r\n\r\n", {}},
      {"encrypted", "\xc0" + valid.substr(1), {}},
      {"packed rubbish", "\xa0" + valid.substr(1), {}},
      {"no controller", "\x80\x00\x03\x12\x00\x00"s, {}},
  };
  for (const Case& broken : cases) {
    MessageReader reader(broken.limits);
    reader.feed(broken.stream);
    EXPECT_FALSE(reader.next()) << broken.name;
    EXPECT_NE(reader.broken(), "") << broken.name;
    reader.feed(valid);
    EXPECT_FALSE(reader.next()) << broken.name << ": a broken stream stays broken";
  }
}

}  // namespace
}  // namespace quennary
