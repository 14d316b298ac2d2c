/*
 * Looks up finer pictures by name and files by path, and has those that are missing fetched
 * through one listener. init() fills the tables, then reading() and painting() check on the
 * calling thread what is here and give back closures that do the slow reading, checking and
 * scaling. A closure that finds a wrong digest only notes the path in a shared, locked record.
 * poll() later takes that record, deletes the file and asks for it again, so the listener is
 * called from there and not from the reading thread.
 */
#include "engine/draw/HDResMgr.h"

#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Png.h"
#include "engine/draw/Resize.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Json.h"
#include "engine/node/Director.h"

namespace engine {

namespace {

Value readJson(const std::string &path)
{
	auto decoded = Json::decode(files().read(path));
	return decoded ? decoded.value : Value();
}

} // namespace

HDResMgr::HDResMgr() = default;

void HDResMgr::init(const Value &list)
{
	pictures_.clear();
	digests_.clear();
	// A module is itself a file with a path and a digest, so it goes in beside the files it lists.
	auto add = [&](const Value &file) { digests_[file["path"].toText()] = file["md5"].toText(); };
	for (const Value &module : list["modules"].items()) {
		add(module);
		for (const Value &file : module["files"].items())
			add(file);
	}
	Value index = digests_.empty() ? Value() : readJson("data/plist_config.json");
	for (const Value::Entry &entry : index.entries()) {
		const Value &file = entry.value;
		std::string path = file["path"].toText();
		if (!FileUtils::isSafeName(path) || !digests_.contains(path))
			continue;
		for (const Value &frame : file["frames"].items()) {
			Picture &picture = pictures_[frame["name"].toText()];
			picture = {path, {frame["width"].toReal(), frame["height"].toReal()}, {}, file["isPlist"].toBool()};
			if (const Value &middle = frame["middle"]; middle.size() == 4)
				picture.middle = {middle.at(1).toReal(), middle.at(2).toReal(), middle.at(3).toReal(), middle.at(4).toReal()};
		}
	}
	// The flag keeps a second init() from adding the poll again; with an empty list it stays
	// unset, so a later list can still start it.
	if (!digests_.empty() && !std::exchange(isPolled_, true))
		director().addSource(*this, [this] { poll(); });
}

void HDResMgr::addResEventListener(const Owner &owner, Listener listener)
{
	listener_ = {owner.life(), std::move(listener)};
	// The map is taken out first because check() may put entries back into unheard_ while this
	// loop runs.
	for (auto &[path, missing] : std::exchange(unheard_, {}))
		check(missing.eventName.c_str(), path, missing.param);
}

void HDResMgr::setIsResChecked(const std::string &path, bool isChecked)
{
	if (isChecked)
		checked_.insert(path);
	else
		checked_.erase(path);
}

void HDResMgr::check(const char *eventName, const std::string &path, const std::string &param)
{
	if (!isUsed_ || checked_.contains(path))
		return;
	if (listener_.first.expired() || !listener_.second) {
		unheard_[path] = {eventName, param};
		return;
	}
	// Marked before the call, so that a look-up of the same path made inside the listener doesn't
	// tell it again.
	checked_.insert(path);
	// A copy, since the listener may replace listener_ while it runs.
	auto listener = listener_.second;
	listener(eventName, param);
}

const HDResMgr::Picture *HDResMgr::find(std::string_view name) const
{
	auto found = pictures_.find(name);
	return found == pictures_.end() ? nullptr : &found->second;
}

std::vector<std::string> HDResMgr::namesIn(const std::string &path) const
{
	std::vector<std::string> names;
	for (auto &[name, picture] : pictures_)
		if (picture.path == path)
			names.push_back(name);
	return names;
}

bool HDResMgr::isHere(const std::string &path) const
{
	return isUsed_ && files().isFileExist(path);
}

HDResMgr::Reading HDResMgr::reading(const char *eventName, const std::string &path)
{
	auto listed = digests_.find(path);
	if (listed != digests_.end() && !isHere(path)) {
		check(eventName, path, path);
		return {};
	}
	if (listed == digests_.end())
		return files().isFileExist(path) ? [path] { return files().read(path); } : Reading();
	// The closure owns copies and a share of the record and doesn't hold the manager, so it may
	// outlive it.
	return [path, digest = listed->second, eventName, broken = broken_] {
		std::string bytes = files().read(path);
		if (md5(bytes) == digest)
			return bytes;
		std::lock_guard lock(broken->mutex);
		broken->events[path] = eventName;
		return std::string();
	};
}

HDResMgr::Painting HDResMgr::painting(const std::string &name, double pixelsPerPoint)
{
	const Picture *picture = find(name);
	if (!picture || !isHere(picture->path))
		return {};
	return [picture = *picture, file = reading(frameEvent, picture->path), pixelsPerPoint]() -> std::optional<Art> {
		auto pixels = readPng(file());
		if (!pixels)
			return {};
		Art art;
		art.pixels = std::move(*pixels);
		art.middle = picture.middle;
		art.isListed = true;
		// A sheet comes back whole and unscaled; only a picture with a file of its own is brought
		// to its listed size.
		if (picture.isInSheet)
			return art;
		constexpr double longestSide = 8192; // pixels; a list that tells more is damaged
		double width = picture.size.width * pixelsPerPoint, height = picture.size.height * pixelsPerPoint;
		// Written as a negated test so that NaN fails too. A picture 100 points wide at 2 pixels a
		// point gets 200.
		if (!(width > 0 && width <= longestSide && height > 0 && height <= longestSide))
			return {};
		art.scale = pixelsPerPoint;
		art.pixels = resized(art.pixels, int(std::lround(width)), int(std::lround(height)));
		return art;
	};
}

void HDResMgr::poll()
{
	// Held only for the swap, so that reading threads don't wait for the deleting and the listener
	// below.
	std::unique_lock lock(broken_->mutex);
	auto broken = std::exchange(broken_->events, {});
	lock.unlock();
	for (auto &[path, eventName] : broken) {
		reportTrouble("a file that came on demand is damaged, and is fetched anew: " + path);
		std::vector<std::string> names = namesIn(path);
		const std::string &name = names.empty() ? path : names.front();
		if (damaged && !listener_.first.expired())
			damaged(path, name);
		// Only a copy under the writable path is deleted.
		if (std::string full = files().fullPath(path); full.starts_with(files().writablePath()))
			files().remove(full);
		files().removeEntryFromFileCache(path);
		// Must come before check(), which says nothing of a path that is still marked.
		setIsResChecked(path, false);
		check(eventName, path, name);
	}
}

} // namespace engine
