/*
 * Fills the list tabs of the titan event. Each page draws in setInfo: it reads the current state
 * from titan::data, turns it into records and hands them to a list together with the row class
 * that shows them. The flags kept in the pages decide whether the rows make their entrance or are
 * just redrawn. The member page also asks for its data itself and waits for the answer before it
 * draws. The functions at the end put a page on a node and return it as a plain TitanSubPage.
 */
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/MythTitanRead.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/entryAnimations.h"
#include "app/common/ui/labelDecorations.h"
#include "app/constdef/MythTitanDef.h"
#include "app/game/commonView/alliance/allianceWidgets.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/mythTitan/titanPages.h"
#include "app/game/mythTitan/titanSubPages.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

// The lists on the tabs of the titan event: grades, lords, alliances, members, and what places bring.
namespace game {

using MythTitanDef::RankType;
using Appear = commonAutoScrollList::AppearAniType;

namespace {

using titan::data;

// Gives the pages a vector, which they can cut or sort before it goes to a list.
std::vector<Value> rowsOf(const Value &list)
{
	std::vector<Value> rows;
	for (const Value &row : list.items())
		rows.push_back(row);
	return rows;
}

// The first three have a medal instead of their number.
void showPlace(const View &row, int rank, const Value &text)
{
	constexpr const char *medals[] = {"icon_rank_02", "icon_rank_01", "icon_rank_03"};
	// Rank 0, for somebody without a place, falls outside as well and shows the text, as does 4.
	bool hasMedal = rank >= 1 && rank <= int(std::size(medals));
	row.child("iconRank")->setVisible(hasMedal);
	row.child("labRank")->setVisible(!hasMedal);
	if (hasMedal)
		row.child<Sprite>("iconRank")->setSpriteFrame(medals[rank - 1], false);
	setLocalString(row.child<Label>("labRank"), text);
}

// Ties a button to the list it lies in, so that a drag beginning on the button can still move the
// list.
void listenToTaps(const Ref<Button> &button, const Ref<ScrollView> &list)
{
	button->passDrags();
	button->setCheckScroll(list);
}

// --- grades

class StageRow : public View {
public:
	using Record = MythTitanRead::Grading;
	using View::View;
	void init(const MythTitanRead::Grading &row, int)
	{
		// No grade yet counts as 0, which lies below grades numbered from 1.
		int own = data().getGrading().value_or(0);
		// With an own grade of 4, rows 1 to 4 are reached and only row 4 gets the highlight.
		bool isReached = row.grading <= own;
		child("bgMySite")->setVisible(row.grading == own);
		child<Sprite>("imgBorder")->setSpriteFrame(row.border, false);
		child<Sprite>("imgBadge")->setSpriteFrame(row.pic, false);
		setLocalString(child<Label>("labGrading"), i18nt(row.name));
		child<Label>("labDamage")->setString(groupThousands(row.damage));
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(row.reward), .parent = child("rowRewards"), .scale = 0.56, .unSort = true});
		resItemFactory::markItems(*child("rowRewards"), isReached ? resItemFactory::Mark::taken : resItemFactory::Mark::none);
		showUnlock("cellTeam", row.unlockTeam > 0, isReached);
		showUnlock("cellRanking", row.rankingList == 1, isReached);
		child("nodeContent")->setCascadeOpacityEnabledEx(true); // new cells, too
		// A reached row is dimmed to 153 of 255, or 60 percent. In the others only rowCells is
		// dimmed, to 190 or about 75 percent.
		child("nodeContent")->setOpacity(isReached ? 153 : 255);
		child("rowCells")->setOpacity(isReached ? 255 : 190); // what is still to be won stands behind a veil
	}
	// Kept apart from init, which isn't told the list. The fill function in Stages calls it with
	// the list the row belongs to.
	void bind(const Ref<ScrollView> &list)
	{
		for (auto [name, text] : {std::pair("cellTeam", 900058), {"cellRanking", 900059}}) {
			auto button = childOf<Button>(*child(name), "btnCell");
			listenToTaps(button, list);
			// The button is captured as a bare pointer: a Ref inside its own callback would keep
			// it alive for good.
			button->setClickCallback([text = text, button = button.get()] { UIUtil::showDesListTip({i18nt(text)}, *button); });
		}
	}

private:
	// The cell shows whether the grade opens something at all, the tick whether the player already
	// has it.
	void showUnlock(const char *name, bool isThere, bool isReached)
	{
		Ref<Node> cell = child(name);
		cell->setVisible(isThere);
		childOf<Node>(*cell, "iconTick")->setVisible(isReached);
	}
};

// Builds its rows once and afterwards only renders them again, scrolling to the player's grade
// when an animation is wanted.
class Stages : public TitanSubPage {
public:
	using TitanSubPage::TitanSubPage;
	void setInfo(bool isShowAni) override
	{
		auto scroll = child<ScrollView>("scrollStage");
		auto list = scroll->as<commonAutoScrollList>();
		// Before the first filling there is nothing to render again, so a call without animation
		// does nothing then.
		if (!isShowAni) // the rows stay, and tell of the newest grade
			return isFilled_ ? list->renderAgain() : void();
		auto rows = MythTitanRead::getBossGradingActivityCfg(data().getTitanID());
		// Leaves isFilled_ false, so a later call can still build the list.
		if (rows.empty())
			return;
		std::reverse(rows.begin(), rows.end()); // the highest stands above
		FillCell<StageRow> fill = [scroll](StageRow &row, const MythTitanRead::Grading &, int) { row.bind(scroll); };
		// The place of the player's grade, counted from 1 in the reversed list: of 20 grades, 18
		// stands at 20 - 18 + 1 = 3 and 1 at 20. This holds as long as the grades run from 1 to
		// count without gaps. Without a grade it is 0.
		int count = int(rows.size()), own = data().getGrading().value_or(0), index = own ? count - own + 1 : 0;
		if (std::exchange(isFilled_, true)) {
			list->renderAgain();
			return goTo(*list, index, count);
		}
		// The entrance starts at the player's row; index 0 is lifted to 1, the first place in the
		// list.
		list->updateScrollView(cellsOf<StageRow>(child("_stageRow"), std::move(rows), fill),
							   {.appearType = Appear::ForceFadeAppear, .appearStartIndex = std::max(1, index)});
	}

private:
	// With 20 rows, places 0 to 5 scroll to the first row, 15 to 20 to the last, and 6 to 14 to
	// their own row. A player without a grade has place 0 and so ends up at the top. In a short
	// list the first test wins.
	static void goTo(commonAutoScrollList &list, int index, int count) // the first and last ones have no row in the middle
	{
		constexpr double seconds = 0.5;
		constexpr int atEnds = 5;
		if (index <= atEnds)
			list.scrollIndexToTop(1, seconds);
		else if (index >= count - atEnds)
			list.scrollIndexToTop(count, seconds);
		else
			list.scrollIndexToContent(index, seconds);
	}
	bool isFilled_ = false;
};

// --- lords: those of the ranking, and the alliance's members

class LordRow : public View {
public:
	using Record = Value; // a RankEntry, or a member with his rank and value
	// The callback is set once and reads uid_ and damage_ at the moment of the tap, so it follows
	// whichever lord init put into the row last.
	explicit LordRow(Node &row) : View(row)
	{
		child<Button>("btnClick")->setClickCallback([this] {
			soundAux->playClick();
			// The player's own row below the ranking gets no uid from showOwn; a tap there just
			// clicks.
			if (uid_)
				data().requestMythBossTeamInfo(uid_, Value::table({{"value", damage_}}));
		});
	}
	void init(const Value &lord, int)
	{
		uid_ = lord["uid"].toWhole();
		damage_ = lord["value"].toWhole();
		// shownRank replaces only the text; the medal still goes by the plain rank.
		showPlace(*this, lord["rank"].toInt(), lord["shownRank"] ? lord["shownRank"] : Value(lord["rank"].toText()));
		UIUtil::updateHeadNode(*child("nodeHead"), lord);
		child<Label>("labName")->as<LabelOmission>();
		child<Label>("labName")->setString(lord["nickname"].toText());
		// Members carries this mark in its records, as all its rows would name the same alliance.
		bool isRanked = !lord["isMember"];
		child("labAlliance")->setVisible(isRanked);
		child<Label>("labAlliance")->as<LabelOmission>();
		if (isRanked) {
			std::string alliance = lord["allianceName"].toText();
			setLocalString(child<Label>("labAlliance"),
						   i18nt(300023, {{"allianceName", alliance.empty() ? "[" + i18n(120033) + "]" : alliance}}));
		}
		child<Label>("labDamage")->setString(groupThousands(damage_));
		child("bgMySite")->setVisible(ctrl<PlayerBaseCtr>().isOwn(uid_));
	}

private:
	int64_t uid_ = 0, damage_ = 0;
};

// Shared by the ranking and the member page, so both layouts need scrollRank, labNoRank and
// _rankRow with the same names. The callback is handed to the list as its finishCallback.
void fillLords(const View &page, const std::vector<Value> &rows, int appearType, std::function<void()> appeared = {})
{
	auto scroll = page.child<ScrollView>("scrollRank");
	scroll->setVisible(!rows.empty());
	page.child("labNoRank")->setVisible(rows.empty());
	FillCell<LordRow> fill = [scroll](LordRow &row, const Value &, int) { listenToTaps(row.child<Button>("btnClick"), scroll); };
	scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<LordRow>(page.child("_rankRow"), rows, fill),
														 {.appearType = appearType, .finishCallback = std::move(appeared)});
}

class LordRanks : public TitanSubPage {
public:
	using TitanSubPage::TitanSubPage;
	void setInfo(bool) override
	{
		// Leaving before hasAppeared_ is touched saves the entrance for a call that finds the page
		// visible.
		if (!node.isVisible())
			return;
		int titanID = data().getTitanID();
		std::vector<Value> rows = rowsOf(data().getPersonalRankList());
		// The list ends where the rewards end: with a last upper bound of 100, 150 rows become 100
		// and 80 stay 80. Without ranges, or with a bound of 0, all rows stay. This relies on the
		// last range being the lowest places.
		if (auto ranges = MythTitanRead::getPersonalRankRewardCfg(titanID); !ranges.empty() && ranges.back().rangeUpperBound > 0)
			rows.resize(std::min(rows.size(), size_t(ranges.back().rangeUpperBound)));
		// The emptiness test comes first, so an empty list doesn't use up the one entrance.
		bool isFirst = !rows.empty() && !std::exchange(hasAppeared_, true);
		fillLords(*this, rows, isFirst ? int(Appear::ForceFadeAppear) : int(Appear::FadeAppear));
		// The own row and the notice exclude each other: exactly one of them shows.
		bool hasRank = !rows.empty() && titanID && data().getRank() > 0;
		child("nodeMyRank")->setVisible(hasRank);
		child("labNotice")->setVisible(!hasRank);
		if (hasRank)
			showOwn(titanID);
	}

private:
	// Puts the player into the same row class as the others, with a record made up here instead of
	// one from the ranking.
	void showOwn(int titanID)
	{
		auto &player = ctrl<PlayerBaseCtr>();
		int rank = data().getRank();
		auto row = child("nodeMyRank")->as<LordRow>();
		row->init(
			Value::table({{"rank", rank},
						  {"shownRank", MythTitanRead::shownRank(titanID, RankType::PERSONAL, rank, data().getTotalCount())},
						  {"nickname", player.getPlayerName()},
						  {"allianceName", ctrl<AllianceCtrl>().getAllianceName()},
						  {"value", data().getTotalDamage()}}),
			0);
		// Has to follow init, which has just drawn the head from a record without any data for it.
		UIUtil::updateMyHeadNode(*row->child("nodeHead"));
	}
	bool hasAppeared_ = false;
};

// Draws only when the member list has been answered for. activePage forgets the old answer and
// asks anew, the message marks it as known, and setInfo holds back in between.
class Members : public TitanSubPage {
public:
	using TitanSubPage::TitanSubPage;
	void activePage() override
	{
		node.setVisible(true);
		int64_t aid = ctrl<AllianceCtrl>().getAllianceID();
		child("labNotice")->setVisible(!aid);
		// Must be reset before setInfo can run, or the previous list would pass for the new one.
		isKnown_ = false;
		if (aid)
			data().requestMythBossMemberInfo(aid);
		else
			setInfo(false);
	}
	void setInfo(bool isShowAni) override
	{
		// Two reasons to wait: rows still making their entrance would be replaced halfway, and an
		// alliance whose answer is pending would show an old list. Without an alliance no answer
		// is awaited.
		if (isAppearing_ || (!isKnown_ && ctrl<AllianceCtrl>().getAllianceID())) // they are on their way
			return;
		std::vector<Value> members = rowsOf(data().getAllianceMemberList());
		// Highest damage first; equal ones keep the order of the list. Ranks are simply counted
		// on, so 50, 50 and 20 get 1, 2 and 3.
		std::stable_sort(members.begin(), members.end(),
						 [](const Value &a, const Value &b) { return a["damage"].toWhole() > b["damage"].toWhole(); });
		int rank = 0;
		// Adds the keys that LordRow reads, since a member's record has its number under "damage"
		// rather than "value".
		for (Value &member : members) {
			member.set("rank", ++rank);
			member.set("value", member["damage"]);
			member.set("isMember", true);
		}
		// Set before fillLords, so that a callback coming during that call isn't overwritten. The
		// entrance is used up only by a call that wants it and has members to show.
		isAppearing_ = isShowAni && !members.empty() && !std::exchange(hasAppeared_, true);
		fillLords(*this, members, isAppearing_ ? int(Appear::ForceFadeAppear) : int(Appear::FadeAppear),
				  [this] { isAppearing_ = false; });
	}

private:
	void onMessageListener() override
	{
		listen("MESSAGE_MYTHTITAN_ALLIANCE_MEMBER_INFO", [this] {
			isKnown_ = true;
			// A fresh answer is drawn even if the entrance is still running; otherwise setInfo
			// would turn it away.
			isAppearing_ = false;
			setInfo(true);
		});
	}
	// isKnown_ falls back with each activePage, isAppearing_ with the end of the entrance or a new
	// answer; hasAppeared_ stays set.
	bool isKnown_ = false, hasAppeared_ = false, isAppearing_ = false;
};

// --- alliances

class AllianceRow : public View {
public:
	using Record = Value; // an AllianceRank
	explicit AllianceRow(Node &row) : View(row)
	{
		child<Button>("btnClick")->setClickCallback([this] {
			soundAux->playClick();
			if (aid_)
				ctrl<AllianceCtrl>().reqAllianceWholeInfo(aid_);
		});
	}
	void init(const Value &one, int)
	{
		aid_ = one["aid"].toWhole();
		// A record without a name is shown as gone: labGone takes the place of the name and the
		// leader.
		bool isThere = bool(one["allianceName"]);
		showPlace(*this, one["rank"].toInt(), one["rank"].toText());
		alliance::showBadge(*child("badge"), one["flagID"].toInt(), one["patternID"].toInt());
		for (const char *name : {"labName", "labLeader"}) {
			child(name)->setVisible(isThere);
			child<Label>(name)->as<LabelOmission>();
		}
		child("labGone")->setVisible(!isThere);
		child<Label>("labName")->setString(one["allianceName"].toText());
		setLocalString(child<Label>("labLeader"), i18nt(810030, {{"name", one["leaderName"]}}));
		// Passed on as text, without the toWhole that LordRow uses, so the total isn't put through
		// int64_t here.
		child<Label>("labDamage")->setString(groupThousands(one["value"].toText()));
		// Without the first test, a row without an id would count as the player's when he has no
		// alliance, as 0 equals 0.
		child("bgMySite")->setVisible(aid_ && aid_ == ctrl<AllianceCtrl>().getAllianceID());
	}

private:
	int64_t aid_ = 0;
};

class AllianceRanks : public TitanSubPage {
public:
	using TitanSubPage::TitanSubPage;
	void setInfo(bool) override
	{
		std::vector<Value> rows = rowsOf(data().getAllianceRankList());
		int64_t aid = ctrl<AllianceCtrl>().getAllianceID();
		// Stays empty if the player has no alliance or it isn't in the list, and the own row is
		// then hidden. The notice depends on the alliance alone, so with an alliance outside the
		// list neither of the two shows.
		Value own;
		for (const Value &row : rows)
			if (aid && row["aid"] == aid)
				own = row;
		auto scroll = child<ScrollView>("scrollRank");
		scroll->setVisible(!rows.empty());
		child("labNoRank")->setVisible(rows.empty());
		child("labNotice")->setVisible(!aid);
		child("nodeMyRank")->setVisible(bool(own));
		if (own)
			child("nodeMyRank")->as<AllianceRow>()->init(own, 0);
		FillCell<AllianceRow> fill = [scroll](AllianceRow &row, const Value &, int) {
			listenToTaps(row.child<Button>("btnClick"), scroll);
		};
		// rows is moved away here, so everything that reads it has to come before.
		scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<AllianceRow>(child("_rankRow"), std::move(rows), fill),
															 {.paddingTop = 5, .appearType = Appear::FadeAppear});
	}
};

// --- what the places bring

class RewardRow : public View {
public:
	// The player's rank travels with each reward, as a row sees nothing but its record.
	struct Record {
		MythTitanRead::RankReward reward;
		int ownRank = 0;
	};
	using View::View;
	// Works from the record alone, so a height can be told without a row. Up to 6 things take one
	// line and 130; 7 take two lines, 2 * 68 + 15 + 40 = 191; 13 take three, 3 * 68 + 2 * 15 + 40
	// = 274.
	static Size measureSize(const Record &row)
	{
		constexpr int perLine = 6;
		constexpr double width = 580, oneLine = 130, cell = 68, gap = 15, margin = 40;
		// Division rounded up: 6 things give 11 / 6 = 1 line, 7 give 12 / 6 = 2. None at all give
		// 0, which is treated like one line.
		int lines = (int(row.reward.rankReward.size()) + perLine - 1) / perLine;
		return {width, lines <= 1 ? oneLine : lines * cell + (lines - 1) * gap + margin};
	}
	void init(const Record &row, int)
	{
		node.setContentSize(measureSize(row));
		// The range that holds the player's rank gets the other background.
		bool isOwn = row.reward.holds(row.ownRank);
		child("bgCleared")->setVisible(isOwn);
		child("bgRank")->setVisible(!isOwn);
		setLocalString(child<Label>("labNum"), i18nt(row.reward.rankDesc));
		resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(row.reward.rankReward),
											  .parent = child("nodeItemList"),
											  .scale = 0.7,
											  .unSort = true});
	}
};

// Serves the personal and the alliance rewards alike; rankType picks the table and whose rank is
// marked.
class RewardPage : public TitanSubPage {
public:
	using TitanSubPage::TitanSubPage;
	int rankType = RankType::PERSONAL;
	void setInfo(bool isShowAni) override
	{
		int titanID = data().getTitanID(), own = rankType == RankType::PERSONAL ? data().getRank() : data().getARank();
		// A call during the entrance is dropped, as rebuilding would replace the very nodes being
		// animated.
		if (!titanID || isAppearing_)
			return;
		std::vector<RewardRow::Record> rows;
		for (const auto &reward : MythTitanRead::getRankRewardCfg(titanID, rankType))
			rows.push_back({reward, own});
		auto list = child<ScrollView>("scrollReward")->as<commonScrollView>();
		Cells cells = cellsOf<RewardRow>(child("_rewardRow"), std::move(rows));
		// The list is set up once; later calls only exchange its cells.
		if (!std::exchange(isBuilt_, true))
			list->init(cells, {});
		else
			list->refreshList(cells);
		list->view().jumpToTop();
		// The order matters: a call without animation doesn't use up the entrance.
		if (!isShowAni || std::exchange(hasAppeared_, true))
			return;
		// Set before the animation starts, so its callback has the last word.
		isAppearing_ = true;
		UIUtil::showVerticalScrollAni(
			*this, {.nodes = list->getChildrenByUse(), .singleHeight = 180, .finishCallback = [this] { isAppearing_ = false; }});
	}

private:
	bool isBuilt_ = false, hasAppeared_ = false, isAppearing_ = false;
};

} // namespace

// Callers see only the TitanSubPage side, which lets the page classes stay in the unnamed
// namespace. The same goes for the functions below.
TitanSubPage &titanStages(Node &on)
{
	return *on.as<Stages>();
}
TitanSubPage &titanLordRanks(Node &on)
{
	return *on.as<LordRanks>();
}
TitanSubPage &titanAllianceRanks(Node &on)
{
	return *on.as<AllianceRanks>();
}
TitanSubPage &titanMembers(Node &on)
{
	return *on.as<Members>();
}
TitanSubPage &titanRewards(Node &on, int rankType)
{
	auto page = on.as<RewardPage>();
	// Has to be set before setInfo, which would otherwise show the personal rewards.
	page->rankType = rankType;
	return *page;
}

} // namespace game
