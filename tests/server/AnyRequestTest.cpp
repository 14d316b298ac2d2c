#include "engine/net/Schema.h"
#include "server/Server.h"
#include "server/World.h"
#include "support/TempFolder.h"

#include <gtest/gtest.h>

#include <random>

using namespace test;
using engine::Schema;
using engine::Value;
using server::Server;

namespace {

// Requests as no honest game sends them: too early, without arguments, about what isn't there, with numbers that nobody has.
//
// ROUNDS=1500 ./dev test 'AnyRequest*' asks longer.
struct AnyRequestTest : testing::Test {
	test::TempFolder folder;
	double now = 1'800'000'000;
	std::mt19937 chance{1};
	std::vector<int64_t> numbers{0, 1, 2, 3, 5, 10, -1, -2, int64_t(1) << 31, int64_t(1) << 62, -(int64_t(1) << 62)};
	const std::vector<std::string> texts{"", "1", "mail_data_1", "\xff\xfe", R"({"a": [)", std::string(70'000, 'x')};

	const auto &oneOf(const auto &all) { return all[chance() % all.size()]; }
	void learn(const server::World &world) // some numbers that mean something
	{
		for (const char *table : {"synthesis", "shop_shelf", "shop_goods", "recruit_pool", "hunt_quarry", "hero_template",
								  "partner", "player_image", "character_plot", "battle_section", "item_base"})
			for (int count = 0; auto [id, row] : world.table(table).entries())
				if (count++ < 4)
					numbers.push_back(id.toWhole());
		for (int64_t house : {41, 47})
			numbers.push_back(house);
		numbers.push_back(world.today());
	}
	Value made(const Schema::Field &field, int depth)
	{
		switch (field.kind) {
		case Schema::Kind::integer: return oneOf(numbers);
		case Schema::Kind::boolean: return chance() % 2 == 1;
		case Schema::Kind::real: return -0.5;
		case Schema::Kind::record: return depth < 3 ? made(field.record, depth + 1) : Value();
		default: return oneOf(texts);
		}
	}
	Value made(const Schema::Record *record, int depth = 0)
	{
		Value content = Value::table();
		if (!record)
			return content;
		for (const Schema::Field &field : record->fields) {
			Value list = Value::list();
			for (auto i = field.isList ? chance() % 3 : 0; i > 0; i--)
				list.push(made(field, depth));
			if (chance() % 6)
				content.set(field.name, field.isList ? list : made(field, depth));
		}
		return content;
	}
};

} // namespace

TEST_F(AnyRequestTest, NonsenseBreaksNothingAndMakesNobodyRich)
{
	constexpr int64_t much = 10'000'000;
	const std::set<std::string> others{"loginauth", "loadData", "lostAnswers", "cheat", "tradeBuy"}; // no feature answers these
	const char *longer = std::getenv("ROUNDS");
	const int rounds = longer ? std::atoi(longer) : 3;
	auto schema = Schema::ofFolder("protocol");
	for (std::string kingdom : {"", "mira"}) {
		Server::Options options{.clock = [this] { return now; }, .folder = "of " + kingdom + "/", .kingdom = kingdom};
		auto began = std::make_unique<Server>(options);
		Server &run = *began;
		server::Player &lord = *run.enter("tom");
		learn(run.world());
		for (int round = 0; round < rounds; round++)
			for (const Schema::Message *message : schema->messages()) {
				if (message->isPush || others.contains(message->name))
					continue;
				EXPECT_TRUE(message->isAnswered)
					<< message->name << R"( needs a "response nil", or its client waits until it cuts the link)";
				Value asked = round ? made(message->request) : Value::table();
				for (int time : {1, 2}) {
					SCOPED_TRACE(message->name + " " + asked.dump().substr(0, 300) + ", " + std::to_string(time));
					now += static_cast<double>(chance() % 600);
					run.world().live();
					auto resources = lord.resources(), items = lord.items();
					std::string error = run.ask(lord, message->name, asked).error;
					EXPECT_NE(error, "INTERNAL_ERROR");
					if (!error.empty()) {
						EXPECT_EQ(lord.resources(), resources);
						EXPECT_EQ(lord.items(), items);
					}
					for (auto &[id, count] : lord.resources())
						EXPECT_TRUE(count >= 0 && count - resources[id] < much) << id << " " << count;
					for (auto &[id, count] : lord.items())
						EXPECT_TRUE(count >= 0 && count - items[id] < much) << id << " " << count;
				}
			}
		auto items = lord.items();
		began.reset();
		EXPECT_EQ(Server(options).enter("tom")->items(), items) << "kept, and read again";
	}
}
