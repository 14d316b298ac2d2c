/*
 * Finds nodes by name, by path or all at once, and gives nodes the views that their names call
 * for. extendByName takes the segment after "CCS" from a node's name, looks it up in the table of
 * layoutParts and runs the function found there on the node. The lookups of whole trees share
 * ZadaDGetAllChildrenRecursive, whose order, a parent before what is below it, decides which of
 * two nodes with one name a map keeps.
 */
#include "app/common/helpers/lookup.h"

#include "app/common/helpers/screenFitting.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/util/tables.h"
#include "engine/base/Log.h"
#include "engine/text/Label.h"

namespace game {

std::map<std::string, void (*)(Node &), std::less<>> &layoutParts()
{
	// Made at the first call, so that LayoutPart objects of other .cpp files can enter themselves
	// during static initialisation, in whatever order those files come.
	static std::map<std::string, void (*)(Node &), std::less<>> parts;
	return parts;
}

bool extendByName(const Ref<Node> &node, bool fit)
{
	auto segments = util::split(node->getName(), "_");
	auto mark = std::find(segments.begin(), segments.end(), "CCS");
	// The second test steps past "CCS": for "Top_CCS_commonFramTitle_chat" mark then stands on
	// "commonFramTitle", while a name that ends in "_CCS" has nothing there and is refused.
	if (mark == segments.end() || ++mark == segments.end())
		return false;
	auto part = layoutParts().find(*mark);
	if (part == layoutParts().end()) {
		reportOnce("layout part " + *mark, "no part is named " + *mark);
		return false;
	}
	if (fit)
		ZadaDDeviceFitOffset(*node, *mark);
	part->second(*node);
	return true;
}

Ref<Node> ZadaDGetExtendChildFromCCSByName(const Ref<Node> &parent, std::string_view name, bool fit)
{
	Ref<Node> child = ZadaDGetChildByName(parent, name);
	return child && extendByName(child, fit) ? child : Ref<Node>();
}

Ref<Node> ZadaDGetChildByFullPath(const Ref<Node> &root, const std::vector<std::string> &names)
{
	Ref<Node> node = root;
	for (size_t i = 0; i < names.size() && node; i++)
		node = node->childByName(names[i]);
	return node;
}

NodeList ZadaDGetAllChildrenRecursive(const Node &parent)
{
	NodeList all;
	for (auto &child : parent.getChildren()) {
		all.push_back(child);
		NodeList below = ZadaDGetAllChildrenRecursive(*child);
		all.insert(all.end(), below.begin(), below.end());
	}
	return all;
}

std::map<std::string, Ref<Node>> ZadaDGetAllChildTab(const Node &parent)
{
	std::map<std::string, Ref<Node>> byName;
	for (auto &node : ZadaDGetAllChildrenRecursive(parent))
		byName.emplace(node->getName(), node);
	return byName;
}

std::map<std::string, Ref<Node>> ZadaDGetAllChildFromWidget(const Ref<Node> &root)
{
	std::map<std::string, Ref<Node>> byName;
	if (!root)
		return byName;
	byName[root->getName()] = root;
	for (auto &node : ZadaDGetAllChildrenRecursive(*root))
		byName[node->getName()] = node;
	return byName;
}

Ref<Node> ZadaDGetCSBFather(const Ref<Node> &node)
{
	Ref<Node> layout = node->childByName("ccsView");
	return layout ? layout : node;
}

void ZadaDSetLabelString(const Node &node, std::string_view label, const Value &text)
{
	if (Ref<Label> found = node.find<Label>(label))
		setLocalString(found, text);
}

} // namespace game
