/*
 * Builds the group of switches for testers. Each Switch is a pair of functions, one that reads a
 * value and one that sets it, and the buttons are made from such pairs. The values live in stored
 * settings, in plain members of gGlobalVal or in its cheat flags. Some switches wrap the setter of
 * another to do more on a change: install a click hook, refresh an open view or start the adverts.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/clipboard.h"
#include "app/common/helpers/timers.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/commonView/boxes/CommonDownloadView.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ReportCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/media/DeviceFacts.h"
#include "engine/node/Director.h"
#include "engine/node/Touch.h"

// Switches that screens and flows read in developers' builds. Who reads one honours its title.
namespace game::developer {

namespace {

// Makes a Switch from a bool member of GlobalVal. Both functions go through gGlobalVal at the time
// of the call, so the Switch keeps no copy of the value.
Switch ofFlag(bool GlobalVal::*flag)
{
	return {[flag] { return gGlobalVal->*flag; }, [flag](bool isOn) { gGlobalVal->*flag = isOn; }};
}
// After each click all buttons rest for a moment.
void delayClicks()
{
	constexpr double rest = 0.5;
	auto &hooks = director().touches().buttons;
	// Wraps the present sound hook and still calls it first, so clicks keep their sound. Each run
	// of this function would add one more layer, which is why delaySwitch lets it run only once.
	hooks.playSound = [usual = hooks.playSound](const ButtonSound &sound) {
		if (usual)
			usual(sound);
		// The hook stays in place when the switch is turned off; this test at each click is what
		// ends the delay.
		if (!gGlobalVal->gIsButtonDelayClick)
			return;
		// The ban goes through later() instead of being set within the click that is being
		// handled. The timer lifts it after 0.5 seconds.
		director().later([] { director().touches().buttons.clicksBanned = true; });
		ZadaDDelayCallOnce(*gUIMgr, "delayClicks", [] { director().touches().buttons.clicksBanned = false; }, rest);
	};
}

void showWaitingReport()
{
	// An id of 0 means that no report is waiting: then the tip says so and the clipboard is left
	// as it was.
	int64_t eventID = ctrl<ReportCtrl>().waitingReport();
	ZadaDShowMsgTip(eventID ? "政务事件id = " + std::to_string(eventID) : "无待处理事件，先去请求事件吧");
	if (eventID)
		ZadaDCopyText(std::to_string(eventID));
}

Switch delaySwitch()
{
	Switch flag = ofFlag(&GlobalVal::gIsButtonDelayClick);
	return {flag.get, [flag](bool isOn) {
				constexpr const char *installed = "delaysClicks";
				// The first change of the switch installs the hook and notes that in a cheat flag.
				// On, off and on again thus leave one hook, and only the flag read by it changes.
				if (!gGlobalVal->gCheatFlag[installed].toBool())
					delayClicks();
				gGlobalVal->gCheatFlag.set(installed, true);
				flag.set(isOn);
			}};
}

void showIDs()
{
	// Without the controller it returns before the tip, so the tip appears only if the labels were
	// really asked for.
	if (!hasCtrl<PlayerCheatCtr>())
		return;
	ctrl<PlayerCheatCtr>().setShowCheatLabel();
	ofCheatFlag("showSpineName").set(true);
	ZadaDShowMsgTip("已开启");
}

void showFontModels()
{
	if (!hasCtrl<PlayerCheatCtr>())
		return;
	// Has to be set before the message, so that texts built anew on a language change already see
	// it.
	gTexts->isShowTextMould = true;
	send("MESSAGE_LOCALIZATION_CHANGED");
	ZadaDShowMsgTip("已开启");
}

// What the box names that asks the player to wait for downloads.
Switch showsDownloads()
{
	// showDebugNode gets no argument, so the setting is stored before the call. If the view is not
	// open, only the setting changes.
	Switch shown = ofSetting("Game:showBattleDownlodingDebug-bool");
	return {shown.get, [shown](bool isOn) {
				shown.set(isOn);
				if (auto view = gUIMgr->get<CommonDownloadView>())
					view->showDebugNode();
			}};
}

// Switched on, the adverts begin at once.
Switch advertSwitch()
{
	// Switching off only stores the setting; it does not stop adverts that were already started.
	Switch setting = ofSetting("GameSDK_OpenAD-bool");
	return {setting.get, [setting](bool isOn) {
				setting.set(isOn);
				if (isOn)
					gGameSDK->ADInit();
			}};
}

// The guide button's switch tells whether the guide is closed, so its two texts stand in the
// reverse order of those on the error code button.
const CheatGroup group{
	CheatGroup::testers, 9, "开关", [] {
		return std::vector<CheatButton>{
			{"开启账号登陆", does([] {
				 gSDKMgr->CHEAT_LOGIN_FLAG = true;
				 ZadaDShowMsgTip("已开启账号登陆模式，请重新登陆");
			 })},
			simpleSwitchButton("自动登录", "cheat_autologin-bool"),
			{"id显示开关", does(showIDs)},
			{"字体模板显示开关", does(showFontModels)},
			stateButton("字体模板本地显示:", ofSetting("Game:Cheat:cheatLabel-bool"), "关闭", "开启", " 重启后生效"),
			{"通用点击特效开关", flips(ofFlag(&GlobalVal::gIsGlobalClickEffect), "通用点击特效已开启", "通用点击特效已关闭")},
			{"立绘按钮区域显示隐藏",
			 flips(ofFlag(&GlobalVal::avatarClickBtnAreaShow), "显示立绘按钮点击区域", "隐藏立绘按钮点击区域")},
			{"按钮点击延迟开关", flips(delaySwitch(), "全局按钮延迟已开启", "全局按钮延迟已关闭")},
			stateButton("新手引导: ", {GameGuide::isGuideClosed, GameGuide::setGuideClosed}, "关闭", "开启", " 重启后生效"),
			{"新手引导跳过开关",
			 flips({GameGuide::isOpenGuideJump, GameGuide::setGuideJump}, "新手引导跳过: 开启", "新手引导跳过: 关闭")},
			stateButton("错误码id显示开关: ", ofSetting("Game:Guide:SwitchErrorCode-bool"), "开启", "关闭"),
			{"广告测试开关", flips(advertSwitch(), "开启广告开关", "关闭广告开关")},
			{"obb测试开关",
			 [](Button &button) {
				 // The platform is checked at the click, so the button is listed everywhere but
				 // acts only on Android. flips returns an action, which is called at once with
				 // this button.
				 if (device().platform == "android")
					 flips(ofSetting("local_obb_test-bool"), "开启obb本地测试，请重启游戏",
						   "关闭obb本地测试，请重启游戏")(button);
			 }},
			stateButton("下载资源显示", showsDownloads(), "开启", "关闭"),
			{"狩猎自动战斗", flips(ofSetting("Game:huntAutoBattle-bool"), "狩猎自动战斗已开启", "狩猎自动战斗已关闭")},
			{"狩猎快速抽奖", flips(ofSetting("Game:huntFastLottery-bool"), "狩猎快速抽奖已开启", "狩猎快速抽奖已关闭")},
			{"狩猎快速结算", flips(ofSetting("Game:huntFastSettlement-bool"), "狩猎快速结算已开启", "狩猎快速结算已关闭")},
			simpleSwitchButton("禁下更新包", "Cheat_BanUpdateByTest-bool"),
			simpleSwitchButton("关闭支付", "cheat_switch_pay-bool"),
			simpleSwitchButton("TestFlight支付", "cheat_testFlightPay-bool"),
			simpleSwitchButton("测试SDK登陆", "cheat_test_sdk_login_flow-bool"),
			simpleSwitchButton("SDK登陆成功", "cheat_test_sdk_login_flag-bool"),
			simpleSwitchButton("显示正式服", "cheat_show_online_server-bool"),
			simpleSwitchButton("联赛对手等级", "cheat_show_pvp_opponent_defendLv-bool"),
			{"政务事件id", does(showWaitingReport)},
			{"招募自动切换开关", flips(ofCheatFlag("testRecruitSwitchHero"), "切换英雄已重启", "切换英雄已停止")},
			{"新手训练快速通关", flips(ofCheatFlag("isFastPass"), "新手训练快速通关已开启", "新手训练快速通关已关闭")},
			{"主城按钮折叠开关", flips(ofCheatFlag("isTestFold"), "主城按钮折叠开启", "主城按钮折叠关闭")}};
	}};

} // namespace

} // namespace game::developer
