/*
 * Lets developers change a player or the running events by typed commands, which the table at the
 * end joins to their functions. Some functions take the Player who asks, while those for events
 * take the Server and act on the calendar that everybody shares. Arguments come as a table with
 * names or as a list by position, and argument() is given both the place and the name. Several
 * commands accept one record or a list of them and wrap the single one, so that one loop serves
 * both.
 */
#include "engine/base/Enum.h"
#include "engine/files/Json.h"
#include "server/Commands.h"
#include "server/ResourceEnum.h"
#include "server/Server.h"
#include "server/alliance.h"
#include "server/campaign.h"
#include "server/guard.h"
#include "server/heroGrowth.h"
#include "server/subscription.h"

#include <algorithm>

// What developers give themselves: things, heroes, deeds.
namespace server {

namespace {

Answer echo(Player &, const Value &args)
{
	return Value::table({{"result", engine::Json::encode(args)}});
}

// One thing or a list of them; below 0 takes away, at most what is there.
Answer addResource(Player &player, const Value &args)
{
	// A "type" at the top means that args is itself one thing.
	Value list = args["type"] ? Value::list({args}) : args;
	for (const Value &one : list.items()) {
		Item item{one["type"].toInt(), one["id"].toWhole(), one["count"].toWhole(1)};
		if (item.type < 1)
			return Answer::refused("WRONG_PARAMETER");
		if (item.count >= 0) {
			player.give({item});
			continue;
		}
		// From here the count is positive: -50 where 30 are there becomes min(50, 30) = 30, so the
		// payment asks for no more than he has.
		item.count = std::min(-item.count, player.count(item));
		if (!player.pay({item}))
			return Answer::refused("WRONG_PARAMETER");
	}
	return {};
}

// Everything, or only these things.
Answer clearBag(Player &player, const Value &args)
{
	// No ids at all means everything. The things are gathered first and paid together, so the bag
	// doesn't change while it is being walked through.
	auto chosen = engine::fromRecord<std::vector<int64_t>>(args);
	std::vector<Item> all;
	for (auto [id, count] : player.items())
		if (count > 0 && (chosen.empty() || std::ranges::count(chosen, id)))
			all.push_back({ResourceTypeEnum::ITEM, id, count});
	return player.pay(all) ? Answer() : Answer::refused("WRONG_PARAMETER");
}

// A hero who is there gets these levels, another one comes with them.
bool addHero(Player &player, const Value &wish)
{
	int heroID = wish["heroID"].toInt();
	const Value &row = player.world().table("hero_template")[heroID];
	if (!row)
		return false;
	// Only a hero who isn't there is given. He is looked up again afterwards, because the levels
	// are written straight into the player's own record.
	if (!player.lord().hero(heroID))
		player.give({{ResourceTypeEnum::HERO, heroID, 1}});
	Hero *hero = player.lord().hero(heroID);
	if (!hero)
		return false;
	// A level that isn't named keeps its value and one below 0 becomes 0: at level 12, no wish
	// leaves 12 and -3 gives 0.
	auto set = [&](int &level, const char *name) { level = std::max(0, wish[name].toInt(level)); };
	set(hero->level, "level");
	// Without a wish the quality is worked out from the hero, whose new level is already set by
	// then. The order of these two lines therefore matters.
	hero->quality = wish["quality"] ? std::max(0, wish["quality"].toInt()) : soundQuality(*hero, tablesOf(player.world()));
	set(hero->skillLv, "skillLevel");
	set(hero->breakLv, "breakLv");
	set(hero->talentLv, "talentLv");
	// Told once, after all the fields are set, so that nobody hears of a half-changed hero.
	player.heroChanged(*hero);
	return true;
}
Answer addhero(Player &player, const Value &args)
{
	Value list = args["heroID"] ? Value::list({args}) : args;
	for (const Value &one : list.items())
		if (!addHero(player, one))
			return Answer::refused("WRONG_PARAMETER");
	return {};
}

Answer did(Player &player, const Value &args)
{
	// The deed is looked up by its name in the enum, so a new member of DeedEnum can be used here
	// without a change. "did BATTLE_WON 3" reports one deed with count 3; without a number the
	// count is 1.
	auto deed = engine::membersOf<DeedEnum>().value(argument(args, 1, "deed").toText());
	if (!deed)
		return Answer::refused("a deed is needed, as BATTLE_WON");
	player.happened({.what = DeedEnum::Number(*deed),
					 .count = argument(args, 2, "count").toWhole(1),
					 .which = argument(args, 3, "which").toWhole()});
	return {};
}

Answer addDress(Player &player, const Value &args)
{
	int64_t id = argument(args, 2, "id").toWhole();
	const Value &row = player.world().table("decorate")[Value(id)];
	const Value &dressType = argument(args, 1, "dressType");
	// The type is only a cross-check: 0 or none skips it, any other must be that of the row.
	if (!row || (dressType.toInt() && dressType != row["type"]))
		return Answer::refused("WRONG_PARAMETER");
	player.give({{ResourceTypeEnum::SKIN, id, 1}});
	return {};
}

Answer clearHero(Player &player, const Value &)
{
	player.heroChanged(Hero{}); // so that a refusal would take it back
	player.lord().heroInfos.clear();
	// The parties hold hero lists of their own, which would otherwise still name heroes who are
	// gone. Each party is a copy of a Value, but it refers to the record in the player's state, so
	// setting it changes that state.
	for (const Value &kind : player.state("heroPartySync")["partys"].items())
		for (Value party : kind["group"].items())
			party.set("heroInfos", Value::list());
	player.push("heroSync", Value::table({{"heroInfos", Value::list()}, {"maxNum", 200}}));
	// A clone, so that the message holds the parties as they are now and shares nothing with the
	// state.
	player.push("heroPartySync", player.state("heroPartySync").clone());
	return {};
}

Answer addTroops(Player &player, const Value &args)
{
	Value list = args["troopsID"] ? Value::list({args}) : args;
	for (const Value &one : list.items()) {
		if (!player.world().table("guard_base")[one["troopsID"]])
			return Answer::refused("WRONG_PARAMETER");
		// A level below 1 is raised to 1, and a missing one is 1.
		addTroop(player, {.troopsID = one["troopsID"].toInt(), .level = std::max(1, one["level"].toInt(1)), .isRecruit = true});
	}
	return {};
}

Answer testDrop(Player &player, const Value &args) // a group's things by chance, so often
{
	constexpr int64_t most = 1000;
	int groupID = argument(args, 1, "groupID").toInt();
	if (!player.world().table("drop_group")[groupID])
		return Answer::refused("WRONG_PARAMETER");
	std::vector<Item> all;
	// At most 1000 draws, however many are asked for; 0 or fewer draws nothing. The things are
	// given together after the last draw, and the answer lists the same ones.
	for (int64_t i = std::min(argument(args, 2, "times").toWhole(1), most); i > 0; i--)
		addTo(all, {dropOf(player, groupID)});
	player.give(all);
	return Value::table({{"result", engine::Json::encode(engine::toRecord(all))}});
}

Answer subscribeFor(Player &player, const Value &args)
{
	// Without a number it is 30 days. The number goes on as it is, so -1 reaches subscribe, where
	// the table's usage text promises "for ever".
	subscribe(player, argument(args, 1, "days").toWhole(30));
	return {};
}

Answer addPresent(Player &player, const Value &args)
{
	int64_t goods = argument(args, 1, "cfgID").toWhole();
	if (!player.world().table("gift_config_new")[Value(goods)]["extraAllianceContent"] || !player.lord().allianceID)
		return Answer::refused("WRONG_PARAMETER");
	// Between 1 and 60 times: 0 becomes 1, and 500 becomes 60.
	for (int64_t i = std::clamp<int64_t>(argument(args, 2, "count").toWhole(1), 1, 60); i > 0; i--)
		sharePresent(player.world(), player.lord(), goods);
	return {};
}

// --- since when there is the kingdom

Answer setRegTime(Player &player, const Value &args)
{
	// The moment must lie between 1 and now, so the account can't begin in the future. The client
	// gets it together with the present time.
	int64_t time = argument(args, 1, "regTime").toWhole();
	if (time < 1 || time > player.now())
		return Answer::refused("WRONG_PARAMETER");
	player.lord().createTime = time;
	player.push("serverTimeSync", Value::table({{"time", player.now()}, {"openTime", time}}));
	return {};
}
Answer resetCreateTime(Player &player, const Value &)
{
	constexpr int64_t old = 60 * World::secondsOfDay;
	// A list with one number, which setRegTime finds by position as it would find "regTime" by
	// name. The time is 60 days back, so it passes the check there as long as the clock is past
	// that.
	return setRegTime(player, Value::list({player.now() - old}));
}

// --- events, which are everybody's: a line starts them once

bool hasEvent(const World &world, int id)
{
	return bool(world.table("activity_config")[id]);
}

// With the stages' own moments, where they are told.
void begin(World &world, int id, const std::vector<int64_t> &stages)
{
	// The event has to be started first, since that supplies the stages and the end which are
	// replaced below. If it didn't start, or no stages are told, nothing more is done.
	world.calendar().start(id);
	Activity *event = world.calendar().activity(id);
	if (!event || stages.empty())
		return;
	// How long the last stage lasts, taken before the stages are overwritten. With a start at 200
	// and an end at 260 it is 60; if the new last stage starts at 150, the end is 210, or 230 when
	// it is already 170. Counting from now at the earliest keeps the end from lying in the past.
	int64_t lastStage = event->endTimestamp - event->stageTimestamp.back();
	event->stageTimestamp = stages;
	event->endTimestamp = std::max(stages.back(), world.now()) + lastStage;
	Value changed = Value::table({{"activity", engine::toRecord(*event)}, {"syncType", "stageChange"}});
	for (auto &person : world.people())
		person->push("activityChange", changed);
}
Answer startActivity(Server &server, const Value &args)
{
	World &world = server.world();
	int id = argument(args, 1, "id").toInt();
	auto stages = engine::fromRecord<std::vector<int64_t>>(args["stageTimestamp"]);
	// The stages must be in order, because the first is taken for the beginning and the last for
	// the start of the final stage.
	if (!hasEvent(world, id) || !std::is_sorted(stages.begin(), stages.end()))
		return Answer::refused("WRONG_PARAMETER");
	// Told stages win over "beginTimestamp". With neither, or with a moment that has passed, the
	// event starts at once.
	int64_t begins = stages.empty() ? args["beginTimestamp"].toWhole() : stages.front();
	// The stages are copied into the lambda, since the local vector is gone when it runs.
	if (begins > world.now())
		world.later(begins - world.now(), [&world, id, stages] { begin(world, id, stages); });
	else
		begin(world, id, stages);
	return {};
}
Answer nextStage(Server &server, const Value &args)
{
	server.world().calendar().nextStage(argument(args, 1, "id").toInt());
	return {};
}
Answer finish(Server &server, const Value &args)
{
	server.world().calendar().finish(argument(args, 1, "id").toInt());
	return {};
}

// Each row has the name to type, the usage text and the function. Two names may share one:
// "gmOpenActivity" differs from "startActivity" just in which argument its usage names, and the
// function reads both.
const Command all[] = {
	{"echo", "{val = TEXT}", echo},
	{"addResource", "{{type = N, id = N, count = N}}  below 0 takes away", addResource},
	{"clearBag", "[{ITEM, ITEM}]", clearBag},
	{"addhero", "{{heroID = N, level = N, quality = N, skillLevel = N, breakLv = N, talentLv = N}}", addhero},
	{"addDress", "{dressType = N, id = N}", addDress},
	{"clearHero", "", clearHero},
	{"addTroopsList", "{{troopsID = N, level = N}}", addTroops},
	{"testDrop", "{groupID = N, times = N}", testDrop},
	{"addSubscribeTime", "{days = N}  -1: for ever", subscribeFor},
	{"addPresent", "{cfgID = N, count = N}  goods that bring the alliance something", addPresent},
	{"setRegTime", "{regTime = SECONDS}", setRegTime},
	{"resetCreateTime", "the account is two months old", resetCreateTime},
	{"startActivity", "{id = N, stageTimestamp = {SECONDS, SECONDS}}", startActivity},
	{"gmOpenActivity", "{id = N, beginTimestamp = SECONDS}", startActivity},
	{"skipActivityStage", "{id = N}", nextStage},
	{"finishActivity", "{id = N}", finish},
	{"gmCloseActivity", "{id = N}", finish},
	{"did", "DEED [TIMES] [WHICH]  as did BATTLE_WON 3; WHICH: the stage, hero or item", did},
};

} // namespace

} // namespace server
