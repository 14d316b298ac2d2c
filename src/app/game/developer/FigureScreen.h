#pragma once

#include "app/common/ui/basePanel.h"
#include "engine/media/Skeleton.h"
#include "engine/widget/Button.h"

namespace game::developer {

// Base of the screens on which developers look at figures: what is behind stays, and "btnBack" leads there.
class FigureScreen : public basePanel {
public:
	explicit FigureScreen(Node &layout);

protected:
	// What is touched in this area moves the thing about.
	void dragWith(const Ref<Node> &area, const Ref<Node> &thing, std::function<void(const Touch &)> ended = {});
	Ref<Button> addButton(Point at, Size size, const std::string &title, std::function<void()> act, int z = 1);
	// The movement, if the figure has it; else a line on the console.
	static void playAnimation(Skeleton &figure, const std::string &animName, bool loop = true);
	static Size screenSize();
};

} // namespace game::developer
