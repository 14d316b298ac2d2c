/*
 * Keeps the pixels of textures and notes which of them have changed. replace() and write() change
 * the pixels and widen changed; takeChanges() gives out the rectangles. Two side tables, parts and
 * opaque, go by a texture's address, so replace() and the destructor must clear its entries: a
 * later texture at the same address would inherit them. The frame methods at the end say where in
 * a texture a picture lies.
 */
#include "engine/draw/Texture.h"

#include "engine/draw/ListedFrame.h"
#include "engine/draw/textureFacts.h"

#include <atomic>
#include <cstring>
#include <unordered_map>

namespace engine {

namespace {

std::atomic<int64_t> pixelCount = 0; // of all that live

std::unordered_map<const Texture *, std::vector<PixelRect>> parts; // of atlas pages, since they were drawn last

std::unordered_map<const Texture *, bool> opaque; // those that somebody has asked about

int64_t countOf(int width, int height)
{
	return int64_t(width) * height;
}

} // namespace

int64_t textureBytes()
{
	return 4 * pixelCount;
}

Texture::Texture(Pixels pixels, std::string name)
	: pixels_(std::move(pixels)), name_(std::move(name)), width_(pixels_.width), height_(pixels_.height)
{
	pixelCount += countOf(width_, height_);
	changed = {0, 0, width_, height_};
}

// A target starts without pixels, so write() leaves it alone and isOpaque() says no.
Texture::Texture(int width, int height, std::string name)
	: name_(std::move(name)), width_(std::max(1, width)), height_(std::max(1, height)), target_(true)
{
	pixelCount += countOf(width_, height_);
}

Texture::~Texture()
{
	pixelCount -= countOf(width_, height_);
	parts.erase(this);
	opaque.erase(this);
	onDispose();
}

void Texture::replace(Pixels pixels)
{
	changedSize = changedSize || pixels.width != width_ || pixels.height != height_;
	pixelCount += countOf(pixels.width, pixels.height) - countOf(width_, height_);
	parts.erase(this);
	opaque.erase(this);
	pixels_ = std::move(pixels);
	width_ = pixels_.width;
	height_ = pixels_.height;
	changed = {0, 0, width_, height_};
}

void Texture::write(int x, int y, const Pixels &part)
{
	// Clips to the texture: a part 10 wide at x -3 writes columns 0 to 6 and reads its own from
	// column 3.
	int left = std::max(0, x), top = std::max(0, y), right = std::min(width_, x + part.width),
		bottom = std::min(height_, y + part.height);
	if (target_ || left >= right || top >= bottom)
		return;
	opaque.erase(this);
	for (int row = top; row < bottom; row++)
		std::memcpy(&pixels_.at(left, row), &part.rgba[size_t(row - y) * size_t(part.width) + size_t(left - x)],
					size_t(right - left) * 4);
	// A first change needs no list, as changed says it all. The second write starts the list with
	// it.
	if (changed.empty()) {
		changed = {left, top, right, bottom};
		parts.erase(this);
		return;
	}
	auto &written = parts[this];
	if (written.empty())
		written.push_back(changed);
	written.push_back({left, top, right, bottom});
	changed = {std::min(changed.left, left), std::min(changed.top, top), std::max(changed.right, right),
			   std::max(changed.bottom, bottom)};
}

bool isOpaque(const Texture &texture)
{
	auto [at, fresh] = opaque.try_emplace(&texture, false);
	if (fresh) {
		const std::vector<uint32_t> &pixels = texture.pixels().rgba;
		at->second =
			!pixels.empty() && std::all_of(pixels.begin(), pixels.end(), [](uint32_t pixel) { return pixel >> 24 == 255; });
	}
	return at->second;
}

std::vector<PixelRect> takeChanges(Texture &texture)
{
	// Taken out first, so that an old list goes even when nothing has changed. The texture's
	// changed is left as it is.
	auto written = parts.extract(&texture);
	if (texture.changed.empty())
		return {};
	// Pictures that are written one after the other mostly stand side by side: what hardly grows by another one takes it in.
	std::vector<PixelRect> joined;
	auto area = [](const PixelRect &r) { return int64_t(r.right - r.left) * (r.bottom - r.top); };
	for (const PixelRect &part : written ? written.mapped() : std::vector{texture.changed}) {
		PixelRect both = joined.empty() ? part : joined.back();
		both = {std::min(both.left, part.left), std::min(both.top, part.top), std::max(both.right, part.right),
				std::max(both.bottom, part.bottom)};
		// Two squares of 10 side by side cover 200, no more than 2 * 200, and are joined. In
		// opposite corners of a 100 by 100 page they would cover 10000 and stay apart.
		if (joined.empty() || area(both) > 2 * (area(joined.back()) + area(part)))
			joined.push_back(part);
		else
			joined.back() = both;
	}
	return joined;
}

void Texture::setFilter(Filter filter, bool mipmaps)
{
	filter_ = filter;
	mipmaps_ = mipmaps;
	changedParameters = true;
}

void Texture::setWrap(Wrap s, Wrap t)
{
	wrapS_ = s;
	wrapT_ = t;
	changedParameters = true;
}

void Texture::onDispose()
{
	// Once the list's owner is gone, nothing is handed back. Clearing gpu also lets the destructor
	// run this a second time without effect.
	if (auto dropped = gpu.dropped.lock())
		dropped->push_back(gpu);
	gpu = {};
}

void ListedFrame::show(const SpriteFrame &other)
{
	auto *listed = dynamic_cast<const ListedFrame *>(&other);
	texture = other.texture;
	area = other.area;
	rotated = other.rotated;
	offset = other.offset;
	scale = other.scale;
	isPlaceHolder = false;
	place = listed ? listed->place : nullptr;
	// Only frames that weren't awaited raise it; sprites of awaited ones still have redraw_ up and
	// look anyway.
	haveChanged_ |= !std::exchange(isAwaited, false);
}

Point SpriteFrame::textureAt(double right, double up) const
{
	if (!texture)
		return {};
	double x = right, y = 1 - up; // within the shown part, from its upper left
	// A rotated picture stands a quarter turn clockwise in the sheet: with an area 20 by 10 at 0,
	// 0, its upper left corner is at 10, 0.
	Point at = rotated ? Point{area.x + (1 - y) * area.height, area.y + x * area.width}
					   : Point{area.x + x * area.width, area.y + y * area.height};
	return {at.x / texture->width(), at.y / texture->height()};
}

} // namespace engine
