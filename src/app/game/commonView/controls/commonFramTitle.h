#pragma once

#include "app/common/ui/basePanel.h"

namespace game {

// The title bar of a full screen, "titleBar" of panelFull: its name, the way back, and the rules where there are some.
//
//	child("titleBar")->as<commonFramTitle>()->init(*this, 770001);
class commonFramTitle : public View {
public:
	using View::View;
	// The way back closes the parent. The title is a text, a deferred one or the id of one; without it the layout's stays.
	void init(basePanel &parent, const Value &title = {}, std::optional<int> introduceID = {});
};

} // namespace game
