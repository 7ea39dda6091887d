#include <gtest/gtest.h>

#include "base/json.h"
#include "tests/server/test_server.h"

namespace quennary::server {
namespace {

TEST(Store, OnlyARealReceiptCreditsAndOnlyOnce) {
  TestServer server;
  const Value buyer = server.guest(), other = server.guest();
  const std::string order = "product=solar_pack_6&user=" + buyer["id"].text();
  EXPECT_EQ(server.web("POST", "/store/purchase", order).first, 403);
  TestClient client(server);
  client.play(buyer);
  const Value receipt = parseJson(server.web("POST", "/store/purchase", order).second).value();
  std::string proof = other["hash"].text();
  const auto show = [&](const Value& who, const std::string& data, const std::string& signature) {
    return server.account("androidBuyPack", {{"userid", who["id"].text()},
                                             {"data", data},
                                             {"signature", signature},
                                             {"accountid", buyer["id"].text()},
                                             {"proof", proof}});
  };
  const auto solar = [&] {
    client.ask("encashPack");
    client.settle();
    return server.control("get me solar").integer();
  };
  const int64_t before = solar();
  const std::string data = receipt["data"].text(), signature = receipt["signature"].text();
  Value dearer = parseJson(data).value();
  dearer.set("productId", "solar_pack_1");

  EXPECT_TRUE(show(buyer, data, signature).has("ERROR_CODE"));
  proof = buyer["hash"].text();
  EXPECT_TRUE(show(buyer, data, "forged").has("ERROR_CODE"));
  EXPECT_TRUE(show(other, data, signature).has("ERROR_CODE"));
  EXPECT_TRUE(show(buyer, writeJson(dearer), signature).has("ERROR_CODE"));
  EXPECT_EQ(solar(), before);
  for (int time = 0; time < 2; ++time) {
    EXPECT_EQ(show(buyer, data, signature)["productId"].text(), "solar_pack_6");
    EXPECT_EQ(solar(), before + 100);
  }
  // The page's payment needs no receipt.
  server.web("POST", "/store/pay", order);
  EXPECT_EQ(solar(), before + 200);
}

TEST(Store, ALevelPackageIsSoldOnlyDuringItsOneOffer) {
  TestServer server;
  const Value buyer = server.guest();
  TestClient client(server);
  client.play(buyer);
  const auto askAndBuy = [&] {
    client.ask("startLevelUpPack", {34});
    client.settle();
    return server.web("POST", "/store/pay", "product=level_34_package&user=" + buyer["id"].text()).first;
  };
  EXPECT_EQ(askAndBuy(), 403);
  server.control("set me xp 110040");
  EXPECT_EQ(askAndBuy(), 200);
  const Value rented = server.control("get me rented_items");
  EXPECT_GT(rented["509"].integer(), wallTime());
  EXPECT_GT(rented["506"].integer(), rented["509"].integer());
  EXPECT_EQ(askAndBuy(), 403);
}

}  // namespace
}  // namespace quennary::server
