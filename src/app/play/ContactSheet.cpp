/*
 * Collects pictures as tiles and lays them out in a grid on one large picture. Each call of add()
 * makes one tile, of one or more shrunk pictures side by side with an optional title above;
 * picture() can then be asked at any time and changes nothing. Titles are drawn by the engine
 * itself: the scene is covered for a moment, the window is read, and the cover is taken away
 * again.
 */
#include "app/play/ContactSheet.h"

#include "engine/draw/ColorLayer.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "engine/window/Window.h"

#include <cmath>

namespace game {

using namespace engine;

static constexpr int titleHeight = 40, gap = 8;

// Cuts off what would reach over the right or lower edge of the target. Left and top aren't
// checked and mustn't be negative.
static void copy(const Pixels &from, Pixels &to, int left, int top)
{
	for (int y = 0; y < std::min(from.height, to.height - top); y++)
		for (int x = 0; x < std::min(from.width, to.width - left); x++)
			to.at(left + x, top + y) = from.at(x, y);
}

Pixels ContactSheet::shrunk(const Pixels &picture) const
{
	// Whole division: rows and columns that don't fill a block are dropped, so 641 pixels at half
	// size give 320.
	Pixels small(picture.width / smaller_, picture.height / smaller_);
	auto count = uint32_t(smaller_ * smaller_);
	for (int y = 0; y < small.height; y++)
		for (int x = 0; x < small.width; x++)
			for (int shift = 0; shift < 32; shift += 8) { // the mean of each colour
				// Starting with half the count rounds the mean instead of cutting it: 1, 1, 2 and
				// 2 give (2 + 6) / 4 = 2.
				uint32_t sum = count / 2;
				for (int down = 0; down < smaller_; down++)
					for (int right = 0; right < smaller_; right++)
						sum += picture.at(x * smaller_ + right, y * smaller_ + down) >> shift & 0xff;
				// Puts the four channels together one by one, which needs a picture that starts
				// out as zeros.
				small.at(x, y) |= (sum / count) << shift;
			}
	return small;
}

void ContactSheet::add(const std::vector<Pixels> &shrunkOnes, const std::string &name)
{
	int width = 0, height = 0;
	for (auto &picture : shrunkOnes) {
		width += picture.width;
		height = std::max(height, picture.height);
	}
	// Without a name the tile has no strip for a title, so it is 40 pixels lower than one with a
	// name.
	int top = name.empty() ? 0 : titleHeight;
	Pixels tile(width, top + height);
	if (top > 0)
		copy(drawTitle(name, width), tile, 0, 0);
	int left = 0;
	for (auto &picture : shrunkOnes) {
		copy(picture, tile, left, top);
		left += picture.width;
	}
	tiles_.push_back(std::move(tile));
}

Pixels ContactSheet::picture() const
{
	if (tiles_.empty())
		return {};
	auto count = static_cast<int>(tiles_.size());
	// Ten tiles give the root of 24, about 4.9, and so five columns.
	int columns = columns_ ? columns_ : std::max(1, static_cast<int>(std::ceil(std::sqrt(count * 2.4))));
	// The first tile sets the size of all cells, so tiles on one sheet should be equally large; a
	// larger one would run into its neighbours.
	int width = tiles_[0].width + gap, height = tiles_[0].height + gap;
	// Rows are rounded up: 11 tiles in 5 columns make 15 / 5 = 3.
	Pixels all(width * std::min(columns, count), height * ((count + columns - 1) / columns));
	std::fill(all.rgba.begin(), all.rgba.end(), 0xff302820);
	for (int i = 0; i < count; i++)
		copy(tiles_[static_cast<size_t>(i)], all, i % columns * width, i / columns * height);
	return all;
}

// The scene is covered for as long as it is drawn.
Pixels ContactSheet::drawTitle(const std::string &name, int width)
{
	auto &screen = director().screen();
	Size size{screen.sizeInPixels.width / screen.contentScaleFactor, screen.realSize.height};
	auto cover = make<ColorLayer>(Color{32, 40, 48}, size);
	cover->setPosition((screen.realSize.width - size.width) / 2, 0); // wide windows show more than the scene
	auto label = make<Label>(name, 22.0);
	label->setOverflow(Overflow::shrink);
	// The tile's width comes in pixels and the label wants points. The text also can't be wider
	// than the window, from which it is read.
	label->setDimensions(std::min(size.width, width / screen.contentScaleFactor) - 10, titleHeight);
	label->setAlignment(HAlign::left, VAlign::centre);
	label->setAnchorPoint({0, 1});
	label->setPosition(6, size.height);
	cover->addChild(label);
	// So high an order puts the cover over the rest of the scene; it has to be there while
	// window_.picture() runs and no longer.
	director().scene().addChild(cover, 1 << 20);
	Pixels drawn = window_.picture();
	cover->removeFromParent();
	Pixels title(width, titleHeight);
	// The cover's colour again, 32, 40, 48 being 0x20, 0x28, 0x30, so a title strip wider than the
	// window goes on without an edge.
	std::fill(title.rgba.begin(), title.rgba.end(), 0xff302820);
	// Only the height is cut: the width is still needed to find the rows, and copy() then stops
	// after the title.
	drawn.height = titleHeight;
	copy(drawn, title, 0, 0);
	return title;
}

} // namespace game
