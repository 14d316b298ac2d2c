/*
 * Turns a picture into textured quads and writes them for the painter. Setters store a value and
 * raise redraw_; the next draw() lets shape() work out the quads in the node's space, from two
 * calls of axis() or from a grid of tiles, and fill() takes their corners through the world
 * matrix. The quads are kept between drawings, so a new setting that forgets redraw_ would not be
 * seen. pixelAt() goes the other way, from a point through the same quads to a pixel.
 */
#include "engine/draw/Sprite.h"

#include "engine/base/Log.h"
#include "engine/draw/ListedFrame.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"

#include <cstring>
#include <span>
#include <tuple>

namespace engine {

// One direction of a stretched picture: where its parts stand in the node and in the shown part of the texture.
struct Sprite::Axis {
	// Four are enough: both ends and the two edges of the middle. A cut axis has its own two ends
	// and at most those two edges between them.
	int count = 0;
	double at[4], texture[4]; // ascending; texture 0 to 1, from the left or the bottom

	void add(double place, double coordinate)
	{
		// Keeps places strictly ascending, so parts without width vanish. At an equal place the
		// later coordinate wins; a place that falls back is dropped.
		if (count > 0 && place <= at[count - 1]) {
			if (place == at[count - 1])
				texture[count - 1] = coordinate;
			return;
		}
		at[count] = place;
		texture[count++] = coordinate;
	}
};

Sprite::Sprite()
{
	setAnchorPoint({0.5, 0.5});
}
Sprite::Sprite(std::string_view picture) : Sprite()
{
	setSpriteFrame(picture);
}
Sprite::Sprite(const Ref<SpriteFrame> &frame) : Sprite()
{
	setSpriteFrame(frame);
}
Sprite::Sprite(const Ref<Texture> &texture) : Sprite()
{
	setTexture(texture);
}

void Sprite::setSpriteFrame(std::string_view picture, bool takeSize)
{
	if (picture.empty()) {
		log("精灵纹理名字为空，请联系客户端程序");
		setSpriteFrame(Ref<SpriteFrame>(), takeSize);
		return;
	}
	setSpriteFrame(director().pictures().frameSoon(picture), takeSize);
}

void Sprite::setSpriteFrame(const Ref<SpriteFrame> &frame, bool takeSize)
{
	frame_ = frame;
	redraw_ = true;
	if (takeSize)
		Node::setContentSize(frame ? frame->size : Size());
}

void Sprite::setTexture(const Ref<Texture> &texture, bool takeSize)
{
	setSpriteFrame(texture ? frameOf(texture) : nullptr, takeSize);
}

void Sprite::setTextureRect(const Rect &pixels)
{
	if (!frame_)
		return;
	director().pictures().finish(*frame_);
	// A frame of its own, since others may hold the old one. The rectangle is in pixels, the size
	// in points: 100 pixels at scale 2 are 50 points.
	auto part = make<ListedFrame>();
	if (auto *listed = dynamic_cast<const ListedFrame *>(frame_.get()))
		part->place = listed->place;
	part->name = frame_->name;
	part->texture = frame_->texture;
	part->scale = frame_->scale;
	part->area = pixels;
	part->size = {pixels.width / part->scale, pixels.height / part->scale};
	setSpriteFrame(part);
}

void Sprite::setFlippedX(bool flipped)
{
	redraw_ |= flippedX_ != flipped;
	flippedX_ = flipped;
}

void Sprite::setFlippedY(bool flipped)
{
	redraw_ |= flippedY_ != flipped;
	flippedY_ = flipped;
}

void Sprite::setMiddle(const Rect &middle)
{
	if (middle_ == middle)
		return;
	middle_ = middle;
	redraw_ = true;
}

void Sprite::setFill(Fill fill)
{
	redraw_ |= fill_ != fill;
	fill_ = fill;
}

void Sprite::setShownPart(const Rect &fractions)
{
	if (fractions == part_)
		return;
	part_ = fractions;
	redraw_ = true;
}

void Sprite::setContentSize(Size size)
{
	redraw_ |= size != getContentSize();
	Node::setContentSize(size);
}

// Places are in the node, coordinates in the shown part. Take a picture 30 wide that stretches
// from 10 to 20. In a node of 60, narrow is 1 and stretch 4, and the places are 0, 10, 50, 60. In
// a node of 16 the fixed parts shrink: least is 4, narrow 12 / 20 = 0.6, stretch 0.4, and the
// places are 0, 6, 10, 16.
Sprite::Axis Sprite::axis(bool vertical) const
{
	const SpriteFrame &frame = *frame_;
	Size size = getContentSize();
	double whole = vertical ? frame.size.height : frame.size.width, length = vertical ? size.height : size.width;
	double shown = (vertical ? frame.area.height : frame.area.width) / frame.scale;
	// A trimmed picture lies inside its whole size: 30 shown of 40 with offset 2 run from 7 to 37.
	double start = (whole - shown) / 2 + (vertical ? frame.offset.y : frame.offset.x), end = start + shown;
	// what stretches, from the left or the bottom
	Rect middle = getMiddle();
	// The middle counts from the top, this axis from the bottom, so its ends change places: y 5
	// and height 10 of 30 become 15 to 25.
	double from = vertical ? whole - middle.top() : middle.x, to = vertical ? whole - middle.y : middle.right();
	if (middle.width <= 0 || middle.height <= 0)
		from = 0, to = whole;
	double fixed = from + whole - to;
	double least = std::min(to - from, length / 4); // else a seam would show between the corners, which shrink for it
	double narrow = fixed > 0 ? std::min(1.0, (length - least) / fixed) : 1;
	double stretch = to > from ? (length - fixed * narrow) / (to - from) : 0;
	auto place = [&](double at) {
		if (at <= from)
			return at * narrow;
		if (at >= to)
			return length - (whole - at) * narrow;
		return from * narrow + (at - from) * stretch;
	};
	Axis axis;
	auto add = [&](double at) { axis.add(place(at), shown > 0 ? (at - start) / shown : 0); };
	add(start);
	if (from > start && from < end)
		add(from);
	if (to > start && to < end)
		add(to);
	add(end);

	// the part of the node that is to be seen
	double low = (vertical ? part_.y : part_.x) * length, high = low + (vertical ? part_.height : part_.width) * length;
	// shape() mirrors the quads later, so the cut is mirrored here first: 0 to 30 of 100 becomes
	// 70 to 100 and ends up at 0 to 30 again.
	if (vertical ? flippedY_ : flippedX_)
		std::tie(low, high) = std::pair(length - high, length - low);
	if (low > 0 || high < length) {
		Axis cut;
		auto between = [&](double at) {
			int i = 1;
			while (i < axis.count - 1 && axis.at[i] < at)
				i++;
			double span = axis.at[i] - axis.at[i - 1];
			return axis.texture[i - 1] + (span > 0 ? (at - axis.at[i - 1]) / span : 0) * (axis.texture[i] - axis.texture[i - 1]);
		};
		low = std::max(low, axis.at[0]);
		high = std::min(high, axis.at[axis.count - 1]);
		if (axis.count < 2 || low >= high)
			return {};
		cut.add(low, between(low));
		for (int i = 0; i < axis.count; i++)
			if (axis.at[i] > low && axis.at[i] < high)
				cut.add(axis.at[i], axis.texture[i]);
		cut.add(high, between(high));
		return cut;
	}
	return axis;
}

// Works out the quads in the node's space. Most pictures have one, which is kept.
void Sprite::shape()
{
	// While the frame is awaited, redraw_ stays up and each drawing tries again.
	redraw_ = frame_ && ListedFrame::isAwaitedIn(*frame_);
	if (redraw_ && quadCount_ > 0) // what was shown stays until it can give way
		return;
	quadCount_ = 0;
	quads_.clear();
	texture_ = frame_ ? frame_->texture : nullptr;
	if (!texture_)
		return;
	Size size = getContentSize();
	auto add = [&](double left, double low, double right, double top, double u0, double v0, double u1, double v1) {
		// Only places are mirrored, not texture coordinates; that turns the picture round.
		if (flippedX_)
			left = size.width - left, right = size.width - right;
		if (flippedY_)
			low = size.height - low, top = size.height - top;
		auto l = float(left), r = float(right), b = float(low), t = float(top);
		Point lowLeft = frame_->textureAt(u0, v0), lowRight = frame_->textureAt(u1, v0), upLeft = frame_->textureAt(u0, v1),
			  upRight = frame_->textureAt(u1, v1);
		Quad quad{{l, r, l, r},
				  {b, b, t, t},
				  {float(lowLeft.x), float(lowLeft.y), float(lowRight.x), float(lowRight.y)},
				  {float(upLeft.x), float(upLeft.y), float(upRight.x), float(upRight.y)}};
		// The first quad goes to quad_; a second one moves it into quads_, because quads() reads
		// the vector for all counts but 1.
		if (quadCount_++ == 0) {
			quad_ = quad;
			return;
		}
		if (quadCount_ == 2)
			quads_.push_back(quad_);
		quads_.push_back(quad);
	};

	if (fill_ == Fill::tiled) {
		Size tile = frame_->size;
		constexpr double most = 64; // a tile of a point's size is a mistake, not a wish for a million quads
		// At most 64 tiles each way: a node 1280 wide gets tiles of at least 20.
		tile.width = std::max(tile.width, size.width / most);
		tile.height = std::max(tile.height, size.height / most);
		if (tile.width <= 0 || tile.height <= 0)
			return;
		for (double y = 0; y < size.height - 0.01; y += tile.height)
			for (double x = 0; x < size.width - 0.01; x += tile.width) {
				// The last tile is cut, not squeezed: in a width of 50, tiles of 20 end with one
				// of 10 whose u stops at 0.5.
				double width = std::min(tile.width, size.width - x), height = std::min(tile.height, size.height - y);
				add(x, y, x + width, y + height, 0, 0, width / tile.width, height / tile.height);
			}
		return;
	}
	Axis x = axis(false), y = axis(true);
	for (int row = 0; row + 1 < y.count; row++)
		for (int column = 0; column + 1 < x.count; column++)
			add(x.at[column], y.at[row], x.at[column + 1], y.at[row + 1], x.texture[column], y.texture[row],
				x.texture[column + 1], y.texture[row + 1]);
}

void Sprite::draw(Painter &painter, const DrawState &state, bool changed)
{
	// A shared frame can get another texture through show() without its sprites being told; the
	// comparison notices it.
	if (redraw_ || (ListedFrame::haveChanged() && frame_ && !(frame_->texture == texture_))) {
		shape();
		changed = true;
	}
	if (Vertex *to = painter.quads(state.material(texture_.get()), quadCount_, &kept_, changed))
		fill(to, state);
}

// Apart from draw(), which has nothing else to do for most sprites in most frames.
[[gnu::noinline]] void Sprite::fill(Vertex *to, const DrawState &state) const
{
	const Affine &m = state.world;
	const auto a = float(m.a), b = float(m.b), c = float(m.c), d = float(m.d), tx = float(m.tx), ty = float(m.ty);
	// A vertex is 16 bytes of x, y, u, v and 12 of tint, which the copies below rely on.
	static_assert(sizeof(Vertex) == sizeof(Four) + 12 && sizeof(Tint) == 12);
	uint64_t color;
	uint32_t rest;
	std::memcpy(&color, &state.tint, 8);
	std::memcpy(&rest, reinterpret_cast<const char *>(&state.tint) + 8, 4);
	auto *at = reinterpret_cast<char *>(to);
	auto write = [&](Four corner) { // x, y, u, v
		std::memcpy(at, &corner, 16);
		std::memcpy(at + 16, &color, 8);
		std::memcpy(at + 24, &rest, 4);
		at += sizeof(Vertex);
	};
	for (const Quad &quad : std::span(quads(), quadCount_)) {
		Four x = quad.x * a + quad.y * c + tx, y = quad.x * b + quad.y * d + ty;
		// Interleaves to x0, y0, x1, y1 and x2, y2, x3, y3; each half of these then joins the u, v
		// of its corner.
		Four low = __builtin_shufflevector(x, y, 0, 4, 1, 5), high = __builtin_shufflevector(x, y, 2, 6, 3, 7);
		write(__builtin_shufflevector(low, quad.lower, 0, 1, 4, 5));
		write(__builtin_shufflevector(low, quad.lower, 2, 3, 6, 7));
		write(__builtin_shufflevector(high, quad.upper, 0, 1, 4, 5));
		write(__builtin_shufflevector(high, quad.upper, 2, 3, 6, 7));
	}
}

Color Sprite::pixelAt(Point inNode) const
{
	Color nothing{0, 0, 0, 0};
	if (frame_)
		director().pictures().finish(*frame_);
	if (!frame_ || !frame_->texture || frame_->texture->pixels().rgba.empty())
		return nothing;
	if (redraw_) { // the next drawing still has to know
		const_cast<Sprite *>(this)->shape();
		const_cast<Sprite *>(this)->redraw_ = true;
	}
	for (const Quad &quad : std::span(quads(), quadCount_)) {
		double x = (inNode.x - quad.x[0]) / (quad.x[1] - quad.x[0]), y = (inNode.y - quad.y[0]) / (quad.y[2] - quad.y[0]);
		// Written so that NaN, from a zero width, fails too. Mirrored quads pass: their negative
		// width divides a negative distance.
		if (!(x >= 0 && x <= 1 && y >= 0 && y <= 1))
			continue;
		auto mix = [&](int part) {
			return quad.lower[part] + (quad.lower[part + 2] - quad.lower[part]) * x + (quad.upper[part] - quad.lower[part]) * y;
		};
		const Pixels &pixels = frame_->texture->pixels();
		int column = int(mix(0) * pixels.width);
		int row = int(mix(1) * pixels.height);
		// A point on the far edge can give a column equal to the width, hence the clamp.
		return pixels.colorAt(std::clamp(column, 0, pixels.width - 1), std::clamp(row, 0, pixels.height - 1));
	}
	return nothing;
}

// The quads aren't copied; a new sprite starts with redraw_ up and works out its own.
void Sprite::copyTo(Node &copy) const
{
	auto &sprite = static_cast<Sprite &>(copy);
	sprite.frame_ = frame_;
	sprite.middle_ = middle_;
	sprite.part_ = part_;
	sprite.fill_ = fill_;
	sprite.flippedX_ = flippedX_;
	sprite.flippedY_ = flippedY_;
	Node::copyTo(copy);
}

void Sprite::onDispose()
{
	frame_ = nullptr;
	texture_ = nullptr;
	quadCount_ = 0;
	quads_.clear();
	Node::onDispose();
}

} // namespace engine
