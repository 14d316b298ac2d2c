/*
 * Turns web addresses into picture files on the device. fetch() files a wish under its address,
 * then answers from disk or queues the address; startNext() passes queued addresses to download(),
 * whose end answers the wishes and calls startNext() again. Wishes for one address share one
 * download and wait in wishes_ until answer() takes them out.
 */
#include "app/game/gameFlow/ctrl/ctrlModule/systems/PictureCtrl.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Png.h"
#include "engine/files/Codes.h"
#include "engine/files/FileUtils.h"
#include "engine/net/Http.h"
#include "engine/node/Director.h"

namespace game {

const Controller<PictureCtrl> pictureCtrlEntry{"PictureCtrl", Stage::EARLY};

namespace {

constexpr size_t atATime = 4, largestFile = 4 * 1024 * 1024, keptFiles = 400;
constexpr uint32_t longestSide = 4096;

std::string folder()
{
	return engine::files().writablePath() + "webPictures/";
}
std::string fileOf(const std::string &url)
{
	return folder() + engine::md5(url) + ".png";
}

} // namespace

bool isWebAddress(std::string_view text)
{
	return text.starts_with("https://") || text.starts_with("http://");
}

void PictureCtrl::fetch(const Owner &owner, const std::string &url, Done done)
{
	wishes_[url].push_back({owner.life(), std::move(done)});
	bool isHopeless = !isWebAddress(url) || missing_.contains(url);
	std::string file = isHopeless ? "" : fileOf(url);
	if (isHopeless || engine::files().isFileExist(file)) {
		// The wishes are looked up when this runs, so a second fetch() made before then is
		// answered with the first, and its own call finds nothing left.
		engine::director().later([this, url, file] { answer(url, file); });
		return;
	}
	if (underWay_.contains(url))
		return;
	// Asking again moves the address to the end, where startNext() takes from, and keeps it from
	// standing in the queue twice.
	std::erase(queue_, url);
	queue_.push_back(url);
	startNext();
}

void PictureCtrl::startNext()
{
	while (!queue_.empty() && underWay_.size() < atATime) {
		std::string url = std::move(queue_.back());
		queue_.pop_back();
		auto &wishes = wishes_[url];
		// An address whose askers have all gone while it waited is dropped without a download.
		std::erase_if(wishes, [](const Wish &wish) { return wish.owner.expired(); });
		if (wishes.empty())
			wishes_.erase(url);
		else
			download(url);
	}
}

void PictureCtrl::download(const std::string &url)
{
	underWay_.insert(url);
	engine::http().send(*this, {.url = url, .largest = largestFile}, [this, url](const engine::HttpAnswer &got) {
		// Before answer() and startNext(): an address still listed here would hold one of the
		// places, and a callback that fetches it again would start nothing.
		underWay_.erase(url);
		std::string file;
		if (got.errorCode == 0 && got.status < 500) { // else it is asked for again when somebody wants it again
			// A 404, or a 200 whose body is no picture, marks the address as missing; a 503 or a
			// broken link doesn't. If the file can't be written the answer is "", but the address
			// may be tried again.
			if (got.status == 200 && engine::readPicture(got.text, longestSide)) {
				makeRoom();
				if (engine::files().write(fileOf(url), got.text))
					file = fileOf(url);
			} else {
				log("no picture: " + url);
				missing_.insert(url);
			}
		}
		answer(url, file);
		startNext();
	});
}

void PictureCtrl::answer(const std::string &url, const std::string &file)
{
	// Taken out of the map first, so a callback that calls fetch() for the same address adds to a
	// new entry, not to the list being walked.
	if (auto wishes = wishes_.extract(url))
		for (Wish &wish : wishes.mapped())
			if (!wish.owner.expired())
				engine::guarded([&] { wish.done(file); });
}

void PictureCtrl::makeRoom()
{
	// Runs once per start, before the first picture is written, so the folder may grow past the
	// limit until the next start.
	if (std::exchange(hasMadeRoom_, true))
		return;
	// Sorted by time of change, the oldest first; a multimap, because files may share a time. Of
	// 403 files the first three go.
	std::multimap<int64_t, std::string> files;
	for (auto &file : engine::files().list(folder()))
		files.emplace(engine::files().modified(folder() + file.name), folder() + file.name);
	for (; files.size() > keptFiles; files.erase(files.begin()))
		engine::files().remove(files.begin()->second);
}

void WebPicture::show(const std::string &url)
{
	url_ = url;
	if (url.empty())
		return;
	ctrl<PictureCtrl>().fetch(*this, url, [this, url](const std::string &file) {
		auto *sprite = dynamic_cast<Sprite *>(&node);
		// url_ may have changed while the picture was on its way; a late answer to an earlier wish
		// is then ignored.
		Ref<engine::Texture> texture =
			url == url_ && sprite && !file.empty() ? engine::director().pictures().load(file) : nullptr;
		if (texture)
			sprite->setTexture(texture, false);
	});
}

} // namespace game
