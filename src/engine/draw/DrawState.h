#pragma once

#include "engine/base/Geometry.h"
#include "engine/draw/Program.h"

namespace engine {

class Node;


// Hue -180 to 180, saturation and lightness -100 to 100; all 0 leaves a picture as it is.
struct Hsl {
	int hue = 0, saturation = 0, lightness = 0;
	friend bool operator==(Hsl, Hsl) = default;
	friend Hsl operator+(Hsl a, Hsl b) { return {a.hue + b.hue, a.saturation + b.saturation, a.lightness + b.lightness}; }
};

struct Blend {
	enum Factor : uint16_t { zero = 0, one = 1, srcColor = 0x300, oneMinusSrcColor, srcAlpha, oneMinusSrcAlpha, dstAlpha, oneMinusDstAlpha, dstColor, oneMinusDstColor };
	Factor source = one, destination = oneMinusSrcAlpha;
	friend bool operator==(Blend, Blend) = default;
};

// What a node has of its own beyond opacity and colour. Most nodes have none of it.
struct Look {
	Hsl hsl;
	bool cascadeHsl = false;
	Blend blend;
	Ref<Node> mask;             // a sprite whose alpha at that place of the screen multiplies what is drawn
	bool maskSelf = false, maskDescendants = false;
	Ref<ProgramState> program;  // instead of the plain sprite program
	int group = 0;              // render group: drawn at the place of the group's anchor
	bool groupPassesOn = false, isGroupAnchor = false;
};

// What reaches a node from above while the tree is drawn.
struct DrawState {
	Affine world;
	double opacity = 1, red = 1, green = 1, blue = 1; // multipliers
	Hsl hsl;
	const Node *mask = nullptr;
	int group = 0;
};

} // namespace engine
