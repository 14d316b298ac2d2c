#pragma once

#include "engine/node/View.h"
#include "engine/widget/ProgressBar.h"

#include <cmath>

namespace game {

// A ring that fills from its top, seen from the side, with a spark at its end. It stands on the layout of its name.
class CommonEllipseBar : public View {
public:
	explicit CommonEllipseBar(Node &layout) : View(layout) { setPercent(0); }
	void setPercent(double percent)
	{
		bar_->setPercent(percent);
		Size ring = bar_->getContentSize();
		double angle = getPercent() / 100 * 2 * M_PI;
		spark_->setPosition(ring.width / 2 * std::sin(angle), ring.height / 2 * std::cos(angle));
	}
	double getPercent() const { return bar_->getPercent(); }
	void setNodeEffectVisible(bool visible) { spark_->setVisible(visible); }

private:
	Ref<ProgressBar> bar_ = child<ProgressBar>("frame_bar");
	Ref<Node> spark_ = child("Node_effect");
};

} // namespace game
