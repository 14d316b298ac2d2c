#include "engine/draw/Texture.h"

#include "engine/draw/ListedFrame.h"

#include <atomic>
#include <cstring>

namespace engine {

namespace {

std::atomic<int64_t> pixelCount = 0; // of all that live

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

Texture::Texture(int width, int height, std::string name)
	: name_(std::move(name)), width_(std::max(1, width)), height_(std::max(1, height)), target_(true)
{
	pixelCount += countOf(width_, height_);
}

Texture::~Texture()
{
	pixelCount -= countOf(width_, height_);
	onDispose();
}

void Texture::replace(Pixels pixels)
{
	changedSize = changedSize || pixels.width != width_ || pixels.height != height_;
	pixelCount += countOf(pixels.width, pixels.height) - countOf(width_, height_);
	pixels_ = std::move(pixels);
	width_ = pixels_.width;
	height_ = pixels_.height;
	changed = {0, 0, width_, height_};
}

void Texture::write(int x, int y, const Pixels &part)
{
	int left = std::max(0, x), top = std::max(0, y), right = std::min(width_, x + part.width),
		bottom = std::min(height_, y + part.height);
	if (target_ || left >= right || top >= bottom)
		return;
	for (int row = top; row < bottom; row++)
		std::memcpy(&pixels_.at(left, row), &part.rgba[size_t(row - y) * size_t(part.width) + size_t(left - x)],
					size_t(right - left) * 4);
	if (changed.empty())
		changed = {left, top, right, bottom};
	else
		changed = {std::min(changed.left, left), std::min(changed.top, top), std::max(changed.right, right),
				   std::max(changed.bottom, bottom)};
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
	haveChanged_ = true;
}

Point SpriteFrame::textureAt(double right, double up) const
{
	if (!texture)
		return {};
	double x = right, y = 1 - up; // within the shown part, from its upper left
	Point at = rotated ? Point{area.x + (1 - y) * area.height, area.y + x * area.width}
					   : Point{area.x + x * area.width, area.y + y * area.height};
	return {at.x / texture->width(), at.y / texture->height()};
}

} // namespace engine
