/*
 * Tests the looks that lords, heroes and partners wear, and the carriages that heroes are sent out
 * with. A look is made from items with skinUnlock, put on with skinWear and taken off by the
 * server when its time is over. Carriages go out, return after some time or for crystals, and are
 * then opened once. Several tests replace the client or the whole server midway, to show that the
 * outcome rests on the saved state and not on a connection.
 */
#include "battle/BattleUnitUtils.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/ServerFixture.h"
#include "server/attributes.h"
#include "server/replay.h"

using namespace test;
using namespace serverEnum;

namespace {

// mantle, coat and harlequin are looks to be made; silk, cloth and robe are items given to pay for
// such looks.
constexpr int64_t mantle = 870100003, coat = 870100005, harlequin = 870700007, harvest = 870500004, silk = 226040001,
				  cloth = 225020002, robe = 225030002, day = 86400;
constexpr int Thorn = 200100033;

struct LooksServerTest : ServerTest {
	std::unique_ptr<Server> run = start();
	std::unique_ptr<Client> client = std::make_unique<Client>(*run);
	// Looked up on each call, because a reference kept across a restart would point into the
	// server that is gone.
	server::Player &mira() { return *run->player("mira"); }
	int64_t code(const char *request, const Value &asked) { return client->ask(request, asked).userData.toWhole(); }
	int64_t make(int64_t skinID) { return code("skinUnlock", Value::table({{"skinID", skinID}})); }
	int64_t wear(int64_t lookID, bool isOn = true)
	{
		return code("skinWear", Value::table({{"lookID", lookID}, {"isOn", isOn}}));
	}
	// Searches all that this client has received, so a push from before counts too. A new client
	// starts with nothing heard.
	bool heard(const char *push)
	{
		return std::ranges::any_of(client->all, [&](auto &one) { return one.name == push; });
	}
	int64_t seenSuit() // by whoever asks for her card
	{
		return client->ask("playeInfoGet", Value::table({{"uid", mira().uid()}})).content["playeInfo"]["suitID"].toWhole();
	}
};

} // namespace

TEST_F(LooksServerTest, ALookIsMadeWornSeenAndRunsOut)
{
	enterKingdom(*client);
	EXPECT_EQ(make(mantle), server::errorCode("NOT_ENOUGH"));
	// With the store open the request itself is wrong. With it closed the look can be made, and
	// she merely lacks the material.
	for (auto [hasStore, answer] : {std::pair(true, "WRONG_PARAMETER"), {false, "NOT_ENOUGH"}}) {
		run->world().isStoreOpen = hasStore;
		EXPECT_EQ(make(870100001), server::errorCode(answer)) << "the tailor makes it where nobody can buy its fund";
	}
	EXPECT_EQ(wear(coat), server::errorCode("SKIN_NOT_OWNED"));

	mira().give({{ResourceTypeEnum::ITEM, cloth, 20}, {ResourceTypeEnum::ITEM, silk, 20}, {ResourceTypeEnum::ITEM, robe, 4}});
	// Two coats cost 4 cloth together, so 2 each. The second adds its time to the first.
	int64_t before = mira().count({ResourceTypeEnum::ITEM, cloth});
	EXPECT_EQ(make(coat), 0);
	EXPECT_EQ(make(coat), 0) << "again, to last longer";
	EXPECT_EQ(mira().count({ResourceTypeEnum::ITEM, cloth}), before - 4);
	EXPECT_EQ(make(mantle), 0);
	EXPECT_EQ(make(mantle), server::errorCode("SKIN_OWNED"));

	EXPECT_EQ(wear(coat), 0);
	EXPECT_TRUE(heard("playerBaseSync"));
	EXPECT_EQ(seenSuit(), coat);
	// One coat lasts seven days and would end here. Having been made twice it lasts fourteen,
	// which the next seven days use up.
	now += 7 * double(day);
	run->poll();
	EXPECT_EQ(seenSuit(), coat);
	now += 7 * double(day);
	run->poll();
	client->names();
	EXPECT_TRUE(heard("thingsExpired"));
	EXPECT_EQ(seenSuit(), 0);
	EXPECT_EQ(wear(coat), server::errorCode("SKIN_NOT_OWNED"));
	// The mantle has no end: it can't be made twice, and after two weeks it can still be worn.
	EXPECT_EQ(wear(mantle), 0);
	EXPECT_EQ(wear(mantle, false), 0);
	EXPECT_EQ(seenSuit(), 0);
}

// A kingdom keeps of which kind a look was when it came; the garden used to be a partner's, and nobody could be shown there.
TEST_F(LooksServerTest, ALookThatHasBecomeAnotherKindIsWorn)
{
	constexpr int64_t garden = 870600001;
	enterKingdom(*client);
	mira().give({{ResourceTypeEnum::SKIN, garden, 1}});
	// skin is a handle into the saved state, so set puts the old kind there.
	for (Value skin : mira().state("skinSync")["skins"].items())
		if (skin["lookID"] == garden)
			skin.set("type", int(SkinTypeEnum::PARTER_SCENCE));
	// Entering again is what corrects the kind, so she has to leave first.
	client = std::make_unique<Client>(*run);
	enterKingdom(*client);
	bool isScene = false;
	for (const Value &skin : mira().state("skinSync")["skins"].items())
		isScene |= skin["lookID"] == garden && skin["type"] == int(SkinTypeEnum::KING_BACK_GROUND);
	EXPECT_TRUE(isScene);
	EXPECT_EQ(wear(garden), 0);
}

TEST_F(LooksServerTest, HeroesAndPartnersHelpAsLongAsTheyWearThem)
{
	enterKingdom(*client);
	auto training = [&] { return server::attributeOf(mira(), AttributeTypeEnum::TRAIN_COLLECT_EX_PRECENT); };
	mira().give({{ResourceTypeEnum::ITEM, cloth, 20}, {ResourceTypeEnum::FEAT, ResourceIDEnum::FEAT, 1000}});
	// Whether she has Thorn already depends on how the kingdom begins. The refusal can be checked
	// only without him.
	if (!mira().lord().hero(Thorn)) {
		EXPECT_EQ(make(harlequin), server::errorCode("SKIN_NOBODY"));
		mira().give({{ResourceTypeEnum::HERO, Thorn, 1}});
	}
	int64_t before = training();
	// Owning a look gives nothing yet. The 200 come when he puts it on and must go when it runs
	// out.
	ASSERT_EQ(make(harlequin), 0);
	EXPECT_EQ(training(), before) << "it only hangs there";
	EXPECT_EQ(wear(harlequin), 0);
	EXPECT_EQ(training(), before + 200);
	Value unit = server::battleUnits(run->world()).createCombatUnit(engine::toRecord(*mira().lord().hero(Thorn)));
	EXPECT_EQ(unit["avatarID"].toInt(), 101310033) << "and he fights in it";
	// The new client doesn't enter, so nobody is there when the look ends. It has heard nothing so
	// far, and thingsExpired can therefore only reach it after she is back.
	client = std::make_unique<Client>(*run); // away
	run->poll();
	now += 8 * double(day);
	run->poll();
	EXPECT_EQ(mira().lord().hero(Thorn)->skinID, 0) << "taken off though she is away";
	EXPECT_EQ(training(), before);
	enterKingdom(*client);
	EXPECT_TRUE(heard("thingsExpired")) << "she hears of it when she is back";
}

TEST_F(LooksServerTest, ACarriageGoesOutAndItsPresentsWaitOnce)
{
	enterKingdom(*client);
	auto queue = [&](int index) { return mira().state("diplomacySync")["queues"].at(index); };
	auto ask = [&](const char *request, int index, int heroID = 0) {
		return code(request, Value::table({{"queueIndex", index}, {"heroID", heroID}}));
	};
	auto ofCarriage = [&](const char *request, int index) { return code(request, Value::table({{"queueIndex", index}})); };
	ASSERT_EQ(mira().state("diplomacySync")["queues"].size(), 3u);
	constexpr int hero = 200100001, other = 200100002, tax = 31, hour = 3600;

	// The hero first collects taxes and is then sent away. Going abroad frees his old post, but
	// while he is abroad he can take neither a post nor another carriage.
	EXPECT_EQ(code("dispatchHero", Value::table({{"dispatchType", tax}, {"heroID", hero}})), 0);
	EXPECT_EQ(ask("diplomacyDispatch", 1, hero), 0);
	EXPECT_EQ(client->last.content["dispatchs"].size(), 2u) << "he has left the taxes";
	EXPECT_EQ(ask("diplomacyDispatch", 2, hero), server::errorCode("HERO_ABROAD"));
	EXPECT_EQ(code("dispatchHero", Value::table({{"dispatchType", tax}, {"heroID", hero}})), server::errorCode("HERO_ABROAD"));
	EXPECT_EQ(ofCarriage("diplomacyOpen", 1), server::errorCode("CARRIAGE_NOT_READY"));

	EXPECT_EQ(ask("diplomacyDispatch", 2, other), 0);
	int64_t left = queue(2)["endTimeStamp"].toWhole() - int64_t(now), crystals = mira().count({ResourceTypeEnum::CRYSTAL});
	// Leaves an hour and a second, 3601 seconds. Begun hours count as whole ones, so the price is
	// 2 * 10 crystals.
	now += double(left - hour - 1);
	EXPECT_EQ(ofCarriage("diplomacyQuickFinish", 2), 0);
	EXPECT_EQ(mira().count({ResourceTypeEnum::CRYSTAL}), crystals - 2 * 10) << "a second hour has begun";
	EXPECT_EQ(ofCarriage("diplomacyQuickFinish", 2), server::errorCode("CARRIAGE_NOT_READY"));
	EXPECT_EQ(ask("diplomacyDispatch", 3, 200100005), 0);
	// Half an hour is left, which costs 10 more and makes 30 since crystals was read.
	now = queue(3)["endTimeStamp"].toReal() - hour / 2;
	EXPECT_EQ(ofCarriage("diplomacyQuickFinish", 3), 0);
	EXPECT_EQ(mira().count({ResourceTypeEnum::CRYSTAL}), crystals - 3 * 10) << "the last hour costs something, too";

	client = std::make_unique<Client>(*run);
	run->poll();
	now += double(day);
	// Assigning start() directly would build the new server while the old one still lived, so the
	// old one is ended first.
	run = nullptr; // and the server ends, too
	run = start();
	client = std::make_unique<Client>(*run);
	enterKingdom(*client);
	EXPECT_EQ(ofCarriage("diplomacyOpen", 1), 0);
	EXPECT_FALSE(client->last.content["resources"].empty());
	// The first opening has emptied the carriage, and the restart must not have brought its
	// presents back. It can't leave again until it has rested; three hours are enough.
	EXPECT_EQ(ofCarriage("diplomacyOpen", 1), server::errorCode("CARRIAGE_NOT_READY"));
	EXPECT_EQ(ask("diplomacyDispatch", 1, hero), server::errorCode("CARRIAGE_NOT_READY")) << "it rests";
	now += 3 * hour;
	EXPECT_EQ(ask("diplomacyDispatch", 1, hero), 0);
}
