/*
 * Plays a queue of videos as one node, by a frame position rather than by decoded film. Setting
 * the queue loads size and length for each path; the director's scheduler then calls advance,
 * which moves at_ and tells the handlers, and draw turns at_ into a picture: the layout named like
 * the first file, or else two light sprites. The flag fresh_ says that the events on the very
 * frame at_ are still to be told. The counter course_ goes up whenever playing is redirected, so
 * that advance notices when a handler has done so.
 */
#include "engine/media/VideoSprite.h"

#include "engine/base/Log.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/layout/Kinds.h"
#include "engine/layout/Layouts.h"
#include "engine/layout/Lines.h"
#include "engine/layout/Timeline.h"
#include "engine/node/Director.h"

#include <algorithm>

namespace engine {

namespace {

std::string nameOf(std::string_view path)
{
	if (auto slash = path.rfind('/'); slash != path.npos)
		path.remove_prefix(slash + 1);
	return std::string(path.substr(0, path.find('.')));
}

// "name", "name 640x400" or "name 640x400 90": size and frames as far as they differ from the usual
std::optional<VideoInfo> readInfo(const Line &line)
{
	// A setting that can't be read leaves the usual value in place, and the video still counts as
	// there. Both settings share one try, so a bad size also leaves the frames as usual.
	VideoInfo info;
	try {
		if (line.words.size() > 1)
			info.size = readSetting<Size>(line.words[1].text);
		if (line.words.size() > 2)
			info.frames = std::max(1, readSetting<int>(line.words[2].text));
	} catch (const std::invalid_argument &problem) {
		reportOnce(line.words[0].text, "video " + line.words[0].text + ": " + problem.what());
	}
	return info;
}

std::vector<Line> listed()
{
	return readLines(files().read("media/videos.txt"), [](int line, const std::string &problem) {
		reportTrouble("videos.txt:" + std::to_string(line) + ": " + problem);
	});
}

} // namespace

static std::optional<VideoInfo> videoInfo(const std::string &path) // of the list
{
	std::string name = nameOf(path);
	// The first line that fits wins, so a narrow pattern must stand above a wider one.
	for (auto &line : listed())
		if (fitsPattern(name, line.words[0].text))
			return readInfo(line);
	return {};
}

// A file of its own counts before the list. Below the line that tells its size and length it may have its pictures, as a layout.
static std::optional<VideoInfo> load(const std::string &path)
{
	HDResMgr::Reading file = director().pictures().hd().reading(HDResMgr::mediaEvent, path);
	std::string text = file ? file() : "";
	if (text.empty())
		return videoInfo(path);
	// The end lies just behind the first line: with a line break at 12 it is 13, and the layout
	// begins there. Without a break the minimum falls on size - 1, the end becomes the size, and
	// no layout is defined. Text that is empty has left above, or size - 1 would wrap.
	size_t end = std::min(text.find('\n'), text.size() - 1) + 1;
	if (end < text.size())
		layouts().define(nameOf(path), text.substr(end));
	auto lines = readLines(text.substr(0, end), [](int, const std::string &) {});
	return lines.empty() ? VideoInfo() : readInfo(lines[0]);
}

std::string videoPath(std::string_view name)
{
	return "media/" + std::string(name) + ".usm";
}
bool isVideoThere(const std::string &path)
{
	return files().isFileExist(path) || videoInfo(path);
}

std::vector<std::string> videoNames()
{
	std::vector<std::string> names;
	for (auto &line : listed())
		if (line.words[0].text.find('*') == std::string::npos)
			names.push_back(line.words[0].text);
	std::sort(names.begin(), names.end());
	return names;
}

VideoSprite::VideoSprite()
{
	setAnchorPoint({0.5, 0.5});
	// the director's time, not the node's: a video goes on in a paused battle and before it is shown
	director().scheduler().schedule(*this, [this](double seconds) { advance(seconds); });
}

VideoSprite::~VideoSprite() = default;

void VideoSprite::setFileQueue(std::vector<std::string> paths)
{
	files_ = std::move(paths);
	parts_ = {};
	// Parts run parallel to files_; one that isn't found stays empty, and isThere then holds back
	// the whole queue.
	for (auto &path : files_)
		parts_.push_back(load(path));
	at_ = 0;
	fresh_ = true;
	course_++;
	if (!sized_)
		setContentSize(getVideoSize());
	for (auto part : {picture_, Ref<Node>(glow_.get()), Ref<Node>(rays_.get())})
		if (part)
			part->removeFromParent();
	picture_ = nullptr;
	timeline_ = nullptr;
	glow_ = rays_ = nullptr;
}

void VideoSprite::replaceFile(const std::string &path)
{
	// Setting the queue puts at_ back to 0, so the place is kept here and restored if the path was
	// already queued. Beyond frame 0 it isn't fresh, so events on that frame aren't told twice.
	double at = at_;
	bool isOne = std::find(files_.begin(), files_.end(), path) != files_.end(); // which has come, or is finer now
	setFileQueue(isOne ? files_ : std::vector{path});
	at_ = isOne ? at : 0;
	fresh_ = at_ == 0;
	if (state_ == State::ended)
		state_ = State::playing;
}

void VideoSprite::setQuad(double width, double height)
{
	sized_ = true;
	setContentSize(width, height);
}

bool VideoSprite::isThere() const
{
	return !parts_.empty() && std::all_of(parts_.begin(), parts_.end(), [](auto &part) { return part.has_value(); });
}

Size VideoSprite::getVideoSize() const
{
	return isThere() ? parts_[0]->size : VideoInfo().size;
}

int VideoSprite::getFrameCount() const
{
	if (!isThere())
		return 0;
	// Starting from -1, a queue without events still gets a fifth of a second as its least length.
	int frames = 0, last = -1;
	for (auto &part : parts_)
		frames += part->frames;
	for (auto &event : events_)
		last = std::max(last, event.frame);
	return std::max(frames, last + 1 + static_cast<int>(0.2 * VideoInfo::rate)); // long enough for its events
}

int VideoSprite::getUsedBytes() const
{
	return state_ == State::idle ? 0 : static_cast<int>(getContentSize().width * getContentSize().height * 4);
}

void VideoSprite::start()
{
	// What is playing or prepared goes on from where it is; idle or ended ones begin at the frame
	// last sought.
	if (state_ != State::playing && state_ != State::prepared) {
		at_ = startFrame_;
		fresh_ = true;
	}
	state_ = State::playing;
	paused_ = false;
	course_++;
}

void VideoSprite::prepare(const Owner &owner, std::function<void()> ready)
{
	state_ = State::prepared;
	at_ = startFrame_;
	// The handler isn't called from here but by the next advance that finds all files there.
	fresh_ = readyToTell_ = true;
	onReady_ = {owner.life(), std::move(ready)};
}

void VideoSprite::stop()
{
	state_ = State::idle;
	at_ = startFrame_ = 0;
	course_++;
}

void VideoSprite::seekFrame(int frame)
{
	at_ = startFrame_ = std::max(frame, 0);
	fresh_ = true;
	course_++;
}

void VideoSprite::addFrameEvent(int frame, const std::string &name)
{
	// Sorted by frame, and in order of adding within one frame; advance moves at_ from event to
	// event and relies on this.
	auto place = std::upper_bound(events_.begin(), events_.end(), frame, [](int at, auto &event) { return at < event.frame; });
	events_.insert(place, {frame, name});
}

void VideoSprite::advance(double seconds)
{
	if (!isThere())
		return; // waits for its file
	// A handler may let go of the last reference to this node; this one keeps it until the end of
	// the call.
	Ref<Node> self(this);
	auto tell = [](auto &callback, auto &&...arguments) {
		if (callback.second && !callback.first.expired()) {
			auto copy = callback.second; // it may set another one
			copy(arguments...);
		}
	};
	if (std::exchange(readyToTell_, false))
		tell(onReady_);
	double step = seconds * VideoInfo::rate * speed_;
	// Each round goes to the end of a pass at most, and what is left of the step carries over.
	// With last = 9, at_ = 8 and a step of 5, the first round uses 2 and a loop goes on to frame
	// 3. The limit on rounds bounds a huge step.
	for (int passes = 0; alive() && isPlaying() && speed_ > 0 && passes < 1000; passes++) {
		int course = course_, last = getFrameCount() - 1;
		if (limit_ >= 0)
			last = std::min(last, limit_);
		double to = std::min(at_ + step, last + 1.0), from = at_;
		bool first = std::exchange(fresh_, false);
		auto events = events_;
		// Both ends count, but the start only when fresh: going from 0 to 2 tells frames 0, 1 and
		// 2, and the next step from 2 leaves out 2. The list is a copy, as a handler may add to
		// it.
		for (auto &event : events) {
			if (event.frame > last || event.frame > to || event.frame < from || (event.frame == from && !first))
				continue;
			at_ = event.frame;
			tell(onFrame_, event.name);
			if (!alive() || course != course_)
				return;
		}
		step -= to - from;
		// Stays below last + 1, so that an ended video still stands on its last frame.
		at_ = std::min(to, last + 0.999);
		if (to < last + 1)
			break;
		if (loop_) {
			at_ = 0;
			fresh_ = true;
			continue;
		}
		// Set before the handler is told, so that it can start the video again.
		state_ = State::ended;
		tell(onComplete_);
		return;
	}
	if (alive() && isPlaying())
		tell(onTime_, at_ / VideoInfo::rate);
}

void VideoSprite::draw(Painter &painter, const DrawState &state, bool)
{
	if (!isThere() || state_ == State::idle || (state_ == State::ended && !staysOnLast_))
		return;
	std::string name = nameOf(files_[0]);
	if (!picture_ && !glow_ && !layouts().path(name).empty()) {
		picture_ = loadLayout(name);
		if (auto manager = picture_->find<AnimationManager>("_animationManager"))
			timeline_ = manager->getAnimation(name);
		picture_->setCascadeGrayEnabledEx(true);
		picture_->setCascadeOpacityEnabledEx(true);
		addPart(picture_);
		if (Ref<Node> moving = picture_->find("nodeAni"); timeline_)
			(moving ? moving : picture_)->run(timeline_);
	}
	if (picture_) {
		Size size = getContentSize();
		picture_->setPosition(size.width / 2, size.height / 2);
		picture_->setScale(std::min(size.width, size.height) / VideoInfo().size.height);
		// The timeline is held at the same share of its length: frame 45 of 90 shows frame 30 of a
		// timeline of 60. Seeking and pausing thus need nothing more.
		if (timeline_)
			timeline_->hold(timeline_->clip().frames * at_ / std::max(getFrameCount(), 1));
	} else {
		drawLight(state);
	}
	drawParts(painter, state);
}

void VideoSprite::drawLight(const DrawState &state)
{
	std::string name = nameOf(files_[0]);
	if (!glow_) {
		glow_ = make<Sprite>("fx_glow_" + name);
		rays_ = make<Sprite>("fx_rays_" + name);
		for (auto &part : {glow_, rays_})
			addPart(part);
	}
	Size size = getContentSize();
	double frames = std::max(getFrameCount(), 1), through = at_ / frames;
	// Unless it loops, the light grows over the first sixth and fades at the end to 0.15: a tenth
	// of the way through gives 0.6, nine tenths 0.75.
	double shown = loop_ ? 1 : std::min({1.0, through * 6, (1 - through) * 6 + 0.15});
	for (auto &part : {glow_, rays_}) {
		part->setPosition(size.width / 2, size.height / 2);
		part->setBlendFunc(state.blend);
	}
	glow_->setScale(size.width / glow_->getContentSize().width, size.height / glow_->getContentSize().height);
	rays_->setScale(std::max(size.width, size.height) / rays_->getContentSize().width); // round, so that they can turn
	glow_->setOpacity(170 * shown);
	rays_->setOpacity(120 * shown);
	rays_->setRotation(at_ * 2);
}

void VideoSprite::copyTo(Node &copy) const
{
	auto &other = static_cast<VideoSprite &>(copy);
	other.setFileQueue(files_);
	other.sized_ = sized_;
	other.events_ = events_;
	other.loop_ = loop_;
	other.staysOnLast_ = staysOnLast_;
	other.limit_ = limit_;
	other.speed_ = speed_;
	Node::copyTo(copy);
	// Comes last, when all settings are copied; the copy begins anew instead of at this one's
	// frame.
	if (state_ == State::playing)
		other.start();
}

void VideoSprite::onDispose()
{
	onFrame_ = {};
	onTime_ = {};
	onComplete_ = onReady_ = {};
	picture_ = nullptr;
	timeline_ = nullptr;
	glow_ = rays_ = nullptr;
	Node::onDispose();
}

} // namespace engine
