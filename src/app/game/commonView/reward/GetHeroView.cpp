/*
 * Shows heroes as a strip of cards that appear in turn. onInit() locks the panel against closing,
 * builds the cards unseen and starts the flow tabReward(), which reveals them and moves the strip
 * along. The lock is lifted by letClose() alone, reached either from the flow or from skip(),
 * which stops the flow first. The cards in cards_ belong to the present opening; buildStrip()
 * replaces them each time.
 */
#include "app/game/commonView/reward/GetHeroView.h"

#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/things.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/scrollColumn.h"
#include "app/game/commonView/boxes/ResourceTips.h"
#include "app/game/commonView/boxes/progressTips.h"
#include "app/game/commonView/items/CommonItemView.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/commonView/reward/rewardGlow.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "server/PlayerEnum.h"

namespace game {

const Screen<GetHeroView> getHeroViewScreen{"GetHeroView"};

namespace {

constexpr double gap = 13, margin = 12, cardSeconds = 0.15, scrollSpeed = 830;
constexpr size_t centred = 3; // more of them are a strip that moves
// From this number on the skip button appears, and closing has to wait for the last card or for a
// skip.
constexpr size_t skippable = 10;
// Holds for the shorter lists only.
constexpr size_t closable = 2; // when so many have been seen

} // namespace

// The hero's tag decides between two looks: without one the card wears the pulsing mark of a new
// hero, with one it shows the thing named by the tag and its count.
void RwdHeroObj::init(const ItemInfo &hero)
{
	auto btnTouch = child<Button>("btnTouch");
	btnTouch->passDrags();
	btnTouch->setClickCallback([btnTouch = btnTouch.get(), hero] { resourceMsgUtil::showResTabView(hero, *btnTouch); });
	int heroID = static_cast<int>(hero.id);
	Value row = heroRead::getTemplateCfg(heroID);
	int faction = row["faction"].toInt();
	child<Sprite>("bgHeroColor")->setSpriteFrame(heroRead::getHeroFrameSColor(faction), false);
	child<Sprite>("bgHeroSite01")->setSpriteFrame(heroRead::getHeroFrameS(faction), false);
	child<Sprite>("iconHeroBust")->setSpriteFrame(resourceRead::getAvatarMinisterAvatar(heroRead::getHeroAvatar(heroID)), false);
	setLocalString(child<Label>("labName"), i18nt(row["name"]));
	child("nodeStar")->as<heroQualityItem>()->init({.rarity = row["rarity"].toInt(), .forceDoLayout = true});
	child("nodeNewAni")->setVisible(!hero.tag); // who came twice was turned into something
	child("nodeNewAni")->run(forever(sequence({scaleTo(0.5, 1.08), scaleTo(0.5, 1)})));
	child("nodeExtra")->setVisible(bool(hero.tag));
	if (hero.tag) {
		ItemInfo extra = ItemInfo::from(hero.tag);
		child("nodeExtra")->as<CommonItemView>()->init(extra);
		setLocalString(childOf<Label>(*child("nodeExtra"), "labNum"), i18nt(260025, {{"num", extra.count}}));
	}
	node.setCascadeOpacityEnabledEx(true);
}

// Expects a card made transparent by reset(). It starts at 1.35 of its size and settles at 1
// within 0.3 seconds, while it fades in during the first 0.1.
void RwdHeroObj::runAnimation()
{
	node.stopAllActions();
	node.setScale(1.35);
	node.run(together({fadeIn(0.1), eased(scaleTo(0.3, 1), "EaseBackOut")}));
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_long_reward", .addToObj = child("nodeAni"), .isAutoRemove = true});
}

// Gives the state in which runAnimation() ends, whether that has run, is running or hasn't begun.
// The actions must stop first, or they would go on changing scale and opacity.
void RwdHeroObj::showAtOnce()
{
	node.stopAllActions();
	node.setScale(1);
	node.setOpacity(255);
}

GetHeroView::Args GetHeroView::Args::from(const Value &data)
{
	return {.itemList = thingsOf(data["itemList"]), .title = data["title"], .unSort = data["unSort"].toBool()};
}

GetHeroView::GetHeroView(Node &layout) : basePanel(layout, true)
{
	setCache(true, UIMgr::TIME_FOREVER);
	setPlayOpenSound("sound_common_reward");
	setPlayCloseSound("sound_politics_button_click");
	btnSkip->setClickCallback([this] { skip(); });
}

// Each opening sets the lock, the tips and the skip button anew, since letClose() of an earlier
// one leaves them the other way round.
void GetHeroView::onInit(const Args &args)
{
	setIsHidePrePanel(args.hidePrePanel);
	setBlurBGEnable(!args.hideBlurScreenBG);
	setBlurBGRTRendering(!args.hideRTRendering && !gUIMgr->isWeakDevice);
	showBanner(*this, args.title ? args.title : i18nt(813074));
	// The note appears as soon as one hero in the list carries a tag.
	child("txtAutoDelete")->setVisible(std::any_of(args.itemList.begin(), args.itemList.end(), [](const ItemInfo &hero) {
		return bool(hero.tag);
	}));

	setAutoClose(false);
	setCantNavigateBack(true);
	child("nodeBottomTips")->setVisible(false);
	btnSkip->setVisible(false);
	buildStrip(args.unSort ? args.itemList : resItemFactory::sorted(args.itemList));
	// this view's own context isn't there before it stands in the scene
	node.after(0, [this] { c().call("tabReward", flow(this, &GetHeroView::tabReward)); });
}

// Places the cards by their distance from the beginning of the strip, which is at least as wide as
// the view. Up to three cards are centred if they fit: two of 150 in a view of 600 make a row of
// 313, so x starts at 143.5. Longer lists start at the margin.
void GetHeroView::buildStrip(const std::vector<ItemInfo> &heroes)
{
	scrollView->removeAllChildren();
	cards_.clear();
	Ref<Node> first = loadLayout("RwdHeroObj");
	double width = first->getContentSize().width, count = static_cast<double>(heroes.size()),
		   room = scrollView->getContentSize().width;
	double row = count * width + (count - 1) * gap, content = std::max(row + 2 * margin, room);
	scrollView->setInnerContainerSize({content, scrollView->getContentSize().height});
	double x = heroes.size() <= centred ? (content - row) / 2 : margin;
	for (const ItemInfo &hero : heroes) {
		// The layout loaded for its width serves as the first card, so none is loaded in vain.
		Ref<Node> card = cards_.empty() ? first : loadLayout("RwdHeroObj");
		card->setAnchorPoint({0.5, 0.5});
		card->setPosition(UIUtil::fromBeginning(*scrollView, x + width / 2), scrollView->getContentSize().height / 2);
		scrollView->addChild(card);
		card->as<RwdHeroObj>()->init(hero);
		// Transparent from the start, or the whole strip would be seen before the flow begins.
		card->as<RwdHeroObj>()->reset();
		cards_.push_back(card);
		x += width + gap;
	}
	UIUtil::jumpToBeginning(*scrollView);
}

// Waits 0.4 seconds, then starts a card every 0.15 without waiting for its animation to end. Ten
// cards thus take about 1.9 seconds.
Flow<> GetHeroView::tabReward(vandoContext &)
{
	scrollView->setTouchEnabled(false);
	// The part of the strip that lies outside the view; 0 when all cards fit.
	double hidden = scrollView->getInnerContainerSize().width - scrollView->getContentSize().width;
	bool isLong = cards_.size() >= skippable;
	co_await g_t::delay(0.4);
	btnSkip->setVisible(isLong);
	for (size_t i = 0; i < cards_.size(); i++) {
		// Checked before the third card starts, when two have had their turn. Lists of three to
		// nine get here and call letClose() again at the end, which changes nothing more.
		if (i == closable && !isLong)
			letClose();
		// The fourth card sets off one scroll to the end. Its time follows from the distance: 415
		// hidden points take half a second.
		if (i == centred && hidden > 0)
			UIUtil::scrollToEnd(*scrollView, hidden / scrollSpeed);
		cards_[i]->as<RwdHeroObj>()->runAnimation();
		co_await g_t::delay(cardSeconds);
	}
	// Reached by every list that isn't skipped, and the only call for those of one or two cards or
	// of ten and more.
	letClose();
}

void GetHeroView::letClose()
{
	btnSkip->setVisible(false);
	child("nodeBottomTips")->setVisible(true);
	// Dragging was off during the show; it comes back only where something lies outside the view.
	scrollView->setTouchEnabled(scrollView->getInnerContainerSize().width > scrollView->getContentSize().width);
	setAutoClose(true);
	setCantNavigateBack(false);
}

void GetHeroView::onDestroy(bool, bool byExit)
{
	// What the heroes add to the kingdom's power is told after the popup, but not when it goes
	// because of an exit.
	if (!byExit)
		ZadaDShowKingdomPowerTip({KingdomPowerEnum::HERO, KingdomPowerEnum::HERO_RELATION});
}

void GetHeroView::skip()
{
	// Must come first: a flow still running would start the remaining cards again from their
	// enlarged state.
	c().stop("tabReward");
	for (auto &card : cards_)
		card->as<RwdHeroObj>()->showAtOnce();
	UIUtil::jumpToEnd(*scrollView);
	letClose();
}

} // namespace game
