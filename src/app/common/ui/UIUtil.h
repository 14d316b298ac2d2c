#pragma once

#include "engine/media/Skeleton.h"
#include "engine/text/Label.h"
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
// A label that makes its text smaller gets room for one line, or for two where the text has several words.
void labelAutoHeightByShrinkType(Label &label, const Value &textID, bool isUpper = false, std::optional<double> width = {},
								 std::optional<double> lineSpacing = {});
void labelTitleAutoFit(Label &label, const Value &title, double maxWidth, double maxHeight,
					   bool isUpper = false);               // scaled down, never up
void labelHeightFontSize(Label &label, double heightLimit); // a smaller font, point by point
// Between an offset for small screens (640 wide, 1136 high) and one for large ones (852, 1294).
double countAdaptShiftX(double minShiftX, double maxShiftX);
double countAdaptShiftY(double minShiftY, double maxShiftY);

// --- nodes
void CoverParent(const Ref<Node> &node, Node &parent, int z = 0); // gets another parent, and stays where it is seen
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
