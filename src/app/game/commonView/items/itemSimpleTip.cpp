/*
 * Puts the name and short description of an item into a tip. init() lays the box out again after
 * changing the texts, so call it before adjustTips(), which places the box beside its target.
 */
#include "app/game/commonView/items/itemSimpleTip.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/itemRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "engine/layout/Container.h"

namespace game {

const Screen<itemSimpleTip> itemSimpleTipScreen{"itemSimpleTip"};

itemSimpleTip::itemSimpleTip(Node &layout) : basePanel(layout)
{
	beTip();
}

void itemSimpleTip::init(const Args &args)
{
	Value row = itemRead::getItemBase(args.id);
	setLocalString(child<Label>("txtName"), i18nt(row["itemName"]));
	setLocalString(child<Label>("txtDesc"), i18nt(row["itemSimpleDesc"]));
	forceDoLayout(*nodeTips);
}

void itemSimpleTip::adjustTips(Node &target)
{
	placeTips(*nodeTips, *child("sp_direction"), target);
}

} // namespace game
