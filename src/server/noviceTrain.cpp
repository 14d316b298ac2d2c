/*
 * Records which exercises a player reports as finished and pays one reward when each row of
 * novice_train is among them. Both requests open the saved record as an Exercises, change that
 * copy and call keep(), without which the change is lost.
 */
#include "server/Feature.h"
#include "server/campaign.h"

#include <algorithm>

// The exercises. Nobody can check a battle that a client fights by itself, so their reward is small and comes once.
namespace server {

namespace {

constexpr int system = 72; // of unlock_config

struct Exercises {
	std::vector<int64_t> done;
	bool isRewarded = false;
	// The player pointer stays out of the fields, so it is neither saved nor sent.
	FIELDS(done, isRewarded)

	explicit Exercises(Player &of) : player(&of) { engine::readRecord(std::as_const(of).state("noviceTrainSync"), *this); }
	void keep() const
	{
		engine::writeRecord(player->state("noviceTrainSync"), *this);
		player->push("noviceTrainSync", engine::toRecord(*this));
	}
	Player *player;
};

Answer noviceTrainDone(Player &player, const Value &asked)
{
	int64_t trainID = asked["trainID"].toWhole();
	if (!isUnlocked(player, system) || !player.world().table("novice_train")[trainID])
		return Answer::refused("WRONG_PARAMETER");
	Exercises own(player);
	// An exercise reported twice is answered alike, but is neither stored nor pushed again.
	if (std::ranges::find(own.done, trainID) == own.done.end()) {
		own.done.push_back(trainID);
		own.keep();
	}
	return {};
}

Answer noviceTrainReward(Player &player, const Value &)
{
	Exercises own(player);
	bool isComplete = true;
	for (auto [trainID, row] : player.world().table("novice_train").entries())
		isComplete = isComplete && std::ranges::find(own.done, trainID.toWhole()) != own.done.end();
	// Stays empty when something is missing or the reward was paid before; the client then gets an
	// empty list, not a refusal.
	std::vector<Item> reward;
	if (isComplete && !own.isRewarded) {
		reward = costs(player.world().table("novice_train_variable")[1]["reward"]);
		player.give(reward);
		own.isRewarded = true;
		own.keep();
	}
	return Value::table({{"reward", engine::toRecord(reward)}});
}

const Register noviceTrain{
	{.name = "noviceTrain", .requests = {{"noviceTrainDone", noviceTrainDone}, {"noviceTrainReward", noviceTrainReward}}}};

} // namespace

} // namespace server
