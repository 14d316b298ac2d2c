#pragma once

#include "engine/widget/ImageView.h"

namespace engine {

// Shows a share of its picture: a strip from one side, or a slice like a clock hand's.
class ProgressBar : public ImageView {
public:
	enum Direction { fromLeft, fromRight, fromBottom, fromTop, clockwise, counterClockwise };

	ProgressBar();
	explicit ProgressBar(std::string_view picture, double percent = 0);
	const char *kind() const override { return "ProgressBar"; }

	void setPercent(double percent); // kept within 0 and 100
	double getPercent() const { return percent_; }
	void setDirection(Direction direction); // from the left, unless set
	Direction getDirection() const { return direction_; }
	// On: the picture is cut where the share ends. Off: it is squeezed, so that its rounded end is seen.
	void setCut(bool cut);
	void setBackground(std::string_view picture); // the child "_barBg", behind the bar; it grows with the bar

protected:
	Ref<Node> makeClone() const override { return make<ProgressBar>(); }
	void copyTo(Node &copy) const override;
	void place() override;

private:
	class Picture;
	void fitBackground();

	double percent_ = 0;
	Direction direction_ = fromLeft;
	bool cut_ = true;
	Size fitted_, rim_; // the bar's size at the last fit, and how much larger the background is
};

} // namespace engine
