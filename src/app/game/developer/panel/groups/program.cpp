#include "app/common/ConfigManager.h"
#include "app/common/helpers/settings.h"
#include "app/common/ui/msgTip.h"
#include "app/game/developer/panel/ConsoleFile.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/developer/panel/frameWindow.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/gameFlow.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "app/game/gameFlow/update/GameFileMgr.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Overdraw.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/textureFacts.h"
#include "engine/files/FileUtils.h"
#include "engine/node/Director.h"

#include <malloc.h>

#include <chrono>
#include <list>
#include <numeric>

// What programmers look at in the running game: memory, logs, trees.
namespace game::developer {

namespace {

// --- memory

double heapMegabytes()
{
	return double(mallinfo2().uordblks) / 1024 / 1024;
}

// Battles run in the same memory, on their own thread at most, so their share is part of the first number.
void showMemory()
{
	double textures = double(textureBytes()) / 1024 / 1024;
	ZadaDShowMsgTip(
		format("MEMORY USED: %0.1f M\nPROGRAM: %d M\ntexMem = %.01f M", {heapMegabytes(), gResMgr->showMemoryUsage(), textures}));
}

void freeMemory()
{
	gResMgr->call("cheat-freeRes", gResMgr->tabFreeRes());
	gResMgr->showMemoryUsage();
}

// As if the system had said that memory runs short.
void onMemoryWarning()
{
	gUIMgr->checkAndCleanNodeFromCacheNode(true);
	gResMgr->call("memoryWarning", gResMgr->tabFreeRes());
}

// What the client keeps so that it needn't be made again.
void tellCaches()
{
	log(format("pictures: %d pages", {director().pictures().atlas().pageCount()}));
	gUIMgr->printState();
}

// --- a cache that forgets what was asked for longest ago

struct RecentCache {
	size_t capacity;
	std::function<void(const std::string &key)> removed;    // not for what is only given a new value
	std::list<std::pair<std::string, double>> entries = {}; // the latest first

	void set(const std::string &key, double value)
	{
		std::erase_if(entries, [&](auto &entry) { return entry.first == key; });
		entries.emplace_front(key, value);
		if (entries.size() > capacity)
			remove(entries.back().first);
	}
	void remove(std::string key)
	{
		std::erase_if(entries, [&](auto &entry) { return entry.first == key; });
		removed(key);
	}
};

void tryRecentCache()
{
	log("测试  lru begin -------------");
	RecentCache cache{5,
					  [](const std::string &key) { log("cheatOrderView:btnTestLRU  delKey = " + key + ", 被删除了--------"); }};
	auto tell = [&](const std::string &before, const auto &entry) {
		log(before + "lruTest key = " + entry.first + ", value = " + Value(entry.second).toText());
	};
	for (const char *key : {"a", "b", "c", "d", "e", "f", "g", "d"})
		cache.set(key, double(g_gameFlow->now()));
	log("--------------------------");
	for (auto &entry : cache.entries)
		tell("", entry);
	while (!cache.entries.empty()) {
		tell("主动删除 : ", cache.entries.front());
		cache.remove(cache.entries.front().first);
	}
	log("删除后-------");
	for (auto &entry : cache.entries)
		tell("", entry);
}

// --- files and texts

// Twenty files, written one after another beside the game.
void writeFiles()
{
	for (int i = 1; i <= 20; i++) {
		std::string path = files().writablePath() + "output/testAync" + std::to_string(i) + ".txt", greeting;
		for (int j = 0; j < 5; j++)
			greeting += "Hello, World!";
		gUIContext->call("t1_asyncWrite" + std::to_string(i),
						 flow([path, text = greeting + std::to_string(i)](Context &c) -> Flow<> {
							 log("fileWritePath = " + path);
							 GameFileMgr::File file{path, text};
							 bool isWritten = co_await c.call("write", gGameFileMgr->tabWriteFileAsync(file));
							 if (isWritten)
								 log("----异步写入成功");
						 }));
	}
}

// How a typewriter would show a text with styles, word by word: each frame keeps all tags, so that the styles stay balanced. The
// longest comes first, and at last the empty text.
std::vector<std::string> wordFrames(const std::string &text)
{
	std::vector<std::string> parts; // words, single blanks, and tags such as "%{sred}"
	bool isWordOpen = false;
	for (size_t at = 0; at < text.size();) {
		size_t end = text.compare(at, 2, "%{") == 0 ? text.find('}', at) : text.npos;
		bool isTag = end != text.npos;
		if (isTag || text[at] == ' ') {
			parts.push_back(text.substr(at, isTag ? end + 1 - at : 1));
			isWordOpen = false;
			at += parts.back().size();
		} else {
			if (!std::exchange(isWordOpen, true))
				parts.emplace_back();
			parts.back() += text[at++];
		}
	}
	for (const std::string &part : parts)
		log("retTbTxtArray-------- " + part);
	std::vector<std::string> frames;
	for (size_t i = parts.size(); i-- > 0;)
		if (!parts[i].starts_with("%{")) {
			frames.push_back(std::accumulate(parts.begin(), parts.end(), std::string()));
			parts[i].clear();
		}
	frames.emplace_back();
	return frames;
}

void typeRichText()
{
	auto begun = std::chrono::steady_clock::now();
	auto frames = wordFrames("我是%{sgold03}异名%{/sgold03} 这是....%%%%%..%%%{sgold03}富文本打字机%{/sgold03}效果color");
	std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - begun;
	log(format("时间：%.4f ms", {passed.count()}));
	for (const std::string &frame : frames)
		log("resultArray " + frame);
}

const CheatGroup information{CheatGroup::programmers, 20, "程序信息", [] {
								 return std::vector<CheatButton>{
									 {"显示帧率", does(switchFrameWindow)},
									 stateButton("显示过度绘制",
												 {[] { return showsOverdraw(); }, [](bool isOn) { showsOverdraw() = isOn; }},
												 "开启", "关闭"),
									 {"开启Pex文件日志", does([] { consoleFile::open(); })},
									 {"开启Pex文件日志\n(并清除旧的）", does([] { consoleFile::open(true); })},
									 {"开启Pex日志输出", does([] { consoleFile::show(true); })},
									 {"关闭Pex日志输出", does([] { consoleFile::show(false); })},
									 {"显示LRU信息", does(tellCaches)},
									 {"显示LRU mgr信息", does(tellCaches)},
									 {"测试LRU ", does(tryRecentCache)},
									 {"打印当前内存占用", does(showMemory)},
									 {"释放内存", does(freeMemory)},
									 {"内存警告测试", does(onMemoryWarning)},
									 {"tab节点树", opensTip("testTabMachineTreeGraph")},
									 {"场景节点树", opensTip("testSceneTreeGraph")},
									 {"作弊界面开关", does([] { ZadaDConfigSet("System:CheatViewFlag-bool", true); })},
									 stateButton("报错Alert", ofSetting("Game:ReleaseAlertWindow-bool"), "开启", "关闭"),
									 {"OverdrawOptimize 关闭", does([] {})}, // this engine offers neither
									 {"OverdrawSort 关闭", does([] {})},
									 {"数据打印", opensTip("testDataLog")},
									 {"异步写入", does(writeFiles)},
									 {"富文本打字", does(typeRichText)}};
							 }};

} // namespace

} // namespace game::developer
