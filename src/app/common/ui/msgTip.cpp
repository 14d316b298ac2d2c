#include "app/common/ui/msgTip.h"

#include "app/common/localized/i18n.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"

namespace game {

using namespace engine;

void ZadaDShowMsgTip(const Value &text)
{
	constexpr int aboveViews = 200;
	Node &scene = director().scene();
	Ref<Node> tip = loadLayout("MsgTip");
	if (!tip)
		return;
	if (Ref<Label> label = tip->find<Label>("txtTip"))
		label->setString(text.isTable() ? i18nt_parse(text).toText() : text.toText());
	if (Ref<Node> former = scene.childByName("MsgTip"))
		former->removeFromParent();
	tip->setAnchorPoint({0.5, 0.5});
	tip->setPosition(director().screen().centre());
	tip->setCascadeOpacityEnabledEx(true);
	scene.addChild(tip, aboveViews, "MsgTip");
	tip->run(sequence({delay(1.2), together({fadeOut(0.4), moveBy(0.4, {0, 60})}), removeSelf()}));
}

} // namespace game
