#pragma once

#include "engine/draw/DrawState.h"
#include "engine/draw/Texture.h"
#include "engine/node/Node.h"

#include <string_view>

namespace engine {

struct Vertex;

// A picture on the screen: as it is, stretched, with corners that keep their size (nine-slice), or tiled.
//
// Its content size is the picture's at first; another size stretches the picture. Its position is that of its centre.
class Sprite : public Node {
public:
	Sprite();
	explicit Sprite(std::string_view picture); // "#name" and "name" are the same
	explicit Sprite(const char *picture) : Sprite(std::string_view(picture)) {}
	explicit Sprite(const std::string &picture) : Sprite(std::string_view(picture)) {}
	explicit Sprite(const Ref<SpriteFrame> &frame);
	explicit Sprite(const Ref<Texture> &texture);
	Sprite(std::string_view picture, Size size) : Sprite(picture) { setContentSize(size); }
	const char *kind() const override { return "Sprite"; }

	// The sprite takes the picture's size; without takeSize it keeps the one it has.
	void setSpriteFrame(std::string_view picture, bool takeSize = true);
	void setSpriteFrame(const Ref<SpriteFrame> &frame, bool takeSize = true);
	const Ref<SpriteFrame> &getSpriteFrame() const { return frame_; }
	void setTexture(const Ref<Texture> &texture, bool takeSize = true);
	Ref<Texture> getTexture() const { return frame_ ? frame_->texture : nullptr; }
	void setTextureRect(const Rect &pixels); // from the top left; also beyond a texture that repeats
	Size getPictureSize() const { return frame_ ? frame_->size : Size(); }

	void setFlippedX(bool flipped);
	void setFlippedY(bool flipped);
	bool isFlippedX() const { return flippedX_; }
	bool isFlippedY() const { return flippedY_; }
	// Nine-slice: the part that stretches, in points from the picture's top left; empty: all. At first it is the picture's own.
	void setMiddle(const Rect &middle);
	Rect getMiddle() const { return middle_ ? *middle_ : frame_ ? frame_->middle : Rect(); }
	enum class Fill : uint8_t { plain, tiled };
	void setFill(Fill fill);
	Fill getFill() const { return fill_; }
	// Only this part of the sprite is drawn, in fractions of its size: for bars.
	void setShownPart(const Rect &fractions);

	void setContentSize(Size size) override;
	using Node::setContentSize;
	// The picture's colour at that point of the node, also when it is stretched, or trimmed or turned in its sheet.
	Color pixelAt(Point inNode) const;

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<Sprite>(); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	struct Axis;
	Axis axis(bool vertical) const;
	void shape();
	void fill(Vertex *to, const DrawState &state) const;
	// Four floats that are worked out together; a quad fills a cache line.
	using Four = float __attribute__((vector_size(16)));
	struct Quad {
		Four x, y;         // of the corners in the node, in the order of the painter
		Four lower, upper; // texture coordinates: u, v, u, v
	};
	const Quad *quads() const { return quadCount_ == 1 ? &quad_ : quads_.data(); }

	// what every frame looks at
	Ref<Texture> texture_; // the frame's, when the quads were worked out
	Kept kept_;
	uint32_t quadCount_ = 0;
	bool redraw_ = true;
	Quad quad_;               // the only one of most pictures
	std::vector<Quad> quads_; // all quads of other pictures

	bool flippedX_ = false, flippedY_ = false;
	Fill fill_ = Fill::plain;
	Ref<SpriteFrame> frame_;
	std::optional<Rect> middle_;
	Rect part_{0, 0, 1, 1};
};

} // namespace engine
