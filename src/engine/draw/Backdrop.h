#pragma once

#include "engine/draw/Sprite.h"

namespace engine {

// A picture that covers its node and keeps its proportions: what is too much of it is cut off at both sides, or above and
// below. One with a middle (nine-slice) stretches as ever.
class Backdrop : public Sprite {
public:
	using Sprite::Sprite;
	const char *kind() const override { return "Backdrop"; }

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<Backdrop>(); }
};

} // namespace engine
