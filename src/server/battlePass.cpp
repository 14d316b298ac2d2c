#include "server/ActivityEnum.h"
#include "server/Feature.h"
#include "server/leftRewards.h"
#include "server/pay.h"

#include <algorithm>

// The pass of a seasonal event: deeds bring points, points reach targets, and each target has a reward for everybody and one for
// each track that has been bought.
namespace server {

namespace {

constexpr int freeTrack = 1, juniorTrack = 2, seniorTrack = 3;

struct PointSource {
	int pointID = 0;
	int64_t point = 0;
	FIELDS(pointID, point)
};
struct BattlePass {
	int activityID = 0, seasonClass = 1;
	int64_t endTime = 0, points = 0;
	std::vector<PointSource> pointSource;
	std::vector<int> giftBuy, freeTargetIDs, lowTargetIDs, highTargetIDs;
	FIELDS(activityID, seasonClass, endTime, points, pointSource, giftBuy, freeTargetIDs, lowTargetIDs, highTargetIDs)
};

bool isIn(const std::vector<int> &ids, int id)
{
	return std::find(ids.begin(), ids.end(), id) != ids.end();
}

const Activity *eventOf(Player &player) // null: none is on
{
	const Activity *event = std::as_const(player.world().calendar()).activity(ActivityEnum::BATTLE_PASS);
	return event && !event->isOver() ? event : nullptr;
}

// Asks when the event began, not whether the pass has ended: the last midnight's points come before the event's end is told.
bool isOf(const Activity *event, const BattlePass &pass, int64_t now)
{
	return event && pass.endTime > std::min(event->stageTimestamp.front(), now); // one wrong digit may have it begin years later
}

// His pass of the event that is on; nothing when none is.
std::optional<BattlePass> passOf(Player &player)
{
	const Activity *event = eventOf(player);
	if (!event)
		return {};
	auto kept = engine::fromRecord<std::vector<BattlePass>>(std::as_const(player).state("syncBattlePassData")["battlePass"]);
	if (!kept.empty() && isOf(event, kept.front(), player.now())) {
		kept.front().endTime = event->endTimestamp;
		return kept.front();
	}
	return BattlePass{.activityID = event->id, .endTime = event->endTimestamp};
}
void keep(Player &player, const std::optional<BattlePass> &pass)
{
	player.state("syncBattlePassData").set("battlePass", engine::toRecord(pass ? std::vector{*pass} : std::vector<BattlePass>()));
}
const Value &rowOf(Player &player, const BattlePass &pass)
{
	return player.world().table("battle_pass")[pass.seasonClass];
}

int trackOf(Player &player, const std::optional<BattlePass> &pass, const Value &goodsId) // that the goods open; 0: none
{
	if (pass)
		for (const Value &gift : rowOf(player, *pass)["gifts"].items())
			if (gift.at(1) == goodsId)
				return gift.at(2).toInt();
	return 0;
}

void count(Player &player, const Happening &deed)
{
	std::string_view name = engine::membersOf<DeedEnum>().name(deed.what);
	auto pass = passOf(player);
	if (!pass)
		return;
	for (auto [id, source] : rowOf(player, *pass)["sources"].entries()) {
		if (source["type"] != Value(name))
			continue;
		int64_t gained = source["point"].toWhole() * deed.count;
		auto known = std::find_if(pass->pointSource.begin(), pass->pointSource.end(),
								  [pointID = id.toInt()](auto &one) { return one.pointID == pointID; });
		if (known == pass->pointSource.end())
			known = pass->pointSource.insert(known, {id.toInt(), 0});
		known->point += gained;
		pass->points += gained;
		player.push("syncBattlePassUpdatePoint",
					Value::table(
						{{"activityID", pass->activityID}, {"points", pass->points}, {"pointSource", engine::toRecord(*known)}}));
		keep(player, pass);
	}
}

// What waits at a target, or at all of them (0), and of which targets it was.
std::vector<Item> take(Player &player, BattlePass &pass, int targetID, std::vector<int> &targetIDs)
{
	std::vector<Item> rewards;
	for (const Value &target : rowOf(player, pass)["targets"].items()) {
		int id = target["ID"].toInt();
		if (target["pointAim"].toWhole() > pass.points || (targetID && targetID != id))
			continue;
		auto from = [&](int track, std::vector<int> &taken, const char *column) {
			if ((track != freeTrack && !isIn(pass.giftBuy, track)) || isIn(taken, id))
				return;
			taken.push_back(id);
			for (const Item &item : costs(target[column]))
				rewards.push_back(item);
			if (!isIn(targetIDs, id))
				targetIDs.push_back(id);
		};
		from(freeTrack, pass.freeTargetIDs, "reward1");
		from(juniorTrack, pass.lowTargetIDs, "reward2");
		from(seniorTrack, pass.highTargetIDs, "reward3");
	}
	return rewards;
}

// What he has reached in a pass that is over is his, though he hasn't taken it.
void load(Player &player)
{
	auto kept = engine::fromRecord<std::vector<BattlePass>>(std::as_const(player).state("syncBattlePassData")["battlePass"]);
	auto pass = passOf(player);
	keep(player, pass);
	if (std::vector<int> targetIDs; !kept.empty() && !isOf(eventOf(player), kept.front(), player.now()))
		keepForLater(player, take(player, kept.front(), 0, targetIDs));
}

void stageBegan(World &world, Activity &event)
{
	if (event.id != ActivityEnum::BATTLE_PASS)
		return;
	for (auto &player : world.people()) {
		load(*player);
		player->push("syncBattlePassData", player->state("syncBattlePassData").clone());
	}
}

Answer claim(Player &player, int activityID, int targetID)
{
	auto pass = passOf(player);
	std::vector<int> targetIDs;
	std::vector<Item> rewards;
	if (pass && pass->activityID == activityID)
		rewards = take(player, *pass, targetID, targetIDs);
	if (rewards.empty())
		return Answer::refused("TASK_NOT_READY");
	keep(player, pass);
	player.give(rewards);
	return Value::table({{"rewards", engine::toRecord(rewards)}, {"targetIDs", engine::toRecord(targetIDs)}});
}

Answer reqGetBattlePassReward(Player &player, const Value &asked)
{
	int targetID = asked["targetID"].toInt();
	if (!targetID)
		return Answer::refused("WRONG_PARAMETER");
	Answer answer = claim(player, asked["activityID"].toInt(), targetID);
	if (answer.error.empty())
		answer.content.remove("targetIDs");
	return answer;
}
Answer reqGetBattlePassAllReward(Player &player, const Value &asked)
{
	return claim(player, asked["activityID"].toInt(), 0);
}

Answer reqBuyBattlePassGift(Player &player, const Value &asked)
{
	auto pass = passOf(player);
	int track = trackOf(player, pass, asked["goodsId"]);
	if (!track || pass->activityID != asked["activityID"].toInt() || isIn(pass->giftBuy, track))
		return Answer::refused("WRONG_PARAMETER");
	return createOrder(player, asked);
}

bool deliver(Player &player, const Value &order)
{
	auto pass = passOf(player);
	int track = trackOf(player, pass, order["goodsId"]);
	if (!track)
		return false;
	pass->giftBuy.push_back(track);
	keep(player, pass);
	std::vector<Item> content = costs(player.world().table("gift_config_new")[order["goodsId"]]["content"]);
	player.push(
		"syncBattlePassGoods",
		Value::table({{"activityID", pass->activityID}, {"goodsId", order["goodsId"]}, {"reward", engine::toRecord(content)}}));
	player.give(content);
	return true;
}

const Register battlePass{{.name = "battlePass",
						   .requests = {{"reqGetBattlePassReward", reqGetBattlePassReward},
										{"reqGetBattlePassAllReward", reqGetBattlePassAllReward},
										{"reqBuyBattlePassGift", reqBuyBattlePassGift}},
						   .load = load,
						   .heard = count,
						   .paid = deliver,
						   .stageBegan = stageBegan}};

} // namespace

} // namespace server
