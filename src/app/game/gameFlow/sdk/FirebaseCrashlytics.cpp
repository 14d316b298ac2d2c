/*
 * Sends errors and the facts around them through gPexToSDK, which has to exist before anything is
 * reported. An error enters by allSet(), which drops quick repeats, turns the stack text into
 * frames, refreshes the facts and sends the error last. Facts pass through setReportKeyPair(),
 * which keeps the last value of each key and stays silent when nothing has changed. Many facts
 * come from managers that may not exist yet, and then a placeholder such as "0" or an empty text
 * is sent.
 */
#include "app/game/gameFlow/sdk/FirebaseCrashlytics.h"

#include "app/common/ConfigManager.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/viewHistory.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/SvrConfig.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/GameSDK.h"
#include "app/game/gameFlow/sdk/MethodName.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKPexToSDK.h"
#include "app/game/gameFlow/sdk/userSDKManager.h"
#include "app/game/gameFlow/update/GameUpdate.h"
#include "engine/base/Format.h"
#include "engine/base/Pattern.h"
#include "engine/draw/textureFacts.h"
#include "engine/files/Codes.h"

#include <malloc.h>

namespace game {

namespace {

constexpr int64_t quietTime = 15; // seconds in which the same error isn't told again

FirebaseCrashlytics *current = nullptr;

// Takes the matched part without its first skip and last drop characters: ":12" with skip 1 gives
// "12". No match gives an empty view, which callers test for. The match must be at least skip +
// drop long, or the length wraps around, and the view is good only as long as the text is.
std::string_view cut(std::string_view text, const std::optional<Match> &match, size_t skip = 0, size_t drop = 0)
{
	return match ? text.substr(match->begin + skip, match->end - match->begin - skip - drop) : std::string_view();
}

// Reads file and line from what precedes the function in a trace: "/ui/city.pex:40: " gives
// "city.pex" and "40". What isn't found keeps the "?" or -1 that the frame came with.
void setPlace(Value &frame, std::string_view before)
{
	if (auto line = cut(before, findPattern(before, ":%d+"), 1); !line.empty())
		frame.set("line", line);
	if (before.find("[C]") != before.npos)
		frame.set("file", "[C]");
	else if (auto file = cut(before, findPattern(before, "/%w+%.%w+"), 1); !file.empty())
		frame.set("file", file);
}

std::string textOf(const Value &value, const char *otherwise = "0")
{
	return value.isNothing() || value == "" ? otherwise : value.toText();
}

} // namespace

// Remembers the instance before it and takes its place. The destructor puts that one back, so
// instances have to end in the reverse order of their making.
FirebaseCrashlytics::FirebaseCrashlytics(std::function<double()> clock) : clock_(std::move(clock)), former_(current)
{
	current = this;
}

FirebaseCrashlytics::~FirebaseCrashlytics()
{
	if (current == this)
		current = former_;
}

FirebaseCrashlytics &FirebaseCrashlytics::getInstance()
{
	// Where reports may not be set up yet, ask isThere() first.
	if (!current)
		throw std::logic_error("there are no crash reports yet");
	return *current;
}

bool FirebaseCrashlytics::isThere()
{
	return current != nullptr;
}

// --- errors

void FirebaseCrashlytics::allSet(const std::string &errorMsg, const std::string &errorStack)
{
	// The stack is part of the digest, so the same message from two places counts as two errors.
	std::string digest = md5(errorMsg + errorStack);
	Reported &reported = reportPool[digest];
	auto now = static_cast<int64_t>(clock_());
	// Repeats that are held back change neither count nor time. An error that comes every second
	// from 100 on is told at 100 and again at 115, not 15 seconds after it has fallen silent.
	if (now < reported.time + quietTime)
		return;
	reported.count++;
	// Set before the facts are gathered, so the same error raised by one of those steps finds the
	// quiet time already running.
	reported.time = now;
	ValueList frames = formatStackInfo(errorStack);
	// The message becomes the topmost frame, above the callers.
	frames.insert(frames.begin(), Value::table({{"file", "pex"}, {"func", errorMsg}, {"funcline", 0}, {"line", 0}}));
	// The count grows with each report, so this pair always differs from the last one and goes
	// out.
	setReportKeyPair("Exception:" + digest, reported.count);
	setUserID();
	reportMemoryInfo();
	reportUIViewInfo();
	reportServerTime();
	reportGuideInfo();
	reportPexErr(Value::table({{"errHead", "[" + errorMsg + "] :errMd5 = " + digest}, {"errStack", frames}}));
}

ValueList FirebaseCrashlytics::formatStackInfo(std::string_view text)
{
	ValueList frames;
	while (!text.empty()) {
		std::string_view line = text.substr(0, text.find_first_of("\r\n"));
		// Skips the line and its end; the minimum covers a last line without one. "\r\n" leaves an
		// empty line in between, which matches nothing below and is dropped.
		text.remove_prefix(std::min(line.size() + 1, text.size()));
		Value frame = Value::table({{"file", "?"}, {"func", "?"}, {"funcline", -1}, {"line", -1}});
		if (size_t at = line.find("in function"); at != line.npos) {
			std::string_view after = line.substr(at);
			size_t open = after.find('\''), close = after.find('\'', open + 1);
			if (open != after.npos && close != after.npos)
				frame.set("func", after.substr(open + 1, close - open - 1));
			if (auto number = cut(after, findPattern(after, ":%d+"), 1); !number.empty())
				frame.set("funcline", number);
			setPlace(frame, line.substr(0, at));
		} else if (at = line.find("in main chunk"); at != line.npos) {
			frame.set("func", "main chunk");
			setPlace(frame, line.substr(0, at));
		} else if (line.find("tail call") != line.npos) {
			frame.set("func", "(tail call)");
		} else if (auto own = findPattern(line, "%(.+%+0x%x+%) %[0x%x+%]$")) { // ./kingdom(game::Flow::run()+0x12) [0x5581]
			// The example gives func "game::Flow::run()" and file "kingdom". Without a slash
			// rfind() returns npos, and adding 1 makes it 0, so the whole text before the bracket
			// is the file.
			std::string_view name = line.substr(own->begin + 1);
			frame.set("func", name.substr(0, name.rfind("+0x")));
			frame.set("file", line.substr(0, own->begin).substr(line.substr(0, own->begin).rfind('/') + 1));
		} else {
			// Headings and other lines that name no caller make no frame.
			continue;
		}
		frames.push_back(frame);
	}
	return frames;
}

void FirebaseCrashlytics::reportPexErr(const Value &reportData)
{
	gPexToSDK->Pex2SDK(MethodName_CrashFirebase_reportPexError, reportData);
}

void FirebaseCrashlytics::log(const std::string &line)
{
	gPexToSDK->Pex2SDK(MethodName_CrashFirebase_reportLog, Value::table({{"log", line}}));
}

// --- what stands beside them

void FirebaseCrashlytics::setReportKeyPair(const std::string &key, const Value &val)
{
	Value &last = _reporyKeyValueMap[key];
	if (last == val)
		return;
	last = val;
	gPexToSDK->Pex2SDK(MethodName_CrashFirebase_reportErrSupport, Value::table({{"key", key}, {"val", val}}));
}

void FirebaseCrashlytics::setUserID()
{
	// Unlike the pairs, this is sent at every call, changed or not. Before a login it reads
	// "zanvikID:0, uid:0".
	std::string account = gGameSDK ? textOf(gGameSDK->userId) : "0",
				player = gGameCtrl ? textOf(ctrl<PlayerBaseCtr>().getPlayerID()) : "0";
	gPexToSDK->Pex2SDK(MethodName_CrashFirebase_setUserID, Value::table({{"userId", "zanvikID:" + account + ", uid:" + player}}));
}

void FirebaseCrashlytics::sdkLoginSet()
{
	setUserID();
	reportUserInfo();
}

void FirebaseCrashlytics::loginDataSet()
{
	setReportKeyPair("loginData", "true");
	setUserID();
	reportBaseInfo();
	reportUserInfo();
}

void FirebaseCrashlytics::onDisconnect()
{
	// Both go back to "false", so that the "true" of the next login is a change and is sent again.
	setReportKeyPair("loginAuth", "false");
	setReportKeyPair("loginData", "false");
}

void FirebaseCrashlytics::languageSet()
{
	setReportKeyPair("language", gConfig->getLanguage());
}

void FirebaseCrashlytics::reportBaseInfo()
{
	setReportKeyPair("gameName", gSDKMgr->getGameName());
	setReportKeyPair("systemVersion(Base)", gGameUpdate ? gGameUpdate->getBaseVersion() : "");
	setReportKeyPair("systemVersion", gGameUpdate ? gGameUpdate->GAME_VERSION : "");
	setReportKeyPair("deviceModel", gGameSDK ? gGameSDK->deviceId : "sdk not init");
	setReportKeyPair("packageName", ZadaDGetPackageName());
}

void FirebaseCrashlytics::reportUserInfo()
{
	setReportKeyPair("zanvikID", gGameSDK ? textOf(gGameSDK->userId) : "0");
	setReportKeyPair("userID", gGameCtrl ? textOf(ctrl<PlayerBaseCtr>().getPlayerID()) : "0");
	setReportKeyPair("userNickName", gGameCtrl ? ctrl<PlayerBaseCtr>().getPlayerName() : "");
	// Only in this mode is gSvrConfig needed here, and it must exist then.
	if (gSDKMgr->getClientMode() == SDKMgr::clientMode::Develop)
		setReportKeyPair("serverInfo", textOf(gSvrConfig->ip, "?") + ":" + std::to_string(gSvrConfig->loginPort));
}

void FirebaseCrashlytics::reportUIViewInfo()
{
	setReportKeyPair("viewStack", ZadaDGetViewStackString());
	setReportKeyPair("uiStack", gUIMgr ? gUIMgr->getStackString() : "");
}

void FirebaseCrashlytics::reportServerTime()
{
	if (!gGameCtrl)
		return;
	int64_t time = ctrl<TimeCtrl>().getServerTime();
	setReportKeyPair("serverTime", std::to_string(time) + "(" + formatDate("%Y/%m/%d %H:%M:%S", time) + ")");
}

void FirebaseCrashlytics::reportGuideInfo()
{
	if (gGameGuide)
		setReportKeyPair("guideInfo", "nextMainGuideID:" + std::to_string(gGameGuide->getMainNextID().value_or(0)) +
										  " curPlayGuideID:" + std::to_string(gGameGuide->getPlayGuideID()));
}

void FirebaseCrashlytics::reportMemoryInfo()
{
	// These two go into the text as the SDK gives them, while the heap and texture bytes are
	// divided into megabytes first. A total of 4096 with 1024 free reads "3072.0MB/4096.0MB".
	auto total = static_cast<double>(gGameSDK ? gGameSDK->getTotalMemory() : 0),
		 free = static_cast<double>(gGameSDK ? gGameSDK->getAvailableMemory() : 0);
	constexpr double megabyte = 1024 * 1024;
	double own = static_cast<double>(mallinfo2().uordblks) / megabyte;
	double textures = static_cast<double>(engine::textureBytes()) / megabyte;
	setReportKeyPair("RAM(Memory)", format("[RAM]:%0.1fMB/%0.1fMB [AvailableRAM]:%0.1fMB [TextureRAM]:%0.1fMB [PexRAM]:%0.1fMB",
										   {total - free, total, free, textures, own}));
}

} // namespace game
