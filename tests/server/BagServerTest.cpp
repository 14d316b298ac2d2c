#include "server/Errors.h"
#include "server/ServerFixture.h"

using namespace test;

TEST_F(ServerTest, TheBagGivesOnlyWhatItsThingsAreWorth)
{
	auto run = start();
	auto client = std::make_unique<Client>(*run);
	auto enter = [&] {
		client->names();
		client->ask("loginauth", account("mira"));
		client->send("loadData");
		client->names();
	};
	enter();
	auto some = [](int64_t id, int64_t num) { return Value::table({{"itemCfgID", id}, {"num", num}}); };
	auto use = [&](int64_t id, int64_t num, const Value &indexes = Value::list()) {
		return Value::table({{"items", Value::list({some(id, num)})}, {"indexes", indexes}});
	};
	auto make = [](int64_t id, int64_t num) { return Value::table({{"composeID", id}, {"num", num}}); };
	constexpr int64_t purse = 221010001, choice = 221050002, shard = 223010033, lantern = 243010001, silk = 226040001;
	struct {
		const char *request;
		Value asked;
		int code;
	} cases[] = {{"itemUse", use(purse, 7), server::NOT_ENOUGH},
				 {"itemUse", use(purse, -1), server::WRONG_PARAMETER},
				 {"itemUse", use(silk, 1), server::WRONG_PARAMETER},
				 {"itemUse", use(choice, 1), server::WRONG_PARAMETER},
				 {"itemUse", use(choice, 1, Value::list({1, 2})), server::WRONG_PARAMETER},
				 {"itemUse", use(choice, 1, Value::list({5})), server::WRONG_PARAMETER},
				 {"itemSell", some(purse, 1), server::WRONG_PARAMETER},
				 {"itemSell", some(silk, 5), server::NOT_ENOUGH},
				 {"itemSynthesis", some(shard, 1), server::NOT_ENOUGH},
				 {"itemExchange", make(101, 1), server::WRONG_PARAMETER},
				 {"itemExchange", make(1, 6), server::NOT_ENOUGH},
				 {"itemExchange", make(1, INT64_MAX), server::WRONG_PARAMETER},
				 {"itemUse", use(lantern, 1), 0},
				 {"itemSell", some(silk, 4), 0}};
	for (auto &c : cases)
		EXPECT_EQ(client->ask(c.request, c.asked).userData.toInt(), c.code) << c.request << " " << c.asked.dump();

	now += 4 * 86400; // the feast is over
	EXPECT_EQ(client->ask("itemUse", use(lantern, 1)).userData.toInt(), server::ITEM_EXPIRED);
	client = std::make_unique<Client>(*run);
	enter();
	bool isThere = false;
	for (auto &one : client->all)
		if (one.name == "itemSync")
			for (const Value &item : one.content["itemChanges"].items())
				isThere |= item["itemCfgID"] == lantern;
	EXPECT_FALSE(isThere);
}
