/*
 * Offers two groups of buttons for testers, one for settings, language and test screens, one for
 * the connection and the login. The helpers above them are what the buttons run, and they look up
 * the flow, the UI context or the controller at the moment of the press, as these may be absent.
 * logInAgain() is shared with the floating strip.
 */
#include "app/common/ConfigManager.h"
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/localized/i18n.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/LoginDef.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/panel/entrance.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/LinkCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/localSettingRead.h"
#include "engine/net/JobSystem.h"

// The link, the login, the language, and what the device remembers.
namespace game::developer {

namespace {

void changeLanguage()
{
	constexpr const char *languages[] = {"en", "zh_cn", "de", "fr", "ru"};
	// The upper bound is the last index, 4 for five languages. The draw doesn't look at the
	// present language, so it can hit the same one again.
	std::string chosen = gConfig->toUpperCN(languages[randomWhole(0, std::size(languages) - 1)]);
	try {
		gConfig->setLanguage(chosen);
	} catch (const std::exception &error) {
		// An error in switching ends here in the log and doesn't reach the button's caller.
		log(std::string(error.what()) + "\n" + throwTrace());
	}
	ZadaDShowMsgTip("切换到：" + chosen);
}

void reconnect()
{
	gUIMgr->closeByName("cheatView");
	if (gGameFlowContext)
		gGameFlowContext->doReConnect();
}

void askToLogInAgain()
{
	// The box just asks. The notice goes up when its callback runs, and gUIContext is checked
	// then, since it may have gone while the box was open.
	showCommonMsgTip(*gUIMgr, {.msg = i18nt(610044), .title = i18nt(140081), .callBack = [] {
								   if (gUIContext)
									   gUIContext->upwardNotify(Value::table({{"name", "SERVER_DISCONNECTED"}}));
							   }});
}

// Makes a button action out of a method of LinkCtrl, so that both heartbeat buttons share the
// check for the controller. Without a controller the press does nothing.
Press onLink(void (LinkCtrl::*act)())
{
	return does([act] {
		if (hasCtrl<LinkCtrl>())
			(ctrl<LinkCtrl>().*act)();
	});
}

} // namespace

void logInAgain()
{
	// A press while a login is already on its way ends here, so two of them can't run side by
	// side.
	if (!gGameFlowContext || gGameFlowContext->isOnWayToLogin())
		return;
	// The reason is stored before the flow starts, so that it is already there for whatever runs
	// on the way to the login.
	localSettings().setItem("latest_logout_reason-integer", int(LoginDef::LogoutReason::Cheat));
	gGameFlowContext->call("reLogin", gGameFlowContext->tabReLogin());
}

// Clearing the local data empties the store from which entrance.cpp reads the access code and the
// setting for its small button.
const CheatGroup other{CheatGroup::testers, 7, "其他", [] {
						   return std::vector<CheatButton>{
							   {"更新包和资源", opensTip("testUpdateAndRes")},
							   {"更新包验证", opensTip("testPackageVerifyView")},
							   {"切换语言", does(changeLanguage)},
							   {"副文本", opensTip("TestRichText")},
							   {"清除本地数据", does([] { localSettings().clear(); })},
							   {"清除用户数据", does(ZadaDConfigClear)},
							   {"邮件", opensTip("testMail")},
							   {"协议测试", opensTip("testServerProto")},
							   {"引导剧情", opensTip("testGuideView")},
							   {"测试转场", opensTip("testTransitions")},
							   {"字体模板", opensBox("testTextMould")},
							   {"预览标题换行", opensBox("testTitleWrap")},
							   {"时间戳转换", opensBox("testConvertTime")},
							   {"测试红点", opensBox("testHintView")},
							   {"测试万能活动排行", opensBox("testUniversalRank")},
							   {"测试活动显示", opensBox("testActivityView")},
							   {"测试包体渠道名称", does([] { ZadaDShowMsgTip(gSDKMgr->getAppChannel()); })}};
					   }};

// The first button closes the panel and calls doReConnect(), whereas the one with the same title
// on the floating strip calls debugDisconnect().
const CheatGroup link{CheatGroup::testers, 8, "断线", [] {
						  return std::vector<CheatButton>{{"断线重连", does(reconnect)},
														  {"断线重连范例", opensTip("testReconnectView")},
														  {"重新登录", does(logInAgain)},
														  {"提示重新登录", does(askToLogInAgain)},
														  {"心跳断线", onLink(&LinkCtrl::onHeartbeatTimeOut)},
														  {"后台返回快速断线", onLink(&LinkCtrl::onHeartbeatQuickTimeOut)},
														  {"悬浮工具条", does(switchStrip)},
														  {"重启pex", does([] { jobs().launchReloadPex(); })}};
					  }};

} // namespace game::developer
