#include "app/game/developer/panel/battleLogTools.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>

namespace game::developer::battleLogs {

namespace {

constexpr const char *folder = "logs/";

void deleteOldest(const std::vector<Entry> &logs)
{
	constexpr size_t enough = 7;
	if (logs.size() < enough)
		return;
	std::string path = files().writablePath() + folder + logs.front().file;
	if (auto done = files().remove(path))
		log("删除:" + path);
	else
		log(path + ": " + done.error);
}

void printNewest(const std::vector<Entry> &logs)
{
	if (!logs.empty())
		log(logs.back().file + "\n" + files().read(folder + logs.back().file));
}

} // namespace

Found find()
{
	Found found;
	for (auto &entry : files().list(folder)) {
		std::string lower = entry.name;
		std::transform(lower.begin(), lower.end(), lower.begin(), [](unsigned char c) { return char(std::tolower(c)); });
		if (entry.isFolder || lower.find(".log") == lower.npos)
			continue;
		std::string name = entry.name.substr(0, entry.name.size() - 4);
		size_t line = name.find('_');
		std::string kind = name.substr(0, line),
					second = line == name.npos ? "" : name.substr(line + 1, name.find('_', line + 1) - line - 1);
		int64_t time = 0;
		if (auto read = std::from_chars(second.data(), second.data() + second.size(), time);
			read.ptr != second.data() + second.size())
			time = 0;
		if (kind == "BattlePlayerActionLog")
			found.actions.push_back({entry.name, time});
		else if (kind == "BattleOpLog")
			found.operations.push_back({entry.name, time});
	}
	for (auto *logs : {&found.actions, &found.operations})
		std::stable_sort(logs->begin(), logs->end(), [](auto &a, auto &b) { return a.time < b.time; });
	return found;
}

void clean()
{
	Found all = find();
	deleteOldest(all.actions);
	deleteOldest(all.operations);
}

void print()
{
	Found all = find();
	printNewest(all.operations);
	log("-----------------战斗所有日志");
	printNewest(all.actions);
}

void copyOut()
{
	const char *outside = std::getenv("EXTERNAL_STORAGE"); // where phones have one
	std::string from = files().writablePath() + folder, to = outside ? std::string(outside) + "/logs/" : "";
	if (!outside) {
		log("平台不支持------");
		return;
	}
	for (auto &entry : files().list(folder))
		if (auto done = files().copy(from + entry.name, to + entry.name); !done) {
			log("拷贝失败:\t" + from + entry.name + "\t" + done.error);
			return;
		}
	log("拷贝成功:\t" + from + "\t----->\t" + to);
}

} // namespace game::developer::battleLogs
