#pragma once

#include "engine/draw/DrawNode.h"
#include "engine/widget/Button.h"

// What helps developers to look into the running game. The panel's group "查看" switches the larger ones on.
namespace game::developer {

// --- outlines, that stay until the node goes
struct Bounds {
	bool isCascade = false; // with all below the node
	Rect offsetBound = {};  // added to the box
	int zOrder = 99;
	Color rt{255, 0, 255, 255}, color{255, 0, 0, 255}; // of the outline, of the lower-left corner
};
Ref<DrawNode> ZadaDShowBoundingbox(Node &node, const Bounds &param = {}); // called again, it follows
Ref<DrawNode> ZadaDDrawBorderArea(Size size, Node *target = nullptr, int zOrder = 99);
void VellDrawBoundingBox(Node &target, Color color);

// A button "go" in the upper left corner; on a phone only when it is forced.
Ref<Button> ZadaDTestButton(Node &parent, std::function<void()> fn, bool forceShow = false);

// --- on the console
void ZadaDPrint(const Value &value, const std::string &text = {});
void ZadaDPrintPexTable(const Value &table, int indent = 0);
// False after an error, which the handler may put into words.
bool ZadaDSafeCall(const std::function<void()> &fn, const std::function<std::string(const std::string &error)> &handler = {});

// --- tools
void ZadaDPrintAllBuffInfo(int collectionType); // what strengthens a kind of income
void ZadaDClearUpdatePacker();                  // removes all updates; the game ends after 3 seconds

// The name of a building's node stands over it while the city is touched.
struct TouchName {
	std::string name;
	Point pos = {};
	double scale = 1;
};
void ZadaDShowNameOnTouchEvent(Node &building, const TouchName &param);

} // namespace game::developer
