#pragma once

#include "engine/draw/Painter.h"
#include "engine/widget/Widget.h"

namespace engine {

// A rectangle of the node's colour, or of two colours that pass into one another. It stands by its lower-left
// corner, and takes and swallows touches when asked (setTouchEnabled).
class ColorLayer : public Widget {
public:
	explicit ColorLayer(Color color = {0, 0, 0, 255}, Size size = {});
	const char *kind() const override { return "ColorLayer"; }

	void setGradient(Color from, Color to, Point direction = {0, -1}); // the direction in which it goes from one to the other

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<ColorLayer>(); }
	void copyTo(Node &copy) const override;

private:
	struct Gradient {
		Color from, to;
		Point direction;
	};
	std::optional<Gradient> gradient_;
	bool redraw_ = true;
	Kept kept_;
};

} // namespace engine
