/*
 * Works the developer panel by title, by typing and by touch, and checks what its buttons and
 * console commands do to the client and the server. CheatPanelTest holds the helpers that fill
 * boxes and press buttons; CheatButtonsTest builds on it and turns a press into a sentence of its
 * effects, which is compared with the tables of expected beginnings. To get that sentence it looks
 * at settings, log, toast, server orders and title before and after the press. Tests that check
 * orders must first install the answer to "cheat" that records them.
 */
#include "app/common/ui/UIMgr.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/developer/panel/battleLogTools.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/panel/cheatCommands.h"
#include "app/game/gameFlow/GameServer.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "engine/draw/Overdraw.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/localSettingRead.h"
#include "engine/net/JobSystem.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "server/Commands.h"
#include "server/ResourceEnum.h"
#include "support/Complaints.h"
#include "support/Game.h"

#include <algorithm>
#include <map>
#include <set>

using namespace game;

namespace {

struct CheatPanelTest : test::Game {
	// Counts what the server holds, so a gift that is merely drawn on the screen doesn't pass.
	int64_t has(int type, int64_t id) { return server().player("player")->count({type, id}); }
	int64_t gold() { return has(ResourceTypeEnum::GOLD, ResourceIDEnum::GOLD); }
	// Sets the text directly, without a keyboard. The path has to name an edit box, because the
	// cast doesn't check it.
	void type(const char *box, const std::string &text)
	{
		auto field = actor().find(box);
		ASSERT_TRUE(field) << box;
		static_cast<engine::EditBox &>(*field).setString(text);
	}
	void press(const std::string &title) // of the panel's buttons, as a tap does
	{
		// A std::function, because the search calls itself by name. It goes depth first and takes
		// the first button that is shown and whose title matches exactly; hidden ones of the same
		// title are passed over.
		std::function<engine::Button *(engine::Node &)> find = [&](engine::Node &in) -> engine::Button * {
			auto button = dynamic_cast<engine::Button *>(&in);
			if (button && button->getTitleText() == title && button->isShown())
				return button;
			for (auto &child : in.getChildren())
				if (auto found = find(*child))
					return found;
			return nullptr;
		};
		auto button = find(*gUIMgr->getRoot());
		ASSERT_TRUE(button) << title;
		button->simulateClick();
		// Gives the screen or the answer that the click brings some time, so callers can look at
		// the result at once.
		wait(0.3);
	}
	// Reads the names off the log instead of looking at the scene, so a screen that closes again
	// at once is still counted. Lines from before the act are left out.
	std::vector<std::string> opened(const std::function<void()> &act) // names of the screens that this asked for
	{
		constexpr std::string_view told = "===showBase==== ";
		size_t before = lines().size();
		act();
		std::vector<std::string> names;
		for (size_t i = before; i < lines().size(); i++)
			if (lines()[i].starts_with(told))
				names.push_back(lines()[i].substr(told.size()));
		return names;
	}
};

} // namespace

TEST_F(CheatPanelTest, ThePanelGivesAndTakes)
{
	logIn();
	gUIMgr->show("cheatView");
	wait(0.5);
	// The id in the box is left as proposed; only the amount is typed here.
	type("nodeResource/editbox1", "500"); // the last one
	press("我要添加");
	EXPECT_EQ(has(ResourceTypeEnum::HUNT_COIN, ResourceIDEnum::HUNT_COIN), 500);

	tap("btnTab2");
	wait(0.3);
	int64_t before = gold();
	press("测试cheat");
	press("批量操作资源");
	// Arguments are typed as a table in braces. The negative count takes 100 gold away, which the
	// comparison with before shows.
	type("inputArgs", "{{type=1,id=10001,count=-100}}");
	press("确定");
	EXPECT_EQ(gold(), before - 100);
	press("新手训练活动");
	press("确定");
	// A command that the server doesn't know must be reported to the player and not pass in
	// silence.
	EXPECT_TRUE(text("PromptStationTip").starts_with("The server doesn't know this command."));
}

TEST_F(CheatPanelTest, CompetitionsLeadThereWhileIdsAreShown)
{
	logIn();
	// Set before the screens are shown, as the button tapped below belongs to this mode.
	gGlobalVal->gCheatFlag.set("showCheatLabel", true);
	for (const char *screen : {"CompetitionMainView", "CompetitionGroupMainView"}) {
		gUIMgr->show(screen);
		wait(0.5);
		tap("btnDeveloperGM");
		wait(0.5);
		EXPECT_TRUE(isShown("cheatView")) << screen;
		// Closed again, or the next round would find the panel already open and prove nothing.
		gUIMgr->closeByName("cheatView");
		wait(0.5);
	}
}

// With the arguments that the console proposes, while the client listens.
TEST_F(CheatPanelTest, EveryCommandIsObeyed)
{
	logIn();
	// These may fail with EVENT_OVER, as long as their event isn't running; any other problem
	// still counts as a failure.
	std::set<std::string> events{"activityChallengePveChapter", "activityPveChapter", "setMythBossDamage",
								 "cheatDuel"}; // that must be on
	// For these the refusal itself is expected: if the server learns one of them, the test fails
	// until the name is taken off this list.
	std::set<std::string> unknown{"finishNewbieTask", "finishAllNewbieTask", "addTournamentScore",
								  "setTournamentDefLv"}; // to this server
	for (auto &quick : developer::quickCommands()) {
		// The arguments are looked up under the full name, so this has to come before the last
		// character is cut off below.
		std::string cmd = quick.cmd, args = PlayerCheatRead::getArgs(cmd);
		if (cmd.starts_with("setPveChapterSchedule"))
			cmd.pop_back();
		if (cmd.empty())
			continue;
		// obey gives back a description of the problem, or an empty string when the command was
		// carried out.
		std::string problem = server::obey(server(), cmd + " " + args);
		bool isOver = events.contains(cmd) && problem.ends_with("EVENT_OVER");
		// The condition splits the commands in two: a name from unknown must be refused, and any
		// other must succeed or have met an event that is over.
		EXPECT_TRUE(unknown.contains(cmd) ? problem.starts_with("nobody knows") : problem.empty() || isOver)
			<< cmd << ": " << problem;
		// Lets the client deal with what one command changed before the next one arrives.
		wait(0.1);
	}
}

// Those after which the city stands no more, or a box waits for an answer.
const std::set<std::string> leaving{"切换战斗线程开关false",
									"战斗测试-英雄对决",
									"小游戏-宝石消除",
									"小游戏-画线救狗狗",
									"断线重连",
									"重新登录",
									"提示重新登录",
									"心跳断线",
									"后台返回快速断线",
									"重启pex"};

// What a press does, in words: the screen that it opens, what it asks the server for, what it says, which settings it changes.
struct CheatButtonsTest : CheatPanelTest {
	// Read from the file and not from memory, so a setting counts as changed only once it has been
	// written.
	Value settings() const
	{
		return engine::Json::fromStored(engine::Json::decode(engine::files().read("localSetting.json")).value);
	}
	std::string toast() { return text("PromptStationTip"); }

	// Presses one button and joins what follows in a fixed order: screens, orders, settings set,
	// settings cleared, toast, new title. A switch may thus give "sets x-bool; is now y; ". An SDK
	// call, and after it a log line, is used only if there is nothing else to tell. An empty
	// result means that no effect was noticed.
	std::string pressed(const developer::CheatButton &entry, double seconds = 0.2)
	{
		Value before = settings();
		size_t told = lines().size();
		// Emptied first, so that the last entry further down belongs to this press.
		gPexToSDK->sent.clear();
		// A toast left from the button before would be taken for the words of this one.
		if (auto old = engine::director().scene().childByName("PromptStationTip"))
			old->removeFromParent();
		// The handler gets a button of its own, in the scene and with the entry's title, so a
		// change of that title can be seen afterwards.
		auto button = engine::make<engine::Button>();
		button->setTitleText(entry.btnName);
		engine::director().scene().addChild(button, 0, "nodeOrder");
		std::string effect;
		auto press = [&] {
			entry.handle(*button), wait(seconds);
			// Work started in the background must end here, or its effects would be put down to
			// the next button.
			EXPECT_TRUE(waitUntil([] { return engine::jobs().running() == 0; }));
		};
		for (auto &name : opened(press))
			effect += "opens " + name + "; ";
		// Takes the orders and leaves the list empty for the next press.
		for (auto &order : std::exchange(orders, {}))
			effect += "asks for " + order + "; ";
		// Also finds new settings, which had no equal value before. Those that vanished are
		// missing here, so the next loop looks for them from the other side.
		for (auto [key, value] : settings().entries())
			if (before[key] != value)
				effect += "sets " + key.toText() + "; ";
		for (auto [key, value] : before.entries())
			if (!settings().has(key))
				effect += "clears " + key.toText() + "; ";
		if (!toast().empty())
			effect += "says " + toast() + "; ";
		if (button->getTitleText() != entry.btnName)
			effect += "is now " + button->getTitleText() + "; ";
		if (effect.empty() && !gPexToSDK->sent.empty())
			effect = "tells the SDK " + gPexToSDK->sent.back().name;
		// Only the first new line is taken, which is enough to show that something was logged.
		if (effect.empty() && lines().size() > told)
			effect = "tells " + lines()[told];
		return effect;
	}

	// Filled by the "cheat" answer that a test installs, with the command's name and its arguments
	// put together; pressed empties it.
	std::vector<std::string> orders;
};

// What the others begin with; those that open a screen, or stand in a feature's own group, tell it themselves.
const std::map<std::string, std::string> effects{
	{"切正式开关(关闭)", "sets cheat_switch_white_env-bool; is now 切正式开关(开启)"},
	{"Account is merged", "asks for mergeAccount{}"},
	{"清空背包", "asks for clearBag{}"},
	{"加所有英雄(MAX)",
	 R"(asks for addhero[{"heroID":200100001,"quality":5,"level":80,"skillLevel":4,"breakLv":4,"talentLv":4}])"},
	{"加所有类型英雄",
	 R"(asks for addhero[{"heroID":200100001,"quality":2,"level":1}]; asks for addhero[{"heroID":200100002,"quality":2,"level":1}])"},
	{"加已有特效英雄",
	 R"(asks for addhero[{"heroID":200100001,"quality":2,"level":1}]; asks for addhero[{"heroID":200100002,"quality":2,"level":1}])"},
	{"加当前版本英雄",
	 R"(asks for addhero[{"heroID":200100001,"quality":2,"level":1}]; asks for addhero[{"heroID":200100002,"quality":2,"level":1}])"},
	{"加所有伴侣", R"(asks for addResource[{"type":96,"id":860100002,"count":1)"},
	{"加10次狩猎次数", R"(asks for huntAddHuntCount{"num":10})"},
	{"清空犯人", "asks for clearPrison{}"},
	{"加所有种类部队", R"(asks for addTroopsList[{"troopsID":1102,"level":10)"},
	{"开启一键通关", "sets Game:onkeyBattleWin:cheat-bool"},
	{"关闭一键通关", "sets Game:onkeyBattleWin:cheat-bool"},
	{"英雄和敌人信息", "says 英雄和敌人信息已开启"},
	{"拷贝log到sdcard", ""},
	{"打印最新战斗log", ""},
	{"清理过期战斗log", ""},
	{"战斗Log: 关闭", "sets Game:CommonGameOption:localBattleServerLog-bool; is now 战斗Log: 开启"},
	{"悬浮工具条", ""},
	{"清除本地数据", "clears "},
	{"清除用户数据", ""},
	{"测试包体渠道名称", "says qx"},
	{"开启账号登陆", "says 已开启账号登陆模式，请重新登陆"},
	{"自动登录(关闭)", "sets cheat_autologin-bool; is now 自动登录(开启)"},
	{"id显示开关", "says 已开启"},
	{"字体模板显示开关", "sets Battle:GemSkin-num; says 已开启"}, // the list of skins is open below, and is filled anew
	{"字体模板本地显示:开启",
	 "sets Game:Cheat:cheatLabel-bool; says 字体模板本地显示:关闭 重启后生效; is now 字体模板本地显示:关闭"},
	{"通用点击特效开关", "says 通用点击特效已开启"},
	{"立绘按钮区域显示隐藏", "says 显示立绘按钮点击区域"},
	{"按钮点击延迟开关", "says 全局按钮延迟已开启"},
	{"新手引导: 开启", "sets Game:Guide:SwitchGuide-bool; says 新手引导: 关闭 重启后生效; is now 新手引导: 关闭"},
	{"新手引导跳过开关", "sets Game:Guide:OpenGuideJump-bool; says 新手引导跳过: 开启"},
	{"错误码id显示开关: 关闭", "sets Game:Guide:SwitchErrorCode-bool; is now 错误码id显示开关: 开启"},
	{"导出所有使用资源", ""},
	{"下载资源显示关闭", "sets Game:showBattleDownlodingDebug-bool; is now 下载资源显示开启"},
	{"高清资源下载开启", "sets gamehdres_download_close-bool; says 关闭高清资源下载，请重启游戏; is now 高清资源下载关闭"},
	{"广告测试开关", "sets GameSDK_OpenAD-bool; sets ad_init_flag-bool; says 开启广告开关"},
	{"obb测试开关", ""},
	{"禁下更新包(关闭)", "sets Cheat_BanUpdateByTest-bool; is now 禁下更新包(开启)"},
	{"测试SDK登陆(关闭)", "sets cheat_test_sdk_login_flow-bool; is now 测试SDK登陆(开启)"},
	{"SDK登陆成功(关闭)", "sets cheat_test_sdk_login_flag-bool; is now SDK登陆成功(开启)"},
	{"显示正式服(关闭)", "sets cheat_show_online_server-bool; is now 显示正式服(开启)"},
	{"狩猎自动战斗", "sets Game:huntAutoBattle-bool; says 狩猎自动战斗已开启"},
	{"狩猎快速抽奖", "sets Game:huntFastLottery-bool; says 狩猎快速抽奖已开启"},
	{"狩猎快速结算", "sets Game:huntFastSettlement-bool; says 狩猎快速结算已开启"},
	{"联赛对手等级(关闭)", "sets cheat_show_pvp_opponent_defendLv-bool; is now 联赛对手等级(开启)"},
	{"主城按钮折叠开关", "says 主城按钮折叠开启"},
	{"政务事件id", "says 无待处理事件，先去请求事件吧"},
	{"招募自动切换开关", "says 切换英雄已重启"},
	{"新手训练快速通关", "says 新手训练快速通关已开启"},
};

TEST_F(CheatButtonsTest, EachDoesWhatItsTitleSays)
{
	logIn();
	// Stands in for the server's own answer: the order is noted and an empty table returned, so
	// the cheats don't change the player while the buttons are tried.
	server().answerWith("cheat", [this](server::Player &, const Value &order) {
		orders.push_back(order["cmd"].toText() + order["args"].toText());
		return server::Answer(Value::table());
	});
	EXPECT_EQ(developer::CheatGroup::screensToCome(), std::set<std::string>()) << "their buttons aren't shown";
	for (auto &group : developer::CheatGroup::of(developer::CheatGroup::testers))
		for (auto &button : group.btns) {
			// These would end the city or wait for an answer, and the buttons after them would
			// then be tried in the wrong place.
			if (leaving.contains(button.btnName))
				continue;
			std::string effect = pressed(button);
			// Just the beginning is compared, so a long list of arguments or a final "; " needn't
			// be written out. An entry with an empty text matches any outcome and merely excuses
			// the button from showing an effect. Buttons without an entry have to show some
			// effect.
			if (auto known = effects.find(button.btnName); known != effects.end())
				EXPECT_EQ(effect.substr(0, known->second.size()), known->second) << button.btnName;
			else
				EXPECT_FALSE(effect.empty()) << button.btnName;
		}
}

// Those of programmers tell on the log what they do, or open a screen; these do neither.
const std::map<std::string, std::string> programmersEffects{
	{"测试firebase符号表", "crashes"},
	{"远程推送", "asks for pushTest{}"},
	{"显示过度绘制关闭", "is now 显示过度绘制开启"},
	{"作弊界面开关", "sets System:CheatViewFlag-bool"},
	{"报错Alert关闭", "sets Game:ReleaseAlertWindow-bool; is now 报错Alert开启"},
	{"SDK打印设备内存信息", "says Device Memory"},
	{"广告预加载状态", "says 还未开始加载广告"},
	{"测试奔溃3", "says 请杀端"},
	{"登录模式切换(需重启)", "sets System:GameReleaseMode-bool; says 切换到发布模式"},
	{"tip偏移+10", "says 当前偏移: 165"},
	{"tip偏移-10", "says 当前偏移: 155"},
	{"启动验证高清资源(关闭)", "sets hdres_verify_flag_cheat-bool; is now 启动验证高清资源(开启)"},
	{"新手一键完成(关闭)", "sets newbie_card_cheat-bool; is now 新手一键完成(开启)"},
	{"展示广告错误提示(关闭)", "sets show_ad_error_info_flag-bool; is now 展示广告错误提示(开启)"},
	{"领取订阅礼包", "says 未订阅"},
	{"测试随机名字", "says 完成"},
	{"头像图片名单", "says 完成"},
	{"打印当前内存占用", "says MEMORY USED"},
	{"测试过期ctrl", "tells 测试获取属性值"},
	{"测试LRU ", "tells 测试  lru begin"},
	{"测试奔溃1", "tells fun()"},
};

TEST_F(CheatButtonsTest, ProgrammersButtonsWorkAndTheGameGoesOn)
{
	logIn();
	server().answerWith("cheat", [this](server::Player &, const Value &order) {
		orders.push_back(order["cmd"].toText() + order["args"].toText());
		return server::Answer(Value::table());
	});
	bool hasCrashed = false;
	auto real = std::exchange(developer::crashProgram, [&] { hasCrashed = true; });
	// These may leave no trace that pressed can find. If one does report an effect, that is
	// accepted as well.
	const std::set<std::string> seen{// what these do stands on the screen alone, or in a file
									 "显示帧率",
									 "开启Pex文件日志",
									 "开启Pex文件日志\n(并清除旧的）",
									 "内存警告测试",
									 "测试截图",
									 "测试截图2048",
									 "测试奔溃4(安卓)",
									 "测试序章引导",
									 "Play an Android phone",
									 "Play an iPhone",
									 "A desktop again",
									 "The academy",
									 "显示跑马灯",
									 "关闭跑马灯",
									 "添加一条跑马灯",
									 "清空跑马灯数据",
									 "维护公告",
									 "主线任务作弊按钮",
									 "清除旧版后台资源",
									 "停止下载view",
									 "复制广告id",
									 "测试等待转圈动画",
									 "通用浮动提示",
									 "触发本地推送",
									 "发送联盟招募", // these do nothing as yet
									 "发送联盟公告",
									 "展示广告按钮",
									 "OverdrawOptimize 关闭",
									 "OverdrawSort 关闭",
									 "广告初始化",
									 "测试下载",
									 "资源下载view",
									 "Fonts of the device",
									 "Screens",
									 "Outlines",
									 "City and its buttons",
									 "Building names"};
	// Pressed after the others and in this order: by their titles they send the game to the
	// background and back, stop the heartbeat and switch the log off and on again. In between they
	// would disturb what is measured for other buttons.
	const std::vector<std::string> last{"测试切换到后台", "测试切换到前台", "测试停止心跳", "关闭Pex日志输出", "开启Pex日志输出"};
	std::map<std::string, developer::Press> all;
	// Seconds to wait for buttons whose effect comes late; the others get a tenth of a second.
	const std::map<std::string, double> lasting{{"测试奔溃1", 1.2},    {"测试奔溃2", 1.2},   {"测试奔溃5", 1.2},
												{"测试奔溃6", 1.2},    {"TimeTrigger", 5.5}, {"测试转圈tag", 3.2},
												{"模拟模块下载", 11.5}}; // waits 2 to 11 seconds, then says so
	for (auto &group : developer::CheatGroup::of(developer::CheatGroup::programmers))
		for (auto &button : group.btns) {
			// Stored before the check below, since the buttons skipped there are called from this
			// map at the end.
			all[button.btnName] = button.handle;
			if (std::ranges::count(last, button.btnName))
				continue;
			SCOPED_TRACE(button.btnName);
			auto time = lasting.find(button.btnName);
			std::string effect = pressed(button, time == lasting.end() ? 0.1 : time->second);
			// Reads the flag and lowers it in one step, so that a crash is put down to one button
			// alone. It replaces whatever else was noticed.
			if (std::exchange(hasCrashed, false))
				effect = "crashes";
			if (auto known = programmersEffects.find(button.btnName); known != programmersEffects.end())
				EXPECT_EQ(effect.substr(0, known->second.size()), known->second);
			else
				EXPECT_TRUE(!effect.empty() || seen.contains(button.btnName));
			// Each button starts from the city and its menu, without the screens that the one
			// before has opened.
			gUIMgr->closeAllExceptA({"MainCityView", "MainMenuView"}, true);
		}
	developer::crashProgram = real;
	// The switch doesn't belong to the fixture, so a button's change to it would reach later
	// tests.
	engine::showsOverdraw() = false;
	for (const std::string &title : last)
		all[title](*engine::make<engine::Button>());
	wait(1);
	// After all these presses the player must still be in his city.
	EXPECT_TRUE(isShown("MainCityView"));
}

// After each of them the player stands in his city again.
TEST_F(CheatButtonsTest, TheLinkIsCutAndMended)
{
	logIn();
	// Handlers by title, so that the five can be called in the order given below.
	// EachDoesWhatItsTitleSays passes over these same five.
	std::map<std::string, developer::Press> all;
	for (auto &group : developer::CheatGroup::of(developer::CheatGroup::testers))
		for (auto &button : group.btns)
			all[button.btnName] = button.handle;
	for (const char *title : {"断线重连", "心跳断线", "后台返回快速断线", "重新登录", "重启pex"}) {
		SCOPED_TRACE(title);
		auto button = engine::make<engine::Button>();
		// The log keeps its older lines, so a new login shows only as a count higher than this
		// one.
		size_t logins = size_t(std::ranges::count(lines(), "login: Auth"));
		all[title](*button);
		wait(2);
		// Waits up to 60 rounds of a second for both signs, a further login and the city. The city
		// alone isn't enough, as it may still be standing from before the cut. If the start screen
		// comes up, its button is tapped.
		for (int i = 0; i < 60 && (size_t(std::ranges::count(lines(), "login: Auth")) == logins || !isShown("MainCityView"));
			 i++) {
			if (isShown("btnStart"))
				tap("btnStart");
			wait(1);
		}
		EXPECT_GT(size_t(std::ranges::count(lines(), "login: Auth")), logins);
		EXPECT_TRUE(isShown("MainCityView"));
		// Lets the new session settle before the next link is cut.
		wait(2);
	}
}

TEST_F(CheatPanelTest, BattleLogsAreCleanedOneByOne)
{
	// Each file holds its own name, so the printed output shows which file was read.
	auto write = [](const std::string &name) { engine::files().write("logs/" + name, name); };
	// Makes the times 9, 18 and so on up to 63. As text 9 would come after 18, so the check of the
	// front proves that they are compared as numbers.
	for (int i = 1; i <= 7; i++)
		write("BattlePlayerActionLog_" + std::to_string(i * 9) + ".log"); // 9 comes before 18
	// The first two count as operation logs, the last two belong to neither kind and must not be
	// found.
	for (const char *name : {"BattleOpLog_5.log", "BattleOpLog_123.log.bak", "other_5.log", "notes.txt"})
		write(name);
	auto found = developer::battleLogs::find();
	EXPECT_EQ(found.actions.front().file, "BattlePlayerActionLog_9.log");
	EXPECT_EQ(found.operations.front().time, 0); // the .bak
	developer::battleLogs::clean();
	// One of the seven action logs goes, while both operation logs stay.
	EXPECT_EQ(developer::battleLogs::find().actions.size(), 6u);
	EXPECT_EQ(developer::battleLogs::find().operations.size(), 2u);
	developer::battleLogs::print();
	// The name of the newest file, 7 * 9 = 63, is followed on the next line by its content, which
	// is that name again.
	EXPECT_TRUE(std::ranges::count(lines(), "BattlePlayerActionLog_63.log\nBattlePlayerActionLog_63.log"));
}

// By touches and typing alone, from the moment at which the lord is born.
TEST_F(CheatPanelTest, ANewLordFightsAnywhereWithinAMinute)
{
	constexpr int chapter = 901000001, stage = 902010004;
	kingdom = "";
	// The running game has to end before its files are removed; start then finds neither a
	// server's state nor local settings.
	end();
	for (const char *part : {"server", "localSetting.json"}) // the fixture has a kingdom already
		std::filesystem::remove_all(folder.path + part);
	start();
	// Set after start, as the old settings are gone, and before the login, so that the panel's
	// button is there in the city.
	engine::localSettings().setItem("System:CheatViewFlag-bool", true);
	ASSERT_TRUE(waitFor("btnStart"));
	tap("btnStart");
	// The minute is measured on the client's clock, from the tap that starts the game to the
	// battle.
	double born = client->clock();
	ASSERT_TRUE(waitFor("btnCheatView", 30));
	EXPECT_TRUE(gGameServer->showsErrorCodes); // whoever sees the panel's button reads them
	// The button may show before the rest is ready, so this waits for the panel's controller and
	// for the city too.
	ASSERT_TRUE(test::until([] { return hasCtrl<PlayerCheatCtr>() && gUIMgr->getByName("MainCityView"); }, [&] { wait(0.5); }));
	tap("btnCheatView");
	wait(0.5);
	tap("btnTab2");
	press("添加英雄");
	// Sets the highest values before the heroes are added; the level of 80 at the end comes from
	// this.
	tap("btnOneKeyMax");
	tap("testAddHero/btnUse");
	tap("testAddHero/btnBack");
	wait(0.3);
	press("测试cheat");
	press("挑战篇章关卡");
	// The same numbers later name the nodes to tap, so the stage opened here is the one that is
	// fought.
	type("inputArgs", "{chapterID=" + std::to_string(chapter) + ",sectionID=" + std::to_string(stage) + "}");
	press("确定");
	tap("testSystemCheat/btnClose");
	wait(0.3);
	auto goOn = [&] { // the stage won there has a story
		tap("gamePlotView/labGoOn");
		wait(1);
	};
	// The story has several pages, or none; this taps on until no more are shown, or until the
	// helper gives up.
	ASSERT_TRUE(test::until([&] { return !isShown("gamePlotView/labGoOn"); }, goOn));
	tap("cheatView/btnBack");
	wait(0.5);
	tap("tabBattle/btnTab");
	wait(1);
	tap("btnChapter" + std::to_string(chapter) + "/btnChapter");
	wait(3);
	tap("nodeSectionItem" + std::to_string(stage) + "/btnSection");
	wait(0.5);
	tap("btnChallenge");
	wait(1);
	tap("ChapterTroopSelectView/btnChallenge");
	EXPECT_TRUE(waitFor("BattleView"));
	EXPECT_EQ(server().player("player")->lord().hero(200100004)->level, 80); // the rarest of fire stands first
	EXPECT_LT(client->clock() - born, 60);
}

TEST_F(CheatPanelTest, MailIsWrittenReadAndTaken)
{
	logIn();
	gUIMgr->showTip("testMail");
	wait(0.3);
	// The mail must be refused with a message as long as no kind is set.
	press("发送"); // without its kind
	EXPECT_EQ(text("PromptStationTip"), "无效的邮件类型");
	type("editBoxMailtype/editBox", "3");
	tap("editBoxReward/btnFind");
	wait(0.3);
	tap("nodeItem/btnTouch");
	wait(0.3);
	// A negative number is typed, yet the mail carries three: the count at the end rises by 3.
	type("editBoxPropNum", "-3");
	tap("btnOK");
	wait(0.2);
	press("发送");
	EXPECT_EQ(text("PromptStationTip"), "Done!!!");
	tap("testMail/btnBack");
	wait(0.3);
	gUIMgr->show("MailListView");
	wait(0.5);
	// Entries are ordered by key, and the last one is taken as the mail just sent.
	auto mail = server().player("player")->entries("mails").rbegin()->second;
	EXPECT_EQ(mail["mailType"].toInt(), 3);
	// The item was picked by its place in a list, so its id is read from the mail. The stock is
	// counted before the reward is taken.
	int64_t id = mail["reward"].at(1)["id"].toWhole(), before = has(ResourceTypeEnum::ITEM, id);
	tap("MailListView/btnTake");
	wait(0.5);
	EXPECT_EQ(has(ResourceTypeEnum::ITEM, id), before + 3);
}
