#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// A small box beside a tapped control with several lines below one another, each with markup and pictures. The next touch
// closes it, wherever it goes. UIUtil::showDesListTip() opens and places it.
class commonDesListTip : public basePanel {
public:
	struct Line {
		Value desc, descParam = {}, descStyles = {}; // a text, its id or a deferred one
	};
	struct Args {
		std::vector<Line> descList = {};
		Point arrowShift = {};
		std::optional<double> objCountScaleY = {}; // of the control, instead of its parent's
		static Args from(const Value &data);
	};
	explicit commonDesListTip(Node &layout);
	void onInit(const Args &args);
	void adjustTips(Node &control);

private:
	Ref<Node> nodeTips = child("nodeTips"), nodeDes = child("nodeDes");
	NodeList rows_;
	Args args_;
};

} // namespace game
