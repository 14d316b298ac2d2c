#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/MythTitanRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/MythTitanDef.h"
#include "app/game/battleView/result/BattleSettlement.h"
#include "app/game/battleView/result/SettlementPanel.h"
#include "app/game/commonView/effects/resultGround.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/mythTitan/titanPages.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"

// What a battle against the titan has come to, and what his whole event has brought.
namespace game {

namespace {

// The end of a battle: the damage, and whether it was the most that the player has ever done here.
class MythTitanRewardView : public SettlementPanel {
public:
	explicit MythTitanRewardView(Node &layout) : SettlementPanel(layout)
	{
		child<Button>("btnSure")->setClickCallback([this] {
			bool isOver = ctrl<MythTitanCtrl>().getTitanActivity().isEnd(); // the battle has outlasted him
			selectJump(isOver ? JumpDef::JumpID::CASTLE : JumpDef::JumpID::MYTH_TITAN, Value::table());
		});
	}
	void onInit(const Args &args)
	{
		const Value &outcome = args.outcome, told = outcome["info"]["mythBossInfo"];
		Outcome result = outcome["isWin"].toBool()                            ? Outcome::victory
						 : outcome["resultTag"] == BattleResultEnum::TIME_OUT ? Outcome::timeOver
																			  : Outcome::defeat;
		showResultGround(*this, result != Outcome::defeat); // who held out to the end has done well
		showResultWord(child<Label>("imgResult"), result);
		showLine("rowCurrent", told["currDamage"].toWhole(), told["newOnceHigh"].toBool());
		showLine("rowTotal", told["totalDamage"].toWhole(), told["newTotalHigh"].toBool());
		if (!ctrl<MythTitanCtrl>().getTitanActivity().isOpen(MythTitanDef::ActivityStage::BEGIN))
			ZadaDShowMsgTip(i18nt(told["newTotalHigh"].isNothing() ? 900100 : 900092));
	}

private:
	void showLine(const char *name, int64_t damage, bool isNew)
	{
		Ref<Node> row = child(name), mark = childOf<Node>(*row, "nodeNew");
		childOf<Label>(*row, "labDamage")->setString(groupThousands(damage));
		mark->removeAllChildren();
		mark->setVisible(isNew);
		if (isNew)
			if (auto made =
					ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_recruit_new_loop_show", .addToObj = mark, .loop = true});
				made.node)
				made.node->setPosition(mark->getContentSize().width / 2, mark->getContentSize().height / 2);
		forceDoLayout(*row);
	}
};
const Screen<MythTitanRewardView> rewardScreen{"MythTitanRewardView"};
const BattleSettlement settlement{BattleTypeEnum::MYTH_BOSS, settleOn<MythTitanRewardView>};

// What the event has brought: the player's grade and place with their reward, and his alliance's.
class MythTitanSettleViewNode : public View {
public:
	explicit MythTitanSettleViewNode(Node &on) : View(on) {}
	void init(const Value &told)
	{
		int titanID = told["titanID"].toInt(), grading = told["grading"].toInt();
		auto row = MythTitanRead::getBossGradingActivityCfg(titanID, grading);
		child("nodeTrophy")->setVisible(bool(row));
		showTitanGrading(*this, "imgBorder", "imgBadge", titanID, grading);
		setLocalString(child<Label>("labGrading"), row ? i18nt(row->name) : i18nt(900005));
		child<Label>("labDamage")->setString(groupThousands(told["totalDamage"].toText()));
		showPlace("labRank", "gridRank", told["rank"].toInt(), told["rankReward"]);
		showPlace("labARank", "gridAlliance", told["aRank"].toInt(), told["allianceReward"]);
	}

private:
	void showPlace(const char *label, const char *grid, int rank, const Value &things)
	{
		setLocalString(child<Label>(label), rank ? i18nt(900093, {{"num", rank}}) : i18nt(900068));
		resItemFactory::createItemsWithParam({.resCfgs = resItemFactory::thingsOf(things), .parent = child(grid), .scale = 0.8});
	}
};

// Opens by itself in the city, once; what it shows has been given already.
class MythTitanSettleView : public touchPanel {
public:
	struct Args {
		Value told; // as mythBossSettle of the protocol
		static Args from(const Value &data) { return {data["titanID"] ? data : ctrl<MythTitanCtrl>().getSettlement()}; }
	};
	explicit MythTitanSettleView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &args)
	{
		child("nodeSettle")->as<MythTitanSettleViewNode>()->init(args.told);
		ctrl<MythTitanCtrl>().setSettlementSeen();
	}
};
const Screen<MythTitanSettleView> settleScreen{"MythTitanSettleView"};

} // namespace

} // namespace game
