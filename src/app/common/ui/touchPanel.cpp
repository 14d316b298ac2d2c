#include "app/common/ui/touchPanel.h"

#include "app/common/ui/boxShape.h"
#include "engine/node/Actions.h"

namespace game {

touchPanel::touchPanel(Node &layout) : basePanel(layout, true)
{
	setCustomOpenAniFlag(true);
	setCustomCloseAniFlag(true);
}

// What springs up: the box itself, not the ground of the layout.
Ref<Node> touchPanel::content() const
{
	Ref<Node> main = node.find("nodeMain");
	return main ? main : child("ccsView");
}

void touchPanel::playOpenAni()
{
	Ref<Node> content = this->content();
	node.stopAllActions();
	content->stopAllActions();
	content->setScale(1); // until it stands in the scene: what fills the screen takes its size from there
	auto pop = eased(scaleTo(0.25, 1), "EaseBackOut");
	content->run(sequence({delay(0), call([this, content] {
							   node.as<BoxShape>()->open();
							   content->setScale(0.8);
						   }),
						   pop}));
	node.setOpacity(0);
	node.run(sequence({fadeTo(0.2, 255), call([this] { openBehaviorImp(); })}));
	if (Ref<Node> hint = node.find("txtQuit")) {
		hint->setOpacity(0);
		hint->run(fadeTo(0.4, 255));
	}
}

void touchPanel::onDestroy(bool cleanup, bool byExit)
{
	if (byExit)
		return;
	auto remove = [this] {
		if (auto shape = node.has<BoxShape>())
			shape->restore();
		node.removeFromParent();
	};
	if (cleanup)
		return remove();
	child("ccsView")->setCascadeOpacityEnabledEx(true); // all of it goes with its ground
	content()->run(scaleTo(0.15, 0.9));
	node.stopAllActions();
	node.run(sequence({fadeTo(0.15, 0), call(remove)}));
}

} // namespace game
