#include "engine/files/InstalledUpdate.h"

#include "engine/base/Log.h"
#include "engine/files/Codes.h"
#include "engine/files/Json.h"
#include "engine/files/Table.h"
#include "engine/files/localSettingRead.h"

#include <algorithm>
#include <filesystem>
#include <set>
#include <stdexcept>

namespace engine {

namespace fs = std::filesystem;

namespace {

constexpr const char *listFile = "/files.json", *trialFile = "/trial", *formerFolder = "_former";
constexpr std::string_view entering = "entering\n", inVain = "in vain\n"; // lines of the trial's file
constexpr const char *refusedKey = "InstalledUpdate:Refused-table", *untoldKey = "InstalledUpdate:Untold-bool";
constexpr const char *anotherTry = "another try "; // before packages that are refused when they fail once more
constexpr size_t mostRefused = 20;
constexpr int64_t mostInVain = 3; // starts

Value digestsOf(const std::string &folder)
{
	Value digests = Value::table();
	for (auto &entry : files().listAll(folder))
		if (!entry.isFolder)
			digests.set(entry.name, md5(files().read(folder + "/" + entry.name)));
	return digests;
}

// What a desktop puts into folders by itself: ".DS_Store", ".directory", "Thumbs.db".
bool isDesktops(std::string_view name)
{
	return name.starts_with('.') || name.find("/.") != name.npos || name.ends_with("Thumbs.db") || name.ends_with("desktop.ini");
}

std::string difference(const Value &listed, const Value &found)
{
	for (auto [name, digest] : listed.entries())
		if (!(found[name] == digest) && !isDesktops(name.text()))
			return name.toText() + " isn't what has been unpacked";
	for (auto [name, digest] : found.entries())
		if (!listed.has(name) && !isDesktops(name.text()))
			return name.toText() + " hasn't been unpacked";
	return {};
}

// The table that a file belongs to, alone or with the others of its folder: "tables/client/avatar/heroes.json" and
// "tables/client/avatar.json" to "tables/client/avatar". Empty: it is none.
std::string tableOf(const std::string &file)
{
	for (std::string_view folder : {"tables/client/", "tables/server/", "tables/custom/", "texts/"})
		if (file.starts_with(folder))
			return file.substr(0, std::min(file.find('/', folder.size()), file.rfind('.')));
	return file.starts_with("server/start/") ? "server/start" : "";
}

// What nobody could read; pictures, sounds and the like have something that stands in for them. What an older client has unpacked
// may have layouts whose last line has no end: it has been played with.
std::string unreadable(const std::string &folder, bool isNew)
{
	std::set<std::string> tables;
	for (auto &[name, isFolder] : files().listAll(folder)) {
		bool isJson = name.ends_with(".json"), isLayout = name.ends_with(".layout") || name.ends_with(".layouts") ||
														  name.ends_with(".style") || name.ends_with(".sproto");
		if (!isJson && !isLayout)
			continue;
		if (isFolder)
			return name + ": is a folder";
		std::string text = files().read(folder + "/" + name);
		if (isLayout && ((isNew && !text.ends_with('\n')) || text.find('\0') != text.npos))
			return name + ": is cut off, its last line has no end";
		if (auto read = isJson ? Json::decode(text) : Json::Decoded(); !read)
			return name + ": " + read.error;
		if (std::string table = isJson ? tableOf(name) : ""; !table.empty())
			tables.insert(table);
	}
	try {
		for (const std::string &table : tables)
			readTable(table); // together with the files that came with the game
	} catch (const std::exception &problem) {
		return problem.what();
	}
	return {};
}

} // namespace

bool InstalledUpdate::isThere() const
{
	std::error_code ignored;
	return fs::exists(folder_ + "/res", ignored) || fs::is_regular_file(folder_, ignored);
}

bool InstalledUpdate::isOnTrial() const
{
	return files().isFileExist(folder_ + trialFile) || (isThere() && !files().isFileExist(folder_ + listFile));
}

std::string InstalledUpdate::name() const
{
	return isThere() ? "update " + package() : "";
}

std::string InstalledUpdate::package() const
{
	return Json::decode(files().read(folder_ + listFile)).value["package"].toText();
}

InstalledUpdate::Fault InstalledUpdate::test() const
{
	if (!isThere())
		return {};
	std::string resources = folder_ + "/res";
	if (!files().isDirectoryExist(resources))
		return {resources + " is no folder", true};
	bool isListed = files().isFileExist(folder_ + listFile); // else it was unpacked by an older client
	if (isListed) {
		auto list = Json::decode(files().read(folder_ + listFile));
		if (!list)
			return {folder_ + listFile + ": " + list.error, true};
		if (std::string other = difference(list.value["files"], digestsOf(resources)); !other.empty())
			return {other, true};
		if (!isOnTrial())
			return {};
	}
	if (count(entering) > 1) // once it may have been the power
		return {"the game has died twice on the way into the city"};
	if (count(inVain) >= mostInVain) // his server may have been away for days: the package gets another try
		return {"nobody has got into the city with it", !isRefused(anotherTry + package())};
	return {unreadable(resources, isListed)};
}

bool InstalledUpdate::drop(const Fault &fault)
{
	reportTrouble("the update isn't used: " + fault.what);
	if (std::string failed = package(); !failed.empty() && !fault.mayBeGood)
		refuse(failed);
	else if (count(inVain) >= mostInVain)
		refuse(anotherTry + failed);
	setUntold(true);
	std::error_code problem;
	const std::string gone = folder_ + "_new"; // whoever unpacks next removes it, if the program dies here
	fs::remove_all(gone, problem);
	fs::rename(folder_, gone, problem); // half of an update must never be taken for a whole one
	if (!problem && fs::exists(folder_ + formerFolder, problem))
		fs::rename(folder_ + formerFolder, folder_, problem);
	std::error_code ignored;
	fs::remove_all(gone, ignored);
	files().purgeCachedEntries();
	if (problem)
		reportTrouble(folder_ + ": " + problem.message());
	return !problem;
}

void InstalledUpdate::setEntering(bool isEntering)
{
	std::string lines = files().read(folder_ + trialFile);
	if (isEntering)
		lines += entering;
	else
		for (size_t at; (at = lines.find(entering)) != lines.npos;)
			lines.erase(at, entering.size());
	files().write(folder_ + trialFile, lines);
}

void InstalledUpdate::noteInVain()
{
	files().write(folder_ + trialFile, files().read(folder_ + trialFile) + std::string(inVain));
}

int64_t InstalledUpdate::count(std::string_view line) const
{
	return std::ranges::count(files().readLines(folder_ + trialFile), line.substr(0, line.size() - 1));
}

void InstalledUpdate::forget(const std::vector<std::string> &gone)
{
	Value list = Json::decode(files().read(folder_ + listFile)).value, unpacked = list["files"];
	if (gone.empty() || !unpacked.isTable())
		return;
	for (const std::string &name : gone)
		unpacked.remove(name);
	files().write(folder_ + listFile, Json::encode(list));
}

void InstalledUpdate::prove()
{
	files().remove(folder_ + trialFile);
	files().removeFolder(folder_ + formerFolder);
}

void InstalledUpdate::refuse(const std::string &package)
{
	if (package.empty() || isRefused(package))
		return;
	Value refused = localSettings().getItem(refusedKey);
	if (!refused.isList())
		refused = Value::list();
	refused.push(package);
	while (refused.size() > mostRefused)
		refused.remove(1);
	localSettings().setItem(refusedKey, refused);
}

bool InstalledUpdate::isRefused(const std::string &package)
{
	Value refused = localSettings().getItem(refusedKey);
	for (const Value &one : refused.items())
		if (one == Value(package))
			return true;
	return false;
}

bool InstalledUpdate::isUntold()
{
	return localSettings().getItem(untoldKey).toBool();
}

void InstalledUpdate::setUntold(bool isUntold)
{
	localSettings().setItem(untoldKey, isUntold ? Value(true) : Value());
}

FileResult InstalledUpdate::seal(const std::string &folder, const std::string &package)
{
	Value list = Value::table({{"package", package}, {"files", digestsOf(folder + "/res")}});
	auto written = files().write(folder + listFile, Json::encode(list));
	return written ? files().write(folder + trialFile, "") : written;
}

// One that was on trial itself gives way to the one before it.
void InstalledUpdate::keepFormer(const std::string &replaced, const std::string &folder)
{
	std::error_code problem;
	if (fs::exists(replaced + trialFile, problem))
		return;
	fs::remove_all(folder + formerFolder, problem);
	fs::rename(replaced, folder + formerFolder, problem);
}

} // namespace engine
