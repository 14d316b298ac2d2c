#pragma once

#include "app/common/helpers/animations.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/commonView/boxes/nodeTips.h"

// Kept whole: an agreed set of names, whoever calls them here. UIUtil.h has what new code takes.
namespace game::UIUtil {

// --- labels
// Without fonts nothing happens. One that wraps is as wide as is allowed, also where the text is shorter.
void labelAutoHeightByFontModel3(Label &label, const Value &text, const std::vector<std::string> &fonts, double maxWidth = 120,
								 bool isUpper = false);
void labelFontModleAdapt(Label &label, const Value &text, const std::vector<std::string> &fonts,
						 double limitWidth);                                // the line must be shorter than that
Ref<Label> createLabel(Node &parent, Point position, double fontSize = 30); // from its left end, above the others

// --- nodes
void SetParent(const Ref<Node> &node, Node &parent, int z = 0); // its actions go on
inline Node &SetNodeHSL(Node &node, const Hsl &shift)
{
	return SetHSL(node, shift), node;
}
// The root of a render group, unless the parent has one of that name.
struct GroupRoot {
	std::string nodeName;
	int groupID = 0, zorder = 0;
};
void createAndSetGroupID(Node &nodeParent, const GroupRoot &root);
void BtnUniteLoadTextures(Button &button, std::string_view frame); // the same picture in all states
void RemoveAllPanel();                                             // closes every screen
// Reaches over a phone's notch, above or below the screen, or both. It doesn't align itself any more.
void iPhoneXToTop(Node &node);
void iPhoneXToBottom(Node &node);
void iPhoneXToFull(Node &node);
// A layout in a parent with its animation: played from one frame to another, or held at the beginning.
PlayingAnim CreatePanelAnimation(std::string_view panelName, const std::string &actionName, const Ref<Node> &addToObj,
								 std::optional<double> startIndex = {}, std::optional<double> endIndex = {});
PlayingAnim CreateAnimationInit(std::string_view panelName, const std::string &actionName, const Ref<Node> &addToObj);

} // namespace game::UIUtil
