/*
 * Collects numbered sprite frames into an animation and plays it on a sprite as a timed action.
 * The length is fixed when animate() is called, from the frames present then.
 */
#include "engine/draw/Animation.h"

#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

namespace engine {

namespace {

// The number in place of %d, %3d, %02d or %.2d.
std::string numbered(std::string_view pattern, int number)
{
	// With 7, "run_%02d" gives "run_07". A dot is skipped, the width stops at 20, and a pattern
	// without a complete placeholder comes back unchanged.
	size_t from = pattern.find('%'), to = from;
	if (from == std::string_view::npos)
		return std::string(pattern);
	size_t width = 0;
	for (to++; to < pattern.size() && (pattern[to] == '.' || std::isdigit(static_cast<unsigned char>(pattern[to]))); to++)
		if (pattern[to] != '.')
			width = std::min<size_t>(width * 10 + size_t(pattern[to] - '0'), 20);
	if (to == pattern.size() || pattern[to] != 'd')
		return std::string(pattern);
	std::string digits = std::to_string(number);
	if (digits.size() < width)
		digits.insert(0, width - digits.size(), '0');
	return std::string(pattern.substr(0, from)) + digits + std::string(pattern.substr(to + 1));
}

} // namespace

Ref<Animation> animationOf(std::string_view pattern, int first, int last, double secondsPerFrame)
{
	auto animation = make<Animation>();
	animation->secondsPerFrame = secondsPerFrame;
	// Numbers without a frame are left out, which shortens the animation.
	for (int i = first; i <= last; i++)
		if (auto frame = frameNamed(numbered(pattern, i)))
			animation->frames.push_back(frame);
	return animation;
}

Ref<Action> animate(const Ref<Animation> &animation)
{
	double seconds = animation ? animation->secondsPerFrame * double(animation->frames.size()) : 0;
	return change(seconds, [animation](Node &node) -> Progress {
		auto sprite = dynamic_cast<Sprite *>(&node);
		if (!sprite || !animation || animation->frames.empty())
			return [](double) {};
		return [sprite, animation, before = sprite->getSpriteFrame()](double fraction) {
			auto &frames = animation->frames;
			// Of 4 frames, fraction 0.5 picks index 2. The tiny addition keeps a product rounded
			// just below a whole number from picking the frame before, and min() holds fraction 1
			// at the last.
			auto index = std::min(frames.size() - 1, size_t(fraction * double(frames.size()) + 1e-9));
			const Ref<SpriteFrame> &frame = fraction >= 1 && animation->restore ? before : frames[index];
			if (!(sprite->getSpriteFrame() == frame))
				sprite->setSpriteFrame(frame);
		};
	});
}

} // namespace engine
