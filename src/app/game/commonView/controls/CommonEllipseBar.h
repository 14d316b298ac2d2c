#pragma once

#include "app/common/helpers/direction.h"
#include "engine/node/View.h"
#include "engine/widget/ProgressBar.h"

#include <cmath>

namespace game {

// A ring that fills from its top, seen from the side, with a spark at its end and a glow within. It stands on the layout of its name.
class CommonEllipseBar : public View {
public:
	explicit CommonEllipseBar(Node &layout) : View(layout)
	{
		for (const char *part : {"frame_base", "frame_bar"})
			child(part)->setScaleX(side_);
		setPercent(0);
	}
	void setPercent(double percent)
	{
		bar_->setPercent(percent);
		Size ring = bar_->getContentSize();
		double angle = getPercent() / 100 * 2 * M_PI;
		spark_->setPosition(side_ * ring.width / 2 * std::sin(angle), ring.height / 2 * std::cos(angle));
		double toMiddle = 50 - std::abs(getPercent() - 50); // a glow rises and grows until the ring is half full, then it sinks
		light_->setPositionY(toMiddle - ring.height / 2);
		light_->setScale(std::max(0.0, toMiddle - 10) / 50);
	}
	double getPercent() const { return bar_->getPercent(); }
	void setNodeEffectVisible(bool visible) { spark_->setVisible(visible); }

private:
	int side_ = VellDFIsRA() ? -1 : 1; // to which it turns
	Ref<ProgressBar> bar_ = child<ProgressBar>("frame_bar");
	Ref<Node> spark_ = child("Node_effect"), light_ = child("Node_light");
};

} // namespace game
