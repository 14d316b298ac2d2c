#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/activityChallengeRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/JumpDef.h"
#include "app/game/activityChapter/ActivityChallengeSectionView.h"
#include "app/game/battleView/BattleSettlement.h"
#include "app/game/battleView/RewardVictory.h"
#include "app/game/commonView/commonAutoScrollList.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/BattleBaseCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "server/ServerEnum.h"

// What follows a battle of the ranked challenge: its points, and after a victory what it has brought. Then back to the stages, or
// on to the same one again.
namespace game {

namespace {

using JumpDef::JumpID;

Value jumpParam(const Value &battleData, bool isAgain)
{
	return Value::table(
		{{"chapterID", battleData["chapterID"]}, {"sectionID", battleData["sectionID"]}, {"enterTroopSelectView", isAgain}});
}

class ActivityChallengeRewardResult : public basePanel {
public:
	struct Args {
		bool isWin = false;
		Value battleData = {}, challengeBattleInfo = {}, rewards = {};
		static Args from(const Value &data)
		{
			return {data["isWin"].toBool(), data["battleData"], data["challengeBattleInfo"], data["rewards"]};
		}
	};
	explicit ActivityChallengeRewardResult(Node &layout) : basePanel(layout)
	{
		setCantNavigateBack();
		child<Button>("btnRetry")->setClickCallback([this] { leave(true); });
		child<Button>("btnNext")->setClickCallback(
			[this] { args_.isWin &&child("nodeDetail")->isVisible() ? showRewards() : leave(false); });
	}
	void onInit(const Args &args)
	{
		args_ = args;
		int chapterID = args.battleData["chapterID"].toInt(), sectionID = args.battleData["sectionID"].toInt();
		const Value &info = args.challengeBattleInfo;
		child<Sprite>("bgReward")->setSpriteFrame(args.isWin ? "bg_combat_11" : "bg_combat_07", false);
		child<Sprite>("imgResult")->setSpriteFrame(args.isWin ? "text_victory_en_01" : "text_defeat_en_01", false);
		if (activityChallengeRead::getChapterUIType(chapterID) == 1)
			setLocalString(child<Label>("txtTitle"), i18nt(activityChallengeRead::getChapterName(chapterID)));
		setLocalString(child<Label>("labLv"), activityChallengeRead::getSectionTitle(sectionID));
		child("labIsNewHighScore")->setVisible(info["bNewHighScore"].toBool());
		child("btnRetry")->setVisible(false);
		showChallengeRecords(*child("nodeRecordings"), engine::fromRecord<battle::ChallengeScore::Deeds>(info["bonusDetail"]),
							 sectionID, !args.isWin, {.full = "91_ZENGYI", .normal = "03_POP", .loss = "107_JINGSHI"});
		rollTotal(info["totalScore"].toWhole());
		child("nodeDetail")->setCascadeOpacityEnabledEx(true);
		child("nodeDetail")->setOpacity(0);
		child("nodeDetail")->run(sequence({delay(0.4), fadeIn(0.4)}));
	}

private:
	void rollTotal(int64_t total)
	{
		auto label = child<Label>("labTotalScore");
		label->setString("0");
		label->run(sequence({delay(0.8), change(0.9, [total](Node &rolled) -> Progress {
								 return [&rolled, total](double part) {
									 static_cast<Label &>(rolled).setString(
										 ZadaDGetThousandsDivideStr(std::ceil(part * double(total))));
								 };
							 })}));
	}
	void showRewards()
	{
		child("nodeDetail")->setVisible(false);
		child("imgResult")->setVisible(false);
		child("btnRetry")->setVisible(true);
		Ref<Node> panel = loadLayout("RewardViewNodeVictoryDetail");
		child("nodeState")->addChild(panel);
		auto victory = panel->as<RewardVictory>();
		victory->init(args_.battleData, args_.rewards);
		setLocalString(childOf<Label>(*panel, "labTitle"),
					   activityChallengeRead::getSectionTitle(args_.battleData["sectionID"].toInt()));
		victory->showWinAni(c());
	}
	void leave(bool isAgain)
	{
		gBattleMgr->setBattleEndJumpData(JumpID::ACTIVITY_CHALLENGE, jumpParam(args_.battleData, isAgain));
		closePanel();
	}

	Args args_;
};

const Screen<ActivityChallengeRewardResult> screen{"ActivityChallengeRewardResult"};

// Whoever has fled, or let his fallen heroes lie without an offer, sees no points.
const BattleSettlement settlement{
	BattleTypeEnum::ACTIVITY_CHALLENGE_CHAPTER, [](const Value &outcome) {
		return flow([outcome](vandoContext &c) -> Flow<> {
			int tag = outcome["resultTag"].toInt();
			gBattleMgr->setBattleEndJumpData(JumpID::ACTIVITY_CHALLENGE, jumpParam(outcome["battleData"], false));
			if (tag == BattleResultEnum::FLEE || (tag == BattleResultEnum::HERO_FELL && !gBattleMgr->bdb_getIsRebirthCanceled()))
				co_return;
			auto &battles = ctrl<BattleBaseCtrl>();
			auto view = gUIMgr->show("ActivityChallengeRewardResult",
									 Value::table({{"isWin", outcome["isWin"]},
												   {"battleData", outcome["battleData"]},
												   {"challengeBattleInfo", battles.battleInfo["challengeBattleInfo"]},
												   {"rewards", battles.getAllReward()}}));
			if (view)
				co_await c.call("view", view->closed());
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
		setLocalString(child<Label>("labelTitleCommon"), i18nt(easy + place["level"].toInt() - 1));
		child("nodeRewardInfo")->setVisible(hasReward);
		child("nodeNoRewardInfo")->setVisible(!hasReward);
		setLocalString(child<Label>("labRank"), i18nt(781038, {{"num", place["rank"]}}));
		setLocalString(child<Label>("labScore"), i18nt(781037, {{"num", ZadaDGetThousandsDivideStr(place["score"].toReal())}}));
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(place["reward"]), .parent = child("rowReward"), .scale = 0.8});
	}
};

struct ActivityChallengeRewardShowView : touchPanel {
	struct Args {
		std::vector<Value> places;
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
	}
};
const Screen<ActivityChallengeRewardShowView> result{"ActivityChallengeRewardShowView"};

} // namespace

} // namespace game
