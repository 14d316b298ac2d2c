#include "app/common/ui/UIMgr.h"
#include "app/game/developer/diagnostics/TextPanel.h"
#include "app/game/developer/panel/valueDump.h"
#include "engine/widget/EditBox.h"

// Where the nodes of an open screen stand on this device, and how large they are.
namespace game::developer {

namespace {

class testPrintingNodeWPosView : public TextPanel {
public:
	explicit testPrintingNodeWPosView(Node &layout) : TextPanel(layout)
	{
		setHaveTextField(true);
		on("btnConfirm", [this] { initUI(); });
		initUI();
	}

private:
	void initUI()
	{
		std::string screen = child<EditBox>("boxScreen")->getString(), wanted = child<EditBox>("boxNode")->getString();
		auto view = gUIMgr->getByName(screen);
		if (!view)
			return showText(screen + ": 没有打开");
		Value entries = Value::list();
		if (Node *parent = view->node.getParent())
			add(entries, screen + " Parent", *parent);
		add(entries, screen + " view", view->node);
		addNamed(entries, view->node, wanted);
		showText(dumpString(entries));
	}

	// All of that name; without one those directly below the screen.
	static void addNamed(Value &entries, const Node &in, const std::string &name, int depth = 1)
	{
		constexpr int mostDepth = 30;
		for (const Ref<Node> &child : in.getChildren()) {
			if (name.empty() || child->getName() == name)
				add(entries, child->getName(), *child);
			if (!name.empty() && depth < mostDepth)
				addNamed(entries, *child, name, depth + 1);
		}
	}

	static void add(Value &entries, const std::string &title, const Node &of)
	{
		auto point = [](Point at) { return Value::table({{"x", at.x}, {"y", at.y}}); };
		Size size = of.getContentSize();
		entries.push(Value::list({" size " + title, Value::table({{"width", size.width}, {"height", size.height}})}));
		entries.push(Value::list({title, point(of.toWorld({0, 0}))}));
		entries.push(Value::list({"pos " + title, point(of.getPosition())}));
	}
};
const Screen<testPrintingNodeWPosView> screen{"testPrintingNodeWPosView"};

} // namespace

} // namespace game::developer
