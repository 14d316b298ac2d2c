#include "server/Commands.h"
#include "server/Feature.h"
#include "server/campaign.h"
#include "server/luck.h"

// Adverts that pay. The server hands each one out, and pays for it once: when as much time has passed as it takes to watch it.
namespace server {

namespace {

constexpr int64_t usualWait = 600;
constexpr int adRewardSystem = 46; // SystemDef::SystemID::ADREWARD

// What "adDataSync" tells, opened for one answer. keep() writes it back.
struct Adverts {
	int rewardTimes = 0; // today
	int64_t lastRewardTime = 0;
	FIELDS(rewardTimes, lastRewardTime)

	explicit Adverts(Player &of) : player(of) { engine::readRecord(std::as_const(of).state("adDataSync"), *this); }
	void keep() const { engine::writeRecord(player.state("adDataSync"), *this); }
	const Value &rules() const { return player.world().table("ad_reward")[1]; }
	std::string refusal() const // why there is none now; "": there is
	{
		if (!isUnlocked(player, adRewardSystem))
			return "WRONG_PARAMETER";
		if (rewardTimes >= rules()["limitTime"].toInt(5))
			return "AD_LIMIT";
		return player.now() < lastRewardTime + rules()["successCD"].at(rewardTimes).toWhole(usualWait) ? "AD_TOO_EARLY" : "";
	}

	Player &player;
};

// The day's adverts begin anew; what has been promised for a running one stays.
void newDay(Player &player)
{
	Adverts adverts(player);
	if (!std::exchange(adverts.rewardTimes, 0))
		return;
	adverts.keep();
	player.push("adDataSync", player.state("adDataSync").clone());
}

Answer adBegin(Player &player, const Value &asked)
{
	Adverts adverts(player);
	std::string uuid = asked["uuid"].toText(), refusal = adverts.refusal();
	if (!refusal.empty())
		return Answer::refused(refusal);
	const Value &films = player.world().table("ad_film");
	if (uuid.empty() || films.empty())
		return Answer::refused("WRONG_PARAMETER");
	Value state = player.state("adverts");
	int64_t begun = state["begun"].toWhole() + 1;
	int filmID = 1 + int(begun % int64_t(films.size()));
	int64_t seconds = films[filmID]["seconds"].toWhole();
	state.set("begun", begun);
	state.set("running", Value::table({{"uuid", uuid}, {"end", player.now() + seconds}}));
	return Value::table({{"filmID", filmID}, {"seconds", seconds}});
}

// [draws, chance in ten thousandths, things] each: every draw that succeeds gives one of the things.
std::vector<Item> drawn(const Value &pools, battle::NRand &luck)
{
	std::vector<Item> won;
	for (const Value &pool : pools.items()) {
		std::vector<Item> things = costs(pool.at(3));
		for (int i = 0; i < pool.at(1).toInt() && !things.empty(); i++)
			if (luck.chance(pool.at(2).toInt()))
				addTo(won, {things[size_t(luck.RandomInt(0, int(things.size()) - 1))]});
	}
	return won;
}

Answer adWatched(Player &player, const Value &asked)
{
	Value state = player.state("adverts"), running = state["running"];
	if (!running || running["uuid"] != asked["uuid"])
		return Answer::refused("WRONG_PARAMETER");
	Adverts adverts(player);
	if (player.now() < running["end"].toWhole())
		return Answer::refused("AD_TOO_EARLY");
	state.remove("running");
	adverts.rewardTimes++;
	adverts.lastRewardTime = player.now();
	adverts.keep();
	battle::NRand luck = luckOf(player, "advert", state["begun"].toWhole());
	std::vector<Item> won = drawn(adverts.rules()["clientRandomReward"], luck);
	player.give(won);
	Value told = player.state("adDataSync").clone();
	told.set("list", engine::toRecord(won));
	return told;
}

// --- for developers

Answer reward(Player &player, const Value &) // as if one had been seen to its end
{
	player.state("adverts").set("running", Value::table({{"uuid", "developer"}, {"end", player.now()}}));
	Answer paid = adWatched(player, Value::table({{"uuid", "developer"}}));
	if (paid.error.empty())
		player.push("adSuccessSync", paid.content);
	return paid;
}
const Command rewardCommand{"adRewardCheat", "", reward};

const Register advert{{.name = "advert", .requests = {{"adBegin", adBegin}, {"adWatched", adWatched}}, .playerNewDay = newDay}};

} // namespace

} // namespace server
