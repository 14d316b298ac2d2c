#include "app/common/ui/msgTip.h"

#include "app/common/ui/commonPromptTip.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"

namespace game {

using namespace engine;

void ZadaDShowMsgTip(const Value &text)
{
	constexpr const char *name = "PromptStationTip";
	if (Ref<Node> former = director().scene().childByName(name))
		former->removeFromParent();
	auto tip = commonPromptTip::create();
	tip->showTip(text);
	tip->node.setPosition(director().screen().centre());
	tip->addToCurrentScene(name);
	tip->node.run(sequence({delay(1.2), together({fadeOut(0.4), moveBy(0.4, {0, 60})}), removeSelf()}));
}

} // namespace game
