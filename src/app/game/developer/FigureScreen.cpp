/*
 * Gives the figure screens their common tools: the way back, dragging, buttons made in code and a
 * checked change of animation.
 */
#include "app/game/developer/FigureScreen.h"

#include "engine/base/Log.h"
#include "engine/node/Director.h"

namespace game::developer {

FigureScreen::FigureScreen(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	child<Button>("btnBack")->setClickCallback([this] { closePanel(); });
}

Size FigureScreen::screenSize()
{
	return director().screen().size;
}

void FigureScreen::dragWith(const Ref<Node> &area, const Ref<Node> &thing, std::function<void(const Touch &)> ended)
{
	if (auto *widget = dynamic_cast<Widget *>(area.get()))
		widget->setTouchEnabled(false); // else it keeps the touches for itself
	// Each move adds only the step since the previous touch point, so the thing doesn't jump to
	// the finger: a step of (5, -2) takes it from (100, 100) to (105, 98). The ended callback may
	// be empty and is tested before it is called.
	director().touches().listen(
		*area,
		{.began = [](const Touch &) { return true; },
		 .moved = [thing](const Touch &touch) { thing->setPosition(thing->getPosition() + touch.current - touch.previous); },
		 .ended = [ended = std::move(ended)](const Touch &touch) { ended ? ended(touch) : void(); },
		 .swallow = true});
}

Ref<Button> FigureScreen::addButton(Point at, Size size, const std::string &title, std::function<void()> act, int z)
{
	auto button = make<Button>("btn_public_29.png");
	button->setContentSize(size);
	button->setTitleText(title);
	button->setPosition(at);
	button->setClickCallback(std::move(act));
	node.addChild(button, z);
	return button;
}

void FigureScreen::playAnimation(Skeleton &figure, const std::string &animName, bool loop)
{
	// The name is looked up first, so a missing animation leaves the current one on track 0
	// running.
	if (figure.findAnimation(animName))
		figure.setAnimation(0, animName, loop);
	else
		log("cant find animation:" + (animName.empty() ? std::string("nil animName") : animName));
}

} // namespace game::developer
