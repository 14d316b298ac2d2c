/*
 * Offers the testers' buttons for battles: log tools, switches, test screens and small games. The
 * switches are pairs of get and set over a stored setting or flag; logSwitch() and infoSwitch()
 * wrap the set so that a running battle or listening views hear of the change as well. The games
 * and the duel start through gGamePlay, and without it a press does nothing.
 */
#include "app/common/gameMessageManager.h"
#include "app/common/helpers/timers.h"
#include "app/common/read/miniGameDogRead.h"
#include "app/common/ui/msgTip.h"
#include "app/game/battleView/BattleLogs.h"
#include "app/game/developer/panel/battleLogTools.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "app/game/gameFlow/gamePlay/battle/GameBattle.h"
#include "battle/BattleEnums.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "engine/net/JobSystem.h"

// Battles: what they have logged, tests, and small games.
namespace game::developer {

namespace {

constexpr const char *threadSetting = "Game:CommonGameOption:localBattleThread-bool";

// The title is made from the stored setting, both when the list is built and after a switch, so
// the two can't differ in form.
std::string threadTitle()
{
	return std::string("切换战斗线程开关") + (ofSetting(threadSetting).get() ? "true" : "false");
}

// The rules run on a thread of their own from the next start on, which comes by itself.
void switchThread(Button &button)
{
	Switch thread = ofSetting(threadSetting);
	// Tip and title ask get() again after this, so they tell what has been stored and not what was
	// meant.
	thread.set(!thread.get());
	ZadaDShowMsgTip(std::string("战斗Thread -- ") + (thread.get() ? "开启" : "关闭"));
	button.setTitleText(threadTitle());
	// The restart waits a second, which leaves time to see the tip and the new title. The timer
	// hangs on the UI manager and not on the button, so it doesn't depend on the panel staying
	// open.
	ZadaDDelayCallOnce(*gUIMgr, "restartForBattleThread", [] { jobs().launchReloadPex(); }, 1);
}

Switch logSwitch()
{
	Switch setting = ofSetting(BattleLogs::setting);
	// Reading stays as it was, and writing stores first and then tells the battle. Without a
	// running battle the stored value is all that changes. The setting is captured by value
	// because the local one ends with this function.
	return {setting.get, [setting](bool isOn) {
				setting.set(isOn);
				if (auto battle = GameBattle::current()) // one that runs tells its steps from now on
					battle->battleServerProxy.BattleC2SMsg(
						Value::table({{"msgType", int(battle::BattleMsgType::BATTLE_COMMON_COMMAND)},
									  {"cmdID", int(battle::BattleCommonCommandID::ShowLogSwitch)},
									  {"enable", true}}));
			}};
}

Switch infoSwitch()
{
	Switch flag = ofCheatFlag("isShowCheatInfo");
	// The flag is set before the message goes out, so a listener that reads the flag already finds
	// the new value.
	return {flag.get, [flag](bool isOn) {
				flag.set(isOn);
				send("CHEAT_SHOW_BATTLE_HERO_MONSTER_INFO", {{"isShowInfo", isOn}});
			}};
}

void playGems()
{
	// Both ends are meant to be drawn, which makes three sections: 100, 101 and 102.
	constexpr int first = 100, last = 102;
	if (gGamePlay)
		gGamePlay->startTinyGame_TinyGemMatch(Value::table({{"sectionID", randomWhole(first, last)}}));
}

void saveDog()
{
	std::vector<int> sections = miniGameDogRead::getSections();
	// The check for an empty list has to come before the draw, whose upper bound would otherwise
	// be -1. Five sections give the indices 0 to 4.
	if (!sections.empty() && gGamePlay)
		gGamePlay->startTinyGame_TinySaveDog(
			Value::table({{"sectionID", sections[size_t(randomWhole(0, int(sections.size()) - 1))]}}));
}

const CheatGroup group{CheatGroup::testers, 3, "战斗", [] {
						   // One switch serves the two buttons below, each of which holds a copy.
						   // They set a fixed value instead of turning it over, so pressing one
						   // twice changes nothing more.
						   Switch clears = ofSetting("Game:onkeyBattleWin:cheat-bool");
						   return std::vector<CheatButton>{
							   {"开启一键通关", does([clears] { clears.set(true); })},
							   {"关闭一键通关", does([clears] { clears.set(false); })},
							   {"pvp防守队伍", does([] {
									// Checked at the press and not when the list is built, so the
									// button is there before the controller is and works once it
									// has come.
									if (hasCtrl<HeroPartyCtrl>())
										gUIMgr->showBox("PvpTroopSelectView");
								})},
							   {"修改战斗数据", opensTip("BattleCheatView")},
							   {"英雄和敌人信息", flips(infoSwitch(), "英雄和敌人信息已开启", "英雄和敌人信息已关闭")},
							   {"拷贝log到sdcard", does(battleLogs::copyOut)},
							   {"打印最新战斗log", does(battleLogs::print)},
							   {"清理过期战斗log", does(battleLogs::clean)},
							   stateButton("战斗Log: ", logSwitch(), "开启", "关闭"),
							   {threadTitle(), switchThread},
							   {"战斗模拟器", opensTip("BattleEmulatorView")},
							   {"战斗测试", opensTip("BattleTestView")},
							   {"测试战斗回放", opensTip("TestBattlePlaybackView")},
							   {"三消工具测试", opensTip("GemMatchTestView")},
							   {"战斗测试-英雄对决", does([] {
									if (gGamePlay)
										gGamePlay->startBattle_Duel(Value::table({{"duelID", 10001}}));
								})},
							   {"小游戏-宝石消除", does(playGems)},
							   {"小游戏-画线救狗狗", does(saveDog)},
							   {"小游戏-画线救狗狗(特性测试）", opens("TestTinyLineShield")},
							   {"新手训练", opens("testNoviceTrain")}};
					   }};

} // namespace

} // namespace game::developer
