#pragma once

#include "app/game/gameFlow/ctrl/ctrlModule/alliance/ActivityAllianceDuelCtrl.h"
#include "engine/node/View.h"

// What the screens of the alliance duel share. They find nodes of the same names in their layouts.
namespace game::allianceDuel {

inline ActivityAllianceDuelCtrl &data()
{
	return ctrl<ActivityAllianceDuelCtrl>();
}

// The rival as the player's alliance has left him: iconRivalHead, labRivalName, barRival; and how long the stage lasts: labTime.
void showRivalState(const View &on);
std::string percentOf(int64_t hundredths); // 1250: "+12.5%"

// An alliance in a rank. A tap on it shows who it is, if it still exists.
class RankRow : public View {
public:
	using Record = ActivityAllianceDuelCtrl::Rank;
	explicit RankRow(Node &on);
	void init(const Record &rank, int);

private:
	int64_t aid_ = 0;
};
void showRanks(const View &on, const std::vector<ActivityAllianceDuelCtrl::Rank> &ranks); // scrollRank, _rankRow, labNoRank
void showOwnRank(const View &on, int rank, int64_t score);                                // nodeMyItem
void showAllianceDetail(const Value &message); // of MESSAGE_ALLIANCE_TARGETWHOLEINFO, only to be looked at

} // namespace game::allianceDuel
