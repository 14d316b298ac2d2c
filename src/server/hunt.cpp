#include "server/BattleEnum.h"
#include "server/Commands.h"
#include "server/Feature.h"
#include "server/campaign.h"
#include "server/eventStages.h"
#include "server/luck.h"

#include <numeric>

// The hunt: beasts that are beaten one after another, each stronger than the last one, and hunted again a few times a day. They
// bring coins, for which the lodge gives things from its shelf, by chance, until it is empty.
namespace server {

namespace {

constexpr int lodge = 41; // its row of unlock_config

const Value &variable(Player &player, const char *name)
{
	return player.world().table("hunt_variable")[1][name];
}

// What "huntSync" tells, opened for one answer. keep() writes it back and tells the client.
struct Hunt {
	int left = 0;           // hunts today
	int best = 0;           // the stage of the last quarry that he has beaten for the first time
	int shelf = 1;          // how many there have been, with this one
	std::vector<int> taken; // from it, by place
	FIELDS(left, best, shelf, taken)

	explicit Hunt(Player &of) : player(&of) { engine::readRecord(std::as_const(of).state("huntSync"), *this); }
	void keep() const
	{
		engine::writeRecord(player->state("huntSync"), *this);
		player->push("huntSync", player->state("huntSync").clone());
	}

	const Value &quarries() const { return player->world().table("hunt_quarry"); }
	bool isBeaten(int stage) const { return stage <= best; }
	bool isNext(int stage) const
	{
		for (auto [quarry, row] : quarries().entries())
			if (quarry.toInt() > best)
				return quarry == stage;
		return false;
	}

	Player *player;
};

bool isOpen(Player &player, const Value &asked)
{
	Hunt hunt(player);
	int stage = asked["sectionID"].toInt();
	bool isThere = isUnlocked(player, lodge) && hunt.quarries()[stage];
	return isThere && (hunt.isNext(stage) || (hunt.isBeaten(stage) && hunt.left > 0));
}

bool pass(Player &player, int stage)
{
	Hunt hunt(player);
	if (!hunt.isNext(stage))
		return false;
	hunt.best = stage;
	hunt.keep();
	return true;
}

// The first victory over a beast is free. Each later one takes a hunt, and brings nothing when none is left: he may have used
// them up since the battle began.
std::vector<Item> spoilsOf(Player &player, int stage, bool isFirst)
{
	Hunt hunt(player);
	if (!isFirst && hunt.left <= 0)
		return {};
	std::vector<Item> reward = costs(hunt.quarries()[stage]["reward"]);
	if (isFirst)
		addTo(reward, costs(variable(player, "firstReward")));
	else {
		hunt.left--;
		hunt.keep();
	}
	player.happened({.what = DeedEnum::HUNTED, .which = stage});
	return reward;
}

// All hunts that are left, on the strongest beast that he has beaten.
Answer huntQuick(Player &player, const Value &)
{
	Hunt hunt(player);
	if (!hunt.best)
		return Answer::refused("WRONG_PARAMETER");
	if (hunt.left <= 0)
		return Answer::refused("HUNT_NONE_LEFT");
	int hunts = std::exchange(hunt.left, 0);
	hunt.keep();
	std::vector<Item> reward;
	for (int i = 0; i < hunts; i++)
		addTo(reward, costs(hunt.quarries()[hunt.best]["reward"]));
	player.give(reward);
	player.happened({.what = DeedEnum::HUNTED, .count = hunts, .which = hunt.best});
	return Value::table({{"hunts", hunts}, {"reward", engine::toRecord(reward)}});
}

// --- the shelf

// How many still lie there, by place.
std::vector<int> onShelf(const Hunt &hunt)
{
	std::vector<int> left;
	for (const Value &row : hunt.player->world().table("hunt_shop").items()) {
		size_t place = left.size();
		left.push_back(row["count"].toInt() - (place < hunt.taken.size() ? hunt.taken[place] : 0));
	}
	return left;
}

// The place from which the next thing comes. What has been drawn before decides it, so nobody draws again by cutting the link.
size_t draw(Hunt &hunt, const std::vector<int> &left)
{
	hunt.taken.resize(left.size());
	int drawn = std::accumulate(hunt.taken.begin(), hunt.taken.end(), 0);
	battle::NRand luck = luckOf(*hunt.player, "hunt", hunt.shelf * 1000 + drawn);
	size_t place = drawByWeight(luck, left);
	hunt.taken[place]++;
	return place;
}

// As many as he can pay and still lie there. Whoever takes the last one gets a reward, and a full shelf.
Answer huntDraw(Player &player, const Value &asked)
{
	int64_t times = asked["times"].toWhole();
	if (times < 1 || times > variable(player, "mostDraws").toWhole())
		return Answer::refused("WRONG_PARAMETER");
	Hunt hunt(player);
	std::vector<int> places, left = onShelf(hunt);
	std::vector<Item> reward, soldOutReward;
	bool isEmpty = false;
	while (std::ssize(places) < times && !isEmpty && player.pay(costs(variable(player, "drawNeed")))) {
		size_t place = draw(hunt, left);
		places.push_back(int(place) + 1);
		addTo(reward, costs(Value::list({player.world().table("hunt_shop")[places.back()]["thing"]})));
		left[place]--;
		isEmpty = std::accumulate(left.begin(), left.end(), 0) <= 0;
	}
	if (places.empty())
		return Answer::refused("NOT_ENOUGH");
	if (isEmpty) {
		soldOutReward = costs(variable(player, "soldOutReward"));
		hunt.shelf++;
		hunt.taken.clear();
	}
	hunt.keep();
	player.give(reward);
	player.give(soldOutReward);
	return Value::table(
		{{"places", places}, {"reward", engine::toRecord(reward)}, {"soldOutReward", engine::toRecord(soldOutReward)}});
}

void newDay(Player &player)
{
	Hunt hunt(player);
	hunt.left = variable(player, "huntsADay").toInt();
	hunt.keep();
}

// --- for developers

Answer addHunts(Player &player, const Value &args)
{
	Hunt hunt(player);
	hunt.left += argument(args, 1, "num").toInt();
	hunt.keep();
	return {};
}

// A victory without a fight.
Answer bringDown(Player &player, const Value &args)
{
	int stage = argument(args, 1, "sectionID").toInt();
	if (!isOpen(player, Value::table({{"sectionID", stage}})))
		return Answer::refused("HUNT_NONE_LEFT");
	bool isFirst = pass(player, stage);
	player.give(spoilsOf(player, stage, isFirst));
	return {};
}
const Command huntCommands[] = {{"huntAddHuntCount", "{num = N}", addHunts}, {"huntBringDown", "{sectionID = N}", bringDown}};

const Register hunt{{.name = "hunt", .requests = {{"huntQuick", huntQuick}, {"huntDraw", huntDraw}}, .playerNewDay = newDay}};
const HostedBattles battles{eventStages(BattleTypeEnum::HUNT, {.isOpen = isOpen,
															   .pay = [](Player &, int) { return true; },
															   .pass = pass,
															   .rewardOf = spoilsOf,
															   .refusal = "HUNT_NONE_LEFT"})};

} // namespace

} // namespace server
