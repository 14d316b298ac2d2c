#include "engine/draw/Scenery.h"

#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"

#include <chrono>

namespace engine {

Ref<SpriteFrame> Scenery::frame(const std::string &name)
{
	if (auto known = frames_.find(name); known != frames_.end())
		return known->second;
	if (left_ <= 0 && (hasPainted_ || !mayPaint_))
		return {};
	return paint(name);
}

Ref<SpriteFrame> Scenery::paint(const std::string &name)
{
	using Clock = std::chrono::steady_clock;
	auto began = Clock::now();
	std::optional<Art> art = draw_(name);
	auto &frame = frames_[name]; // an empty one for a name without a picture, which has been reported
	frame = art ? atlas_.add(name, art->pixels, art->scale) : make<SpriteFrame>();
	left_ -= std::chrono::duration<double>(Clock::now() - began).count();
	hasPainted_ = true;
	return frame;
}

void Scenery::paintAhead(const std::vector<std::string> &names) { ahead_.insert(ahead_.end(), names.begin(), names.end()); }

void Scenery::endDrawing()
{
	constexpr int every = 3; // drawings, so that what moves meanwhile does so smoothly
	while (!ahead_.empty() && frames_.contains(ahead_.front()))
		ahead_.pop_front();
	if (mayPaint_ && !hasPainted_ && !ahead_.empty() && ++drawings_ % every == 0)
		paint(ahead_.front());
	hasPainted_ = false;
}

void ScenerySprite::setPicture(const std::string &name)
{
	name_ = name;
	setSpriteFrame(Ref<SpriteFrame>(), false);
	setContentSize(director().pictures().sizeOf(name));
}

void ScenerySprite::draw(Painter &painter, const DrawState &state, bool changed)
{
	Size size = getContentSize();
	if (!getSpriteFrame() && !name_.empty() && painter.sees(state.world.box({0, 0, size.width, size.height})))
		setSpriteFrame(director().pictures().scenery().frame(name_), false);
	Sprite::draw(painter, state, changed);
}

void ScenerySprite::copyTo(Node &copy) const
{
	static_cast<ScenerySprite &>(copy).name_ = name_;
	Sprite::copyTo(copy);
}

} // namespace engine
