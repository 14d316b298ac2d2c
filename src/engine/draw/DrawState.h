#pragma once

#include "engine/base/Geometry.h"
#include "engine/node/Object.h"

namespace engine {

class Node;
class Painter;
class ProgramState;
class Texture;

// Hue -180 to 180, saturation and lightness -100 to 100; all 0 leaves a picture as it is.
struct Hsl {
	int hue = 0, saturation = 0, lightness = 0;
	friend bool operator==(Hsl, Hsl) = default;
	friend Hsl operator+(Hsl a, Hsl b) { return {a.hue + b.hue, a.saturation + b.saturation, a.lightness + b.lightness}; }
	static Hsl gray() { return {0, -100, 0}; }
};

struct Blend {
	enum Factor : uint16_t {
		zero = 0,
		one = 1,
		srcColor = 0x300,
		oneMinusSrcColor,
		srcAlpha,
		oneMinusSrcAlpha,
		dstAlpha,
		oneMinusDstAlpha,
		dstColor,
		oneMinusDstColor
	};
	Factor source = one, destination = oneMinusSrcAlpha;
	static Blend additive() { return {one, one}; }
	friend bool operator==(Blend, Blend) = default;
};

// The masks that cut a thing, innermost first: each sprite's alpha at that place of the screen multiplies.
struct MaskChain {
	Ref<Node> sprite;
	const MaskChain *outer = nullptr;
	static bool same(const MaskChain *a, const MaskChain *b);
	bool holds(const Ref<Node> &mask) const;
};

// What a node has of its own beyond opacity and colour. Most nodes have none of it.
struct Look {
	Hsl hsl;
	bool gray = false;        // hsl counts only when this is on
	bool cascadeGray = false; // and reaches the children
	Blend blend;
	uint8_t shine = 255;              // of what is additive, here and below
	bool opacityModifiesColor = true; // pictures are premultiplied; off: opacity changes alpha alone
	Ref<ProgramState> program;        // instead of the plain sprite program
	bool clips = false;               // nothing outside the content size is drawn
	int group = 0;                    // render group: drawn at the place of the group's anchor
	bool groupPassesOn = false, isGroupAnchor = false;
	Ref<Node> mask;
	bool maskSelf = false, maskDescendants = false, joinsMask = false;
	MaskChain chain; // while drawing
};

// The colour of a corner as the GPU gets it.
struct Tint {
	uint8_t r = 255, g = 255, b = 255, a = 255; // premultiplied
	int16_t hue = 0, saturation = 0, lightness = 0, unused = 0;
	friend bool operator==(const Tint &, const Tint &) = default;
};

// What corners must have in common to be drawn in one call.
struct Material {
	const Texture *texture = nullptr; // none: plain colour
	ProgramState *program = nullptr;  // none: the sprite program
	const MaskChain *mask = nullptr;
	Blend blend;
	bool adjusts = false; // some tint has hue, saturation or lightness
	friend bool operator==(const Material &, const Material &) = default;
};

// How a node is to be drawn: what has reached it from above and its own look together.
struct DrawState {
	uint64_t version = 0; // another one whenever something in it has changed; 0: of the scene's root
	uint64_t look = 0;    // the same for all but the place

	// the node's own, not handed down
	ProgramState *program = nullptr;
	const MaskChain *mask = nullptr; // this one is
	Blend blend;
	bool adjusts = false; // hsl is not all 0
	bool opacityModifiesColor = true;
	bool glows = false;  // additive; its alpha is 0, so that it can be drawn together with plain pictures
	uint8_t shine = 255; // of what is additive

	Tint tint; // of a white picture
	Affine world;
	double opacity = 1, red = 1, green = 1, blue = 1; // multipliers
	Hsl hsl;

	Tint tintOf(Color color) const; // of a picture or text of that colour
	void settle();                  // works out tint and takes a new version
	Material material(const Texture *texture) const { return {texture, program, mask, blend, adjusts}; }
};

// How a node was drawn last, kept so that what has not changed costs nothing.
struct alignas(64) Shown {
	uint64_t from = UINT64_MAX, fromLook = UINT64_MAX; // the versions of what came from above
	DrawState own, below;                              // the second is kept up only while there are children
};

// Where a node's corners stood in the last frame. What stands there still is not written again.
struct Kept {
	uint64_t frame = 0;
	uint32_t first = 0, count = 0;
};

// Never the same number twice.
uint64_t nextStamp();

} // namespace engine
