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
	std::optional<double> scale = {}; // of the icon; unset: scaled to the usual width
	Point offset = {};                // of the icon
	std::string bg = {};              // the strip, instead of the usual one
	Ref<Node> iconNode = {};          // instead of a picture: anything that is ready
};

// In the middle of the screen, one at a time: the next message takes the place of the last. A plain text or a deferred one.
void ZadaDShowMsgTip(const Value &message, const ToastLook &look = {});

// Several, one after another: they rise, and the older ones make room. With a target, at about the height of its last touch.
void ZadaDShowFloatTip(const Value &message, const Widget *target = nullptr, const ToastLook &look = {});

// Shows what has been won, one thing after another. Calls made while some are still coming use the look of the first call.
// Without a parent they appear in the middle of the screen.
struct RewardTips {
	Ref<Node> parent = {}, itemTemp = {};                     // a cell to copy instead of the usual one...
	void (*fill)(Node &cell, const ItemInfo &item) = nullptr; // ...and what fills it, maybe after the caller has gone
};
void ZadaDShowCustomMsgTip(const std::vector<ItemInfo> &items, const RewardTips &look = {});
void ZadaDRemoveCustomMsgTip(); // those on screen and those to come

void ZadaDSwitchMsgTipOn(); // off: messages are dropped; what has been won still shows
void ZadaDSwitchMsgTipOff();

void ZadaDShowTextTip(const Value &titleID, const Value &msgIDs); // a box with paragraphs

} // namespace game
