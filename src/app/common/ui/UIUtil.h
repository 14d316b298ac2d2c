#pragma once

#include "app/common/helpers/animations.h"
#include "engine/media/Skeleton.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ScrollView.h"

// What screens do with their nodes and labels in passing.
namespace game::UIUtil {

// --- texts that fit their room in every language. Texts are deferred ones or plain; a button's is getTitleRenderer().
extern const std::vector<std::string> usualFonts;                 // font models from large to small
Size GetMeasureSize(const Label &label);                          // of its text, however its box is
Size GetMeasureSizeEx(const Label &label, std::string_view text); // of another one in its look
// The first font model with which the text stands in one line; with the last one it wraps.
void labelAutoHeightByFontModel(Label &label, const Value &text, const std::vector<std::string> &fonts = usualFonts,
								double maxWidth = 120, bool isUpper = false);
// The same, but two lines are as good where the text has several words.
void labelAutoHeightByFontModel2(Label &label, const Value &text, const std::vector<std::string> &fonts = usualFonts,
								 double maxWidth = 120, bool isUpper = false);
// Without a text or without fonts nothing happens. The one that wraps is as wide as is allowed, also where the text is shorter.
void labelAutoHeightByFontModel3(Label &label, const Value &text, const std::vector<std::string> &fonts, double maxWidth = 120,
								 bool isUpper = false);
void labelFontModleAdapt(Label &label, const Value &text, const std::vector<std::string> &fonts,
						 double limitWidth); // the line must be shorter than that
// A label that makes its text smaller gets room for one line, or for two where the text has several words.
void labelAutoHeightByShrinkType(Label &label, const Value &textID, bool isUpper = false, std::optional<double> width = {},
								 std::optional<double> lineSpacing = {});
void labelTitleAutoFit(Label &label, const Value &title, double maxWidth, double maxHeight,
					   bool isUpper = false);               // scaled down, never up
void labelHeightFontSize(Label &label, double heightLimit); // a smaller font, point by point
// Between an offset for small screens (640 wide, 1136 high) and one for large ones (852, 1294).
double countAdaptShiftX(double minShiftX, double maxShiftX);
double countAdaptShiftY(double minShiftY, double maxShiftY);

Ref<Label> createLabel(Node &parent, Point position, double fontSize = 30); // from its left end, above the others

// --- nodes
void SetParent(const Ref<Node> &node, Node &parent, int z = 0);   // its actions go on
void CoverParent(const Ref<Node> &node, Node &parent, int z = 0); // gets another parent, and stays where it is seen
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
void ScrollViewJumpNode(ScrollView &view, const Node &node, double seconds = 0.2,
						bool eased = true); // its upper left corner first
// The head of a lord in his dress {headID, suitID, imageHeadID, headFrameID, avatar}, or the player's own. The node has the
// sprites of the layout "headIcon".
void updateHeadNode(const Node &head, const Value &dress);
void updateMyHeadNode(const Node &head);
struct Spine {
	std::string spine, aniName; // the figure's files; what it does all the time
	double scale = 1;           // below 0: mirrored
	Point offset = {};
	Ref<Node> parent = {};
	int zOrder = 1;
};
Ref<Skeleton> SetSpine(const Spine &figure);
Ref<Node> getSpineRender(const Ref<Skeleton> &figure, Size size); // a picture of it as it stands; it is hidden then

} // namespace game::UIUtil
