#pragma once

#include "app/game/gameFlow/ctrl/GameCtrl.h"

namespace game {

// The world's ranks, a page at a time; MESSAGE_RANK_REFRESHRANKLIST {page} tells that one has come.
class RankingCtrl : public CtrlBase {
public:
	struct Page {
		enum Number { POWER = 1, COMPETITION, ALLIANCE };
	};
	struct Entry {
		int rank = 0;
		int64_t uid = 0, aid = 0; // a lord, or an alliance
		std::string nickname, allianceName, leaderName;
		int64_t value = 0;
		Value record; // as it came: also the head's fields, or the flag's
	};

	void reqRankList(int page);
	bool isKnown(int page) const { return pages_.contains(page); }
	std::vector<Entry> getRankList(int page) const; // empty until it has come
	int getSelfRank(int page) const;                // 0: none
	int64_t getSelfValue(int page) const;
	int getTotal(int page) const; // how many have a rank; the list has only the first of them
	bool canShowPlayerMsg = true; // a tap on a lord in a rank opens his profile

	void resetData(bool) override { pages_.clear(); }

private:
	std::map<int, Value> pages_; // the answers
};

} // namespace game
