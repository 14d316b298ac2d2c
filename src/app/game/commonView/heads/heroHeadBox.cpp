/*
 * Shows a hero as a small head or a larger card and decides what a tap on it does. Both fit a
 * loaded layout into the given node once; init() then redraws the common parts and hands over to
 * fill() for the extras of the card. A tap goes from the button to onBtnSelectHero(), which
 * prefers the handler to the detail page. A null hero means an empty place, which ignores taps.
 */
#include "app/game/commonView/heads/heroHeadBox.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/text/Label.h"

namespace game {

void opensOwnHero(Button &button, int heroID)
{
	button.setMovableClickDisabled(true);
	button.setClickCallback([heroID] { gUIMgr->showBox("HeroHandbookDetail", Value::table({{"heroID", heroID}})); });
}

// A node that isn't made after the layout gets one into it, which fills it.
static void furnish(Node &on, const char *layout)
{
	// A node that already has btnTouch is left alone, so a second layout is never stacked on the
	// first.
	if (on.find("btnTouch"))
		return;
	Ref<Node> head = loadLayout(layout);
	Size room = on.getContentSize(), size = head->getContentSize();
	head->setAnchorPoint({0.5, 0.5});
	// The smaller ratio keeps the whole head inside: a room of 80 x 100 and a head of 160 x 160
	// give 0.5. Without a room the head keeps its own scale.
	if (room.width > 0 && room.height > 0)
		head->setScale(std::min(room.width / size.width, room.height / size.height));
	head->setPosition(room.width / 2, room.height / 2);
	on.addChild(head);
}

heroHeadBox::heroHeadBox(Node &on, const char *layout) : View(on)
{
	furnish(on, layout);
	auto button = child<Button>("btnTouch");
	button->passDrags(); // lists can be dragged by it
	button->setClickCallback([this] {
		if (hero_)
			onBtnSelectHero();
	});
	// Starts empty. With null, init() returns before fill(), which couldn't reach a derived class
	// from this constructor anyway.
	init(nullptr);
}

void heroHeadBox::init(const HeroPtr &hero, int)
{
	hero_ = hero;
	child("nodeHead")->setVisible(bool(hero));
	if (!hero)
		return;
	child<Sprite>("colorHero")->setSpriteFrame(heroRead::getHeroFrameSColor(hero->getElement()), false);
	child<Sprite>("imgHero")->setSpriteFrame(resourceRead::getAvatarHeadL(hero->getAvatarID()), false);
	child<Sprite>("frameHero")->setSpriteFrame(heroRead::getHeroFrameS(hero->getElement()), false);
	child("nodeStar")->as<heroQualityItem>()->init({.rarity = hero->getRarity(), .forceDoLayout = true});
	child<Label>("labLevel")->setString(std::to_string(hero->getLevel()));
	fill(*hero);
}

void heroHeadBox::initData(int heroID)
{
	HeroPtr own = ctrl<heroCtrl>().getHeroInfoByID(heroID);
	init(own ? own : std::make_shared<const Hero>(Hero::of(heroID)));
}

void heroHeadBox::showDetail() const
{
	if (hero_)
		gUIMgr->showBox("HeroHandbookDetail", Value::table({{"heroID", hero_->getHeroID()}, {"hero", toRecord(*hero_)}}));
}

void heroHeadBox::onBtnSelectHero()
{
	// hero_ must be set here; the button's callback checks it before calling.
	if (handler_)
		handler_(*hero_);
	else if (opensDetail_)
		showDetail();
}

heroAvatarItem::heroAvatarItem(Node &on) : heroHeadBox(on, "heroAvatarItem")
{
	child<Button>("btnTouch")->setActionTarget(Ref<Node>(&node));
	child<Button>("btnTouch")->enableClickAction(true, 0.97);
	child<Button>("btnTouch")->setLongPressCallback([this](Button &, TouchPhase phase) {
		// Only the beginning of the long press counts, so one press opens one page.
		if (phase == TouchPhase::began)
			showDetail();
	});
	child<Button>("btnShowDetail")->setClickCallback([this] { showDetail(); });
}

void heroAvatarItem::fill(const Hero &hero)
{
	setLocalString(child<Label>("labelHeroName"), i18nt(heroRead::getHeroName(hero.getHeroID())));
	child<Label>("labPower")->setString(ZadaDConvertNumberWithIndentation(heroCtrl::getHeroPower(hero)));
}

void heroAvatarItem::refuse()
{
	playLock(*child("iconTip"));
}

void heroAvatarItem::setMark(const Mark &mark)
{
	child("nodeSelect")->setVisible(mark.isSelected);
	child("imgPublicHook")->setVisible(mark.isTicked);
	child("iconPowerUp")->setVisible(mark.isRecommended);
	// Only the first character is tested, so icon may be empty but not null.
	child("iconTip")->setVisible(*mark.icon);
	if (*mark.icon)
		child<Sprite>("iconTip")->setSpriteFrame(mark.icon, false);
	// White undoes the grey of an earlier mark on the same card.
	child("nodeHead")->setColor(mark.isRefused ? Color{120, 120, 120} : Color{255, 255, 255});
	child("nodeHead")->setCascadeColorEnabledEx(true);
}

} // namespace game
