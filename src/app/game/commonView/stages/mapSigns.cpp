/*
 * Fills and moves three kinds of signs on a map: a stage with a light, a bubble with an item, and
 * the door to a system. Their constructors connect the buttons once, and the later calls only
 * change what is shown or what those buttons read at a tap. A cell can therefore be filled again
 * without connecting anything anew.
 */
#include "app/game/commonView/stages/mapSigns.h"

#include "app/common/developer.h"
#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/mainSectionRead.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

namespace game {

// --- a stage for what it yields

ResSectionItem::ResSectionItem(Node &layout) : View(layout)
{
	// The button's actions are played on the whole sign, so name and light move along with it.
	child<Button>("btnResSection")->setActionTarget(Ref<Node>(&node));
}

void ResSectionItem::setSectionID(int sectionID)
{
	setLocalString(child<Label>("labSectionName"), i18nt(mainSectionRead::getName(sectionID)));
	developer::showLabel(node, std::to_string(sectionID), {node.getContentSize().width / 2, node.getContentSize().height + 35});
}

void ResSectionItem::setClickCallback(std::function<void()> clicked)
{
	child<Button>("btnResSection")->setClickCallback(std::move(clicked));
}

void ResSectionItem::playAnimation()
{
	// Without this a second call, such as setBattleEnabled(true) twice, would lay one light over
	// another.
	stopAnimation();
	child("nodeAni")->addChild(ZadaDCreatAnimation("effect_battlechapter_section_loop"));
}

void ResSectionItem::stopAnimation()
{
	child("nodeAni")->removeAllChildren();
}

// --- what a stage gives

SectionRewardItem::SectionRewardItem(Node &layout) : View(layout)
{
	auto button = child<Button>("btn");
	// The touch also goes on to what lies beneath the bubble.
	button->setSwallowTouches(false);
	// shown_ is read at the tap and not here, so the answer fits the latest init; without an item
	// the tap does nothing.
	button->setClickCallback([this] {
		if (shown_.id)
			resourceMsgUtil::showResTabView(shown_, *child("iconItem"));
	});
}

void SectionRewardItem::init(const std::vector<ItemInfo> &rewards)
{
	auto item =
		std::find_if(rewards.begin(), rewards.end(), [](const ItemInfo &one) { return one.type == ResourceTypeEnum::ITEM; });
	// If no reward is of type ITEM, an empty ItemInfo replaces the former one. Otherwise a cell
	// used again would still show and explain the item it had before.
	shown_ = item == rewards.end() ? ItemInfo() : *item;
	child("iconItem")->setVisible(shown_.id != 0);
	if (shown_.id)
		child<Sprite>("iconItem")->setSpriteFrame(ResourceHelper::GetResourceImg(shown_), false);
}

void SectionRewardItem::setBubbleShowType(BubbleShowType type)
{
	child("frameGolden")->setVisible(type == GOLDEN_REWARD);
}

void SectionRewardItem::playAnimation()
{
	stopAnimation();
	child("nodeAni")->run(boxShake());
}

void SectionRewardItem::stopAnimation()
{
	// Stopping can catch the shake halfway, so the node is set upright again; playAnimation relies
	// on this too and starts from 0.
	child("nodeAni")->stopAllActions();
	child("nodeAni")->setRotation(0);
}

// --- the way into a system

outerCityEnterItem::outerCityEnterItem(Node &layout) : View(layout)
{
	// A locked door tells why it is locked, and its handler isn't called. An open one without a
	// handler does nothing.
	child<Button>("btnClick")->setClickCallback([this] {
		if (!isUnlock_)
			ctrl<SystemUnlockCtrl>().tipSysLock(data_.sysID);
		else if (data_.handler)
			data_.handler(*this);
	});
}

void outerCityEnterItem::init(Data data)
{
	// The badges are cleared here, so updateTips has to come after init. The lock isn't touched:
	// it stays as the last updateUnlock left it.
	data_ = std::move(data);
	child<Button>("btnClick")->setLocalTitleText(i18nt(data_.title));
	updateTips(0);
}

void outerCityEnterItem::updateUnlock(bool isUnlock)
{
	isUnlock_ = isUnlock;
	child("nodeLock")->setVisible(!isUnlock);
}

void outerCityEnterItem::updateTips(int tipsNum, bool isNew)
{
	// New goes before waiting, and the two badges are never seen together: (3, true) shows
	// iconNew, (3) shows iconPrompt, (0) shows neither. The number itself isn't written anywhere.
	child("iconNew")->setVisible(isNew);
	child("iconPrompt")->setVisible(!isNew && tipsNum > 0);
}

} // namespace game
