/*
 * Packs pictures into shared texture pages. put() fills in a frame and either gives the picture a
 * texture of its own or looks for a place in the latest page: first in rooms that listed frames
 * have given back, then along the skyline, and at last in a new page. Skyline and rooms describe
 * the latest page alone, so beginPage() replaces both. renewed() copies a frame's pixels out of an
 * older page and sends them the same way again.
 */
#include "engine/draw/Atlas.h"

namespace engine {

Ref<SpriteFrame> Atlas::put(const Ref<SpriteFrame> &frame, std::string name, Pixels pixels, double scale)
{
	frame->name = std::move(name);
	frame->scale = scale;
	// 64 by 32 pixels at scale 2 measure 32 by 16 points; the area stays in pixels of the texture.
	frame->size = {pixels.width / scale, pixels.height / scale};
	frame->area = {0, 0, double(pixels.width), double(pixels.height)};
	if (pixels.width <= 0 || pixels.height <= 0)
		return frame;
	// What goes on from here is at most half a page wide and high, so with its border it fits an
	// empty page and place() finds room after beginPage().
	if (pixels.width > pageSize_ / 2 || pixels.height > pageSize_ / 2 || frame->size.width * frame->size.height >= large_) {
		frame->texture = make<Texture>(std::move(pixels), frame->name);
		return frame;
	}

	// a border of one pixel repeats the edge, so that stretched pictures don't mix with their neighbours
	Pixels framed(pixels.width + 2, pixels.height + 2);
	for (int y = 0; y < framed.height; y++) {
		const uint32_t *from = &pixels.at(0, std::clamp(y - 1, 0, pixels.height - 1));
		uint32_t *to = &framed.at(0, y);
		to[0] = from[0];
		std::copy_n(from, pixels.width, to + 1);
		to[pixels.width + 1] = from[pixels.width - 1];
	}
	int x = 0, y = 0;
	if (!page_ || (!reuse(framed.width, framed.height, x, y) && !place(framed.width, framed.height, x, y))) {
		beginPage();
		place(framed.width, framed.height, x, y);
	}
	page_->write(x, y, framed);
	frame->texture = page_;
	// The area leaves the border out, so it begins one pixel inside the place.
	frame->area.x = x + 1;
	frame->area.y = y + 1;
	return frame;
}

void Atlas::prepare()
{
	if (!spare_.valid())
		spare_ = std::async(std::launch::async, [size = pageSize_] { return Pixels(size, size); });
}

void Atlas::beginPage()
{
	// get() waits if the spare page is still being cleared and leaves spare_ invalid, so that
	// prepare() can start another.
	page_ = make<Texture>(spare_.valid() ? spare_.get() : Pixels(pageSize_, pageSize_), "atlas " + std::to_string(++pages_));
	page_->atlasPage = pages_;
	page_->changed = {}; // nobody looks at what is empty
	skyline_ = {{0, 0, pageSize_}};
	rooms_ = std::make_shared<Rooms>();
	prepare();
}

Ref<SpriteFrame> Atlas::renewed(const Ref<SpriteFrame> &frame)
{
	if (!frame || !frame->texture || age(*frame->texture) == 0)
		return frame;
	const Pixels &from = frame->texture->pixels();
	int left = int(frame->area.x), top = int(frame->area.y);
	Pixels part(int(frame->area.width), int(frame->area.height));
	for (int y = 0; y < part.height; y++)
		std::copy_n(&from.rgba[size_t(top + y) * size_t(from.width) + size_t(left)], part.width,
					&part.rgba[size_t(y) * size_t(part.width)]);
	auto moved = add(frame->name, std::move(part), frame->scale);
	moved->offset = frame->offset;
	moved->size = frame->size;
	moved->middle = frame->middle;
	return moved;
}

Ref<ListedFrame> Atlas::addListed(std::string name, Pixels pixels, double scale)
{
	auto frame = make<ListedFrame>();
	put(frame, std::move(name), std::move(pixels), scale);
	if (!frame->texture || !(frame->texture == page_))
		return frame;
	Room room{int(frame->area.x) - 1, int(frame->area.y) - 1, int(frame->area.width) + 2, int(frame->area.height) + 2};
	// The pointer owns no page; what counts is its deleter, which gives the room back, border
	// included. Once a newer page has replaced the rooms, lock() fails and nothing happens.
	frame->place = std::shared_ptr<const void>(page_.get(), [rooms = std::weak_ptr(rooms_), room](const void *) {
		if (auto still = rooms.lock())
			still->push_back(room);
	});
	return frame;
}

// The smallest room that is large enough; what is left of it stays one.
bool Atlas::reuse(int width, int height, int &x, int &y)
{
	Room *best = nullptr;
	for (Room &room : *rooms_)
		if (room.width >= width && room.height >= height && (!best || room.width * room.height < best->width * best->height))
			best = &room;
	if (!best)
		return false;
	x = best->x;
	y = best->y;
	// 10 by 10 taken from a room of 30 by 20 leaves 20 by 10 beside it and 30 by 10 below.
	Room beside{x + width, y, best->width - width, height}, below{x, y + height, best->width, best->height - height};
	*best = below;
	rooms_->push_back(beside);
	std::erase_if(*rooms_, [](const Room &room) { return room.width < 4 || room.height < 4; });
	return true;
}

// The lowest place of the page, then the leftmost.
bool Atlas::place(int width, int height, int &x, int &y)
{
	size_t best = skyline_.size();
	int bestY = pageSize_;
	for (size_t i = 0; i < skyline_.size(); i++) {
		if (skyline_[i].x + width > pageSize_)
			break;
		int top = 0;
		for (size_t j = i; j < skyline_.size() && skyline_[j].x < skyline_[i].x + width; j++)
			top = std::max(top, skyline_[j].y);
		if (top + height <= pageSize_ && top < bestY) {
			bestY = top;
			best = i;
		}
	}
	if (best == skyline_.size())
		return false;
	x = skyline_[best].x;
	y = bestY;
	int right = x + width;
	Step step{x, y + height, width};
	size_t end = best;
	while (end < skyline_.size() && skyline_[end].x + skyline_[end].width <= right)
		end++;
	// A step that reaches out to the right keeps what lies beyond; those wholly covered are
	// erased.
	if (end < skyline_.size() && skyline_[end].x < right) {
		skyline_[end].width -= right - skyline_[end].x;
		skyline_[end].x = right;
	}
	skyline_.erase(skyline_.begin() + long(best), skyline_.begin() + long(end));
	skyline_.insert(skyline_.begin() + long(best), step);
	return true;
}

} // namespace engine
