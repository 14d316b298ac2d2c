/*
 * Draws one thing in a cell, as a hero or as a resource, and answers a tap on it. init keeps a
 * copy of the info first, because both refresh methods and the later tap read that copy and not
 * the argument. A tap goes to the custom handler if one is set, and to the resource tip otherwise.
 */
#include "app/game/commonView/CommonItemView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/ResourceHelper.h"
#include "app/game/commonView/ResourceTips.h"
#include "engine/draw/Sprite.h"
#include "engine/widget/ScrollView.h"
#include "server/ServerEnum.h"

namespace game {

using engine::Sprite;

CommonItemView::CommonItemView(engine::Node &cell) : View(cell)
{
	btnTouch->setActionTarget(engine::Ref<engine::Node>(&node));
	btnTouch->setSwallowTouches(false);
	btnTouch->setMovableClickDisabled(true);
	btnTouch->setClickCallback([this] { onTouch(); });
}

void CommonItemView::init(const ItemInfo &info, int)
{
	info_ = info;
	bool isHero = info.type == ResourceTypeEnum::HERO;
	child("nodeItem")->setVisible(!isHero);
	child("nodeHero")->setVisible(isHero);
	if (isHero)
		refreshHero();
	else
		refreshResource();
}

void CommonItemView::refreshResource()
{
	child<Sprite>("iconItem")->setSpriteFrame(ResourceHelper::GetResourceImg(info_), false);
	child("iconRare")->setVisible(info_.extra == 1);
	lblCount->setString(ZadaDConvertNumberWithIndentation(static_cast<double>(info_.count)));
	// A count of 0 or less shows no number. init decides this anew each time, so showCount has a
	// lasting effect only when it is called after init.
	lblCount->setVisible(info_.count > 0);
}

void CommonItemView::refreshHero()
{
	int heroID = static_cast<int>(info_.id), faction = heroRead::getTemplateCfg(heroID)["faction"].toInt();
	child<Sprite>("iconHeroAvatar01")->setSpriteFrame(heroRead::getHeroHeadL(heroID), false);
	child<Sprite>("bgHeroColor")->setSpriteFrame(heroRead::getHeroFrameSColor(faction), false);
	child<Sprite>("bgHeroSite01")->setSpriteFrame(heroRead::getHeroFrameS(faction), false);
	lblCount->setVisible(false);
}

void CommonItemView::onTouch()
{
	if (touched_)
		touched_(info_);
	else
		resourceMsgUtil::showResTabView(info_, node);
}

} // namespace game
