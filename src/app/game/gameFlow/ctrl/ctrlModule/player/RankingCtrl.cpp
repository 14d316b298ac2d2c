#include "app/game/gameFlow/ctrl/ctrlModule/player/RankingCtrl.h"

namespace game {

const Controller<RankingCtrl> rankingCtrlEntry{"RankingCtrl", Stage::EARLY};

void RankingCtrl::reqRankList(int page)
{
	request("rankMainList", Value::table({{"page", page}}), [this, page](const Value &content) {
		pages_[page] = content;
		send("MESSAGE_RANK_REFRESHRANKLIST", {{"page", page}});
	});
}

std::vector<RankingCtrl::Entry> RankingCtrl::getRankList(int page) const
{
	auto found = pages_.find(page);
	std::vector<Entry> entries;
	if (found == pages_.end())
		return entries;
	for (const Value &record : found->second[page == Page::ALLIANCE ? "allianceList" : "rankList"].items())
		entries.push_back({record["rank"].toInt(), record["uid"].toWhole(), record["aid"].toWhole(), record["nickname"].toText(),
						   record["allianceName"].toText(), record["leaderName"].toText(), record["value"].toWhole(), record});
	return entries;
}

int RankingCtrl::getSelfRank(int page) const
{
	auto found = pages_.find(page);
	return found == pages_.end() ? 0 : found->second["selfRank"].toInt();
}

int64_t RankingCtrl::getSelfValue(int page) const
{
	auto found = pages_.find(page);
	return found == pages_.end() ? 0 : found->second["selfValue"].toWhole();
}

int RankingCtrl::getTotal(int page) const
{
	auto found = pages_.find(page);
	return found == pages_.end() ? 0 : found->second["total"].toInt();
}

} // namespace game
