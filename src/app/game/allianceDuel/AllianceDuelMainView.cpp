#include "app/game/allianceDuel/AllianceDuelMainView.h"

#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/videos.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/AllianceDuelRead.h"
#include "app/common/read/DuelRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/ActivityDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/game/allianceDuel/duelWidgets.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonScrollView.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"

namespace game {

const Screen<AllianceDuelMainView> allianceDuelMainViewScreen{"AllianceDuelMainView"};

namespace {

enum Page { main = 1, rank, reward };

using allianceDuel::data;

// What a range of ranks brings; the own alliance's is marked.
class RewardRow : public View {
public:
	using Record = Value;
	using View::View;
	void init(const Value &row, int)
	{
		int low = row["low"].toInt(), up = row["up"].toInt(), own = data().getInfo().allianceRank;
		child("bgCleared")->setVisible(own >= low && own > 0 && (up == -1 || own <= up));
		setLocalString(child<Label>("labNum"), low == up  ? i18nt(140086, {{"num", low}})
											   : up == -1 ? i18nt(781060, {{"num", low}})
														  : i18nt(781050, {{"num1", low}, {"num2", up}}));
		resItemFactory::createItemsWithParam(
			{.resCfgs = resItemFactory::thingsOf(row["rankReward"]), .parent = child("rowRewards"), .scale = 0.8});
	}
};

} // namespace

AllianceDuelMainView::AllianceDuelMainView(Node &layout)
	: topBarPanel(layout), figure_(gameUnitViewsUtils::createAvatarBattleView())
{
	setTopBarStyle(2, i18nt(141052));
	setTopBarResType({});
	if (Value row = AllianceDuelRead::rival_getCfgByID(data().getCurrentAllianceDuelID())) {
		setTopBarDetail(row["introduce"].toInt());
		child<Sprite>("Image_bg")->setSpriteFrame(resourceRead::getIcon(row["background"].toWhole()), false);
		child("borderName")->setVisible(row["rivalNameBorder"].isText());
		if (row["rivalNameBorder"])
			child<Sprite>("borderName")->setSpriteFrame(row["rivalNameBorder"].toText(), false);
	}
	showVideo(*child("nodeSparks"), "vfx_ui_loading_02");
	struct Way {
		const char *button;
		int hint;
		std::function<void()> go;
	};
	for (const Way &way :
		 {Way{"btnBuff", gHintType::ALLIANCE_DUEL_BUFF, [] { gUIMgr->showBox("AllianceDuelInspireView"); }},
		  {"btnRank", 0, [] { gUIMgr->showBox("AllianceDuelAttackDetailView"); }},
		  {"btnHpBox", gHintType::ALLIANCE_DUEL_HP_BOX,
		   [] { data().hasHpBoxReward() ? data().req_duelRewardReq() : void(gUIMgr->showBox("AllianceDuelPowerChestView")); }},
		  {"btnDailyBox", gHintType::ALLIANCE_DUEL_DAILY_BOX,
		   [] {
			   data().canGetDailyBox() ? data().req_allianceDuelGetActiveReward()
									   : void(gUIMgr->showBox("AllianceDuelDailyChestView"));
		   }},
		  {"btnLastRank", 0, [] { gUIMgr->showBox("AllianceDuelLastRankList"); }},
		  {"btnDuel", gHintType::ALLIANCE_DUEL_BATTLE, [this] { fight(); }}}) {
		HintButton::extend(child<Button>(way.button), way.hint);
		child<Button>(way.button)->setClickCallback(way.go);
	}
	const Value advice = DuelRead::rival_getCfg(data().getCurrentAllianceDuelID())["recommandDesc"];
	UIUtil::setLayoutResourceTip(child<Button>("btnCamp"), {.title = advice.at(1), .desc = advice.at(2)});
	ZadaDPlayCreatorAnim(*this, {.layout = "dismiss_preview_rare_loop1", .addToObj = child("nodeCampAni"), .loop = true});
	tabs_.init(
		{.parent = child("nodeTabs"), .selectedIndex = main, .tableChangleCallback = [this](int page, auto) { showPage(page); }});
	child("nodeAvatar")->addChild(figure_->getNode());
	for (const char *light : {"glowHpBox", "glowDailyBox"})
		child(light)->run(forever(rotateBy(8, 360)));
	updateInfo();
}

void AllianceDuelMainView::onMessageListener()
{
	for (const char *news : {"MESSAGE_ALLIANCE_DUEL_RESP_QUERYALLIANCEINFO", "MESSAGE_ALLIANCE_DUEL_ACTIVITY_STAGE_CHANGED",
							 "MESSAGE_ALLIANCE_DATA"})
		listen(news, [this](const Value &) { updateInfo(); });
	listen("MESSAGE_ALLIANCE_DUEL_RANK_ALL", [this](const Value &) {
		allianceDuel::showRanks(*this, data().getRanking().list);
		updateOwnRank();
	});
	listen("MESSAGE_ALLIANCE_DUEL_LAST_RANK",
		   [this](const Value &) { child("btnLastRank")->setVisible(!data().getLastRanking().list.empty()); });
	listen("MESSAGE_ALLIANCE_TARGETWHOLEINFO", allianceDuel::showAllianceDetail);
	listen("MESSAGE_ALLIANCE_KICKEDOUT", [this](const Value &) { closePanel(); });
	listen("MESSAGE_ALLIANCE_DUEL_NO_ACTIVITY", [this](const Value &) {
		closePanel();
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ALLIANCE);
	});
}

void AllianceDuelMainView::onShow(bool)
{
	data().req_allianceDuelQueryAllianceInfo();
}

void AllianceDuelMainView::onRestore()
{
	data().req_allianceDuelQueryAllianceInfo();
	showPage(page_);
}

void AllianceDuelMainView::showPage(int page)
{
	page_ = page;
	constexpr int titles[] = {141052, 100052, 550006};
	setTopBarTitle(titles[page - main]);
	child("pageDetail")->setVisible(page == main);
	child("pageRank")->setVisible(page == rank);
	child("pageReward")->setVisible(page == reward);
	if (page == reward)
		showRewards(); // the own rank may have changed
	if (page == rank) {
		child("labNoRank")->setVisible(false);
		child("btnLastRank")->setVisible(!data().getLastRanking().list.empty());
		data().req_allianceDuelQueryAllianceInfo(); // others may have overtaken his alliance
		data().req_allianceDuelRankingReq();
		if (!data().getLastRanking().activityID)
			data().req_allianceDuelRankingReq(true);
	}
}

void AllianceDuelMainView::updateInfo()
{
	const auto &info = data().getInfo();
	allianceDuel::showRivalState(*this);
	if (int duelID = data().getCurrentAllianceDuelID()) {
		auto fix = DuelRead::rival_get_mainAvatarFix(duelID, info.powerIdx);
		gameUnitViewsUtils::updateAvatarBattleView(*figure_, DuelRead::rival_get_duelAvatar(duelID, info.powerIdx));
		figure_->setExtraScale(fix.scale);
		figure_->getNode()->setPosition(fix.move);
	}
	child<Label>("labBuff")->setString(percentText(double(info.inspireValue)));
	child<Label>("labDamage")->setString(groupThousands(info.selfDamage));
	child<Label>("labAllianceDamage")->setString(groupThousands(info.allianceDamage));
	child<Label>("labAllianceRank")->setString(info.allianceRank > 0 ? std::to_string(info.allianceRank) : "-");
	updateChests();
	updateOwnRank();
	updateStage();
}

void AllianceDuelMainView::updateChests()
{
	auto progress = data().getCurrentDailyChestProgressInfo();
	bool isTaken = data().getInfo().isActiveReward;
	setLocalString(child<Label>("txtBoxName"), i18nt(141061, {{"num", data().getInfo().powerIdx}}));
	if (Value chests = AllianceDuelRead::rival_getCfgByID(data().getCurrentAllianceDuelID())["bloodRewardIcon"])
		child<Sprite>("iconHpBox")->setSpriteFrame(chests.at(data().hasHpBoxReward() ? 2 : 1).toText(), false);
	child("glowHpBox")->setVisible(data().hasHpBoxReward());
	child("glowDailyBox")->setVisible(data().canGetDailyBox());
	child<Sprite>("imgDailyBox")->setSpriteFrame(data().canGetDailyBox() ? "icon_chest_2" : "icon_chest_5");
	child("imgComplete")->setVisible(isTaken);
	child("imgDailyBox")->setOpacity(isTaken ? 178 : 255);
	child<ProgressBar>("barDailyBox")->setPercent(std::min(100.0, 100 * progress.ratio()));
	setLocalString(child<Label>("labDailyBox"), i18nt(140032, {{"num1", progress.current}, {"num2", progress.require}}));
}

void AllianceDuelMainView::updateStage()
{
	int stage = data().getAnyActivityInfo().getStageCurrent();
	bool isOpen = stage == gActivityAllianceDuelStage::OPEN, isCounting = stage == gActivityAllianceDuelStage::CALCULATING;
	refusal_ = isOpen ? 0 : isCounting ? 141078 : 141079;
	child<Button>("btnDuel")->setBright(isOpen);
	child<Button>("btnDuel")->setLocalTitleText(i18nt(isCounting ? 141077 : 981061));
	bool isOver = stage > gActivityAllianceDuelStage::OPEN;
	child("nodeBossStatusOver")->setVisible(isOver);
	figure_->setPlaySpeed(isOver ? 0 : 1);
	UIUtil::SetGray(*figure_->getNode(), isOver);
	child("iconRivalHead")->setGray(isOver); // on the pages without his figure
}

void AllianceDuelMainView::updateOwnRank()
{
	const auto &info = data().getInfo();
	allianceDuel::showOwnRank(*this, info.allianceRank, info.allianceDamage);
}

void AllianceDuelMainView::showRewards()
{
	std::vector<Value> rows;
	for (const Value &row : AllianceDuelRead::rival_getCfgByID(data().getCurrentAllianceDuelID())["rankReward"].items())
		rows.push_back(row);
	child("scrollReward")->as<commonScrollView>()->init(cellsOf<RewardRow>(child("_rewardRow"), rows), {});
}

void AllianceDuelMainView::fight()
{
	if (refusal_)
		ZadaDShowMsgTip(i18nt(refusal_));
	else if (int duelID = data().getCurrentAllianceDuelID())
		gGamePlay->startBattle_Duel(Value::table({{"duelID", duelID}}));
}

} // namespace game
