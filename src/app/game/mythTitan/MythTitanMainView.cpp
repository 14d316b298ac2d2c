/*
 * Holds the titan event's three pages under their tabs and shows one at a time. A tab's choice
 * passes mayChoose and arrives at showPage, which hides the old page and tells the new one that it
 * is visible. Fresh main info leads to the check for a new grade. The end of the event closes the
 * view, whether it is noticed on opening, on a jump, on a sync or after a reconnection.
 */
#include "app/game/mythTitan/MythTitanMainView.h"

#include "app/common/localized/i18n.h"
#include "app/common/read/MythTitanRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/gameFlow/ctrl/ctrlModule/alliance/AllianceCtrl.h"
#include "engine/draw/Sprite.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<MythTitanMainView> mythTitanMainViewScreen{"MythTitanMainView"};

using titan::data;

MythTitanMainView::MythTitanMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(981057));
	setTopBarResType({ResourceIDEnum::CRYSTAL});
	setTopBarDetail(introduceDef::SystemIntroduceType::MYTH_TITAN);
	// The order must match the Page enum, whose values start at 1: Team is at index 0, Alliance at
	// index 2.
	pages_ = {child("pageMain")->as<mythTitanPageMainView>(), child("pagePersonal")->as<mythTitanPagePersonal>(),
			  child("pageAlliance")->as<mythTitanPageAlliance>()};
	for (TitanPage *page : pages_)
		page->node.setVisible(false);
}

void MythTitanMainView::onInit(const Args &args)
{
	if (std::string scene = MythTitanRead::getMythBossThemeBattleScene(data().getTitanID()); !scene.empty())
		child<Sprite>("Image_bg")->setSpriteFrame(scene, false);
	tabs_.init({.parent = child("nodeTabs"),
				.tableChangleCallback = [this](int page, auto) { showPage(page); },
				.clickCheckHanlder = [this](int page) { return mayChoose(page); }});
	tabs_.setSelectedIndex(args.page);
	if (data().getTitanActivity().isEnd()) {
		ZadaDShowMsgTip(i18nt(900094));
		// Put off by a turn, so that the panel isn't closed while it is still being opened.
		node.after(0, [this] { closePanel(); });
	}
}

void MythTitanMainView::onJump(const Value &param)
{
	tabs_.setSelectedIndex(Args::from(param).page);
	// A battle may have changed the scores and the grade, so they are asked for again.
	data().requestMythBossGetMainInfo();
	checkActivity();
}

void MythTitanMainView::onMessageListener()
{
	listen("MESSAGE_MYTHTITAN_MAIN_INFO", [this] { checkGrading(); });
	listen("MESSAGE_ACTIVITY_MYTH_BOSS_SYNC", [this] { // the controller knows of it by now
		// While the connection is down the check is left to onRestore, which runs it in any case.
		if (!isCut_)
			checkActivity();
	});
	listen("MESSAGE_MYTHTITAN_TEAM_INFO", [](const Value &message) { gUIMgr->showBox("MythTitanPlayerView", message); });
}

void MythTitanMainView::showPage(int page)
{
	// Choosing the open page again must not repeat its onBeVisible. As page_ starts at 0, the
	// first choice gets through.
	if (page == page_)
		return;
	if (page_)
		pages_[size_t(page_) - 1]->node.setVisible(false);
	page_ = page;
	pages_[size_t(page) - 1]->node.setVisible(true);
	pages_[size_t(page) - 1]->onBeVisible();
}

bool MythTitanMainView::mayChoose(int page)
{
	// Without an alliance that tab is refused, and the page in view stays. The box offers the way
	// to the alliance screen instead.
	if (page != Alliance || ctrl<AllianceCtrl>().getAllianceID())
		return true;
	showCommonMsgTip(*this, {.msg = i18nt(900060), .title = i18nt(140081), .callBack = [] {
								 ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::ALLIANCE);
							 }});
	return false;
}

void MythTitanMainView::onRestore()
{
	// Cleared first, so that syncs arriving from now on are heeded again.
	isCut_ = false;
	data().requestMythBossGetMainInfo();
	for (TitanPage *page : pages_)
		page->onRestore();
	checkActivity();
}

void MythTitanMainView::checkActivity()
{
	if (!data().getTitanActivity().isEnd())
		return;
	ZadaDShowMsgTip(i18nt(900094));
	closePanel();
}

// Each rise is told once.
void MythTitanMainView::checkGrading()
{
	// An unknown grade counts as 0 and so tells nothing. With 2 told and 4 reached, a single box
	// shows the rise from 2 to 4; the record is updated after it, and the next main info stays
	// silent.
	int now = data().getGrading().value_or(0), told = data().getRecordGrading();
	if (now <= told)
		return;
	gUIMgr->showBox("MythTitanRankUp", Value::table({{"startGrading", told}, {"curGrading", now}}));
	data().updateRecordGrading();
}

} // namespace game
