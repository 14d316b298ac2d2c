#include "server/council.h"

#include "server/Commands.h"
#include "server/DiplomacyEnum.h"
#include "server/Feature.h"
#include "server/campaign.h"

#include <algorithm>

// The council: heroes who know enough hold posts, grow stronger by them, and may look after the kingdom's houses.
namespace server {

std::vector<Minister> ministers(Player &player)
{
	return engine::fromRecord<std::vector<Minister>>(std::as_const(player).state("councilSync")["ministers"]);
}

int placeShare(Player &player, int dispatchType)
{
	const Value &row = player.world().table("dispatch_position")[dispatchType];
	for (const Value &one : player.state("dispatchSync")["dispatchs"].items()) {
		int heroID = one["heroID"].toInt();
		if (one["dispatchType"] != dispatchType || !player.lord().hero(heroID))
			continue;
		auto council = ministers(player);
		auto minister = std::ranges::find(council, heroID, &Minister::heroID);
		return row["least"].toInt() + row["share"].toInt() * (minister == council.end() ? 0 : minister->classLv);
	}
	return 0;
}

int houseShare(Player &player, int systemID)
{
	int percent = 0;
	for (const Value &place : player.world().table("dispatch_default")[systemID]["dispatchPos"].items())
		percent += placeShare(player, place.toInt());
	return percent;
}

namespace {

// Keeps a minister as he is now, and tells the client.
void keep(Player &player, const Minister &minister)
{
	auto all = ministers(player);
	auto known = std::find_if(all.begin(), all.end(), [&](const Minister &one) { return one.heroID == minister.heroID; });
	if (known == all.end())
		all.push_back(minister);
	else
		*known = minister;
	Value state = player.state("councilSync"), change = Value::table({{"ministers", Value::list({engine::toRecord(minister)})}});
	state.set("ministers", engine::toRecord(all));
	player.push("councilChange", change);
}

Minister ministerOf(Player &player, int heroID)
{
	for (const Minister &one : ministers(player))
		if (one.heroID == heroID)
			return one;
	return {.heroID = heroID};
}

const Value &postRow(Player &player, int post)
{
	return player.world().table("council_position")[post];
}

Answer councilPositionLvUp(Player &player, const Value &asked)
{
	Hero *hero = player.lord().hero(asked["heroID"].toInt());
	if (!hero)
		return Answer::refused("WRONG_PARAMETER");
	Minister minister = ministerOf(player, hero->heroID);
	const Value &next = postRow(player, minister.classLv + 1);
	if (!next || minister.heroLv < next["knowledgeNeed"].toWhole())
		return Answer::refused("COUNCIL_NOT_READY");
	minister.classLv++;
	hero->positionLv = minister.classLv;
	player.heroChanged(*hero);
	keep(player, minister);
	player.happened({.what = DeedEnum::MINISTER_APPOINTED, .which = hero->heroID});
	return Value::table({{"minister", engine::toRecord(minister)}});
}

// Once for each post, when somebody has reached it.
Answer councilPositionReward(Player &player, const Value &asked)
{
	constexpr int received = 2;
	int post = asked["rewardID"].toInt();
	auto all = ministers(player);
	bool isReached = std::any_of(all.begin(), all.end(), [&](const Minister &one) { return one.classLv >= post; });
	Value rewards = listIn(player.state("councilSync"), "rewards");
	for (const Value &one : rewards.items())
		if (one["rewardID"] == post)
			return Answer::refused("WRONG_PARAMETER");
	if (post < 1 || !postRow(player, post) || !isReached)
		return Answer::refused("COUNCIL_NOT_READY");
	Value taken = Value::table({{"rewardID", post}, {"taskStatus", received}});
	rewards.push(taken);
	player.push("councilChange", Value::table({{"rewards", Value::list({taken.clone()})}}));
	std::vector<Item> reward = costs(postRow(player, post)["reward"]);
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

// --- heroes in the kingdom's houses

bool isOpen(Player &player, int dispatchType)
{
	for (const Value &row : player.world().table("dispatch_position").items())
		if (row["dispatchType"] == dispatchType) {
			for (const Value &condition : row["unlock"].items())
				if (!isMet(player, condition))
					return false;
			return true;
		}
	return false;
}

Answer dispatchHero(Player &player, const Value &asked)
{
	int type = asked["dispatchType"].toInt(), heroID = asked["heroID"].toInt();
	if (heroID && !player.lord().hero(heroID))
		return Answer::refused("WRONG_PARAMETER");
	if (!isOpen(player, type))
		return Answer::refused("DISPATCH_POST_LOCKED");
	if (placeOf(player, heroID) >= DiplomacyPostEnum::DIPLOMACY_ONE)
		return Answer::refused("HERO_ABROAD");
	Value changed = sendHero(player, type, heroID);
	if (heroID)
		player.happened({.what = DeedEnum::DISPATCHED, .which = heroID});
	return Value::table({{"dispatchs", changed}});
}

// --- for developers

Answer setPost(Player &player, const Value &args)
{
	Hero *hero = player.lord().hero(argument(args, 1, "heroID").toInt());
	int post = argument(args, 2, "councilLv").toInt();
	if (!hero || (post && !postRow(player, post)))
		return Answer::refused("WRONG_PARAMETER");
	Minister minister = ministerOf(player, hero->heroID);
	minister.classLv = hero->positionLv = post;
	player.heroChanged(*hero);
	keep(player, minister);
	return {};
}
Answer learn(Player &player, const Value &args)
{
	int heroID = argument(args, 1, "heroID").toInt();
	if (player.lord().hero(heroID)) // the console asks for every hero there is
		addKnowledge(player, heroID, argument(args, 2, "addExp").toWhole());
	return {};
}
const Command councilCommands[] = {{"heroCouncilLv", "{heroID = N, councilLv = N}", setPost},
								   {"addLearningExp", "{heroID = N, addExp = N}", learn}};

const Register council{{.name = "council",
						.requests = {{"councilPositionLvUp", councilPositionLvUp},
									 {"councilPositionReward", councilPositionReward},
									 {"dispatchHero", dispatchHero}}}};

} // namespace

int placeOf(Player &player, int heroID)
{
	for (const Value &one : player.state("dispatchSync")["dispatchs"].items())
		if (heroID && one["heroID"] == heroID)
			return one["dispatchType"].toInt();
	return 0;
}

Value sendHero(Player &player, int dispatchType, int heroID)
{
	Value kept = Value::list(), changed = Value::list();
	for (const Value &one : player.state("dispatchSync")["dispatchs"].items()) {
		bool isLeft = heroID && one["heroID"] == heroID && one["dispatchType"] != dispatchType;
		if (isLeft)
			changed.push(Value::table({{"dispatchType", one["dispatchType"]}, {"heroID", 0}}));
		else if (one["dispatchType"] != dispatchType)
			kept.push(one);
	}
	Value now = Value::table({{"dispatchType", dispatchType}, {"heroID", heroID}});
	changed.push(now);
	if (heroID)
		kept.push(now);
	player.state("dispatchSync").set("dispatchs", kept);
	return changed.clone();
}

void addKnowledge(Player &player, int heroID, int64_t knowledge)
{
	Minister minister = ministerOf(player, heroID);
	minister.heroLv += knowledge;
	keep(player, minister);
	player.happened({.what = DeedEnum::KNOWLEDGE_GOT, .count = knowledge, .which = heroID});
}

bool canAnybodyLearn(Player &player)
{
	int64_t most = 0;
	for (const Value &post : player.world().table("council_position").items())
		most = std::max(most, post["knowledgeNeed"].toWhole());
	return std::ranges::any_of(player.lord().heroInfos,
							   [&](const Hero &hero) { return ministerOf(player, hero.heroID).heroLv < most; });
}

} // namespace server
