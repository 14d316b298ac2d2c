/*
 * Checks whether the running package is fit to go out and shows the answers as one coloured text.
 * look() gathers what can be told at once: beta flag, versions, review flag, white updates and
 * server address. autoVerify() adds the local hdpackage list and leftover test folders, shows the
 * result, and then starts compare() as a flow that fetches the host's list. Both write to the same
 * report_, so compare() slips its verdict in among the earlier lines and shows the whole text
 * again.
 */
#include "app/common/helpers/richText.h"
#include "app/constdef/svrlist.h"
#include "app/game/developer/diagnostics/TextPanel.h"
#include "app/game/developer/downloads/remoteList.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "engine/base/Format.h"
#include "engine/files/FileUtils.h"

// Is this build as it should go to players? One button looks, and tells what isn't right.
namespace game::developer {

namespace {

// look() pushes six lines, indexes 0 to 5, so index 6 is right below the server address. A line
// added to or taken from look() means changing this number too.
constexpr size_t placeOfList = 6; // of the line about the list, which comes last

// colored("sred", "x") gives "%{sred}x%{/sred}"; showLog() passes such marks through
// i18n_rich_html().
std::string colored(const char *style, const std::string &text)
{
	return std::string("%{") + style + "}" + text + "%{/" + style + "}";
}
std::string good(const std::string &text, bool isGood = true)
{
	return colored(isGood ? "sgreen" : "sred", text);
}

struct Report {
	std::vector<std::string> lines, warnings;

	// The form holds one %s, and only the value put there is coloured. A warning is kept just for
	// a bad value, so a caller that may pass isGood as false should give its text.
	void add(const char *form, const std::string &value, bool isGood = true, const char *warning = "")
	{
		lines.push_back(format(form, {good(value, isGood)}));
		if (!isGood)
			warnings.emplace_back(warning);
	}
	// With fewer lines than placeOfList the line goes to the end, since inserting past it would be
	// undefined.
	void insert(const std::string &line) { lines.insert(lines.begin() + long(std::min(placeOfList, lines.size())), line); }
	std::string text() const
	{
		std::string all;
		for (auto &line : lines)
			all += (all.empty() ? "" : "\n") + line;
		return all;
	}
};

bool hasFolder(const char *folder)
{
	return files().isDirectoryExist(files().writablePath() + folder);
}

std::string whiteUpdates()
{
	std::string lines;
	// Every hit starts with a line break, so the list begins below its label. An empty result
	// means no white update was logged, and look() counts that as good.
	for (auto &line : linesOf("updateHistory.log"))
		if (line.find("(white)") != line.npos)
			lines += "\n" + line;
	return lines;
}

std::string serverName()
{
	// The three tables are searched in this order and the first entry with both ip and port equal
	// gives the name. No match gives "".
	for (const Value &servers : {gSvrlist::getServerConfig(), gSvrlist::reserveIpConfig(), gSvrlist::pwIpConfig()})
		for (const Value &server : servers.items())
			if (server["ip"] == gSvrConfig->ip && server["port"] == gSvrConfig->port)
				return server["name"].toText();
	return "";
}

Report look()
{
	Report report;
	bool isBeta = gSDKMgr->isBeta(), isReviewing = gSvrConfig->isReviewing;
	report.add("测试包: %s", isBeta ? "是" : "否", !isBeta, "当前是测试包");
	report.add("底包版本: %s", gGameUpdate->getBaseVersion());
	std::string version = gGameUpdate->getVersion();
	report.add("当前版本: %s", version);
	// Takes what follows the last dot: "1.4.57" gives 57. Without a dot rfind() gives npos, and
	// adding 1 wraps to 0, so the whole text is read.
	int64_t last = Value(version.substr(version.rfind('.') + 1)).toWhole();
	// A last number of 1 must go with the review flag and a higher one without it. So 57 while
	// reviewing is wrong, 1 while reviewing is right, and 0 passes either way.
	bool isRight = !((last == 1 && !isReviewing) || (last > 1 && isReviewing));
	report.add("提审标志: %s", isReviewing ? "true" : "false", isRight, "提审标志[gSvrConfig.isReviewing]异常");
	std::string white = whiteUpdates();
	report.add("白名单更新包: %s", white.empty() ? "无" : white, white.empty(), "存在白名单更新包");
	std::string name = serverName();
	// Flag and server must agree: both for review or neither. An unknown server has the name ""
	// and so fits as long as the flag is off.
	bool fits = isReviewing == (name == "提审服");
	report.lines.push_back(format("服务器地址: %s, %s, %s",
								  {good(name, fits), good(gSvrConfig->ip, fits), good(std::to_string(gSvrConfig->port), fits)}));
	if (!fits)
		report.warnings.emplace_back("提审标志和服务器地址不一致");
	return report;
}

// How the host's list differs; what an update has replaced doesn't count.
std::vector<std::string> differences(const Value &local, const Value &remote)
{
	std::vector<std::string> found;
	auto add = [&](const char *form, const Value &what) { found.push_back(good(format(form, {what}), false)); };
	// When version or md5 of the whole list differs, only that is told; modules and files are
	// compared just when both agree.
	for (const char *field : {"version", "md5"})
		if (local[field] != remote[field])
			found.push_back(good(format("hdpackage %s不一致, 本地:%s 远端:%s", {field, local[field], remote[field]}), false));
	if (!found.empty())
		return found;
	Digests there(remote);
	for (const Value &module : local["modules"].items()) {
		bool isReplaced = false;
		for (const Value &file : module["files"].items()) {
			const Value &path = file["path"];
			if (there.files.has(path) && there.files[path] == file["md5"])
				continue;
			// A file that differs from the host's, or is missing there, is forgiven if the update
			// package holds one of the same path.
			isReplaced = files().isFileExist(files().writablePath() + "updatePackage/res/" + path.toText());
			if (!isReplaced)
				add(there.files.has(path) ? "文件md5不一致:%s" : "远端缺失文件:%s", path);
		}
		const Value &name = module["module"];
		if (!isReplaced && !there.modules.has(name))
			add("远端缺失module:%s", name);
		else if (!isReplaced && there.modules[name] != module["md5"])
			add("module md5不一致:%s", name);
	}
	return found;
}

class testPackageVerifyView : public testPanel {
public:
	explicit testPackageVerifyView(Node &layout) : testPanel(layout)
	{
		child<Button>("btnVerify")->setTitleText("包体一键验证");
		on("btnVerify", [this] { autoVerify(); });
		ZadaDChangeTextToHtml(label_);
		showLog("输出位置");
	}

private:
	void autoVerify()
	{
		hint_->setString("");
		// Must come first: it starts a new report with its six lines, and the list's line added
		// next then lands at placeOfList, where compare() would put it.
		report_ = look();
		ModuleList local = localModuleList();
		// An empty path means no file, content of nothing means a file that can't be read. For a
		// readable list no line is added yet; compare() inserts it later.
		if (local.path.empty())
			report_.add("高清配置校验: %s", "本地配置不存在", false, "高清资源本地配置hdpackage.json不存在");
		else if (local.content.isNothing())
			report_.add("高清配置校验: %s", "本地配置错误", false, "高清资源本地配置hdpackage.json错误");
		const std::tuple<const char *, const char *, const char *> pulled[] = {
			{"updateTest/src", "拉取测试代码: %s", "拉取了测试代码"},
			{"updateTest/res", "拉取测试资源: %s", "拉取了测试资源"},
			{"updatePerson/src", "拉取个人配置: %s", "拉取了个人配置"}};
		// Here a folder that exists is the bad case: it shows a red "是" and gives a warning.
		for (auto &[folder, line, warning] : pulled)
			report_.add(line, hasFolder(folder) ? "是" : "否", !hasFolder(folder), warning);
		// Warnings gathered so far go below this heading. compare() appends its own to lines, not
		// to warnings, and so they also end up below it.
		report_.lines.push_back(colored("sgold01", "\n===============警告================="));
		for (auto &warning : report_.warnings)
			report_.lines.push_back(good(warning, false));
		showLog(report_.text());
		c().stop("downHDPackage"); // a former look
		if (!local.content.isNothing())
			c().call("downHDPackage", flow(this, &testPackageVerifyView::compare, local.content));
	}

	// The list is taken by value because the caller's local one is gone when the flow goes on
	// after the download.
	Flow<> compare(Context &c, Value local)
	{
		std::string address = remoteListAddress(local["version"]);
		hint_->setString("开始下载:" + address);
		ModuleList remote = co_await c.call("remote", tabFetchRemoteList(local["version"]));
		if (remote.path.empty() || remote.content.isNothing()) {
			// The problem is told twice, with the address in the list's place and without it among
			// the warnings.
			std::string problem = remote.path.empty() ? "远端hdpackage下载失败" : "远端hdpackage解析失败";
			report_.insert(format("高清配置校验: %s", {good(problem + ":" + address, false)}));
			report_.lines.push_back(good(problem, false));
			showLog(report_.text());
			co_return;
		}
		hint_->setString("开始校验hdpackage");
		std::vector<std::string> found = differences(local, remote.content);
		if (found.empty()) {
			report_.insert(format("高清配置校验: %s", {good("校验通过")}));
			hint_->setString("校验完毕");
		} else {
			// The differences are joined into one entry, so a single insert keeps them together
			// and in order.
			std::string block = "高清配置校验:";
			for (auto &line : found)
				block += "\n" + line;
			report_.insert(block);
			report_.lines.push_back(good("远端hdpackage比对异常", false));
		}
		showLog(report_.text());
	}

	void showLog(const std::string &text) { showScrolled(*child<ScrollView>("caseScrollView"), *label_, i18n_rich_html(text)); }

	Report report_;
	// Set up after the base class and before the constructor's body, which already uses label_.
	Ref<Label> label_ = child<Label>("labContent"), hint_ = child<Label>("labHint");
};
const Screen<testPackageVerifyView> testPackageVerifyViewScreen{"testPackageVerifyView"};

} // namespace

} // namespace game::developer
