#include "server/Feature.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/attributes.h"
#include "server/campaign.h"
#include "server/luck.h"

#include <algorithm>

// The daily check-in: the stars tell a result, once a day for nothing, and as often as the player pays. Paid ones bring a buff
// until the day ends; a later one takes the place of the last. Days with a check-in add up to presents.
namespace server {

namespace {

struct CheckIn {
	int64_t checkInTime = 0, seniorTime = 0;
	int seniorCount = 0, lastRewardIndex = 0, seniorIndex = 0, oldIndex = 0, days = 0;
	std::vector<int> boxIDs;
	bool isSenior = false;
	FIELDS(checkInTime, seniorTime, seniorCount, lastRewardIndex, seniorIndex, oldIndex, days, boxIDs, isSenior)
};

bool isToday(Player &player, int64_t time)
{
	return time && time / World::secondsOfDay == player.world().today();
}

// A row of daily_checkin_reward: how good it is by the result's chance, and which stars by mere luck.
int draw(Player &player, bool isSenior)
{
	Value luck = player.state("checkInLuck");
	int64_t times = luck["times"].toWhole() + 1;
	luck.set("times", times);
	battle::NRand random = luckOf(player, "stars", times);
	std::vector<int> chances, fitting;
	for (const Value &row : player.world().table("daily_checkin_item").items())
		chances.push_back(row[isSenior ? "seniorProbability" : "probability"].at(1).toInt());
	int stage = 1 + int(drawByWeight(random, chances));
	for (auto [id, row] : player.world().table("daily_checkin_reward").entries())
		if (row["stage"] == stage)
			fitting.push_back(id.toInt());
	return fitting.empty() ? 0 : fitting[size_t(random.RandomInt(1, int(fitting.size()))) - 1];
}

// What so many days bring. After the last box they are counted anew.
std::vector<Item> openBoxes(Player &player, CheckIn &state)
{
	const Value &boxes = player.world().table("daily_checkin_accumulate");
	if (state.boxIDs.size() >= boxes.size()) {
		state.boxIDs.clear();
		state.days = 0;
	}
	state.days++;
	std::vector<Item> gifts;
	for (auto [id, row] : boxes.entries())
		if (row["dayNum"].toInt() <= state.days && std::ranges::find(state.boxIDs, id.toInt()) == state.boxIDs.end()) {
			addTo(gifts, costs(row["rewardShow"]));
			state.boxIDs.push_back(id.toInt());
		}
	return gifts;
}

Answer checkIn(Player &player, const Value &asked)
{
	constexpr int system = 38;
	if (!isUnlocked(player, system))
		return Answer::refused("WRONG_PARAMETER");
	bool isSenior = asked["isSenior"].toBool();
	auto state = engine::fromRecord<CheckIn>(std::as_const(player).state("checkInSync"));
	bool hasBeenHere = isToday(player, state.checkInTime) || isToday(player, state.seniorTime),
		 isFirst = !isToday(player, state.seniorTime);
	if (!isSenior && isToday(player, state.checkInTime))
		return Answer::refused("CHECKIN_DONE");
	if (isSenior && !player.pay(costs(player.world().table("daily_checkin_variable")[1]["cost"])))
		return Answer::refused("NOT_ENOUGH");
	int index = draw(player, isSenior);
	const Value &row = player.world().table("daily_checkin_reward")[index];
	std::vector<Item> reward, boxes;
	if (!isSenior || isFirst)
		reward = costs(player.world().table("daily_checkin_item")[row["stage"]]["rewardShow"]);
	if (!hasBeenHere)
		boxes = openBoxes(player, state);
	state.isSenior = isSenior;
	state.lastRewardIndex = index;
	if (isSenior) {
		state.oldIndex = isFirst ? 0 : state.seniorIndex;
		state.seniorIndex = index;
		state.seniorCount = isFirst ? 1 : state.seniorCount + 1;
		state.seniorTime = player.now();
		std::map<int, int64_t> buff;
		for (const Value &one : row["buff"].items())
			buff[one.at(1).toInt()] = one.at(2).toWhole();
		giveBuff(player, AttributeSourceEnum::DAILY_CHECK_IN, index, buff, (player.world().today() + 1) * World::secondsOfDay);
	} else {
		state.checkInTime = player.now();
	}
	engine::writeRecord(player.state("checkInSync"), state);
	player.push("checkInSync", player.state("checkInSync").clone());
	player.give(reward);
	player.give(boxes);
	Value answer = Value::table({{"rewardIndex", index}, {"reward", engine::toRecord(reward)}});
	if (!boxes.empty())
		answer.set("boxReward", engine::toRecord(boxes));
	return answer;
}

const Register daily{{.name = "checkIn", .requests = {{"checkIn", checkIn}}}};

} // namespace

} // namespace server
