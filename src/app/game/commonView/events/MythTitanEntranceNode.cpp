/*
 * Makes a layout's button open the titan event and puts the current titan's picture on it. The
 * constructor sets the button up and calls update() once.
 */
#include "app/game/commonView/events/MythTitanEntranceNode.h"

#include "app/common/read/MythTitanRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/MythTitanCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/Button.h"

namespace game {

MythTitanEntranceNode::MythTitanEntranceNode(Node &on) : View(on)
{
	auto button = child<Button>("btnActivity");
	button->setMovableClickDisabled(true);
	button->setActionTarget(Ref<Node>(&node));
	button->setClickCallback([] { ctrl<MythTitanCtrl>().openEvent(); });
	update();
}

void MythTitanEntranceNode::update()
{
	int titanID = ctrl<MythTitanCtrl>().getTitanID();
	std::string picture = MythTitanRead::getMythBossThemeEnterScene(titanID);
	auto place = MythTitanRead::getMythBossThemeEnterSceneOffset(titanID);
	auto scene = child<Sprite>("imgScene");
	// A titan without a picture of its own gets this one.
	scene->setSpriteFrame(picture.empty() ? "bg_MythTitan_19.png" : picture, false);
	Size room = scene->getParent()->getContentSize();
	// The offset counts from the parent's middle: in 600 by 300, an offset of (20, -10) gives
	// (320, 140).
	scene->setPosition(room.width / 2 + place.x, room.height / 2 + place.y);
}

} // namespace game
