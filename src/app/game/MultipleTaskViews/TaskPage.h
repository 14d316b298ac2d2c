#pragma once

#include "app/common/ui/baseView.h"

namespace game {

// A page of the task hub. It stands on a node of the hub's layout and is there as long as the hub, shown or not.
class TaskPage : public baseView {
public:
	using baseView::baseView;
	void updateView() // it has been chosen, or the link is back
	{
		if (node.isVisible())
			fill();
	}

protected:
	virtual void fill() = 0;
};

} // namespace game
