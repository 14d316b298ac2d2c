/*
 * Turns the application's ground reports into one notice per real change and keeps the time of
 * each. Both handlers share gIsGameInFront: a report of the state already known returns at once.
 * The time is stored before others are told, so they can already ask for it.
 */
#include "app/game/gameFlow/UIContext.h"

#include "app/MyApp/MyApp.h"
#include "app/common/gameMessageManager.h"
#include "app/constdef/gameDefines.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/LinkCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/mgr/InputMgr.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "engine/base/Log.h"

namespace game {

UIContext *gUIContext = nullptr;
bool gIsGameInFront = true;

void UIContext::s1()
{
	gIsGameInFront = true;
	if (gApp) // none in tests of single parts
		gApp->listenGround(*this, [this](MyApp::Ground ground) {
			if (ground == MyApp::Ground::foreground)
				onEnterForeground();
			else
				onEnterBackground();
		});
}

void UIContext::onEnterForeground()
{
	// isStopped() stands first, so that a stopped context leaves the flag untouched.
	if (isStopped() || std::exchange(gIsGameInFront, true))
		return;
	log("the game is in front again");
	enterForegroundTime_ = g_gameFlow->now();
	tell(GOTO_FOREG_GROUD);
	if (gInputMgr)
		gInputMgr->updateInputTime();
	if (gGameSDK && gGameFlowContext->bEnterGame && !(gBattleMgr && gBattleMgr->isBattleRunning())) // back from a page of the SDK
		gGameSDK->pushSupportEvent();
}

void UIContext::onEnterBackground()
{
	if (isStopped() || !std::exchange(gIsGameInFront, false))
		return;
	log("the game is in the background");
	enterBackGroudTime_ = g_gameFlow->now();
	tell(GOTO_BACK_GROUD);
}

int64_t UIContext::getAppInBackgroudTime() const
{
	// Left at 100 and back at 160 gives 60. While the game is still in the background the later
	// stamp is the one subtracted, and the result is 0.
	return std::max<int64_t>(0, enterForegroundTime_ - enterBackGroudTime_);
}

void UIContext::tell(int groundType)
{
	if (hasCtrl<LinkCtrl>())
		ctrl<LinkCtrl>().onBFChange(groundType);
	send("MESSAGE_MAINSCEN_GOTO_FOREG_BACK_GROUD", {{"groudType", groundType}});
}

} // namespace game
