/*
 * Has pictures painted on worker threads and turns the results into sprite frames. frame() notes a
 * missing name, endDrawing() orders it, a worker puts its result into a locked queue, and a later
 * beginDrawing() moves it through takeOver() into an atlas and frames_. Apart from that queue
 * nothing here has a lock, so the methods must share one thread, with each drawing between
 * beginDrawing() and endDrawing().
 */
#include "engine/draw/Scenery.h"

#include "engine/draw/Painter.h"
#include "engine/draw/Pictures.h"
#include "engine/net/ThreadPool.h"
#include "engine/node/Director.h"

#include <chrono>

namespace engine {

// Pictures come back in the order in which they are ready.
struct Scenery::Painters {
	struct Painted {
		std::string name;
		std::optional<Art> art;
	};
	std::mutex mutex;
	std::condition_variable changed;
	std::deque<Painted> painted;
	// hardware_concurrency() may return 0, which the clamp makes one thread; 4 gives 2, and 16
	// stops at 3.
	ThreadPool threads{std::clamp(static_cast<int>(std::thread::hardware_concurrency()) / 2, 1, 3)}; // last: it ends first
};

Scenery::Scenery(Prepare prepare) : prepare_(std::move(prepare)) {}
Scenery::~Scenery() = default;

void Scenery::order(const std::string &name)
{
	// A name stays in ordered_ until takeOver() has its frame, so it isn't painted twice at once.
	if (frames_.contains(name) || !ordered_.insert(name).second)
		return;
	if (!painters_)
		painters_ = std::make_unique<Painters>();
	// prepare_ runs here, on the caller's thread; only what it returns runs on a worker.
	painters_->threads.run([&to = *painters_, name, paint = prepare_(name)] {
		std::optional<Art> art = paint();
		std::lock_guard lock(to.mutex);
		to.painted.push_back({name, std::move(art)});
		to.changed.notify_one();
	});
}

// One is always taken, whatever the time.
void Scenery::takeOver(double seconds)
{
	using Clock = std::chrono::steady_clock;
	auto began = Clock::now();
	do {
		// Held only to take one picture out, so that workers needn't wait while an atlas takes it
		// in.
		std::unique_lock lock(painters_->mutex);
		if (painters_->painted.empty())
			return;
		auto [name, art] = std::move(painters_->painted.front());
		painters_->painted.pop_front();
		lock.unlock();
		auto &frame = frames_[name];
		// Without art an empty frame is entered all the same; otherwise the name would be ordered
		// again and again.
		frame = !art            ? make<SpriteFrame>()
				: art->isListed ? Ref<SpriteFrame>(art->addTo(atlas_, finer_, name))
								: atlas_.add(name, std::move(art->pixels), art->scale);
		if (art)
			frame->middle = art->middle;
		ordered_.erase(name);
	} while (std::chrono::duration<double>(Clock::now() - began).count() < seconds);
}

bool Scenery::isShown(const std::string &name) const
{
	auto known = frames_.find(name);
	auto *listed = known == frames_.end() ? nullptr : dynamic_cast<const ListedFrame *>(known->second.get());
	return listed && listed->isPlaceHolder;
}

void Scenery::reload(const std::string &name, const Art &art)
{
	// isShown() has proved that the entry exists and is a ListedFrame. The frame object stays, so
	// sprites that hold it get the finer picture.
	if (isShown(name))
		static_cast<ListedFrame &>(*frames_[name]).show(*art.addTo(atlas_, finer_, name));
}

Ref<SpriteFrame> Scenery::frame(const std::string &name)
{
	if (auto known = frames_.find(name); known != frames_.end())
		return known->second;
	if (!waits_) {
		missing_.push_back(name);
		return {};
	}
	order(name);
	while (!frames_.contains(name)) {
		std::unique_lock lock(painters_->mutex);
		painters_->changed.wait(lock, [this] { return !painters_->painted.empty(); });
		lock.unlock();
		takeOver(0);
	}
	return frames_[name];
}

void Scenery::paintAhead(const std::vector<std::string> &names)
{
	atlas_.prepare();
	ahead_.insert(ahead_.end(), names.begin(), names.end());
}

void Scenery::beginDrawing(double seconds)
{
	waits_ = seconds >= untilPainted;
	missing_.clear();
	if (painters_ && seconds > 0)
		takeOver(seconds);
}

void Scenery::endDrawing()
{
	waits_ = false;
	constexpr size_t most = 6; // at once, so that what comes into view needn't wait long
	// Names beyond the limit are dropped with the next beginDrawing(); a sprite still in sight
	// asks for them again.
	for (size_t i = 0; i < missing_.size() && ordered_.size() < most; i++)
		order(missing_[i]);
	for (; !ahead_.empty() && ordered_.size() < most; ahead_.pop_front())
		order(ahead_.front());
}

void ScenerySprite::setPicture(const std::string &name)
{
	name_ = name;
	setSpriteFrame(Ref<SpriteFrame>(), false);
	setContentSize(director().pictures().sizeOf(name));
}

void ScenerySprite::draw(Painter &painter, const DrawState &state, bool changed)
{
	Scenery &scenery = director().pictures().scenery();
	Size size = getContentSize();
	if (bool hasPicture = bool(getSpriteFrame()); !name_.empty() && (!hasPicture || isForgotten_)) {
		bool isSeen = painter.sees(state.world.box({0, 0, size.width, size.height}));
		unseen_ = isSeen ? 0 : unseen_ + 1;
		if (isSeen && !hasPicture) {
			setSpriteFrame(scenery.frame(name_), false);
		} else if (hasPicture && unseen_ > drawingsKept) {
			setSpriteFrame(Ref<SpriteFrame>(), false);
			scenery.forget(name_);
		}
	}
	Sprite::draw(painter, state, changed);
}

void ScenerySprite::copyTo(Node &copy) const
{
	static_cast<ScenerySprite &>(copy).name_ = name_;
	static_cast<ScenerySprite &>(copy).isForgotten_ = isForgotten_;
	Sprite::copyTo(copy);
}

} // namespace engine
