#pragma once

#include "engine/draw/Sprite.h"
#include "engine/widget/Widget.h"

namespace engine {

// A rectangle that other nodes stand on: see-through, of one colour, of colours that pass into one
// another, or a picture that stretches. It may clip its children, and take touches so that nothing
// behind it does.
class Panel : public Widget {
public:
	Panel() { setAnchorPoint({0.5, 0.5}); }
	explicit Panel(Size size) : Panel() { setContentSize(size); }
	const char *kind() const override { return "Panel"; }

	void setBackGroundColor(Color color) { setBackGroundColor(color, color); }
	void setBackGroundColor(Color top, Color bottom);
	void setBackGroundOpacity(double opacity); // 0: no ground, as at first
	double getBackGroundOpacity() const { return opacity_; }
	void setBackGround(double opacity, Color color = {0, 0, 0, 255});
	void setBackGroundPicture(std::string_view picture);
	const Ref<Sprite> &getBackGroundPicture() const { return picture_; } // as large as the panel; null: none
	void removeBackGround();

protected:
	void draw(Painter &painter, const DrawState &state, bool changed) override;
	Ref<Node> makeClone() const override { return make<Panel>(); }
	void copyTo(Node &copy) const override;
	void onDispose() override;

private:
	Color top_{0, 0, 0, 255}, bottom_{0, 0, 0, 255};
	double opacity_ = 0;
	bool redraw_ = true;
	Kept kept_;
	Ref<Sprite> picture_;
};

} // namespace engine
