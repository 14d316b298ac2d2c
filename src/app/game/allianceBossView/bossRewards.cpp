#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceBossRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/tabMachine/tabActionEx.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/JumpDef.h"
#include "app/game/battleView/result/BattleSettlement.h"
#include "app/game/battleView/result/SettlementPanel.h"
#include "app/game/commonView/alliance/bossWidgets.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/controls/commonScore.h"
#include "app/game/commonView/controls/commonTableUI.h"
#include "app/game/commonView/effects/resultGround.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Alignment.h"
#include "engine/node/Actions.h"
#include "engine/widget/Button.h"
#include "server/BattleEnum.h"

#include <algorithm>

// What fights against the raid boss bring: after each of them, and when he is gone.
namespace game {

namespace {

// The end of a battle against him, whatever it was: he has less health than before.
class AllianceBossRewardView : public SettlementPanel {
public:
	explicit AllianceBossRewardView(Node &layout) : SettlementPanel(layout)
	{
		child<Button>("btnBackToMap")->setClickCallback([this] {
			selectJump(JumpDef::JumpID::BATTLE, Value::table({{"focusAllianceBoss", true}}));
		});
		child<Button>("btnChallengeAgain")->setClickCallback([this] {
			bool isThere = ctrl<AllianceBossCtrl>().getIsValidState() && ctrl<AllianceBossCtrl>().getBossInfo_bossID();
			selectJump(JumpDef::JumpID::BATTLE,
					   Value::table({{"focusAllianceBoss", true}, {"enterAllianceBossDetailView", isThere}}));
		});
	}
	void onInit(const Args &args)
	{
		const Value &outcome = args.outcome, told = outcome["info"]["allianceBossInfo"];
		Outcome result = outcome["isWin"] ? Outcome::victory : outcomeOfRaid(outcome["resultTag"].toInt());
		showResultWord(child<Label>("imgResult"), result);
		showResultGround(*this, result != Outcome::defeat);
		int gone = told["goneBossID"].toInt();
		int bossID = outcome["battleData"]["bossID"].toInt(
			ctrl<AllianceBossCtrl>().getBossInfo_bossID()); // of the battle: the link may be lost
		allianceBoss::showBoss(*this, bossID);
		allianceBoss::showHealth(*this, bossID, told["leftHp"].toWhole());
		for (const char *part : {"progressbarBlood", "labBlood", "nodeDamage"})
			child(part)->setVisible(told && !gone); // nothing is told of a battle that doesn't count
		child("nodeGone")->setVisible(bool(gone));
		setLocalString(child<Label>("labGone"),
					   i18nt(ctrl<AllianceCtrl>().isJoinAlliance() ? "alliance_boss_too_late" : "alliance_boss_removed"));
		allianceBoss::countDown(*this, "labLeftTime");
		child("nodeTime")->setVisible(!gone && ctrl<AllianceBossCtrl>().getBossCanChallenge());
		child("btnChallengeAgain")->setVisible(ctrl<AllianceBossCtrl>().getBossCanChallenge());
		for (auto [label, field] :
			 {std::pair("labCurrDamage", "currDamage"), {"labTotalDamage", "totalDamage"}, {"labDamageRank", "damageRank"}})
			child<Label>(label)->setString(groupThousands(told[field].toText()));
		Ref<Node> state = child("nodeState");
		constexpr double seconds = 0.42, way = 50;
		Point home = state->getPosition();
		state->setCascadeOpacityEnabledEx(true);
		state->setOpacity(0);
		state->setPosition(home.x, home.y + way);
		state->run(together({moveTo(seconds, home), fadeIn(seconds)}));
	}
};
const Screen<AllianceBossRewardView> rewardScreen{"AllianceBossRewardView"};
const BattleSettlement settlement{BattleTypeEnum::ALLIANCE_BOSS, settleOn<AllianceBossRewardView>};

// He is gone: what he was and what everybody has done. A mark runs down the list to the player's own row. A tap leads on to the
// chests.
class AllianceBossSettleView : public touchPanel {
public:
	explicit AllianceBossSettleView(Node &layout) : touchPanel(layout) { setCantNavigateBack(); }
	void onInit(const Args &)
	{
		told_ = ctrl<AllianceBossCtrl>().getClientRewardInfo();
		setAutoClose(!told_);
		if (!told_)
			return;
		int bossID = told_["bossID"].toInt();
		allianceBoss::showBoss(*this, bossID);
		child<Sprite>("imgSceneBG")->setSpriteFrame(resourceRead::getSceneRes(allianceBossRead::boss_get_sceneID(bossID)), false);
		allianceBoss::showHealth(*this, bossID, told_["leftHp"].toWhole());
		allianceBoss::showOutcome(*this, told_["bossStatus"].toInt());
		damages_ = fromRecord<std::vector<AllianceBossCtrl::Damage>>(told_["topInfo"]);
		allianceBoss::showDamages(*this, damages_);
		child<Sprite>("imgCombatEvaluation")
			->setSpriteFrame(allianceBossRead::getImageNameOfDamageRank(told_["resultRank"].toInt()), false);
		child<Label>("labCumulativeDamage")->setString(groupThousands(told_["totalDamage"].toText()));
	}

private:
	void onShow(bool) override
	{
		if (!told_)
			return;
		c().stop("tabContentShow");
		c().call("tabContentShow", flow(this, &AllianceBossSettleView::contentShow));
	}
	Flow<> contentShow(Context &)
	{
		constexpr double untilList = 1.0 / 3, perRow = 0.1;
		constexpr int rowsInView = 5;
		auto badge = child<Sprite>("imgCombatEvaluation");
		badge->stopAllActions();
		badge->setScale(3);
		badge->setOpacity(20);
		badge->run(together({sequence({scaleTo(0.2, 0.85), scaleTo(1.0 / 6, 1)}), fadeIn(2.0 / 15)}));
		ZadaDCreateScoreLabel(child<Label>("labCumulativeDamage"), true)->runScoreAnimation(0, told_["totalDamage"].toReal(), 1);
		Ref<Node> mark = child("nodeMark")->find("imgMarkMine");
		auto list = child("scrollDamage")->as<commonAutoScrollList>();
		mark->setVisible(false);
		child("nodeBottomTips")->setVisible(false);
		child("btnNext")->setVisible(false);
		child<Button>("btnNext")->passDrags();                     // to the list
		child<ScrollView>("scrollDamage")->setTouchEnabled(false); // the mark has to find its row
		co_await g_t::delay(untilList);
		if (!damages_.empty()) {
			int index = ownIndex(), way = std::min(index, rowsInView);
			double height = child("_damageRow")->getContentSize().height, top = child("scrollDamage")->getContentSize().height;
			mark->setVisible(true);
			mark->setPositionY(top);
			mark->run(moveTo((way - 0.5) * perRow, {mark->getPositionX(), top - (way - 0.5) * height}));
			co_await g_t::delay((way - 0.5) * perRow);
			if (index > rowsInView) {
				list->scrollIndexToContent(index, index * perRow);
				co_await g_t::delay(index * perRow);
			}
			mark->setVisible(false);
			if (Ref<Node> row = list->getChildByIndex(index)) {
				childOf<Node>(*row, "imgMarkMine")->setVisible(true);
				row->run(sequence({scaleTo(0.2, 1.06), scaleTo(0.1, 1)}));
			}
		}
		child<ScrollView>("scrollDamage")->setTouchEnabled(true);
		child("nodeBottomTips")->setVisible(true);
		child("btnNext")->setVisible(true);
		co_await g_t::click(child<Button>("btnNext"));
		child("nodeMain")->setVisible(false); // nor behind the chests
		gUIMgr->showBox("AllianceBossChestViewNew");
		closePanel();
	}
	int ownIndex() const // the last one for who isn't among them
	{
		for (size_t i = 0; i < damages_.size(); i++)
			if (ctrl<PlayerBaseCtr>().isOwn(damages_[i].uid))
				return int(i) + 1;
		return int(damages_.size());
	}

	Value told_;
	std::vector<AllianceBossCtrl::Damage> damages_;
};
const Screen<AllianceBossSettleView> settleScreen{"AllianceBossSettleView"};

// Stars or a grade, and what they bring.
class CaptureRow : public View {
public:
	struct Record {
		std::string title, image; // stars, or a grade's picture
		std::vector<ItemInfo> things;
		bool isNow = false;
	};
	using View::View;
	void init(const Record &row, int)
	{
		child("baseNow")->setVisible(row.isNow);
		child<Label>("labDifficulty")->setString(row.title);
		child("iconStar")->setVisible(row.image.empty());
		child("imgStage")->setVisible(!row.image.empty());
		if (!row.image.empty())
			child<Sprite>("imgStage")->setSpriteFrame(row.image, false);
		resItemFactory::createItemsWithParam({.resCfgs = row.things, .parent = child("nodeItemList"), .scale = 0.76});
	}
};

// What he can bring: by his stars, and by what one has done.
class AllianceBossCaptureView : public touchPanel {
public:
	explicit AllianceBossCaptureView(Node &layout) : touchPanel(layout) {}
	void onInit(const Args &)
	{
		Value rare = allianceBossRead::boss_getCfg(ctrl<AllianceBossCtrl>().getBossInfo_bossID())["rareReward"];
		child("nodeRare")->setVisible(bool(rare));
		if (rare)
			child("nodeRare")->find("CommonItemView")->as<CommonItemView>()->init(ItemInfo::from(rare.at(1)));
		else
			fillRoomOfRare();
		tabs_.init({.parent = child("nodeTabs"), .selectedIndex = 1, .tableChangleCallback = [this](int page, auto) {
						page == 1 ? showStars() : showGrades();
					}});
	}

private:
	void fillRoomOfRare() // nothing stands there
	{
		double room = child("nodeRare")->getContentSize().height;
		auto text = child("nodeTexts")->as<Aligned>(), list = child("scrollView")->as<Aligned>();
		Alignment higher = text->rule(), longer = list->rule();
		higher.y.high.value -= room;
		longer.y.more += room;
		text->set(higher);
		list->set(longer);
	}
	void show(const std::vector<CaptureRow::Record> &rows)
	{
		auto list = child<ScrollView>("scrollView");
		list->as<commonScrollView>()->init(cellsOf<CaptureRow>(child("nodeItem"), rows), {});
		list->jumpToTop();
	}
	void showStars()
	{
		std::vector<CaptureRow::Record> rows;
		for (const Value &row : allianceBossRead::boss_star_getTable().items())
			rows.push_back({"x" + row["ID"].toText(), "", resItemFactory::thingsOf(row["reward"]),
							row["ID"] == allianceBossRead::boss_get_star(ctrl<AllianceBossCtrl>().getBossInfo_bossID())});
		setLocalString(child<Label>("labPageDesc"), i18nt(812051));
		setLocalString(child<Label>("labTip1"), i18nt(812052));
		show(rows);
	}
	void showGrades()
	{
		std::vector<CaptureRow::Record> rows;
		for (const Value &things :
			 allianceBossRead::boss_getCfg(ctrl<AllianceBossCtrl>().getBossInfo_bossID())["rewards"].items())
			rows.push_back(
				{"", allianceBossRead::getImageNameOfDamageRank(int(rows.size()) + 1), gameUtil::IntegrationItems(things)});
		setLocalString(child<Label>("labPageDesc"), i18nt(812048));
		setLocalString(child<Label>("labTip1"), i18nt(812050));
		show(rows);
	}
	commonTableUI tabs_;
};
const Screen<AllianceBossCaptureView> chestsScreen{"AllianceBossCaptureView"};

} // namespace

} // namespace game
