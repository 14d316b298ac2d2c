/*
 * Builds a group of test buttons that switch on-demand downloading, wipe what was fetched and
 * report what was used. The switches keep their state in local settings, and some act on
 * gGameHDRes as well, which may be null and is therefore tested before use. The list at the end
 * ties captions to handlers: opens supplies inverted switches, does wraps plain functions, and
 * opensBox leads to the other test screens.
 */
#include "app/common/ui/msgTip.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/textureFacts.h"
#include "engine/files/FileUtils.h"
#include "engine/files/localSettingRead.h"

// Switches for what comes on demand: whether it comes at all, from where, and how fast.
namespace game::developer {

namespace {

constexpr const char *localTest = "gamehdres_local_test-bool", *noBattle = "gamehdres_preparebattleres_close-bool",
					 *noAuto = "gamehdres_autodownload_close-bool", *reuse = "Game:hdres_reusecurl-integer";

// The folder is relative to the writable path. Cached file entries are purged last, once the
// folder is gone, so that lookups don't go on pointing into it.
void clear(const std::string &folder)
{
	log("清除指定目录:" + files().writablePath() + folder);
	files().removeFolder(files().writablePath() + folder);
	files().purgeCachedEntries();
}

std::string reuseText()
{
	if (!gGameHDRes)
		return "";
	// Without a setting of 1 or 2 the text shows what gGameHDRes itself uses, marked as not set.
	switch (localSettings().getItem(reuse).toInt()) {
	case 0: return gGameHDRes->isReuseCurl ? "未设置(复用)" : "未设置(不复用)";
	case 1: return "复用端口";
	case 2: return "不复用端口";
	default: return "";
	}
}

void stepReuse(Button &button)
{
	// Goes round 0, 1, 2 and back to 0: (2 + 1) % 3 is 0. A value outside that range is left as it
	// stands.
	if (int now = localSettings().getItem(reuse).toInt(); now >= 0 && now <= 2)
		localSettings().setItem(reuse, (now + 1) % 3);
	button.setTitleText("端口?" + reuseText());
	ZadaDShowMsgTip("请重启客户端");
}

// The settings say that something is closed; the buttons say how it is.
Switch opens(const char *key, std::function<void(bool isOn)> then = {})
{
	// Both lambdas hold their own copy of closed, as they outlive this call. Switching on stores
	// false under the key, switching off stores true.
	Switch closed = ofSetting(key);
	return {[closed] { return !closed.get(); },
			[closed, then](bool isOn) {
				closed.set(!isOn);
				// The setting is stored even without gGameHDRes; then is skipped in that case, so
				// switchAuto can use the pointer without a test of its own.
				if (then && gGameHDRes)
					then(isOn);
			}};
}

void switchAuto(bool isOn)
{
	log(isOn ? "------------------恢复自动下载" : "------------------暂停自动下载");
	if (isOn)
		gGameHDRes->resumeAutoDown();
	else
		gGameHDRes->pauseAutoDown();
}

void switchLocalTest()
{
	// The new state is the reverse of localTest alone. The other two keys are set to the same
	// value, whatever they held before.
	bool isOn = !localSettings().getItem(localTest).toBool();
	for (const char *key : {localTest, noBattle, noAuto})
		localSettings().setItem(key, isOn);
	if (!isOn)
		clear("hdPackage");
	ZadaDShowMsgTip(isOn ? "开启测试" : "关闭测试");
}

Press takesLonger(double seconds)
{
	return does([seconds] {
		if (!gGameHDRes)
			return;
		// A reference, so the addition below changes the field of gGameHDRes itself.
		double &time = gGameHDRes->GAME_HD_RES_TEST_TIME;
		// Steps down stop at 0.5: with -0.5, a time of 1.0 becomes 0.5, and the next press leaves
		// it there but still shows the tip.
		if (seconds > 0 || time > 0.5)
			time += seconds;
		ZadaDShowMsgTip(format("当前下载速度：%s", {time}));
	});
}

// What has been used of all that comes on demand, and each video, a line each, beside the game.
void exportUsed()
{
	std::string lines = format("textures: %d MB\n", {textureBytes() / 1024 / 1024});
	// Without gGameHDRes the list is empty, and the textures and videos are still written.
	for (HDModule *module : gGameHDRes ? gGameHDRes->getDownJobAllModuleList() : HDModules())
		if (module->resReqTime > 0)
			lines += module->module + "\n";
	for (const std::string &name : videoMgr->getUsedNames())
		lines += videoPath(name) + "\n";
	files().write(files().writablePath() + "usedRes.txt", lines);
	log("used resources: " + files().writablePath() + "usedRes.txt");
}

const CheatGroup downloads{CheatGroup::testers, 6, "高清资源", [] {
							   CheatButton whole =
								   stateButton("高清资源下载", opens("gamehdres_download_close-bool"), "开启", "关闭");
							   // The old handler is copied into press before handle is replaced;
							   // calling whole.handle from inside would call this lambda again.
							   whole.handle = [press = whole.handle](Button &button) {
								   press(button);
								   // Read after press, so that the tip tells the new state.
								   bool isOff = localSettings().getItem("gamehdres_download_close-bool").toBool();
								   ZadaDShowMsgTip(isOff ? "关闭高清资源下载，请重启游戏" : "开启高清资源下载，请重启游戏");
							   };
							   return std::vector<CheatButton>{{"高清资源下载进度", opensBox("testHDResDownloadListView")},
															   {"清除下载资源", does([] {
																	clear("hdPackage");
																	ZadaDShowMsgTip("清除完成");
																})},
															   whole,
															   stateButton("自动下载", opens(noAuto, switchAuto), "开启", "关闭"),
															   {"模块下载", opensBox("testHDView")},
															   stateButton("战斗预下载", opens(noBattle), "开启", "关闭"),
															   {"端口?" + reuseText(), stepReuse},
															   {"导出所有使用资源", does(exportUsed)},
															   {"本地测试", does(switchLocalTest)},
															   {"加快下载速度（模拟）", takesLonger(0.5)},
															   {"降低下载速度(模拟）", takesLonger(-0.5)}};
						   }};

} // namespace

} // namespace game::developer
