#include "server/Feature.h"
#include "server/campaign.h"

#include <algorithm>

// Presents for the first seven days on which a new lord comes. They needn't follow each other: who stays away loses nothing.
namespace server {

namespace {

constexpr int system = 31; // of unlock_config

struct SevenDays {
	int64_t loginDays = 0, updateTimestamp = 0;
	std::vector<int64_t> rewardData; // the days whose present he has
	FIELDS(loginDays, updateTimestamp, rewardData)
};

SevenDays daysOf(const Player &player)
{
	return engine::fromRecord<SevenDays>(player.state("sevenDaySync"));
}

void keep(Player &player, const SevenDays &days)
{
	Value record = engine::toRecord(days), state = player.state("sevenDaySync");
	for (auto [name, value] : record.entries())
		state.set(name, value);
	player.push("sevenDaySync", record);
}

void countDay(Player &player)
{
	SevenDays days = daysOf(player);
	const Value &presents = player.world().table("seven_login");
	auto all = int64_t(presents.size());
	constexpr int64_t stillNew = 7 * World::secondsOfDay;
	if (!days.updateTimestamp && player.now() - player.lord().createTime >= stillNew) { // a kingdom from before there were any
		days.loginDays = all;
		for (const Value &row : presents.items())
			days.rewardData.push_back(row["loginTime"].toWhole());
	}
	if (days.loginDays == all && days.updateTimestamp)
		return;
	days.loginDays = std::min(days.loginDays + 1, all);
	days.updateTimestamp = player.now();
	keep(player, days);
}

void heard(Player &player, const Happening &deed)
{
	if (deed.what == DeedEnum::LOGGED_IN)
		countDay(player);
}

void load(Player &player) // who was greeted today before there were any
{
	if (!daysOf(player).updateTimestamp)
		countDay(player);
}

Answer sevenDayReward(Player &player, const Value &)
{
	if (!isUnlocked(player, system))
		return Answer::refused("WRONG_PARAMETER");
	SevenDays days = daysOf(player);
	std::vector<Item> reward;
	for (const Value &row : player.world().table("seven_login").items())
		if (int64_t day = row["loginTime"].toWhole();
			day <= days.loginDays && std::ranges::find(days.rewardData, day) == days.rewardData.end()) {
			addTo(reward, costs(row["reward"]));
			days.rewardData.push_back(day);
		}
	keep(player, days);
	player.give(reward);
	return Value::table({{"reward", engine::toRecord(reward)}});
}

const Register sevenDays{{.name = "sevenDay", .requests = {{"sevenDayReward", sevenDayReward}}, .load = load, .heard = heard}};

} // namespace

} // namespace server
