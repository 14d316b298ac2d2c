#pragma once

#include "engine/draw/Sprite.h"

namespace game {

// A reward that can't be had yet shows in full colour, so that one wants it, with a small lock in its corner.
inline void showWaitLock(Node &cell, bool isShown)
{
	constexpr const char *name = "iconWaits";
	constexpr double edge = 38, inwards = 12;
	Ref<Node> lock = cell.childByName(name);
	if (!lock && !isShown)
		return;
	if (!lock) {
		lock = make<Sprite>("icon_lock", Size{edge, edge});
		cell.addChild(lock, 10, name);
	}
	lock->setPosition(inwards, cell.getContentSize().height - inwards);
	lock->setVisible(isShown);
}

} // namespace game
