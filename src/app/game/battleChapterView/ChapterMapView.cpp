#include "app/game/battleChapterView/ChapterMapView.h"

#include "app/common/button/HintButton.h"
#include "app/common/developer.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/allianceBossRead.h"
#include "app/common/read/mainChapterRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/monsterStateRead.h"
#include "app/common/read/plotRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GameMusicDef.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/SystemDef.h"
#include "app/constdef/gameDefines.h"
#include "app/game/battleChapterView/ChapterActNode.h"
#include "app/game/battleChapterView/ChapterCloudNode.h"
#include "app/game/battleChapterView/ChapterMapContainer.h"
#include "app/game/battleChapterView/ChapterMapLeftDownArea.h"
#include "app/game/battleChapterView/ChapterPackageNode.h"
#include "app/game/battleChapterView/ChapterPlotView.h"
#include "app/game/battleChapterView/ChapterRewardNode.h"
#include "app/game/battleChapterView/SectionInfoView.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceBossCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/ChapterLocalCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/MissionChapterCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/ActivityBattleMapCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/PrisonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/FunctionUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

using ChapterDef::ChapterState;
using ChapterDef::WorldType;

const Screen<ChapterMapView> chapterMapViewScreen{"ChapterMapView"};

constexpr double fadeSeconds = 0.35;
constexpr const char *switchName = "ChapterMapView:playMapSwitch", *unlockName = "ChapterMapView:playUnlockChapter";

ChapterMapView::ChapterMapView(Node &layout) : topBottomBarPanel(layout)
{
	setCantNavigateBack();
	setTopBarStyle(1);
	setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::PVP_STA, ResourceIDEnum::BOSS_STA, ResourceIDEnum::CRYSTAL});
	setBottomBarSelect(gMainMenuBottomTab::BATTLE);
	nodeLeftDownBtn = child("nodeLeftDownBtn")->as<ChapterMapLeftDownArea>();
	nodeLeftDownBtn->init(*this);
	nodeProgressReward = child("nodeProgressReward")->as<ChapterRewardNode>();
	nodeBattleAct = child("nodeBattleAct")->as<ChapterActNode>();
	nodePackage = child("nodePackage")->as<ChapterPackageNode>();
	child<Button>("btnStory")->setClickCallback([this] { gUIMgr->showBox<ChapterPlotView>({getCurMap().getCurChapterID()}); });
	child<Button>("btnBack")->setClickCallback([this] { onBackButtonClicked(); });
	child<Button>("btnBackTip")->setClickCallback([this] { onBackButtonClicked(); });
	for (int world : {int(WorldType::s1), int(WorldType::s2)}) {
		auto button = child<Button>("btnMap" + std::to_string(world));
		button->setLocalTitleText(i18nt(*ChapterDef::MapTitle.find(world)));
		HintButton::extend(button, gHintType::CHAPTER_WORLD_BTN).setHintConditionParam(world);
		button->setClickCallback([this, world] { switchMap(world); });
	}
	child<Button>("btnAllianceBoss")->setClickCallback([this] {
		if (!ctrl<SystemUnlockCtrl>().isUnlockAndShowTip(SystemDef::SystemID::ALLIANCE))
			return;
		if (ctrl<AllianceBossCtrl>().getBossInfo_bossID())
			getCurMap().goToAllianceBoss();
		else
			ZadaDShowMsgTip(i18nt(812000)); // he hasn't come yet
	});
	switchMap(ctrl<ChapterBattleCtrl>().getCacheMapType().value_or(WorldType::s1), false);
	if (ctrl<AllianceBossCtrl>().getIsValidState()) // others strike him meanwhile
		ctrl<AllianceBossCtrl>().req_allianceBossInfoReq(false, true);
	UIMgrAux::preLoadUI(); // what is won here is shown at once
}

void ChapterMapView::onInit(const Args &)
{
	showSectionBars(false);
	nodePackage->setChapterID(0);
	updateMapChoose();
	getCurMap().onInit();
	Node &map = getCurMap().getMap().node; // it settles
	map.stopAllActions();
	map.setScale(1.05);
	map.run(scaleTo(0.2, 1));
}

void ChapterMapView::onMessageListener()
{
	listen("MESSAGE_CHAPTER_SYNC",
		   [this](const Value &message) { getCurMap().onChpaterSync(message["chapterID"].toInt(), isFront()); });
	for (const char *changed : {"MESSAGE_CHAPTER_UNLOCK", "MESSAGE_CHAPTER_CLOSE"})
		listen(changed, [this](const Value &message) { getCurMap().updateChapterStatus(message["chapterID"].toInt()); });
	listen("MESSAGE_SECTION_FINISH", [this] {
		if (isFront() && getCurMap().getState() == ChapterState::STATE_INSECTION) // else when it is seen again
			getCurMap().updateSections();
	});
	listen("MESSAGE_CHAPTER_FINISH", [this] { getCurMap().getMap().updateMapDefaultScale(); });
	for (const char *changed : {"MESSAGE_CHAPTER_DATA_SYNC", "MESSAGE_MAINSCEN_NEWDAY", "MESSAGE_MAINSCEN_NEWDAY_DISCONNECT"})
		listen(changed, [this] { updateMapChoose(); });
	listen("MESSAGE_ACTIVITY_BATTLE_MAP_SYNC", [this] {
		getCurMap().updateChapterItems();
		updateMapChoose();
	});
	listen("MESSAGE_PVE_SWEEP", [this] { showRareReward(); });
	for (const char *changed : {"MESSAGE_MAINCHAPTERMISSION_SYNC", "MESSAGE_MAINCHAPTERMISSION_TASK_UPDATE"})
		listen(changed, [this] { updateMissionTip(); });
	for (const char *changed : {"MESSAGE_ALLIANCE_BOSS_UPDATE_STATE", "MESSAGE_ALLIANCE_BOSS_UPDATE_BOSSINFO"})
		listen(changed, [this] {
			getCurMap().updateAllianceBoss();
			updateAllianceBoss();
		});
}

void ChapterMapView::onShow(bool first)
{
	getCurMap().onShow(first);
	updateMissionTip();
	updateAllianceBoss();
	showBottomBar(getCurMap().getState() != ChapterState::STATE_INSECTION);
	if (!ambience_)
		ambience_ = soundAux->playName(GameMusicDef::ambience["ChapterMapView"]);
	node.after(fadeSeconds, [this] { // the way back from a battle closes what stands over the map
		if (!isFront())
			return;
		Value due = ctrl<ChapterLocalCtrl>().getEndPlotDue();
		if (!due)
			return showNews();
		int64_t plot = mainSectionRead::getCfg(due["sectionID"].toInt())["battleEndPlot"].toWhole();
		gGameGuide->startPlot(*this, plotRead::gender_getPlotID(plot), [this](const Value &told) {
			if (told)
				ctrl<ChapterLocalCtrl>().setEndPlotDue({});
			showNews();
		});
	});
}

void ChapterMapView::showNews()
{
	showRareReward([this] { showPrisoner(); });
	if (gUIMgr->getStackTop().get() == this && getCurMap().getState() == ChapterState::STATE_INCHAPTER)
		checkUnlockChapter(); // a level may have been gained meanwhile
}

// Whom the last victory caught, or what those have paid who were judged.
void ChapterMapView::showPrisoner()
{
	auto &prison = ctrl<PrisonCtrl>();
	if (int64_t caught = prison.getNewUnlockPrisonerID())
		gUIMgr->showBox("PrisonerCustodyView", Value::table({{"prisonerID", caught}}));
	else if (Value fines = prison.getAutoPrisonerReward())
		gameUtil::commonShowReward({.rewards = fines, .title = i18nt(750070)});
}

// What raiders have left whom the last victories caught.
void ChapterMapView::showRareReward(std::function<void()> then)
{
	if (Value reward = ctrl<ChapterBattleCtrl>().takeRareReward())
		gameUtil::commonShowReward(*this, {.rewards = reward, .title = i18nt(132066)}, std::move(then));
	else if (then)
		then();
}

void ChapterMapView::onHide()
{
	c().stop(unlockName);
	stopAmbience();
}

void ChapterMapView::onDestroy(bool cleanup, bool byExit)
{
	stopAmbience();
	topBottomBarPanel::onDestroy(cleanup, byExit);
}

void ChapterMapView::stopAmbience()
{
	if (ambience_)
		soundAux->stopByID(std::exchange(ambience_, 0));
}

void ChapterMapView::onRestore()
{
	c().stop(unlockName);
	getCurMap().onShow(false);
}

bool ChapterMapView::customNavigateBackHandler()
{
	if (getCurMap().getState() != ChapterState::STATE_INSECTION)
		return false;
	onBackButtonClicked();
	return true;
}

// --- worlds

void ChapterMapView::switchMap(int world, bool isAnimation)
{
	if (world == curMapType_)
		return;
	if (auto function = ChapterDef::MapToFunctionID.find(world);
		function && !ctrl<FunctionUnlockCtrl>().isUnlockFunctionAndShowTip(*function))
		return;
	ctrl<ActivityBattleMapCtrl>().saveTodayClickMap(world);
	ctrl<ChapterBattleCtrl>().setCacheMapType(world); // here the screen begins the next time
	bool isFirst = curMapType_ == 0;
	Ref<Node> former(isFirst ? nullptr : &getCurMap().getMap().node);
	curMapType_ = world;
	if (!mapContainer_.contains(world)) {
		Ref<Node> view = loadLayout("chapterMapView"), content = loadLayout("chapterContent");
		child("container")->addChild(view, 0, "chapterMap" + std::to_string(world));
		mapContainer_[world] = content->as<ChapterMapContainer>();
		mapContainer_[world]->init(world, *this, *view);
		if (!isFirst) {
			getCurMap().onInit();
			getCurMap().onShow(true);
			getCurMap().getMap().node.setVisible(!isAnimation); // it comes out of the dark
		}
	}
	if (isFirst || !isAnimation)
		return showMap();
	// the old one draws back into the dark, from which the new one comes near
	Ref<Node> mask = child("imgMaskUE");
	c().call(switchName, flow([this, mask, former](Context &step) -> Flow<> {
				 constexpr double away = 0.96;
				 btnUEMask->setVisible(true);
				 mask->setVisible(true);
				 mask->setOpacity(0);
				 mask->run(sequence({delay(0.2), fadeTo(0.4, 255), fadeTo(0.6, 0), hide()}));
				 former->run(scaleTo(0.6, away));
				 co_await step.call("dark", g_t::delay(0.6));
				 former->stopAllActions();
				 former->setScale(1);
				 showMap();
				 nodeBattleAct->slideIn(0.4);
				 getCurMap().getMap().node.setScale(away);
				 getCurMap().getMap().node.run(scaleTo(0.6, 1));
				 co_await step.call("light", g_t::delay(0.6));
				 btnUEMask->setVisible(false);
				 if (getCurMap().getState() == ChapterState::STATE_INCHAPTER)
					 checkUnlockChapter();
			 }));
}

void ChapterMapView::showMap()
{
	for (auto &[world, container] : mapContainer_) {
		bool isCurrent = world == curMapType_;
		container->getMap().node.setVisible(isCurrent);
		container->getMap().setTouchEnabled(isCurrent);
		if (isCurrent)
			container->onShow(false);
	}
	nodeBattleAct->setMapType(curMapType_);
	child("nodeViking")->as<VikingEntranceNode>()->setMapType(curMapType_);
	updateMapChoose();
	updateAllianceBoss();
}

void ChapterMapView::updateMapChoose()
{
	auto &functions = ctrl<FunctionUnlockCtrl>();
	child("nodeMapChoose")->setVisible(functions.isShowFunction(FunctionDef::FunctionID::MapS2));
	for (int world : {int(WorldType::s1), int(WorldType::s2)}) {
		std::string number = std::to_string(world);
		child<Button>("btnMap" + number)->setBright(world == curMapType_);
		auto opens = ChapterDef::MapToFunctionID.find(world);
		bool canGo = !opens || functions.isUnlockFunction(*opens);
		child("imgMapAct" + number)->setVisible(canGo && ctrl<ActivityBattleMapCtrl>().isOpenActivityByWorld(world));
	}
}

// The short way to the alliance's raid boss, who moves as long as he can be struck.
void ChapterMapView::updateAllianceBoss()
{
	auto &data = ctrl<AllianceBossCtrl>();
	auto world = ChapterDef::MapConfig.find(curMapType_);
	Ref<Node> place = child("nodeAllianceBossBtns"), figure = child("iconBoss");
	place->setVisible(data.getIsValidState() && world && world->bossBtn);
	if (!place->isVisible())
		return;
	bool isAttack = data.getBossCanChallenge();
	if (int bossID = data.getBossInfo_bossID())
		child<Sprite>("iconBoss")
			->setSpriteFrame(resourceRead::getAvatarHeadL(
								 monsterStateRead::getMonsterAvatarID(allianceBossRead::boss_get_monsterIDOfBoss(bossID))),
							 false);
	UIUtil::SetGray(*figure, !isAttack);
	setLocalString(child<Label>("textName"), i18nt(isAttack || !data.getBossInfo_bossID() ? 810099 : 812045));
	figure->stopAllActions();
	figure->setScale(1);
	if (isAttack)
		figure->run(forever(sequence({scaleTo(0.3, 1.12), scaleTo(0.3, 1), scaleTo(0.3, 1.12), scaleTo(0.3, 1), delay(2)})));
}

// --- a chapter

void ChapterMapView::updateChapterName()
{
	int chapterID = getCurMap().getCurChapterID();
	if (!chapterID)
		return;
	setLocalString(child<Label>("lblChapterName"), i18nt(mainChapterRead::getChapterName(chapterID)));
	setLocalString(child<Label>("lbLand"), i18nt(355500, {{"num", mainChapterRead::getChapterNumber(chapterID)}}));
}

// One of the missions is done: a tap leads back to the map of chapters, where they are.
void ChapterMapView::updateMissionTip()
{
	int avatarID = ctrl<MissionChapterCtrl>().getHasTaskTip();
	child("nodeBackTip")->setVisible(avatarID && btnBack->isVisible());
	if (avatarID)
		child<Sprite>("imgTipAvatar")->setSpriteFrame(resourceRead::getAvatarHeadL(avatarID), false);
}

void ChapterMapView::showSectionBars(bool inSection)
{
	nodeChapter->stopAllActions();
	nodeChapter->setVisible(inSection);
	btnBack->setVisible(inSection);
	nodeProgressReward->node.setVisible(inSection);
	updateMissionTip();
	nodeLeftDownBtn->showSection(inSection);
	auto clouds = child("nodeCloud")->as<ChapterCloudNode>();
	inSection ? clouds->play() : clouds->stop();
	child("nodeMapChoose_map")->setVisible(!inSection);
	child("shadeBelow")->setVisible(!inSection); // it ends at the bar below, which goes
}

// Buttons that win the chapter's next stage without a battle, and that play what guides can show there.
void ChapterMapView::showCheats(int chapterID, bool inSection)
{
	if (!developer::canClearStages())
		return;
	Size whole = director().screen().size;
	auto complete = [](int sectionID) {
		if (sectionID)
			developer::cheat("completeSection", {{"sectionID", sectionID}});
		else
			ZadaDShowMsgTip("已通关");
	};
	Ref<Node> cheats = node.find("nodeCheat");
	if (!cheats)
		node.addChild(cheats = make<Node>(), 9999, "nodeCheat");
	cheats->setPosition(whole.width - 100, whole.height - 160);
	cheats->setVisible(inSection);
	developer::showButton(*cheats, "通过关卡", {0, 0}, [=] { complete(ctrl<ChapterBattleCtrl>().getCurPrgSection(chapterID)); });
	developer::showButton(*cheats, "进阶关卡", {0, -60},
						  [=] { complete(ctrl<ChapterBattleCtrl>().getCurPrgAdvSection(chapterID)); });
	developer::showButton(*cheats, "重播解锁", {0, -120},
						  [=, this] { showSectionBattle(ctrl<ChapterBattleCtrl>().getCurPrgSection(chapterID)); });
	developer::showButton(*cheats, "首领警告", {0, -180}, [=, this] {
		if (auto sections = mainChapterRead::getSectionPrg(chapterID); !sections.empty())
			showSectionWarning(sections.back());
	});
}

void ChapterMapView::onShowSection(int chapterID, bool isAnimation)
{
	c().stop(unlockName); // a jump may come while another chapter is shown
	showCheats(chapterID, true);
	updateChapterName();
	showSectionBars(true);
	nodeProgressReward->setChapterID(chapterID);
	nodePackage->setChapterID(chapterID);
	showBottomBar(false, isAnimation);
	if (isAnimation) {
		soundAux->playName("sound_campaign_chapter_click");
		for (auto &part : {nodeChapter, btnBack, Ref<Node>(&nodeProgressReward->node)}) {
			part->setCascadeOpacityEnabledEx(true);
			part->setOpacity(0);
			part->run(sequence({delay(part == btnBack ? fadeSeconds : 0), fadeTo(fadeSeconds, 255)}));
		}
	}
	send("MESSAGE_CHPATER_UI_SHOW_SECTION");
}

void ChapterMapView::onBackButtonClicked()
{
	if (getCurMap().getState() != ChapterState::STATE_INSECTION)
		return;
	getCurMap().onBackButtonClicked();
	showSectionBars(false);
	showCheats(0, false);
	nodePackage->setChapterID(0);
	checkUnlockChapter();
	showBottomBar(true, true);
	send("MESSAGE_CHPATER_UI_HIDE_SECTION");
}

void ChapterMapView::checkUnlockChapter()
{
	int chapterID = ctrl<ChapterLocalCtrl>().getNewUnlockChapterID(curMapType_);
	if (!chapterID || c().hasSub(unlockName))
		return;
	ctrl<ChapterLocalCtrl>().clearNewUnlockChapterID(curMapType_);
	btnUEMask->setVisible(true);
	c().call(unlockName,
			 Tab{{"s1", [this, chapterID](Context &step) { step.call("show", getCurMap().tabUnlockChapter(chapterID)); }},
				 {"final", [this] { btnUEMask->setVisible(false); }}});
}

// --- for guides

void ChapterMapView::showSectionBattle(int sectionID)
{
	getCurMap().showSectionBattle(sectionID);
}
void ChapterMapView::showSectionWarning(int sectionID)
{
	getCurMap().showSectionWarning(sectionID);
}
bool ChapterMapView::enabledClickForSectionItem() const
{
	return !btnUEMask->isVisible() && getCurMap().enabledClickForSectionItem(); // nor while a land opens
}
void ChapterMapView::setScrollChapterCompletedCallback(std::function<void()> callback)
{
	getCurMap().getMap().setScrollChapterCompletedCallback(std::move(callback));
}
void ChapterMapView::setShowSectionMapCallback(std::function<void(int)> callback)
{
	getCurMap().setShowSectionMapCallback(std::move(callback));
}

Ref<Node> ChapterMapView::gameGuide_getTarget(const std::string &item)
{
	bool isInChapter = getCurMap().getState() == ChapterState::STATE_INSECTION;
	if (item != "next" && item != "chest" && (item != "chapter" || isInChapter))
		return topBottomBarPanel::gameGuide_getTarget(item);
	if (btnUEMask->isVisible())
		return {};
	auto &campaign = ctrl<ChapterBattleCtrl>();
	auto partOf = [this](const std::string &place, const char *button) {
		Ref<Node> found = node.find(place);
		return found ? found->find(button) : Ref<Node>();
	};
	if (!isInChapter)
		return item == "chest" ? Ref<Node>()
							   : partOf("btnChapter" + std::to_string(campaign.getFirstCurChapter(curMapType_)), "btnChapter");
	int chapterID = getCurMap().getCurChapterID();
	if (ctrl<HintCtrl>().hasHint(gHintType::CHAPTER_BTN, chapterID))
		for (int box = 1; Ref<Node> chest = partOf("nodeBox" + std::to_string(box), "btnBox"); box++)
			if (partOf("nodeBox" + std::to_string(box), "nodeHint")->isVisible())
				return chest;
	if (item == "chest")
		return {};
	if (campaign.isFinishChapter(chapterID))
		return btnBack;
	return enabledClickForSectionItem()
			   ? partOf("nodeSectionItem" + std::to_string(campaign.getCurPrgSection(chapterID)), "btnSection")
			   : Ref<Node>();
}

// --- jumps

Value ChapterMapView::jumpParam(int jumpID, const Value &param)
{
	Value whole = param ? param.clone() : Value::table();
	auto &campaign = ctrl<ChapterBattleCtrl>();
	using JumpDef::JumpID;
	bool isSecond = jumpID == JumpID::BATTLE_S2 || jumpID == JumpID::BATTLE_S2_CUR_SECTION;
	if (isSecond)
		whole.set("mapType", int(WorldType::s2));
	if (int sweptID = jumpID == JumpID::BATTLE_SWEEP ? campaign.getFirstPassSweepSection(WorldType::s1) : 0) {
		whole.set("chapterID", mainSectionRead::getChapter(sweptID));
		whole.set("sectionID", sweptID);
	} else if (jumpID != JumpID::BATTLE && jumpID != JumpID::BATTLE_S2) { // whoever has won nothing yet has to do that first
		int world = isSecond ? int(WorldType::s2) : campaign.getWorldToGoOn();
		int chapterID = campaign.getFirstCurChapter(world ? world : int(WorldType::s1));
		int sectionID = campaign.getCurPrgSection(chapterID);
		whole.set("chapterID", chapterID);
		if (!mainSectionRead::getPvpPostCfg(
				sectionID)) // an outpost takes no stamina, and may take days: he sees what else there is
			whole.set("sectionID", sectionID);
	}
	return whole;
}

void ChapterMapView::setJumpParam(const Value &param)
{
	if (!param)
		return;
	int chapterID = param["chapterID"].toInt(), sectionID = param["sectionID"].toInt();
	if (!chapterID && param["focusAllianceBoss"])
		return goToAllianceBoss(param["enterAllianceBossDetailView"].toBool());
	int world = chapterID ? mainChapterRead::getChapterWorld(chapterID)
						  : param["mapType"].toInt(ctrl<ChapterBattleCtrl>().getCacheMapType().value_or(0));
	if (chapterID ? chapterID != getCurMap().getCurChapterID() : world && world != curMapType_)
		leaveSection();
	if (world)
		switchMap(world, false);
	if (!chapterID || world != curMapType_) // that world is still closed, which has been said
		return;
	Value arrived = param["srcollCompletedCallback"];
	if (arrived && getCurMap().getState() == ChapterState::STATE_INCHAPTER) {
		setScrollChapterCompletedCallback([arrived] { arrived.call(); });
		getCurMap().getMap().scrollToChapter(chapterID, false);
	}
	getCurMap().setTargetChapterID(chapterID, bool(arrived));
	if (!sectionID || getCurMap().getState() != ChapterState::STATE_INSECTION)
		return;
	ctrl<ChapterBattleCtrl>().showSectionInfoView(sectionID);
	if (param["enterTroopSelectView"])
		for (const char *name : {"SectionInfoView", "SectionInfoAdvView"})
			if (auto info = gUIMgr->getByName(name))
				static_cast<SectionInfoView &>(*info).startChallenge();
}

void ChapterMapView::leaveSection()
{
	if (getCurMap().getState() != ChapterState::STATE_INSECTION)
		return;
	onInit({});
	showBottomBar(true);
}

void ChapterMapView::goToAllianceBoss(bool enters)
{
	auto &data = ctrl<AllianceBossCtrl>();
	leaveSection();
	switchMap(WorldType::s1, false); // where he lands
	getCurMap().focusAllianceBossEnterance(false);
	if (enters && data.getIsValidState() && data.getBossInfo_bossID())
		gUIMgr->show("AllianceBossDetailView");
}

} // namespace game
