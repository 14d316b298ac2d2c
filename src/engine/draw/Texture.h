#pragma once

#include "engine/base/Geometry.h"
#include "engine/node/Object.h"

#include <cstdint>
#include <string>
#include <vector>

namespace engine {

// Pixels as they come from a file, a font or an art recipe: premultiplied RGBA, the first row on top.
struct Pixels {
	int width = 0, height = 0;
	std::vector<uint32_t> rgba; // bytes r, g, b, a in memory
	uint32_t &at(int x, int y) { return rgba[static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)]; }
	uint32_t at(int x, int y) const { return rgba[static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)]; }
};

// A picture that can be drawn. Its GL object is made when it is drawn for the first time, so that
// tests and tools without a window use textures like the game.
class Texture : public Object {
public:
	explicit Texture(Pixels pixels, std::string name = {});
	const std::string &name() const { return name_; }
	int width() const { return pixels_.width; }
	int height() const { return pixels_.height; }
	const Pixels &pixels() const { return pixels_; }
	void replace(Pixels pixels);                              // all nodes that show it follow
	void write(int x, int y, const Pixels &part);             // into an atlas page
	uint32_t version() const { return version_; }             // goes up with each change

	uint32_t glName = 0, glVersion = 0; // the painter's

protected:
	void onDispose() override;

private:
	Pixels pixels_;
	std::string name_;
	uint32_t version_ = 1;
};

// A named part of a texture, as sprites show it. Pictures of the game are found by frameNamed().
class SpriteFrame : public Object {
public:
	std::string name;
	Ref<Texture> texture;
	Rect area;          // in texture pixels, from the top left; width and height as shown
	bool rotated = false; // stands a quarter turn clockwise in its sheet
	Point offset;       // of the trimmed part's centre from the centre of the whole
	Size size;          // of the whole picture, in points
	Rect middle;        // nine-slice: what stretches, in frame pixels from the top left; empty: all of it
};

} // namespace engine
