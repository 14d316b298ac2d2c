#include "app/game/duel/duelBoxes.h"

#include "app/common/Cd/LiveText.h"
#include "app/common/helpers/TimeTools.h"
#include "app/common/helpers/effects.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/timeTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/DuelRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/battleView/result/RewardViewAni.h"
#include "app/game/commonView/boxes/ItemBuyTip.h"
#include "app/game/commonView/controls/commonDropDownBox.h"
#include "app/game/commonView/controls/priceButton.h"
#include "app/game/commonView/effects/resultGround.h"
#include "app/game/commonView/figures/BattleWorld.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/heads/heroHeadBox.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/commonView/teams/RivalBar.h"
#include "app/game/commonView/teams/teamWidgets.h"
#include "app/game/duel/DuelBattle.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerDressCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "server/BattleEnum.h"

#include <numeric>

namespace game {

const Screen<DuelPreBattleView> versus{"DuelPreBattleView"};
const Screen<DuelHeroChooseView> choice{"DuelHeroChooseView"};
const Screen<DuelBattleDefeatView> defeat{"DuelBattleDefeatView"};
const Screen<DuelSettlementView> settlement{"DuelSettlementView"};

namespace {

void showSpoils(const View &on, const Value &rewards)
{
	RewardViewAni::RewardList list{.scrollView = on.child<ScrollView>("scrollView"),
								   .mask = on.child("btnItemMask"),
								   .cue = "sound_common_settlement",
								   .pace = 0.2};
	auto things = resItemFactory::sorted(resItemFactory::thingsOf(rewards));
	on.child("labelNoneReward")->setVisible(things.empty());
	list.mask->setVisible(!things.empty());
	if (things.empty())
		return;
	RewardViewAni::createList(*list.scrollView, {things.rbegin(), things.rend()});
	gUIContext->call("duelSpoils", RewardViewAni::tabShowRewardItems(list));
}

void endShows()
{
	gUIContext->stop("duelSpoils");
	gUIContext->stop("duelBar");
}

// The rival's power runs down, then the way out of the box appears: it does so, too, when the run is stopped.
void runDown(const Tab &run, const Ref<Node> &wayOut, std::function<void()> next = [] {})
{
	Tab steps = g_t::seq(run, Tab{{"s1", std::move(next)}});
	gUIContext->call(
		"duelBar", Tab{{"s1", [steps](Context &c) { c.call("run", steps); }}, {"final", [wayOut] { wayOut->setVisible(true); }}});
}

double untilTomorrow()
{
	int64_t now = ctrl<TimeCtrl>().getServerTime();
	return double(TimeTools::ConversionTimeToTime_TomorrowZero(TimeTools::Time(now)) - now);
}

// A hero of the duel: with his duel power; who has fought is dim, and one sees when he is rested.
class DuelHeroChooseItem : public heroAvatarItem {
public:
	using Record = DuelCtrl::HeroFight;
	explicit DuelHeroChooseItem(Node &on) : heroAvatarItem(on)
	{
		ZadaDShowCountDownIconAni(child("iconTime"));
		child<Label>("labTime")->as<LiveText>()->show([] { return ZadaDConvertSecondToStringNoDayNoHour(untilTomorrow()); });
	}
	void init(const Record &fight, int)
	{
		heroAvatarItem::init(ctrl<heroCtrl>().getHeroInfoByID(fight.heroID));
		child<Label>("labPower")->setString(ZadaDConvertNumberWithIndentation(double(fight.power)));
		setMark({.isRefused = !fight.canFight});
		child("nodeDead")->setVisible(!fight.canFight);
	}
};

} // namespace

// --- before the first blow

DuelPreBattleView::DuelPreBattleView(Node &layout) : basePanel(layout)
{
	setCantNavigateBack();
	setIsHidePrePanel(false);
	child("nodeWorld")->as<BattleWorld>()->showForeground();
}

void DuelPreBattleView::onInit(const Args &args)
{
	auto &duels = ctrl<DuelCtrl>();
	int64_t powerIdx = duels.getPower(args.duelID).powerIdx;
	auto segments = DuelRead::rival_get_duelPower(args.duelID);
	child("nodeWorld")->as<BattleWorld>()->showScene(DuelRead::rival_get_duelScene(args.duelID), child("imgScene"));
	child<Label>("labNameOwn")->setString(ctrl<PlayerBaseCtr>().getPlayerName());
	child<Label>("labPowerOwn")->setString(ZadaDGetThousandsDivideStr(double(duels.getDuelCanFightHeroTotalPower(args.duelID))));
	setLocalString(child<Label>("labCountOwn"), i18nt(141021, {{"num", duels.getDuelCanFightHeroCount(args.duelID)}}));
	setLocalString(child<Label>("labNameOpponent"), DuelRead::rival_get_duelName(args.duelID, powerIdx));
	child<Label>("labPowerOpponent")
		->setString(ZadaDGetThousandsDivideStr(double(std::accumulate(segments.begin(), segments.end(), int64_t(0)))));
	showLordFigure(*child("figureOwn"), {}, true);
	auto fix = DuelRead::rival_get_duelAvatarFix(args.duelID, powerIdx);
	auto rival = gameUnitViewsUtils::createAvatarBattleView(DuelRead::rival_get_duelAvatar(args.duelID, powerIdx));
	rival->setExtraScale(fix.scale);
	rival->getNode()->setPosition(fix.move);
	child("figureOpponent")->removeAllChildren();
	child("figureOpponent")->addChild(rival->getNode());
	slideIn("nodeOwn", "vfx_duel_firedust_02", -365);
	slideIn("nodeOpponent", "vfx_duel_firedust_01", 365);
	child("fxNodeVS")->addChild(videoMgr->newVideo(*this, {.name = {"vfx_duel_vs"}, .isAutoRemove = true}));
}

// One side comes from its edge of the screen and drifts on, in glowing dust; what is written on it appears later.
void DuelPreBattleView::slideIn(const char *side, const char *dust, double from)
{
	constexpr double quick = 0.2, slow = 2.8, drift = 0.04;
	for (const char *part : {"nodeInfos", "nodeCharacter", "fxNodeFiredust"}) {
		Ref<Node> moving = childOf<Node>(*child(side), part);
		Point home = moving->getPosition();
		moving->setPosition(home.x + from, home.y);
		moving->run(sequence({moveTo(quick, {home.x - from * drift, home.y}), moveTo(slow, home)}));
	}
	for (auto [part, after] : {std::pair("nodeCharacter", 0.0), {"nodeInfosContainer", 0.6}}) {
		Ref<Node> appearing = childOf<Node>(*child(side), part);
		appearing->setCascadeOpacityEnabledEx(true);
		appearing->setOpacity(0);
		appearing->run(sequence({delay(after), fadeIn(quick)}));
	}
	childOf<Node>(*child(side), "fxNodeFiredust")->addChild(videoMgr->newVideo(*this, {.name = {dust}, .isLoop = true}));
}

// --- who strikes next

DuelHeroChooseView::DuelHeroChooseView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	child<Button>("btnUse")->setClickCallback([this] {
		int heroID = selected_.heroID;
		closePanel();
		if (auto duel = DuelBattle::current())
			duel->chooseHero(heroID);
	});
	child<Button>("btnRevive")->setClickCallback([this] { revive(); });
	child<Button>("btnLeave")->setClickCallback([this] {
		closePanel();
		if (auto duel = DuelBattle::current())
			duel->leaveBattle();
	});
	child("sortBox")->as<commonDropDownBox>()->initData({{i18nt(141046), false}, {i18nt(141045), true}},
														[this](const Value &weakestFirst) {
															if (isWeakestFirst_ == weakestFirst.toBool())
																return;
															isWeakestFirst_ = weakestFirst.toBool();
															if (auto duel = DuelBattle::current())
																duel->sortHeroes(isWeakestFirst_);
															updateAllHeroInfos();
														});
	node.schedule([this](double) { updateTime(); }, 0.5);
}

void DuelHeroChooseView::onInit(const Args &args)
{
	duelID_ = args.duelID;
	auto duel = DuelBattle::current();
	isWeakestFirst_ = duel && duel->isWeakestFirst();
	child("sortBox")->as<commonDropDownBox>()->setChooseTag(isWeakestFirst_);
	updateAllHeroInfos();
}

void DuelHeroChooseView::onMessageListener()
{
	listen("MESSAGE_DUEL_RESPONSE_INFO", [this](const Value &) { // comes too when somebody else has struck the rival
		if (ctrl<DuelCtrl>().getDuelCanFightHeroCount(duelID_) != fitHeroes_)
			updateAllHeroInfos();
	});
	listen("MESSAGE_RESOURCE_CHANGE_SYNC", [this](const Value &) { select(selected_.heroID); });
}

void DuelHeroChooseView::onRestore()
{
	int chosen = selected_.heroID;
	updateAllHeroInfos();
	select(chosen);
}

void DuelHeroChooseView::updateAllHeroInfos()
{
	auto heroes = ctrl<DuelCtrl>().getHeroFightInfoList(duelID_, isWeakestFirst_);
	fitHeroes_ = ctrl<DuelCtrl>().getDuelCanFightHeroCount(duelID_);
	setLocalString(child<Label>("labTotalPowerRemaining"),
				   i18nt(141023, {{"num", ctrl<DuelCtrl>().getDuelCanFightHeroTotalPower(duelID_)}}));
	auto fill = [this](DuelHeroChooseItem &item, const DuelCtrl::HeroFight &fight, int) {
		item.setHandle([this, heroID = fight.heroID](const Hero &) { select(heroID); });
		bool isSelected = fight.heroID == selected_.heroID;
		item.setMark({.isSelected = isSelected, .isTicked = isSelected, .isRefused = !fight.canFight});
	};
	if (!heroes.empty())
		selected_ = heroes.front();
	auto list = child<ScrollView>("scrollHeroes")->as<commonAutoScrollList>();
	list->updateScrollView(cellsOf<DuelHeroChooseItem>(child("heroNodeTemplate"), heroes, fill), {.columns = 4});
	list->jumpIndexToTop();
	select(selected_.heroID);
}

void DuelHeroChooseView::select(int heroID)
{
	for (const auto &hero : ctrl<DuelCtrl>().getHeroFightInfoList(duelID_))
		if (hero.heroID == heroID)
			selected_ = hero;
	Value cost = DuelRead::getReviveCost(selected_.reviveCount);
	child("btnUse")->setVisible(selected_.canFight);
	child("btnRevive")->setVisible(!selected_.canFight);
	child<Button>("btnRevive")->setEnabled(bool(cost));
	showPrice(*child<Button>("btnRevive"), Cost::from(cost));
	child("btnLeave")->setVisible(!ctrl<DuelCtrl>().getDuelCanFightHeroCount(duelID_));
	child<ScrollView>("scrollHeroes")->as<commonAutoScrollList>()->renderAgain();
	updateTime();
}

// When those who have fought are rested.
void DuelHeroChooseView::updateTime()
{
	child("labRest")->setVisible(!selected_.canFight);
	setLocalString(child<Label>("labRest"), i18nt(141047, {{"Time", ZadaDGetRemainTimeString(untilTomorrow())}}));
}

void DuelHeroChooseView::revive()
{
	Value cost = DuelRead::getReviveCost(selected_.reviveCount);
	if (!cost)
		return;
	ItemBuyTip::Args question{.cost = Cost::from(cost), .titleID = 141028, .msg = i18nt(141043)};
	question.btnDefineText = i18nt(141025);
	question.btnCancelText = i18nt(141026);
	question.cancelBtnFormat = ItemBuyTip::Args::red;
	question.handler = {*this, [heroID = selected_.heroID] {
							if (auto duel = DuelBattle::current())
								duel->reviveHero(heroID);
						}};
	gUIMgr->showBox<ItemBuyTip>(question);
}

// --- nobody is left

DuelBattleDefeatView::DuelBattleDefeatView(Node &layout) : touchPanel(layout)
{
	setIsHidePrePanel(false);
	setAutoClose(false);
	setCantNavigateBack();
	setBlurBGEnable(false); // a dark film of its own
	child<Button>("btnRevive")->setClickCallback([this] {
		closePanel();
		if (auto duel = DuelBattle::current())
			duel->showHeroChoice();
	});
	child<Button>("btnLeave")->setClickCallback([this] {
		closePanel();
		if (auto duel = DuelBattle::current())
			duel->leaveBattle();
	});
}

void DuelBattleDefeatView::onInit(const Args &args)
{
	auto power = ctrl<DuelCtrl>().getPower(args.duelID);
	auto bar = showRival(*this, args.duelID, power.powerIdx, args.before);
	if (args.duelID == ctrl<DuelCtrl>().getDailyDuelID()) // he goes at midnight, with what is left in his chests
		setLocalString(child<Label>("labDescription"), i18nt("duel_daily_struck"));
	child("nodeItemReward")->setVisible(false); // until the rival's power has run down
	child("rowButtons")->setVisible(!args.isAfterSkip);
	bool hasSpoils = args.isAfterSkip && DuelRead::rival_get_duelType(args.duelID) != DuelEnum::ALLIANCE; // its chests pay
	double room = hasSpoils ? 0 : child("nodeItemReward")->getContentSize().height;
	child("nodeMain")->setContentSize(size_.width, size_.height - room);
	if (args.isAfterSkip)
		runDown(bar->tabRunTo(power), child("rowButtons"), [this, hasSpoils, rewards = args.rewards] {
			child("nodeItemReward")->setVisible(hasSpoils);
			if (hasSpoils)
				showSpoils(*this, rewards);
		});
}

Ref<Node> DuelBattleDefeatView::gameGuide_getTarget(const std::string &item)
{
	return item == "next" ? child("btnLeave") : touchPanel::gameGuide_getTarget(item);
}

void DuelBattleDefeatView::onDestroy(bool cleanup, bool byExit)
{
	endShows();
	touchPanel::onDestroy(cleanup, byExit);
}

// --- he has fallen

DuelSettlementView::DuelSettlementView(Node &layout) : basePanel(layout)
{
	setCantNavigateBack();
	setIsHidePrePanel(false);
	setBlurBGEnable(true);
	child<Button>("btnConfirm")->setClickCallback([this] { closePanel(); });
}

void DuelSettlementView::onInit(const Args &args)
{
	bool isOutpost = DuelRead::rival_get_duelType(args.duelID) == DuelEnum::OUTPOST;
	child("nodeOutPostSettlement")->setVisible(isOutpost);
	child("nodeRivalInfo")->setVisible(!isOutpost);
	if (isOutpost)
		showSides(args.duelID);
	auto power = ctrl<DuelCtrl>().getPower(args.duelID);
	auto bar = showRival(*this, args.duelID, power.powerIdx, args.onEnter);
	child("btnConfirm")->setVisible(isOutpost); // else when his power has run down
	runDown(bar->tabRunTo(power), child("btnConfirm"));
	showSpoils(*this, args.rewards);
	showResultGround(*this, true);
	showResultWord(child<Label>("title"), Outcome::victory);
}

// An outpost has another lord now.
void DuelSettlementView::showSides(int duelID)
{
	auto show = [this](const char *side, const std::string &head, const Value &name, int64_t power) {
		childOf<Sprite>(*child(side), "iconHead")->setSpriteFrame(head, false);
		setLocalString(childOf<Label>(*child(side), "labName"), name);
		childOf<Label>(*child(side), "labPower")->setString(ZadaDGetThousandsDivideStr(double(power)));
	};
	auto segments = DuelRead::rival_get_duelPower(duelID);
	int64_t powerIdx = ctrl<DuelCtrl>().getPower(duelID).powerIdx;
	show("nodePlayer", ctrl<PlayerDressCtr>().getMyHeadIcon(), {}, ctrl<DuelCtrl>().getDuelHeroTotalPower(duelID));
	childOf<Label>(*child("nodePlayer"), "labName")->setString(ctrl<PlayerBaseCtr>().getPlayerName());
	setLocalString(childOf<Label>(*child("nodePlayer"), "labLv"), i18nt(332003, {{"lv", ctrl<PlayerBaseCtr>().getLevel()}}));
	auto frame = childOf<Sprite>(*child("nodePlayer"), "frameHead");
	frame->setSpriteFrame(PlayerDressCtr::getHeadBoxRes(ctrl<PlayerBaseCtr>().getDress()["headFrameID"].toWhole()), false);
	frame->setVisible(true);
	show("nodeOpponent", resourceRead::getAvatarHeadL(DuelRead::rival_get_duelAvatar(duelID, powerIdx)),
		 DuelRead::rival_get_duelName(duelID, powerIdx), std::accumulate(segments.begin(), segments.end(), int64_t(0)));
}

void DuelSettlementView::onDestroy(bool, bool)
{
	endShows();
}

} // namespace game
