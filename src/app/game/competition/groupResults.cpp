/*
 * Ends a fight of the group season: picks the victory or the defeat box, fills it from the
 * server's answer, and holds the flow until the player closes it. The settlement at the bottom is
 * the entry, registered for GROUP_PK battles. It passes the answer to the box, where Args::from
 * takes out groupPKInfo. The common base draws ground, title and rewards, and the two boxes add
 * their own parts after it.
 */
#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/UIMgr.h"
#include "app/constdef/CompetitionConfig.h"
#include "app/constdef/SystemDef.h"
#include "app/game/battleView/result/BattleSettlement.h"
#include "app/game/commonView/effects/resultGround.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/competition/competitionCtrl.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"

namespace game {

namespace {

// How a fight of the group season has ended: {groupPKInfo {isWin, heroDieNum, turnNum, score, resultReward, totalScore}}.
class GroupResult : public basePanel {
public:
	struct Args {
		Value info = {};
		// The box is opened by name with the whole answer, so the part it needs is taken out here.
		static Args from(const Value &data) { return {data["groupPKInfo"]}; }
	};
	explicit GroupResult(Node &layout) : basePanel(layout)
	{
		child<Button>("btnDetermine")->setClickCallback([this] { closePanel(); });
	}
	void onInit(const Args &args)
	{
		showResultGround(*this, args.info["isWin"].toBool());
		showResultWord(child<Label>("title"), args.info["isWin"] ? Outcome::victory : Outcome::defeat);
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(args.info["resultReward"]), .parent = child("layoutReward"), .scale = 0.9});
	}
};

// The three things that bring score, and the sum of it.
class CompetitionGroupVictory : public GroupResult {
public:
	explicit CompetitionGroupVictory(Node &layout) : GroupResult(layout) { setCantNavigateBack(); }
	void onInit(const Args &args)
	{
		// The base part comes first: ground, title and rewards are shared with the defeat box.
		GroupResult::onInit(args);
		Value points = gConfig->getServerConfig("group_pk", 1, true)["victoryPoint"];
		// The order has to match the row names in the loop below and the entries of victoryPoint.
		// The limit is inclusive: 10 turns still count, 11 do not.
		bool isMet[] = {args.info["isWin"].toBool(), args.info["heroDieNum"].toInt() == 0, args.info["turnNum"].toInt() <= 10};
		bool isCounted = args.info["score"].toInt() > 0; // else the season ended before the fight did
		int at = 0;
		for (const char *name : {"bgConditionVictory", "bgConditionNoDie", "bgConditionTenRound"}) {
			Ref<Node> row = child(name);
			childOf<Sprite>(*row, "iconHook")->setSpriteFrame(CompetitionConfig::HookIcon(isMet[at]), false);
			childOf<Node>(*row, "labCondition")->setOpacity(isMet[at] ? 255 : 140);
			childOf<Label>(*row, "labAdd")->setVisible(isMet[at] && isCounted);
			// Moves on to the next row as well. The first row reads isMet[0] above and then
			// points.at(1) here, so the lines using isMet[at] must stay before this one.
			childOf<Label>(*row, "labAdd")->setString("+" + points.at(++at).toText());
		}
		child<Label>("labTotalScore")->setString(groupThousands(args.info["totalScore"].toText()));
		child<Label>("labTotalAddScore")->setString("(+" + args.info["score"].toText() + ")");
		for (const char *label : {"labTotalScore", "labTotalAddScore"})
			child(label)->setVisible(isCounted);
		if (!isCounted)
			setLocalString(child<Label>("labIntegral"), i18nt("group_no_fights"));
	}
};
// A defeat may bring no reward; then the reward's ground and title are hidden, so that no empty
// frame is left.
struct CompetitionGroupDefeat : GroupResult {
	using GroupResult::GroupResult;
	void onInit(const Args &args)
	{
		GroupResult::onInit(args);
		for (const char *part : {"bgReward", "labRewardTitle"})
			child(part)->setVisible(!args.info["resultReward"].empty());
	}
};
const Screen<CompetitionGroupVictory> victory{"CompetitionGroupVictory"};
const Screen<CompetitionGroupDefeat> defeat{"CompetitionGroupDefeat"};

const BattleSettlement groupSettlement{
	BattleTypeEnum::GROUP_PK,
	[](const Value &outcome) {
		// The outcome is captured by value, since the flow is still waiting for the box after this
		// function has returned.
		return flow([outcome](vandoContext &c) -> Flow<> {
			Value answer = outcome["answer"];
			// Set before the answer is checked, so that the way back to the group screen holds
			// even when no result can be shown.
			gBattleMgr->setBattleEndJumpData(SystemDef::SystemID::GROUPPK * 100 + 1); // its entry screen
			if (!answer)
				co_return;
			bool isWin = answer["groupPKInfo"]["isWin"].toBool();
			// Waits just if a box was really opened; otherwise the flow ends at once.
			if (auto view = gUIMgr->showBox(isWin ? "CompetitionGroupVictory" : "CompetitionGroupDefeat", answer))
				co_await c.call("view", view->closed());
		});
	},
	reportFight("groupPKFightEnd")};

} // namespace

} // namespace game
