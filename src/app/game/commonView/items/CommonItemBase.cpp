/*
 * Draws a thing into a reusable square cell and answers its tap. refreshData() applies the options
 * and passes the thing to draw(), which takes its look from ItemLook, loads another layout if the
 * present one doesn't match, and sets the pictures only when needed. Number and time limit are
 * renewed for the same thing too. The replacement button is settled before the level, whose
 * visibility depends on it. A tap goes to the custom handler, or else to the explanation.
 */
#include "app/game/commonView/items/CommonItemBase.h"

#include "app/common/helpers/animations.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/resourceReplaceRead.h"
#include "app/common/read/skinRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/items/ItemLook.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/items/thingsPanel.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/SkinCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "server/ResourceEnum.h"

namespace game {

constexpr int appearing = 1; // the tag of its action

namespace {

// Digits can be read in small cells too: they keep their size on the screen, and long ones are said in short.
void showNumber(Label &number, const std::string &text, int64_t count)
{
	constexpr double usual = 24, small = 0.8, smaller = 0.68, tiny = 0.5;
	double scale = 1;
	// Multiplying up the tree gives the scale on screen: a cell at 0.75 in a page at 0.8 counts as
	// 0.6. The two named nodes are left out, so a number set while they open doesn't come out too
	// large.
	for (const Node *at = &number; at; at = at->getParent())
		if (at->getName() != "nodeMain" && at->getName() != "nodeScale") // a box that springs up, a page that unrolls
			scale *= at->getScaleX();
	// At 0.75 a count of 12000 is shortened and 9999 isn't; below 0.5 shortening starts at 1000.
	// From 0.8 on the full text stays.
	int64_t longest = scale < tiny ? 999 : 9999;
	std::string shown = scale < small && count > longest ? ZadaDConvertNumberWithUnit(double(count)) : text;
	double least = scale < smaller && shown.size() > 4 ? 18 : 20; // "7,900" has no more room
	// Dividing by the scale keeps the height on screen: at 0.6, "7,900" gets 18 / 0.6 = 30. At 1
	// the usual 24 wins, and the floor of 0.1 prevents a division by zero.
	number.setFontSize(std::max(usual, std::round(least / std::max(scale, 0.1))));
	number.setString(shown);
}

} // namespace

ViewRef<CommonItemBase> CommonItemBase::create()
{
	return loadLayout("CommonItemBase")->as<CommonItemBase>();
}

CommonItemBase::CommonItemBase(Node &cell) : View(cell)
{
	btnTouch->setActionTarget(nodeItemScale);
	btnTouch->enableClickAction(true, 0.96);
	btnTouch->passDrags();
	btnTouch->setClickCallback([this] {
		if (touched_)
			touched_(info_);
		else
			defaultTouchHandler();
	});
}

void CommonItemBase::refreshData(const Options &options)
{
	// Unset optional values leave the cell as it was, but the touch handler is overwritten by each
	// call: a reused cell loses it unless it is passed again.
	if (options.itemScale)
		setItemScale(*options.itemScale);
	if (options.itemSize)
		setItemContentSize(*options.itemSize);
	touched_ = options.customTouchHandler;
	btnTouch->setSwallowTouches(options.bSwallowTouches);
	if (options.nodeScroll)
		setScroll(options.nodeScroll);
	if (options.buttonGroup)
		btnTouch->setButtonGroup(options.buttonGroup);
	child("iconHook")->setVisible(options.isShowComplete);
	// Has to be set before draw(), which reads it through showReplacement().
	isHideReplaceRes_ = options.isHideReplaceRes;
	draw(options.tItemInfo, options.itemTextColor, options.forceUpdate);
}

void CommonItemBase::setItemContentSize(Size size)
{
	node.setContentSize(size);
	nodeItemScale->setPosition(size.width / 2, size.height / 2);
}

void CommonItemBase::draw(const ItemInfo &info, std::optional<Color> textColor, bool all)
{
	// Must be worked out before info_ is overwritten. The count isn't compared, since the number
	// is set anew anyway.
	bool isSame = isDrawn_ && !all && info.type == info_.type && info.id == info_.id && info.extra == info_.extra;
	info_ = info;
	showReplacement();
	ItemLook look = ItemLook::of(info);
	Ref<Node> shown = nodeItemParent->getChildren().empty() ? nullptr : nodeItemParent->getChildren().front();
	if (!shown || shown->getName() != look.prefab) {
		nodeItemParent->removeAllChildren();
		// Without a prefab the cell stays bare, and the next draw is a full one.
		isDrawn_ = !look.prefab.empty();
		if (!isDrawn_)
			return;
		// A freshly loaded layout has to be filled even if the thing is the same.
		isSame = false;
		shown = loadLayout(look.prefab);
		nodeItemParent->addChild(shown);
	}
	if (!isSame) {
		for (auto &[name, frame] : look.pictures) {
			Ref<Sprite> picture = childOf<Sprite>(*shown, name);
			picture->setVisible(!frame.empty());
			if (!frame.empty())
				picture->setSpriteFrame(frame, false);
		}
		if (Ref<Node> stars = shown->find("nodeStar"))
			stars->as<heroQualityItem>()->init({.rarity = look.stars, .forceDoLayout = true});
		if (Ref<Label> level = shown->find<Label>("lblHeroLv")) {
			setLocalString(level, i18nt(140010, {{"level", look.level}}));
		}
	}
	if (Ref<Node> level = shown->find("lblHeroLv")) // where it says what comes instead, nobody comes
		level->setVisible(look.level > 0 && !(node.find("btnReplace") && node.find("btnReplace")->isVisible()));
	if (Ref<Node> limit = shown->find("nodeItemLimit")) { // time passes, also for the same thing
		limit->setVisible(bool(look.limitTime));
		setLocalString(childOf<Label>(*shown, "labItemLimit"), look.limitTime);
	}
	if (Ref<Label> number = shown->find<Label>("labNum")) {
		// A range passes 0 as its count, so its text is never shortened.
		showNumber(*number, look.count, info.range ? 0 : info.count);
		number->setVisible(!look.count.empty());
		number->setTextColor(textColor.value_or(Color{255, 255, 255}));
	}
}

void CommonItemBase::setHideReplaceRes(bool hides)
{
	isHideReplaceRes_ = hides;
	showReplacement();
}

void CommonItemBase::showReplacement()
{
	auto instead = isHideReplaceRes_ ? std::vector<ItemInfo>() : resourceReplaceRead::getReplaceList(info_.type, info_.id);
	bool isForGood = info_.type != ResourceTypeEnum::SKIN || // one that ends some day lasts longer then
					 ctrl<SkinCtrl>().getSkinData(skinRead::getLookID(info_.id))["timestamp"] == 0;
	bool isShown = !instead.empty() && isForGood && ResourceHelper::haveResource(info_.type, info_.id);
	// With nothing to show, a button is only looked for in order to hide it, and may be missing.
	Ref<Button> btnReplace = isShown ? child<Button>("btnReplace") : node.find<Button>("btnReplace");
	if (!btnReplace)
		return;
	btnReplace->setVisible(isShown);
	if (isShown)
		btnReplace->setClickCallback([instead] { gUIMgr->showBox<ResourceReplace>({instead}); });
}

void CommonItemBase::showCount(bool shows)
{
	// Holds until the next draw, which sets the visibility again by the text.
	if (Ref<Node> number = nodeItemParent->find("labNum"))
		number->setVisible(shows);
}

void CommonItemBase::prepareAppearAni()
{
	node.stopAllActions();
	node.setCascadeOpacityEnabledEx(true);
	node.setOpacity(0);
}

void CommonItemBase::showAppearAni(Appear how)
{
	node.run(fadeIn(0.1));
	nodeItemScale->stopActionByTag(appearing);
	double rest = nodeItemScale->getScale();
	// It shrinks back to the scale it had: 0.5 starts at 0.8. The fade runs on the outer node,
	// apart from this.
	nodeItemScale->setScale(rest * 1.6);
	nodeItemScale->run(eased(scaleTo(0.28, rest), "EaseBackOut"), appearing);
	ZadaDPlayCreatorAnim(*this, {.layout = how == Appear::rare ? "effect_ui_item_rare_appear" : "effect_ui_report_05",
								 .addToObj = child("nodeAppearAni"),
								 .isAutoRemove = true});
}

void CommonItemBase::defaultTouchHandler()
{
	if (info_.type == ResourceTypeEnum::ITEM)
		resourceMsgUtil::showItemTips(info_, *btnTouch);
	else
		resourceMsgUtil::showResTabView(info_, *btnTouch);
}

} // namespace game
