/*
 * Builds a group of buttons that try out single client services: the marquee, notices, reward and
 * system boxes, toasts and a few stored settings. Most actions open a screen with made-up data or
 * change a value and show a tip. The cheat flags set here live in the shared
 * gGlobalVal->gCheatFlag, where other code can read them by name. crashProgram stands outside the
 * unnamed namespace, so code elsewhere can call or replace it.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/clipboard.h"
#include "app/common/helpers/settings.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/commonView/boxes/CommonSysMsgBox.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/developer/panel/Marquee.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/AnnouncementCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/gameFlow/sdk/GameChat.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "engine/base/TableText.h"
#include "engine/files/localSettingRead.h"

#include <csignal>
#include <cstdlib>

// What single programmers have at hand: notices, boxes and settings of the client's services.
namespace game::developer {

namespace {

// Flips the stored setting and reads it back for the tip, so the tip names the mode that is now
// stored: release for true, development for false.
void switchMode() // who reads it does so at the next start
{
	Switch mode = ofSetting("System:GameReleaseMode-bool");
	mode.set(!mode.get());
	ZadaDShowMsgTip(mode.get() ? "切换到发布模式" : "切换到开发模式");
}

void lookIntoChest(Button &button)
{
	// The place where the finger went down is passed on as x and y for the tip.
	Point at = button.getTouchBeganPosition();
	Value chest = Value::table({{"type", 99}, {"id", 226040001}, {"num", 1}});
	gUIMgr->showTip("ItemQuickLookTipView",
					Value::table({{"rewards", Value::list({Value::list({2, 10002, 300}), chest, chest, chest})},
								  {"x", at.x},
								  {"y", at.y},
								  {"maxCount", 4}}));
}

// The flag is set before the message goes out, so that a listener that reads it on the message
// finds the new value.
void showMissionButtons()
{
	gGlobalVal->gCheatFlag.set("showMissonBtn", true);
	send("MESSAGE_CHEAT_FLAG_UPDATE");
}

// Sample contents shared by the system box and the update box. Each button of the box only shows a
// tip naming what was clicked; the texts are captured as pointers and so must be literals.
CommonSysMsgBox::Args maintenance()
{
	auto says = [](const char *text) { return OwnedCall<>(*gUIMgr, [text] { ZadaDShowMsgTip(text); }); };
	return {.title = "提示",
			.desc = "系统维护中",
			.btnYesData = CommonSysMsgBox::BtnData{"确定", says("点击确定")},
			.btnNoData = CommonSysMsgBox::BtnData{"取消", says("点击取消")}};
}

// The steps add up: +10, +10 and -10 leave the flag 10 above where it began. The tip shows the
// offset that GameChat reports, cut to a whole number, and not the flag itself.
Press movesToast(int points)
{
	return does([points] {
		constexpr const char *offset = "toastOffset";
		gGlobalVal->gCheatFlag.set(offset, gGlobalVal->gCheatFlag[offset].toInt() + points);
		ZadaDShowMsgTip("当前偏移: " + std::to_string(int(GameChat::getToastOffset())));
	});
}

void copyAdvertID()
{
	std::string id = gSDKMgr->getIDFA();
	ZadaDShowMsgTip(id);
	ZadaDCopyText(id);
}

// crashProgram is defined below this group, so its button calls it from within a lambda, which
// looks the function up at the click. A function put in its place later is then the one that runs.
const CheatGroup group{
	CheatGroup::programmers, 52, "个人：服务", [] {
		return std::vector<CheatButton>{
			{"显示跑马灯", does([] { marquee::show(true); })},
			{"关闭跑马灯", does([] { marquee::show(false); })},
			{"添加一条跑马灯", does([] {
				 std::string text;
				 for (int i = 0; i < 3; i++)
					 text += "这是一条给大佬测试用的跑马灯消息加长版";
				 marquee::addMessage(text);
			 })},
			{"清空跑马灯数据", does(marquee::clear)},
			{"兑换码功能", opensBox("ExchangeCodeView")},
			{"维护公告", does([] { ctrl<AnnouncementCtrl>().requestAnnounce(); })},
			{"登录模式切换(需重启)", does(switchMode)},
			{"宝箱物品速览", lookIntoChest},
			{"设备分辨率信息", opensBox("testResolution")},
			{"主线任务作弊按钮", does(showMissionButtons)},
			{"任务界面弹窗", opensTip("MultipleTaskView")},
			{"通用系统提示框",
			 does([] { gUIMgr->showBase(UIType::SysBox, "CommonSysMsgBox", true, ScreenArgs::of(maintenance())); })},
			{"主线任务奖励tip", does([] {
				 Value rewards = readArguments("{{1,10011,300},{1,10012,300},{1,10001,300},{1,10011,300}}");
				 gameUtil::commonShowReward({.rewards = rewards, .isPlain = true});
			 })},
			{"签到奖励表现", opensWith(UIType::Box, "CheckInResultView",
									   "{param={rewardIndex=1101,reward={{99,226080001,1},{99,222010007,3},{99,226080001,1},"
									   "{99,222010007,3},{99,226080001,1},{99,222010007,3}}},bShowAward=true}")},
			{"维护公告1", opensBox("AnnouncementMaintainView")},
			{"隐私协议", opensBox("UserAgreementView")},
			{"更新弹窗", does([] { gUIMgr->showBase(UIType::Box, "UpdateView", true, ScreenArgs::of(maintenance())); })},
			simpleSwitchButton("启动验证高清资源", "hdres_verify_flag_cheat-bool"),
			simpleSwitchButton("新手一键完成", "newbie_card_cheat-bool"),
			{"tip偏移+10", movesToast(10)},
			{"tip偏移-10", movesToast(-10)},
			{"复制广告id", does(copyAdvertID)},
			{"展示广告按钮", does([] {})},
			simpleSwitchButton("展示广告错误提示", "show_ad_error_info_flag-bool"),
			{"测试firebase符号表", does([] { crashProgram(); })},
			{"不足提示礼包",
			 does([] { ctrl<InsufficientTipsCtrl>().showInsufficientTips(InsufficientTipsCtrl::TIPS_ID::CRYSTAL); })}};
	}};

} // namespace

// Ends the program as an error in its own code would, so that the crash report can be looked at.
std::function<void()> crashProgram = [] { std::raise(SIGSEGV); };

} // namespace game::developer
