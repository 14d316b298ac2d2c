#pragma once

#include "engine/node/Director.h"
#include "engine/node/Touch.h"
#include "engine/widget/Widget.h"

#include <vector>

namespace test {

// All that a finger could press now, also below other things.
inline std::vector<engine::Node *> touchable(const engine::Node &in = engine::director().scene())
{
	std::vector<engine::Node *> found;
	for (auto &child : in.getChildren()) {
		if (!child->isVisible())
			continue;
		auto widget = dynamic_cast<engine::Widget *>(child.get());
		if (widget && widget->isTouchEnabled() && widget->isEnabled())
			found.push_back(widget);
		auto inner = touchable(*child);
		found.insert(found.end(), inner.begin(), inner.end());
	}
	return found;
}

// A finger lands on each of them, and none is lifted.
inline void holdAll()
{
	int finger = 10;
	for (engine::Node *one : touchable()) {
		engine::Size size = one->getContentSize();
		engine::director().touches().touch(finger++, engine::TouchPhase::began, one->toWorld({size.width / 2, size.height / 2}));
	}
}

} // namespace test
