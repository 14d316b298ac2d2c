#include "server/Commands.h"
#include "server/Feature.h"
#include "server/ResourceEnum.h"
#include "server/rank.h"

// What only developers' tools ask for: a number to count, a production with one queue, a place in the world's ranking, a notice.
namespace server {

namespace {

Answer addTestValue(Player &player, const Value &)
{
	Value state = player.state("testValueSync");
	state.set("value", state["value"].toWhole() + 1);
	player.push("testValueSync", state.clone());
	return {};
}

// --- production: each piece takes a minute and costs one thing of the bag

constexpr int64_t pieceSeconds = 60, productID = 242010011, materialID = 225010001;

struct Production {
	int64_t overTime = 0, count = 0, produceOverNum = 0;
	FIELDS(overTime, count, produceOverNum)

	void goOn(int64_t now) // pieces that are done by then
	{
		int64_t left = overTime <= now ? 0 : (overTime - now + pieceSeconds - 1) / pieceSeconds;
		if (left < count) {
			produceOverNum += count - left;
			count = left;
		}
		if (!count)
			overTime = 0;
	}
};

template <class Change> Answer produce(Player &player, Change change)
{
	Value state = player.state("produceSync");
	auto queue = engine::fromRecord<Production>(state);
	queue.goOn(player.now());
	Answer answer = change(queue);
	if (!answer.error.empty())
		return answer;
	Value now = engine::toRecord(queue);
	for (auto [name, value] : now.entries())
		state.set(name, value);
	player.push("produceSync", now);
	return answer;
}

Answer produceGetShowInfo(Player &player, const Value &)
{
	return produce(player, [](Production &) { return Answer(); });
}
Answer produceAdd(Player &player, const Value &)
{
	return produce(player, [&](Production &queue) {
		constexpr int64_t lineMax = 10;
		if (queue.count >= lineMax || !player.pay({{ResourceTypeEnum::ITEM, materialID, 1}}))
			return Answer::refused("NOT_ENOUGH");
		queue.overTime = std::max(queue.overTime, player.now()) + pieceSeconds;
		queue.count++;
		return Answer();
	});
}
Answer produceCancel(Player &player, const Value &)
{
	return produce(player, [&](Production &queue) {
		if (!queue.count)
			return Answer::refused("WRONG_PARAMETER");
		queue.overTime -= pieceSeconds;
		if (--queue.count == 0)
			queue.overTime = 0;
		player.give({{ResourceTypeEnum::ITEM, materialID, 1}});
		return Answer();
	});
}
Answer producePromptlyOver(Player &player, const Value &)
{
	return produce(player, [&](Production &queue) {
		queue.overTime = std::min(queue.overTime, player.now());
		queue.goOn(player.now());
		return Answer();
	});
}
Answer produceCollect(Player &player, const Value &)
{
	return produce(player, [&](Production &queue) {
		if (!queue.produceOverNum)
			return Answer::refused("WRONG_PARAMETER");
		std::vector<Item> made{{ResourceTypeEnum::ITEM, productID, std::exchange(queue.produceOverNum, 0)}};
		player.give(made);
		player.push("produceCollect", Value::table({{"rewards", engine::toRecord(made)}}));
		return Answer();
	});
}

// --- anybody's place in the ranking by power

Answer getUniversalRank(Player &player, const Value &args)
{
	std::vector<Rank> all;
	for (const Lord *lord : player.world().lords())
		all.push_back({lord->uid, powerOf(player.world(), *lord)});
	int64_t uid = argument(args, 1, "uid").toWhole();
	for (const Rank &one : ranked(std::move(all)))
		if (one.uid == uid)
			return Value::table({{"result", std::to_string(one.rank)}, {"value", one.value}});
	return Answer::refused("WRONG_PARAMETER");
}

Answer pushTest(Player &player, const Value &args)
{
	player.push("remoteNotice", Value::table({{"text", argument(args, 1, "text").toText("测试远程推送")}}));
	return {};
}

const Command all[] = {
	{"addTestValue", "", addTestValue},
	{"produceGetShowInfo", "", produceGetShowInfo},
	{"produceAdd", "", produceAdd},
	{"produceCancel", "", produceCancel},
	{"producePromptlyOver", "", producePromptlyOver},
	{"produceCollect", "", produceCollect},
	{"getUniversalRank", "{uid = N}", getUniversalRank},
	{"pushTest", "{text = TEXT}", pushTest},
};

} // namespace

} // namespace server
