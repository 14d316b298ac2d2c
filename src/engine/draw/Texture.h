#pragma once

#include "engine/base/Geometry.h"
#include "engine/node/Object.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// Pixels as they come from a file, a font or an art recipe: premultiplied RGBA, the first row on top.
struct Pixels {
	int width = 0, height = 0;
	std::vector<uint32_t> rgba; // bytes r, g, b, a in memory
	Pixels() = default;
	Pixels(int w, int h) : width(w), height(h), rgba(static_cast<size_t>(w) * static_cast<size_t>(h)) {}
	uint32_t &at(int x, int y) { return rgba[static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)]; }
	uint32_t at(int x, int y) const { return rgba[static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)]; }
	Color colorAt(int x, int y) const
	{
		uint32_t p = at(x, y);
		return {uint8_t(p), uint8_t(p >> 8), uint8_t(p >> 16), uint8_t(p >> 24)};
	}
};

struct PixelRect {
	int left = 0, top = 0, right = 0, bottom = 0; // the last two are one past the end
	bool empty() const { return left >= right || top >= bottom; }
	friend bool operator==(const PixelRect &, const PixelRect &) = default;
};

// A picture that can be drawn. Its GL object is made when it is drawn for the first time, so that
// tests and tools without a window use textures like the game.
class Texture : public Object {
public:
	enum class Filter : uint8_t { smooth, nearest };
	enum class Wrap : uint8_t { edge, repeat };

	explicit Texture(Pixels pixels, std::string name = {});
	// One that the painter draws into; its rows stand bottom up, so a plain sprite shows it upside down.
	Texture(int width, int height, std::string name = {});
	~Texture() override;

	const std::string &name() const { return name_; }
	int width() const { return width_; }
	int height() const { return height_; }
	bool isTarget() const { return target_; }
	const Pixels &pixels() const { return pixels_; } // empty for a target
	void replace(Pixels pixels);                     // all nodes that show it follow
	void write(int x, int y, const Pixels &part);    // into an atlas page

	void setFilter(Filter filter, bool mipmaps = false);
	void setWrap(Wrap s, Wrap t);
	bool hasMipmaps() const { return mipmaps_; }

	int atlasPage = 0; // counted from 1

	// --- for the GL layer: what it keeps here, and what has changed since it looked last
	struct GpuSide {
		uint64_t owner = 0; // which GL layer the names belong to
		uint32_t texture = 0, frame = 0, depthStencil = 0;
		std::weak_ptr<std::vector<GpuSide>> dropped; // where names go when the texture ends
	};
	GpuSide gpu;
	PixelRect changed; // pixels to hand over
	bool changedParameters = true, changedSize = true;
	Filter filter() const { return filter_; }
	Wrap wrapS() const { return wrapS_; }
	Wrap wrapT() const { return wrapT_; }

protected:
	void onDispose() override;

private:
	Pixels pixels_;
	std::string name_;
	int width_, height_;
	bool target_ = false, mipmaps_ = false;
	Filter filter_ = Filter::smooth;
	Wrap wrapS_ = Wrap::edge, wrapT_ = Wrap::edge;
};

// A named part of a texture, as sprites show it. Pictures of the game are found by frameNamed().
class SpriteFrame : public Object {
public:
	std::string name;
	Ref<Texture> texture;
	Rect area;            // in texture pixels, from the top left; width and height as shown
	bool rotated = false; // stands a quarter turn clockwise in its sheet
	Point offset;         // of the trimmed part's centre from the centre of the whole, in points
	Size size;            // of the whole picture, in points
	Rect middle;          // nine-slice: what stretches, in points from the top left; empty: all of it
	double scale = 1;     // texture pixels per point

	// Texture coordinates of a corner of the shown part: right and up are 0 or 1, or between.
	Point textureAt(double right, double up) const;
};

} // namespace engine
