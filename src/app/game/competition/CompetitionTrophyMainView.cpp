/*
 * Runs the ladder's main page: the player's standing, the season clock, the reward boxes, a wheel
 * of ranks and the search for an opponent. The data stays in competitionCtrl; the page draws what
 * is known at once, asks for fresh figures, and draws again when a message tells of them. The
 * constructor builds the wheel and the boxes, which the later updates rely on. A search begins
 * with the matching sign, and whether that sign is on tells the message handlers if this page
 * asked or another one did.
 */
#include "app/game/competition/CompetitionTrophyMainView.h"

#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/competitionRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/constdef/CompetitionDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/SystemDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/lists/ListWheel.h"
#include "app/game/commonView/teams/teamWidgets.h"
#include "app/game/competition/CompetitionMatchInfoView.h"
#include "app/game/competition/rankRewards.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/mainBars/showPage.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/widget/ProgressBar.h"
#include "server/BattleEnum.h"
#include "server/ResourceEnum.h"
#include "server/TaskEnum.h"

namespace game {

const Screen<CompetitionTrophyMainView> competitionTrophyMainViewScreen{"CompetitionTrophyMainView"};

namespace {

constexpr int shakeTag = 10001;
constexpr double turnTime = 0.8; // of the wheel

// A rank on the wheel; the player's own is in colour.
class CompetitionStageAwardListItem : public View, public WheelCell {
public:
	using Record = Value;
	// The resting place is noted before look() moves the content. Offsets are then taken from it
	// each time and do not add up while the wheel turns.
	explicit CompetitionStageAwardListItem(Node &on) : View(on), home_(child("contentNode")->getPosition()) {}
	void init(const Value &row, int)
	{
		rankID_ = row["rankID"].toInt();
		setLocalString(child<Label>("labelScoreName"), competitionRead::rank_getRankName(rankID_));
		child<Sprite>("iconStage")->setSpriteFrame(competitionRead::rank_getRankIcon(rankID_), false);
		refreshRankInfo();
	}
	// Kept apart from init() because the player's rank can change while the cell stays in use;
	// selectRankSegment calls it again for that reason.
	void refreshRankInfo()
	{
		bool isOwn = ctrl<competitionCtrl>().getCurRankId() == rankID_;
		UIUtil::SetHSL(*child("contentNode"), {.u_dS = isOwn ? 0 : -90}, true);
	}
	// near: 1 in the middle, 0 at half a wheel's width from it
	void look(double near)
	{
		// In the middle (near 1) the content has full size and sits 10 above its resting place. At
		// near 0.5 it has scale 0.9 and sits 10 below, and at near 0 it has scale 0.8 and sits 30
		// below.
		child("contentNode")->setScale(0.8 + 0.2 * near);
		child("contentNode")->setPosition(home_.x, home_.y - 30 + 40 * near);
	}

private:
	int rankID_ = 0;
	Point home_;
};

// The state doubles as an index into the pictures: 0 shows the closed box, 1 the full one, 2 the
// open one. The order of the names below must therefore match both the states and the pictures
// from getRankBoxImg.
void showBox(Node &box, int state, int rankID)
{
	auto pictures = competitionRead::getRankBoxImg(rankID);
	int at = 0;
	for (const char *name : {"iconBoxClose", "iconBoxFull", "iconBoxOpen"}) {
		auto icon = View::childOf<Sprite>(box, name);
		icon->setSpriteFrame(pictures[size_t(at)], false);
		icon->setVisible(at++ == state);
	}
	View::childOf<Node>(box, "nodeBoxShowAni")->setVisible(state == QuestStateEnum::COMPLETE);
	setLocalString(View::childOf<Label>(box, "labStageName"), competitionRead::rank_getBoxName(rankID));
	Ref<Node> full = View::childOf<Node>(box, "iconBoxFull");
	// Boxes are redrawn often, so the tag on the shaking box tells that the animations already
	// run. It stands for the turning glow too; without this check each redraw would add one more
	// of both.
	if (state != QuestStateEnum::COMPLETE || full->getActionByTag(shakeTag))
		return;
	View::childOf<Node>(box, "nodeBoxShowAni")->run(forever(rotateBy(8, 360)));
	Ref<Action> shaking = boxShake();
	shaking->setTag(shakeTag);
	full->run(shaking);
}

} // namespace

CompetitionTrophyMainView::CompetitionTrophyMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(2, i18nt(981015));
	setTopBarDetail(introduceDef::SystemIntroduceType::COMPETITION);
	setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::PVP_STA, ResourceIDEnum::TROPHY});
	createWheel();
	iniBoxProgress();
	HintButton::extend(child<Button>("btnEditTeam"), gHintType::COMPETITION_TROPHY_TEAM);
	child<Button>("btnEditTeam")->setClickCallback([] { gUIMgr->show("PvpTroopSelectView"); });
	child<Button>("btnMatch")->setClickCallback([this] { match(); });
	child<Button>("btnTower")->setClickCallback([] {
		if (ctrl<SystemUnlockCtrl>().isUnlockAndShowTip(SystemDef::SystemID::SENTRYTOWER))
			UIMgrAux::showPage("SentryTowerMainView");
	});
	HintButton::extend(child<Button>("btnTower"), gHintType::PVP_TROPHY);
	child<Button>("btnReports")->setClickCallback([] { gUIMgr->showBox("CompetitionReportView"); });
	child<Button>("btnSegments")->setClickCallback([] { gUIMgr->showBox("CompetitionSegmentRewardView"); });
	child<Button>("btnRank")->setClickCallback([] {
		constexpr int trophies = 2;
		if (ctrl<SystemUnlockCtrl>().isUnlockAndShowTip(SystemDef::SystemID::RANKING))
			gUIMgr->show("RankMainView", Value(trophies));
	});
}

void CompetitionTrophyMainView::onInit(const Args &)
{
	selectRankSegment(ctrl<competitionCtrl>().getCurRankId()); // as far as it is known
	showAll();
	// The answer arrives as MESSAGE_COMPETITION_ON_GET_SHOW_INFO, whose handler draws the page
	// once more.
	ctrl<competitionCtrl>().competitionGetShowInfo();
	node.schedule(
		[this](double) {
			// The season is brought up to date first, so that the clock drawn next counts towards
			// the right end.
			ctrl<competitionCtrl>().followSeason();
			updateTime();
			if (!isFighting()) // the way back from a fight would close what it brings
				ctrl<competitionCtrl>().showSeason();
		},
		1);
}

void CompetitionTrophyMainView::onMessageListener()
{
	listen("MESSAGE_COMPETITION_ON_GET_SHOW_INFO", [this](const Value &) {
		int rankID = ctrl<competitionCtrl>().getCurRankId();
		// The exchange stores the new rank and yields the old one. If 3 was known and 4 arrives,
		// the wheel turns to 4; if 4 arrives again while the player looks at 7, the wheel stays at
		// 7 and only the colours are refreshed.
		bool hasMoved = std::exchange(ownRankID_, rankID) != rankID;
		selectRankSegment(hasMoved ? rankID : curRankID_); // else it stays where he has turned it
		showAll();
		if (!isFighting()) // else when he is back
			ctrl<competitionCtrl>().showSeason();
	});
	listen("MESSAGE_COMPETITION_ON_MATCH_OPPONENT", [this](const Value &message) {
		// Must be read before the sign is switched off in the next line, or it would be false
		// every time.
		bool hasAsked = matching_.isOn(); // else the opponent's page has, and fills itself
		matching_.show(false);
		if (!message["isChangeOpponent"].toBool() && hasAsked)
			gUIMgr->show<CompetitionMatchInfoView>({.opponent = ctrl<competitionCtrl>().getCurrOpponent()});
		updatePlayerCupInfo();
	});
	listen("MESSAGE_COMPETITION_MATCH_RETRY", [this](const Value &message) { retryMatchOpponent(message); });
	// Both this message and the next end the search without an opponent, so the sign has to go or
	// it would stay up.
	listen("MESSAGE_COMPETITION_MATCH_FAIL", [this](const Value &) { matching_.show(false); });
	listen("MESSAGE_COMPETITION_NOMATCHDATA", [this](const Value &) { matching_.show(false); });
	listen("MESSAGE_COMPETITION_RETRY", [this](const Value &) { updatePlayerCupInfo(); });
	listen("MESSAGE_COMPETITION_ON_GET_BOX", [this](const Value &) { updateBoxes(); });
	listen("MESSAGE_PVP_DEFENSE_SYNC", [this](const Value &) { updateDefenseTeam(); });
}

void CompetitionTrophyMainView::onShow(bool)
{
	updatePlayerCupInfo();
}
void CompetitionTrophyMainView::onRestore()
{
	// Things may have changed while another screen was in front. Nothing is drawn here; the
	// handler of the answer does that.
	ctrl<competitionCtrl>().competitionGetShowInfo();
}

void CompetitionTrophyMainView::onDestroy(bool cleanup, bool byExit)
{
	send("MESSAGE_COMPETITION_UPDATE_MAIN_VIEW");
	topBarPanel::onDestroy(cleanup, byExit);
}

void CompetitionTrophyMainView::showAll()
{
	auto &player = ctrl<PlayerBaseCtr>();
	UIUtil::updateMyHeadNode(*child("nodePlayerHead"));
	child<Label>("labPlayerName")->setString(player.getPlayerName());
	setLocalString(child<Label>("labLevel"), i18nt(332003, {{"lv", player.getLevel()}}));
	child<Label>("labGuild")->setString(allianceText(player.getAllianceName()));
	updatePlayerCupInfo();
	updateWeeklyAwardView();
	updateDefenseTeam();
	// Drawn here as well, so that the clock does not wait for the first tick of the schedule.
	updateTime();
}

void CompetitionTrophyMainView::updatePlayerCupInfo()
{
	auto &data = ctrl<competitionCtrl>();
	setLocalString(child<Label>("labGlobalRanking"), i18nt(490078, {{"rank", data.getRank()}}));
	child<Label>("numCup")->setString("x" + groupThousands(data.getTrophyNum()));
	// The boxes belong to this update because their pictures and names depend on the rank, which
	// can move along with the trophies.
	updateBoxes();
}

void CompetitionTrophyMainView::updateTime()
{
	auto time = ctrl<competitionCtrl>().getCompetitionTime();
	// As long as no season is known, the clock and the match button stay as they are.
	if (!time)
		return;
	bool isOpen = time->state == CompetitionTimeStateEnum::MATCH_CLOSE;
	// Held at 0 once the end has passed, so that no negative time appears before the season moves
	// on.
	std::string left = ZadaDGetRemainTimeString(double(std::max<int64_t>(time->dieTime - ctrl<TimeCtrl>().getServerTime(), 0)));
	setLocalString(child<Label>("labTime"), i18nt(isOpen ? 490023 : 490024, {{"Time", left}}));
	child<Button>("btnMatch")->setBright(ctrl<competitionCtrl>().canFight());
}

void CompetitionTrophyMainView::updateDefenseTeam()
{
	Value party = ctrl<HeroPartyCtrl>().getParty(HeroPartyCtrl::PartyType::PVP);
	// Without a stored party the team and its power keep what they showed before.
	if (!party)
		return;
	TeamData team = competitionCtrl::parseTeamData(CompetitionDef::TeamType::TeamSelf, party);
	child("bgTeamInfo")->as<CompetitionTeamNode>()->init(team);
	child<Label>("numDefensePower")->setString(ZadaDConvertNumberWithIndentation(double(team.power)));
}

// --- the box of the day

void CompetitionTrophyMainView::updateWeeklyAwardView()
{
	constexpr int usualNeed = 5;
	auto rows = competitionRead::progress_getAllCfgs();
	// The first row alone sets the goal, with 5 when there are no rows or it names no number.
	int need = rows.empty() ? usualNeed : rows.front()["gameNeedNum"].toInt(usualNeed);
	// Capped at the goal: 7 fights of 5 read "5/5" with a full bar, while 3 of 5 read "3/5" at 60
	// percent.
	int played = std::min(ctrl<competitionCtrl>().getProgressNum(), need);
	child<Label>("labCurrent")->setString(std::to_string(played) + "/" + std::to_string(need));
	child<ProgressBar>("progressBarDailyReward")->setPercent(100.0 * played / need);
}

void CompetitionTrophyMainView::iniBoxProgress()
{
	Ref<Node> box = child("nodeBox");
	// The layout's box is only a pattern. It is hidden and cloned for each configured row, and as
	// the clones are taken from the hidden node, each has to be made visible again.
	box->setVisible(false);
	for (const Value &row : competitionRead::progress_getAllCfgs()) {
		int boxID = row["boxID"].toInt();
		Ref<Node> copy = boxes_[boxID] = box->clone();
		copy->setVisible(true);
		box->getParent()->addChild(copy);
		auto button = childOf<Button>(*copy, "btnGetReward");
		button->setActionTarget(copy);
		// boxID is captured by value, since the loop's variable is gone by the time of a tap.
		button->setClickCallback([this, boxID] { onBox(boxID); });
		HintButton::extend(button, gHintType::COMPETITION_TROPHY_BOX).setHintConditionParam(boxID);
	}
}

void CompetitionTrophyMainView::updateBoxes()
{
	auto &data = ctrl<competitionCtrl>();
	for (auto &[boxID, box] : boxes_)
		showBox(*box, data.getProgressBoxState(boxID), data.getCurRankId());
}

void CompetitionTrophyMainView::onBox(int boxID)
{
	// A box that is ready is claimed, and its look changes only when
	// MESSAGE_COMPETITION_ON_GET_BOX comes back. In any other state a tap shows the rewards
	// instead.
	if (ctrl<competitionCtrl>().getProgressBoxState(boxID) == QuestStateEnum::COMPLETE)
		ctrl<competitionCtrl>().competitionGetBox(boxID);
	else
		gUIMgr->showBox("CompetitionRankRewardView");
}

// --- the wheel of ranks

void CompetitionTrophyMainView::createWheel()
{
	auto scroll = child<ScrollView>("scrollViewStageAward");
	wheel_ = scroll->as<commonScrollView>();
	Size room = scroll->getContentSize(), cell = child("itemStageAward")->getContentSize();
	auto look = [this, scroll, room](Node &item) {
		// The middle of the visible part in the coordinates of the inner container, which moves to
		// negative x when scrolled: with a room of 600 and the container at -200 it lies at 500.
		double middle = room.width / 2 - scroll->getInnerContainerPosition().x;
		// The anchor is reckoned out to get the cell's true centre: at x 450, width 100 and anchor
		// 0 that is 500, so away is 0 and look() gets 1. At 150 away, with half the room being
		// 300, it gets 0.5; further out than 300 it is held at 0.
		double away = std::abs(item.getPosition().x + (0.5 - item.getAnchorPoint().x) * item.getContentSize().width - middle);
		item.as<CompetitionStageAwardListItem>()->look(std::clamp(1 - away / (room.width / 2), 0.0, 1.0));
	};
	auto block = [this] { // a second tap waits until the wheel has turned on
		constexpr double seconds = 0.5;
		Ref<Node> cover = child("btnBlockScroll");
		cover->setVisible(true);
		// A running timer is dropped so that the half second starts afresh; otherwise the older
		// one would lift the cover too early.
		cover->stopAllActions();
		// The action gets a bare pointer. The cover itself runs it, and a Ref inside would make
		// the two keep each other alive.
		cover->run(sequence({delay(seconds), call([cover = cover.get()] { cover->setVisible(false); })}));
	};
	wheel_->add(std::make_unique<ListWheel>(
		*wheel_, ListWheel::Options{.updateWheelNodeHandler = look, .isMoveSwitch = true, .scrollClickEndCallback = block}));
	child<Button>("btnRankPre")->setClickCallback([this] { selectRankSegmentPre(); });
	child<Button>("btnRankNext")->setClickCallback([this] { selectRankSegmentNext(); });
	// Half of the spare width goes on either side, so that the first and the last rank can reach
	// the middle too. A room of 600 and a cell of 200 give 200 each.
	double padding = (room.width - cell.width) / 2;
	auto ranks = competitionRead::rank_getAllRankCfgs();
	wheel_->init(cellsOf<CompetitionStageAwardListItem>(child("itemStageAward"), ranks),
				 {.nodeDirection = commonScrollView::Direction::left,
				  .fixedNodeSize = cell,
				  .paddingLeft = padding,
				  .paddingRight = padding,
				  .aniTime = turnTime,
				  .selWheelNodeHandler = [this, ranks](int index) {
					  // The wheel counts from 1 and the list from 0, so index 1 is ranks[0].
					  // curRankID_ is set here and not by selectRankSegment, so it follows the
					  // wheel however it was turned. The arrows vanish at either end.
					  curRankID_ = ranks[size_t(index) - 1]["rankID"].toInt();
					  child("btnRankPre")->setVisible(index > 1);
					  child("btnRankNext")->setVisible(index < int(ranks.size()));
					  child<Label>("numRankCup")
						  ->setString(groupThousands(competitionRead::rank_getRankCupRangeMinMax(curRankID_).first) + "+");
				  }});
}

// Turns the wheel only if another rank is asked for, but refreshes the colours in any case,
// because the player's own rank may have changed while the shown one stayed the same.
void CompetitionTrophyMainView::selectRankSegment(int rankID, double seconds)
{
	if (rankID != curRankID_)
		wheel_->scrollToWheelIndex(competitionRead::rank_getIndex(rankID), false, true, seconds);
	for (const Ref<Node> &cell : wheel_->getChildrenByUse())
		cell->as<CompetitionStageAwardListItem>()->refreshRankInfo();
}

// Neighbours are reached by counting the id up or down, not through the list. This needs rank ids
// that run from 1 to getMaxRankID() without gaps; at the ends the call does nothing.
void CompetitionTrophyMainView::selectRankSegmentPre()
{
	if (curRankID_ > 1)
		selectRankSegment(curRankID_ - 1, turnTime);
}
void CompetitionTrophyMainView::selectRankSegmentNext()
{
	if (curRankID_ < competitionRead::rank_getMaxRankID())
		selectRankSegment(curRankID_ + 1, turnTime);
}

// --- the search for an opponent

void CompetitionTrophyMainView::match()
{
	// The sign goes on before the request, because the handlers take it as proof that this page is
	// the one searching.
	matching_.show(true);
	ctrl<competitionCtrl>().competitionGetOpponentInfo();
}

void CompetitionTrophyMainView::retryMatchOpponent(const Value &message)
{
	if (message["isChangeOpponent"].toBool() || !matching_.isOn())
		return; // another screen searches
	int times = message["matchTimes"].toInt();
	// The count of attempts comes with the message, so the page keeps none of its own. Once it is
	// too high the sign goes off and no further request is sent.
	if (MatchingSign::givesUp(times)) {
		matching_.show(false);
		return;
	}
	// The next attempt waits a second, so that a search without a match does not ask in a tight
	// loop. The count is handed back with the request, which lets it go on from where it was.
	node.after(1, [this, times] {
		matching_.show(true);
		ctrl<competitionCtrl>().competitionMatchOpponent(times);
	});
}

} // namespace game
