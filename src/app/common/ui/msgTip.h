#pragma once

#include "app/common/ItemInfo.h"
#include "engine/node/Node.h"

namespace engine {
class Widget;
}

// Toasts: short notices over whatever is on screen, which take no touches and go by themselves.
namespace game {

struct ToastLook {
	std::string icon = {};            // a picture before the message
	std::optional<double> scale = {}; // of the icon; as wide as others unless set
	Point offset = {};                // of the icon
	std::string bg = {};              // the strip, instead of the usual one
	Ref<Node> iconNode = {};          // instead of a picture: anything that is ready
};

// In the middle of the screen, one at a time: the next message takes the place of the last. A plain text or a deferred one.
void ZadaDShowMsgTip(const Value &message, const ToastLook &look = {});

// Several, one after another: they rise, and the older ones make room. Beside the last touch of a widget, if there is one.
void ZadaDShowFloatTip(const Value &message, const Widget *target = nullptr, const ToastLook &look = {});

// What has been won, one thing after another. All of a run stand in the parent of its first call; without one in the middle
// of the screen.
struct RewardTips {
	Ref<Node> parent = {}, itemTemp = {};                     // a cell to copy instead of the usual one...
	void (*fill)(Node &cell, const ItemInfo &item) = nullptr; // ...and what fills it, perhaps when who asked has gone
};
void ZadaDShowCustomMsgTip(const std::vector<ItemInfo> &items, const RewardTips &look = {});
void ZadaDRemoveCustomMsgTip(); // those on screen and those to come

void ZadaDSwitchMsgTipOn(); // off: messages are dropped; what has been won still shows
void ZadaDSwitchMsgTipOff();

void ZadaDShowTextTip(const Value &titleID, const Value &msgIDs); // a box with paragraphs

} // namespace game
