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
		std::vector<std::pair<std::string, Node *>> nodes;
		if (Node *parent = view->node.getParent())
			nodes.emplace_back(screen + " Parent", parent);
		nodes.emplace_back(screen + " view", &view->node);
		addNamed(nodes, view->node, wanted);
		showText(dumpString(describe(nodes)));
	}

	// All of that name; without one three levels below the screen: down to the rows of a list, each by itself.
	static void addNamed(std::vector<std::pair<std::string, Node *>> &nodes, const Node &in, const std::string &name,
						 int depth = 1)
	{
		int mostDepth = name.empty() ? 3 : 30;
		for (const Ref<Node> &child : in.getChildren()) {
			if (name.empty() || child->getName() == name)
				nodes.emplace_back(child->getName() + " index = " + std::to_string(nodes.size() - 1), child.get());
			if (depth < mostDepth)
				addNamed(nodes, *child, name, depth + 1);
		}
	}

	// First how large they are, then where in the world, then where in their parents.
	static Value describe(const std::vector<std::pair<std::string, Node *>> &nodes)
	{
		auto point = [](Point at) { return Value::table({{"x", at.x}, {"y", at.y}}); };
		Value entries = Value::list();
		for (auto &[title, one] : nodes) {
			Size size = one->getContentSize();
			entries.push(Value::list({" size " + title, Value::table({{"width", size.width}, {"height", size.height}})}));
		}
		for (auto &[title, one] : nodes)
			entries.push(Value::list({title, point(one->toWorld({0, 0}))}));
		for (auto &[title, one] : nodes)
			entries.push(Value::list({"pos " + title, point(one->getPosition())}));
		return entries;
	}
};
const Screen<testPrintingNodeWPosView> testPrintingNodeWPosViewScreen{"testPrintingNodeWPosView"};

} // namespace

} // namespace game::developer
