#include "app/game/commonView/items/itemPieces.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/read/ResourceHelper.h"
#include "app/game/commonView/items/ItemLook.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"

namespace game {

ViewRef<commonResourceItem> commonResourceItem::create()
{
	return loadLayout("commonResourceItem")->as<commonResourceItem>();
}

void commonResourceItem::init(const ItemInfo &thing)
{
	Ref<Button> button = child<Button>("btnItem");
	for (auto &[name, frame] : ItemLook::of(thing).pictures)
		if (std::string_view(name) == "iconFrame" && !frame.empty())
			button->loadTextures(frame);
	child<Sprite>("iconItemList")->setSpriteFrame(ResourceHelper::GetResourceImg(thing), false);
	child<Label>("labItemNum")->setString("x" + groupThousands(thing.count));
	resItemFactory::onBtnItem(button, thing);
}

ViewRef<nodeHeadTip> nodeHeadTip::create()
{
	return loadLayout("nodeHeadTip")->as<nodeHeadTip>();
}

nodeHeadTip::nodeHeadTip(Node &layout) : View(layout)
{
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_visit_mail", .addToObj = child("nodeAni")});
}

void nodeHeadTip::initData(const std::string &icon)
{
	if (!icon.empty())
		child<Sprite>("imgHead")->setSpriteFrame(icon, false);
}

} // namespace game
