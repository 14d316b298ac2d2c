#pragma once

#include "app/common/ItemInfo.h"
#include "engine/widget/Button.h"

// Icons and values that say what they are when a finger lands on them, and small looks of single nodes.
//
//	UIUtil::createSpriteResourceTip(child("iconPower"), {child("labPower")}, {.title = 770001, .desc = 770002});
namespace game::UIUtil {

struct ResourceTip {
	std::optional<ItemInfo> resTab = {}; // a thing, which explains itself; or texts
	Value title = {}, desc = {}, titleParam = {}, descParam = {};
	Ref<Node> parent = {};    // of the touch area; the sprite's
	Ref<Node> scaleNode = {}; // gives way under the finger; the sprite
	std::function<void(Widget &, TouchPhase)> touchCallback = {};
	std::optional<double> arrowShiftX = {}, arrowShiftY = {};
};
// A touch area over the icon and the nodes beside or below it, wherever they move. A second one in the same parent takes the
// place of the first.
void createSpriteResourceTip(const Ref<Node> &sprite, const NodeList &nodes, const ResourceTip &options);
// A panel or row that takes touches itself; the arrow points at posNode.
void setLayoutResourceTip(const Ref<Widget> &layout, const ResourceTip &options, const Ref<Node> &posNode = {});
// A button that explains a thing, and lets a list below it be dragged.
void createBtnResourceTip(const Ref<Button> &button, const ItemInfo &thing, const Ref<Node> &actionTarget);

// Several lines beside the tapped node, each a text, its id or a deferred one.
void showDesListTip(const std::vector<Value> &lines, Node &anchor);

// --- looks. Shifts of a whole subtree: not open yet {0, -40, 0}, locked {0, 0, -50}
struct Hsl {
	int u_dH = 0, u_dS = 0, u_dL = 0; // -180 to 180, -100 to 100
};
void SetHSL(Node &node, const Hsl &shift, bool cascaded = false);
void SetHSLByID(Node &node, int preset, bool cascaded = false); // 0 as it is, 1 grey, 2 not open yet, 3 locked
void SetGray(Node &node, bool isGray);

void showLimitedNumberNode(Node &row, int number); // so many of its equal children, with copies of the first

// How much a purchase counts in the event that rewards spending: "+10" in the upper right corner of its button. Nothing while
// there is no such event. Call it again at MESSAGE_ACTIVITY_PAYTOTAL_UPDATE_BTNPOINT.
void updateTotalPayPoint(Node &parent, int64_t giftID);

} // namespace game::UIUtil
