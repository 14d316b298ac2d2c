/*
 * Fills nodes that several duel screens have under the same names: the rival's bar with the
 * countdown, the rows of a ranking and the row of the player's own alliance. The functions take
 * the screen as a plain View and keep no state; only a RankRow remembers which alliance it shows.
 * A tap on a row requests that alliance, and the answer reaches showAllianceDetail() through the
 * screen that listens for it.
 */
#include "app/game/allianceDuel/duelWidgets.h"

#include "app/common/Cd/TimeText.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/allianceView/AllianceDetailView.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/teams/RivalBar.h"
#include "engine/draw/Sprite.h"

namespace game::allianceDuel {

void showRivalState(const View &on)
{
	auto &data = ctrl<ActivityAllianceDuelCtrl>();
	// The bar and the countdown are checked apart: without a current duel the bar is left alone,
	// yet the time can still run.
	if (int duelID = data.getCurrentAllianceDuelID()) {
		battle::DuelPower power = data.getInfo().getPowerInfos();
		showRival(on, duelID, power.powerIdx, power);
	}
	if (data.isAnyActivityExist())
		on.child<Label>("labTime")->as<TimeText>()->startTimestamp(double(data.getAnyActivityInfo().getNextTimestamp()));
}

std::string percentOf(int64_t hundredths)
{
	return "+" + percentText(double(hundredths));
}

RankRow::RankRow(Node &on) : View(on)
{
	auto button = child<Button>("btnClick");
	button->passDrags();
	button->setClickCallback([this] {
		// An aid of 0 stands for a disbanded alliance or none at all, for which nothing can be
		// requested.
		if (aid_)
			ctrl<AllianceCtrl>().reqAllianceWholeInfo(aid_);
	});
}

void RankRow::init(const Record &rank, int)
{
	// The index is rank - 1, and the numbers in the names don't follow the ranks: rank 1 takes
	// icon_rank_02 and rank 2 takes icon_rank_01.
	constexpr const char *medals[] = {"icon_rank_02", "icon_rank_01", "icon_rank_03"};
	bool isGone = rank.isDisbanded();
	// Rows can be filled again, so aid_ is set on each init(), also back to 0. The click sound
	// follows it.
	aid_ = isGone ? 0 : rank.aid;
	child<Button>("btnClick")->enableClickSound(aid_ != 0);
	// Only ranks 1 to 3 index the table. Rank 4 shows its number, and 0 or less shows a dash.
	bool hasMedal = rank.rank >= 1 && rank.rank <= int(std::size(medals));
	child("iconMedal")->setVisible(hasMedal);
	child("labRank")->setVisible(!hasMedal);
	child<Label>("labRank")->setString(rank.rank > 0 ? std::to_string(rank.rank) : "-");
	if (hasMedal)
		child<Sprite>("iconMedal")->setSpriteFrame(medals[rank.rank - 1], false);
	child("badge")->setVisible(!isGone);
	child("bgMySite")->setVisible(!isGone && aid_ == ctrl<AllianceCtrl>().getAllianceID());
	if (!isGone)
		alliance::showBadge(node, rank.flagID, rank.patternID);
	setLocalString(child<Label>("labName"), isGone ? i18nt(332857) : Value(rank.allianceName));
	setLocalString(child<Label>("labLeader"), isGone ? i18nt(332859) : i18nt(810030, {{"name", rank.leaderName}}));
	child<Label>("labScore")->setString(ZadaDConvertNumberWithIndentation(double(rank.value)));
}

void showRanks(const View &on, const std::vector<ActivityAllianceDuelCtrl::Rank> &ranks)
{
	on.child("labNoRank")->setVisible(ranks.empty());
	on.child("scrollRank")->as<commonAutoScrollList>()->updateScrollView(cellsOf<RankRow>(on.child("_rankRow"), ranks));
}

void showOwnRank(const View &on, int rank, int64_t score)
{
	const AllianceInfo &own = ctrl<AllianceCtrl>().getAllianceInfo();
	auto row = on.child("nodeMyItem")->as<RankRow>();
	// The own row is drawn by the same code as the others, from a record put together out of the
	// alliance info and the given rank and score.
	row->init({.rank = rank,
			   .flagID = own.flagID,
			   .patternID = own.patternID,
			   .aid = own.aid,
			   .value = score,
			   .allianceName = own.allianceName,
			   .leaderName = own.headerName},
			  0);
	// This must follow init(), which writes a name of its own; a player without an alliance gets
	// an empty one.
	if (!own.aid)
		row->child<Label>("labName")->setString("");
}

void showAllianceDetail(const Value &message)
{
	AllianceDetailView::Args args = AllianceDetailView::Args::from(message);
	args.hideApplay = true;
	gUIMgr->showBox<AllianceDetailView>(args);
}

} // namespace game::allianceDuel
