/*
 * Offers a grid of buttons that tell what updates, downloads and the login have left behind, or
 * that clear it away. Free functions build a text, and updateDesc() puts it into one label in
 * place of the former one. clear() removes folders and then shows what remains. Checking the list
 * against the host takes time, so it runs as a named flow on gUIContext that reports through a
 * callback, can't be started twice and is stopped when the screen goes.
 */
#include "app/common/ui/msgTip.h"
#include "app/common/util/files.h"
#include "app/constdef/LoginDef.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/developer/diagnostics/TextPanel.h"
#include "app/game/developer/downloads/remoteList.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/ChildCtrl.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/update/GameHDRes.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "app/game/gameFlow/update/versions.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/files/PropertyList.h"
#include "engine/files/localSettingRead.h"
#include "engine/window/Window.h"

// What updates and downloads have left on this device, whether it is right, and how it is cleared away.
namespace game::developer {

namespace {

// The one name under which the check is started, asked for and stopped.
constexpr const char *verifying = "cheatVerifierHDPackage";

// Turns the stored number of the last logout into words; a new reason needs a row here to be
// named.
constexpr auto reasons = lookup<int, const char *>({{LoginDef::LogoutReason::Cheat, "作弊界面"},
													{LoginDef::LogoutReason::HasUpdate, "有更新包"},
													{LoginDef::LogoutReason::InputTimeOut, "长时间无输入"},
													{LoginDef::LogoutReason::DisconnectTimeOut, "断线超时"},
													{LoginDef::LogoutReason::BackgroundTimeOut, "退出到后台超时"},
													{LoginDef::LogoutReason::SDKLoginFail, "SDK登陆失败"},
													{LoginDef::LogoutReason::SDKReload, "SDKReload(一般是切换账号)"},
													{LoginDef::LogoutReason::SDKReloadUpdatePwd, "SDK更新密码"},
													{LoginDef::LogoutReason::SwitchServer, "切换服务器"},
													{LoginDef::LogoutReason::TinyGemMatch, "小游戏作弊"},
													{LoginDef::LogoutReason::IMGUIPanel, "IMGUI面板测试"}});

// One star for each byte, so "abc" becomes "***": the length can be seen, the content can't.
std::string masked(const std::string &secret)
{
	return std::string(secret.size(), '*');
}

// Nothing is put between the two, so this counts on writablePath() ending with a separator.
std::string own(const std::string &name)
{
	return files().writablePath() + name;
}

// --- what each button tells

std::string state()
{
	// Names only folders that exist. Shown at the start and again after each clearing, where it
	// tells whether the folders have really gone.
	std::string text = "当前存在的本地目录:\n";
	for (const char *folder : {"updatePerson", "updatePackage", "updateTest", "hdPackage"})
		if (files().isDirectoryExist(own(folder)))
			text += own(folder) + "\n";
	// Without an SDK object the three lines about device and user are left out.
	if (gGameSDK)
		text += "当前设备id: " + gGameSDK->deviceId + "\n当前设备authId: " + masked(gGameSDK->authId.toText()) +
				"\n当前设备userId: " + gGameSDK->userId.toText() + "\n";
	return text;
}

std::string plistConfig()
{
	std::string path = files().fullPath("data/plist_config.json");
	log("当前导出plist_config.conf:" + path);
	return path;
}

std::string image()
{
	std::string file = "SinglePicture/client_logo.png";
	log("####原生图片地址:" + files().fullPath(file));
	return "原生图片地址:" + files().fullPath(file) + "\n" + (files().isFileExist(file) ? "存在图片" : "");
}

// Tells a missing file from one that is there but yields no version.
std::string versionAt(const std::string &file)
{
	if (!files().isFileExist(file))
		return "跨版本文件不存在";
	return versions::read(file).value_or("跨版本文件读取失败");
}

std::string tableVersion() // an update brings tables of its own
{
	auto updated = versions::read(own("updatePackage/version.manifest"));
	// Without a readable version in the update's manifest the installed one counts.
	return updated ? *updated : versions::installed();
}

std::string versionInfo()
{
	// Three manifests are set side by side, each with its path and version: the installed one, the
	// one in the update's tempVersion folder and the update's own.
	std::string installed = versions::installedFile(), crossed = own("updatePackage/res/tempVersion/version.manifest"),
				current = own("updatePackage/version.manifest");
	return "版本信息:\n原始版本文件: " + files().fullPath(installed) + "\n原始版本: " + gGameUpdate->getBaseVersion() +
		   "\n原始版本2: " + versionAt(installed) + "\n跨版本文件:" + crossed + "\n跨版本文件版本:" + versionAt(crossed) +
		   "\n当前版本:" + current + "\n当前版本:" + versionAt(current) + "\n";
}

std::string loginInfo()
{
	Value info = gGameFlowContext && gGameFlowContext->gameLogin ? gGameFlowContext->gameLogin->getLoginInfo() : Value();
	// With no login object or an empty login table, the configured address is told instead.
	if (info.size() == 0)
		return "ip: " + gSvrConfig->ip + "\nport: " + std::to_string(gSvrConfig->port) + "\n";
	std::string text;
	for (const Value::Entry &field : info.entries()) {
		std::string name = field.key.toText();
		if (!field.value.isTable()) {
			text += name + ": " + (name == "sdkToken" ? masked(field.value.toText()) : field.value.toText()) + "\n";
			continue;
		}
		// One level of nesting is opened: a field a that holds b = 1 gives "a: [table]" and "a.b:
		// 1". A table within that one shows just as [table].
		text += name + ": [table]\n";
		for (const Value::Entry &inner : field.value.entries())
			text += name + "." + inner.key.toText() + ": " + (inner.value.isTable() ? "[table]" : inner.value.toText()) + "\n";
	}
	return text;
}

// What the server has told of how lively the player's children are, oldest first.
std::string vitalityLog()
{
	std::string text;
	// The button asks hasCtrl() before it calls this. Entries are joined with nothing between
	// them, so line breaks have to be in the entries themselves.
	for (auto &entry : ctrl<ChildCtrl>().vitality_debug_log)
		text += entry;
	return text;
}

// The index of pictures against the sheets that it names.
std::string checkPlistConfig()
{
	// Checks both ways: first each frame of the index against the sheet, for presence and size,
	// then each frame of the sheet against the index. A missing sheet is noted and the next one
	// follows, while a missing or broken index ends the check.
	std::string file = "data/plist_config.json", text = "plist校验:\n文件路径: " + files().fullPath(file) + "\n\n";
	if (!files().isFileExist(file))
		return text + "plist_config.json 文件不存在\n\n";
	auto index = Json::decode(files().read(file));
	if (!index)
		return text + "plist_config.json json格式错误\n\n";
	for (const Value::Entry &entry : index.value.entries()) {
		const Value &sheet = entry.value;
		if (!sheet["isPlist"].toBool())
			continue;
		std::string path = sheet["path"].toText();
		if (!files().isFileExist(path)) {
			text += "plist_file 文件不存在\n\n";
			continue;
		}
		Value frames = readPropertyList(files().read(path)).value["frames"].clone(), listed = Value::table();
		for (const Value &frame : sheet["frames"].items()) {
			// The size is compared as text: 30 by 40 becomes "{30,40}", and a sourceSize written
			// with a space would count as different.
			std::string name = frame["name"].toText(), size = format("{%d,%d}", {frame["width"], frame["height"]});
			// Noted even if the sheet lacks the frame; the second loop only asks which names the
			// index gave.
			listed.set(name, true);
			if (!frames.has(name))
				text += "【" + path + "】:\n plist 文件 " + name + "不存在\n\n";
			else if (frames[name]["sourceSize"] != size) {
				log(size);
				text += "【" + path + "】:\n 中" + name + "尺寸不对\n\n";
			}
		}
		// What is left over: frames the sheet holds but the index never named.
		for (const Value::Entry &frame : frames.entries())
			if (!listed.has(frame.key))
				text += "【" + path + "】: \n plist_json配置中【" + frame.key.toText() + "】不存在\n\n";
	}
	return text + "plist文件校验结束\n";
}

// The local list of finer art against the host's. Tells more as it learns more.
Flow<> verifyList(Context &c, std::function<void(const std::string &)> show)
{
	// Lives in the flow's own frame, so the text gathered before the download is still there after
	// it. Each show() passes the whole text again, not just the new lines.
	std::string text;
	auto add = [&](const std::string &line) { text += line + "\n"; };
	ModuleList local = localModuleList();
	add("本地配置路径:" + local.path);
	if (local.path.empty() || local.content.isNothing()) {
		add(local.path.empty() ? "本地配置不存在" : "本地配置错误");
		show(text);
		co_return;
	}
	add("本地版本: " + local.content["version"].toText());
	add("本地md5: " + local.content["md5"].toText());
	add("远程配置地址: " + remoteListAddress(local.content["version"]));
	// Only announces it; the removal happens in the fetch that is called below.
	if (files().isFileExist(remoteListFile()))
		add("删除旧文件" + remoteListFile());
	// Shown before the wait, so the address can be read while the download runs.
	show(text);
	ModuleList remote = co_await c.call("remote", tabFetchRemoteList(local.content["version"]));
	if (remote.path.empty()) {
		add("远程配置下载失败");
		show(text);
		co_return;
	}
	add("远程hdpackage下载完毕");
	if (remote.content.isNothing()) {
		add("远程hdpackage json decode 失败");
		// Adds the raw text that couldn't be decoded, to let the reader see what came in its
		// place.
		add(files().read(remote.path));
		show(text);
		co_return;
	}
	add("远端版本: " + remote.content["version"].toText());
	add("远端md5: " + remote.content["md5"].toText());
	// Doesn't end the check: the modules and files below then show where the lists part.
	if (local.content["md5"] != remote.content["md5"])
		add("与远端配置的md5不匹配");
	// Only what the local list names is looked up, so an entry that is found on the host alone
	// isn't told.
	Digests there(remote.content);
	for (const Value &module : local.content["modules"].items()) {
		if (there.modules[module["module"]] != module["md5"])
			add("模块md5不一致: " + module["module"].toText());
		for (const Value &file : module["files"].items())
			if (there.files[file["path"]] != file["md5"])
				add("文件md5不一致: " + file["path"].toText());
	}
	show(text);
}

struct Entry {
	std::string btnName;
	std::function<void()> handle;
};

class Cell : public View {
public:
	using Record = Entry;
	using View::View;
	void init(const Entry &entry, int)
	{
		// Holds only while the template handed to cellsOf() is a Button; the cast itself doesn't
		// check.
		auto &button = static_cast<Button &>(node);
		button.setTitleText(entry.btnName);
		// Lets a drag that begins on a button still reach the list behind it, which couldn't be
		// scrolled otherwise.
		button.setSwallowTouches(false);
		button.setClickCallback(entry.handle);
	}
};

class testUpdateAndRes : public testPanel {
public:
	explicit testUpdateAndRes(Node &layout) : testPanel(layout)
	{
		// Keeps the function and not its text, so each click gathers the facts anew. clears below
		// likewise keeps its own copy of the folder names.
		auto tells = [this](std::string (*text)()) { return [this, text] { updateDesc(text()); }; };
		auto clears = [this](std::vector<std::string> folders) { return [this, folders] { clear(folders); }; };
		std::vector<Entry> tableBtn{
			{"清除个人配置", clears({"updatePerson"})},
			{"清除更新包", clears({"updatePackage"})},
			{"清除测试目录", clears({"updateTest"})},
			{"清除全部",
			 [this] {
				 // Besides the three folders this switches a stored setting off. hdPackage isn't
				 // among them, so finer art that was downloaded stays.
				 clear({"updatePerson", "updatePackage", "updateTest"});
				 localSettings().setItem("Cheat_BanUpdateByTest-bool", false);
			 }},
			{"当前使用的plist文件", [this] { updateDesc("当前使用的plist_config.conf:" + plistConfig()); }},
			{"本次存在的更新配置目录", tells(state)},
			{"获取测试图片", tells(image)},
			{"合并错误", [this] { showErrors(); }},
			{"最近更新包", [this] { showLines("updateHistory.log", "\n\n"); }},
			{"高清包配置校验", [this] { verify(); }},
			{"高清下载相关日志",
			 [this] {
				 std::string text = "资源下载日志:\n";
				 for (auto &line : gGameHDRes->getRecordLog())
					 text += line + "\n";
				 updateDesc(text);
			 }},
			{"配置表版本号", [this] { updateDesc("当前客户端配置提交版本(excel目录): " + tableVersion()); }},
			{"版本信息", tells(versionInfo)},
			{"最近返回登陆页原因",
			 [this] {
				 std::string reason = reasons[localSettings().getItem("latest_logout_reason-integer").toInt()];
				 updateDesc("最近一次登出原因: " + (reason.empty() ? "为定义" : reason));
			 }},
			{"plist_config校验", tells(checkPlistConfig)},
			{"复制deviceid",
			 [] {
				 engine::copyToClipboard(gGameSDK ? gGameSDK->deviceId : "");
				 ZadaDShowMsgTip("复制成功");
			 }},
			{"登录信息ip端口", tells(loginInfo)},
			{"子嗣精力日志", [this] {
				 // Without the controller the label keeps what it showed.
				 if (hasCtrl<ChildCtrl>())
					 updateDesc(vitalityLog());
			 }}};
		child<ScrollView>("scrollView")
			->as<commonAutoScrollList>()
			->updateScrollView(cellsOf<Cell>(child("btn"), tableBtn), {.columns = 3, .cellSize = Size{194, 70}});
		updateDesc(state());
	}

private:
	void clear(const std::vector<std::string> &folders)
	{
		for (auto &folder : folders) {
			log("清除指定目录:" + own(folder));
			rmdir(own(folder));
		}
		// Has to follow the removal, since cached lookups could still lead to files that have just
		// been deleted.
		files().purgeCachedEntries();
		updateDesc(state());
	}
	void showErrors()
	{
		constexpr const char *file = "dspatchErrorRecord.log";
		// The lines go to the log as well as to the screen.
		for (auto &line : linesOf(file))
			log(line);
		showLines(file, "\n");
	}
	void showLines(const std::string &file, const char *end)
	{
		// A missing file leaves the former text in place.
		if (!files().isFileExist(own(file)))
			return;
		std::string text;
		for (auto &line : linesOf(file))
			text += line + end;
		updateDesc(text);
	}
	void verify()
	{
		// A second click during a check does nothing, so two runs can't write to the same remote
		// file at once.
		if (gUIContext->hasSub(verifying))
			return;
		// The flow hangs on gUIContext and not on this screen, so the callback carries a life
		// token and asks it before it touches this.
		auto show = [this, life = node.life()](const std::string &text) {
			if (!life.expired())
				updateDesc(text);
		};
		gUIContext->call(verifying, flow([show](Context &c) { return verifyList(c, show); }));
	}
	void updateDesc(const std::string &text) { showScrolled(*child<ScrollView>("scrollView2"), *child<Label>("labInfo"), text); }
	void onDestroy(bool cleanup, bool byExit) override
	{
		// Ends a check still under way before the base class takes the screen down.
		gUIContext->stop(verifying);
		testPanel::onDestroy(cleanup, byExit);
	}
};
const Screen<testUpdateAndRes> testUpdateAndResScreen{"testUpdateAndRes"};

} // namespace

} // namespace game::developer
