/*
 * Shows the outcome of a ranked challenge battle and leads the player on from it. The settlement
 * at the end of the battle first sets the way back, then opens whichever result screen the
 * chapter's configuration names and waits until that panel has selected a jump. Both result
 * screens share one base, which stores the arguments, fills the common labels and then hands over
 * to the subclass. After a victory the reward panel is loaded into the same screen, so one set of
 * arguments serves the points and the rewards. A separate screen lists rank, score and reward for
 * each level and tells the controller that the result has been seen.
 */
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityChallengeRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/constdef/ActivityChallengeSectionDef.h"
#include "app/constdef/JumpDef.h"
#include "app/game/activityChapter/ActivityChallengeSectionView.h"
#include "app/game/battleView/result/BattleSettlement.h"
#include "app/game/battleView/result/RewardVictory.h"
#include "app/game/battleView/result/SettlementPanel.h"
#include "app/game/commonView/effects/resultGround.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Alignment.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "server/BattleEnum.h"

// What follows a battle of the ranked challenge: its points, and after a victory what it has brought. Then back to the stages, or
// on to the same one again.
namespace game {

namespace {

namespace Score = battle::ChallengeScore;
using JumpDef::JumpID;

// The flag is the only difference between the two ways on: when it is set, the view of the stages
// goes straight on to the team choice for this section.
Value jumpParam(const Value &battleData, bool isAgain)
{
	return Value::table(
		{{"chapterID", battleData["chapterID"]}, {"sectionID", battleData["sectionID"]}, {"enterTroopSelectView", isAgain}});
}

// What the two kinds of results have in common: which stage it was, whether it is a record, and the ways on.
class ChallengeResult : public SettlementPanel {
public:
	struct Args {
		bool isWin = false;
		Value battleData = {}, challengeBattleInfo = {}, rewards = {};
		static Args from(const Value &data)
		{
			return {data["isWin"].toBool(), data["battleData"], data["challengeBattleInfo"], data["rewards"]};
		}
	};
	explicit ChallengeResult(Node &layout) : SettlementPanel(layout)
	{
		child<Button>("btnRetry")->setClickCallback([this] { leave(true); });
		// goOn() is virtual and looked up at the click, so the subclass decides what "Next" does.
		child<Button>("btnNext")->setClickCallback([this] { goOn(); });
	}
	void onInit(const Args &args)
	{
		// Stored before anything else, because sectionID(), deeds(), total() and leave() all read
		// from it.
		args_ = args;
		int chapterID = args.battleData["chapterID"].toInt();
		showResultGround(*this, args.isWin);
		// For other UI types the title keeps what the layout gives it.
		if (activityChallengeRead::getChapterUIType(chapterID) == 1)
			setLocalString(child<Label>("txtTitle"), i18nt(activityChallengeRead::getChapterName(chapterID)));
		setLocalString(child<Label>("labLv"), activityChallengeRead::getSectionTitle(sectionID()));
		Ref<Node> record = child("labIsNewHighScore");
		record->setVisible(args.challengeBattleInfo["bNewHighScore"].toBool());
		record->setOpacity(0); // until the points have been counted
		// Starts at 2.54 s, after the total of the usual screen has stopped rolling at 2.0 s. It
		// rises by 9 and sinks by 5, so it comes to rest 4 above its place in the layout.
		record->run(sequence({delay(2.54), together({fadeIn(0.24), moveBy(0.24, {0, 9})}), moveBy(0.1, {0, -5})}));
		show();
	}

protected:
	// Called at the end of onInit, when args_ is set and the common labels are filled.
	virtual void show() = 0;
	virtual void goOn() { leave(false); }
	void onJumpSelected() override { closePanel(); }
	// Both buttons end here with the same target. The settlement's flow is waiting for this
	// selection.
	void leave(bool isAgain) { selectJump(JumpID::ACTIVITY_CHALLENGE, jumpParam(args_.battleData, isAgain)); }
	int sectionID() const { return args_.battleData["sectionID"].toInt(); }
	Score::Deeds deeds() const { return engine::fromRecord<Score::Deeds>(args_.challengeBattleInfo["bonusDetail"]); }
	int64_t total() const { return args_.challengeBattleInfo["totalScore"].toWhole(); }
	// The layout must contain wordVictory and labTitle and be usable as a RewardVictory.
	void showVictory(const char *layout = "RewardViewNodeVictoryDetail")
	{
		Ref<Node> panel = loadLayout(layout);
		Ref<Node> state = child("nodeState"), word = panel->find("wordVictory");
		state->addChild(panel);
		// The panel stands higher for the points below it; its word stays on the film.
		double raised = state->getPositionY() - node.getContentSize().height / 2;
		// With nodeState at 500 in a screen 720 high, raised is 500 - 360 = 140. The word goes
		// down by 140 and stands as if nodeState were at half the height.
		word->setPositionY(word->getPositionY() - raised);
		auto victory = panel->as<RewardVictory>();
		victory->init(args_.battleData, args_.rewards);
		setLocalString(childOf<Label>(*panel, "labTitle"), activityChallengeRead::getSectionTitle(sectionID()));
		panel->setVisible(false); // until it can begin to fade in
		// Put off until the running call has returned, so the panel is complete before it is shown
		// and its animation starts.
		node.after(0, [this, panel, victory = ViewRef<RewardVictory>(victory)] {
			panel->setVisible(true);
			victory->showWinAni(c());
		});
	}

	Args args_;
};

// The usual one: first the points, each with how good it was, then the rewards.
class ActivityChallengeRewardResult : public ChallengeResult {
public:
	using ChallengeResult::ChallengeResult;

private:
	void show() override
	{
		showResultWord(child<Label>("imgResult"), args_.isWin ? Outcome::victory : Outcome::defeat);
		// Retry belongs to the second page, which only a victory reaches. After a defeat "Next"
		// alone leads away.
		child("btnRetry")->setVisible(false);
		showChallengeRecords(*child("nodeRecordings"), deeds(), sectionID(), !args_.isWin,
							 {.full = "41_ZENGYI", .normal = "03_POP", .loss = "107_JINGSHI"});
		rollTotal();
		// Both parts are fully visible after 0.7 + 0.4 = 1.1 s, which is the moment the total
		// begins to appear.
		for (const char *part : {"nodeDetail", "btnLayout"})
			fadeInLater(part, 0.7, 0.4);
	}
	void fadeInLater(const char *part, double wait, double seconds)
	{
		Ref<Node> faded = child(part);
		// "Next" can be pressed while the first fade of btnLayout is still under way. Without this
		// the old and the new sequence would both set the opacity.
		faded->stopAllActions();
		faded->setCascadeOpacityEnabledEx(true);
		faded->setOpacity(0);
		faded->run(sequence({delay(wait), fadeIn(seconds)}));
	}
	void rollTotal()
	{
		auto label = child<Label>("labTotalScore");
		label->setString("0");
		label->setOpacity(0);
		// Runs side by side with the sequence below: this one handles the look, the other the
		// number. The label is enlarged at 1.2 s, holds until 2.2 s and is back to its size at 2.3
		// s, after the number has stopped at 2.0 s.
		label->run(sequence({delay(1.1), together({fadeIn(0.1), scaleTo(0.1, 1.3)}), delay(1), scaleTo(0.1, 1)}));
		label->run(sequence({delay(1.1), change(0.9, [total = total()](Node &rolled) -> Progress {
								 return [&rolled, total](double part) {
									 // Rounding up makes a positive total leave 0 at the first
									 // step and still end exactly on itself: 12345 shows 6173 at
									 // half time.
									 static_cast<Label &>(rolled).setString(
										 ZadaDGetThousandsDivideStr(std::ceil(part * double(total))));
								 };
							 })}));
	}
	void goOn() override
	{
		// The visibility of nodeDetail tells the two pages apart. The first press after a victory
		// swaps the points for the rewards; the second finds nodeDetail hidden and leaves. After a
		// defeat the first press leaves.
		if (!args_.isWin || !child("nodeDetail")->isVisible())
			return leave(false);
		child("nodeDetail")->setVisible(false);
		// The reward panel brings its own victory word.
		child("imgResult")->setVisible(false);
		constexpr double hidden = 0.5;
		auto retry = child<Button>("btnRetry");
		retry->setVisible(true);
		retry->setTouchEnabled(false); // it comes where "Next" has just been
		// Touch returns at the moment btnLayout begins to fade in, as both use the same delay.
		node.after(hidden, [retry] { retry->setTouchEnabled(true); });
		fadeInLater("btnLayout", hidden, 0.3);
		showVictory();
	}
};
const Screen<ActivityChallengeRewardResult> activityChallengeRewardResultScreen{"ActivityChallengeRewardResult"};

// The short one: rewards and points on one page.
class ActivityChallengeRewardView : public ChallengeResult {
public:
	using ChallengeResult::ChallengeResult;

private:
	void show() override
	{
		// Kinds count from 1 but criteria from 0, so kind 1 takes its title from criteria[0].
		for (int kind = 1; kind <= Score::kinds; kind++) {
			int64_t points = Score::partOf(kind, deeds(), activityChallengeRead::getScoring(sectionID()), !args_.isWin).points;
			showScore(kind, ActivityChallengeSectionDef::criteria[kind - 1].titleName, points);
		}
		// The total takes the place after the last kind: nodeScore7 when there are six.
		showScore(Score::kinds + 1, 781049, total());
		child("nodeDefeat")->setVisible(!args_.isWin);
		if (args_.isWin)
			showPlayer();
		else // without rewards there is room for them
			child("nodeScores")->as<Aligned>()->set(child("nodeLost")->as<Aligned>()->rule());
	}
	void showPlayer()
	{
		showVictory("RewardViewNodePlayerVictory");
		Value chapter = i18nt(activityChallengeRead::getChapterName(args_.battleData["chapterID"].toInt()));
		setLocalString(child<Label>("labTitle"),
					   i18nt(811033, {{"name", chapter}, {"txt", activityChallengeRead::getSectionTitle(sectionID())}}));
		auto &player = ctrl<PlayerBaseCtr>();
		UIUtil::updateMyHeadNode(*child("nodePlayerHead"));
		setLocalString(child<Label>("txtLevelName"), PlayerBaseCtr::getLevelStringForLevel(player.getLevel()));
		setLocalString(child<Label>("txtExpNum"), i18nt(140032, {{"num1", player.getExp()}, {"num2", player.getExpMax()}}));
		child("txtExpNum")->setVisible(player.getExpMax() > 0); // beyond the last level nothing is left to reach
	}
	void showScore(int place, int title, int64_t points)
	{
		Ref<Node> score = child("nodeScore" + std::to_string(place));
		setLocalString(childOf<Label>(*score, "labTittle"), i18nt(title));
		// Zero points show as a dash, for a single kind as well as for the total.
		childOf<Label>(*score, "labNum")->setString(points ? ZadaDGetThousandsDivideStr(double(points)) : "-");
	}
};
// This screen and the usual one take the same table, read by the Args of their common base, so the
// chapter's configuration can name either.
const Screen<ActivityChallengeRewardView> shortScreen{"ActivityChallengeRewardView"};

// Whoever has fled, or let his fallen heroes lie without an offer, sees no points.
const BattleSettlement settlement{
	BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER, [](const Value &outcome) {
		// The outcome is captured by value, as the flow may still be waiting for a jump long after
		// this handler has returned.
		return flow([outcome](vandoContext &c) -> Flow<> {
			int tag = outcome["resultTag"].toInt();
			// Set before the early exit below, so that a battle without a result screen also has
			// its way back.
			gBattleMgr->setBattleEndJumpData(JumpID::ACTIVITY_CHALLENGE, jumpParam(outcome["battleData"], false));
			// HERO_FELL alone does not skip the points: if the rebirth was canceled, the result is
			// shown.
			if (tag == BattleResultEnum::FLEE || (tag == BattleResultEnum::HERO_FELL && !gBattleMgr->bdb_getIsRebirthCanceled()))
				co_return;
			auto &battles = ctrl<BattleBaseCtrl>();
			auto view = gUIMgr->showBox(activityChallengeRead::getResultView(outcome["battleData"]["chapterID"].toInt()),
										Value::table({{"isWin", outcome["isWin"]},
													  {"battleData", outcome["battleData"]},
													  {"challengeBattleInfo", battles.battleInfo["challengeBattleInfo"]},
													  {"rewards", battles.getAllReward()}}));
			// A view that is no SettlementPanel gives null here, and the flow ends without
			// waiting.
			if (auto result = dynamic_cast<SettlementPanel *>(view.get()))
				co_await c.call("jump", result->tabWaitSelectJump());
		});
	}};

// What the last challenge has brought, level by level.
struct LevelRow : View {
	using Record = Value; // {level, rank, score, reward}
	using View::View;
	void init(const Value &place, int)
	{
		constexpr int easy = 781034;
		bool hasReward = !place["reward"].empty();
		// The level names must have consecutive text numbers: level 1 takes 781034, level 3 takes
		// 781036.
		setLocalString(child<Label>("labelTitleCommon"), i18nt(easy + place["level"].toInt() - 1));
		child("nodeRewardInfo")->setVisible(hasReward);
		child("nodeNoRewardInfo")->setVisible(!hasReward);
		setLocalString(child<Label>("labRank"), i18nt(781038, {{"num", place["rank"]}}));
		setLocalString(child<Label>("labScore"), i18nt(781037, {{"num", ZadaDGetThousandsDivideStr(place["score"].toReal())}}));
		std::vector<ItemInfo> rewards;
		for (const Value &reward : place["reward"].items()) {
			rewards.push_back(ItemInfo::from(reward));
			// Placed directly after its reward so that the two stay neighbours in the row.
			if (Value tag = reward["tag"]) // comes with it
				rewards.push_back(ItemInfo::from(tag));
		}
		resItemFactory::createItemsWithParam({.resCfgs = rewards, .parent = child("rowReward"), .scale = 0.8, .unSort = true});
	}
};

struct ActivityChallengeRewardShowView : touchPanel {
	struct Args {
		std::vector<Value> places;
		// The data is itself the list of places; each entry becomes one row.
		static Args from(const Value &data)
		{
			Args args;
			for (const Value &place : data.items())
				args.places.push_back(place);
			return args;
		}
	};
	using touchPanel::touchPanel;
	void onInit(const Args &args)
	{
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<LevelRow>(child("nodeLevel"), args.places));
		ctrl<ActivityChallengeCtrl>().setResultSeen();
	}
};
const Screen<ActivityChallengeRewardShowView> result{"ActivityChallengeRewardShowView"};

} // namespace

} // namespace game
