/*
 * Presents the offer for a first purchase in two screens that share a base box. The base handles
 * the shop and claim buttons, the row of rewards, the purchase status and the choice between two
 * looks; each screen adds its figures and says how a change of look is shown. On opening, a look
 * is chosen first, then figures and buttons are drawn from it. A later choice goes through
 * select(), which stores the new look before it calls showSelected(). The same stored look is sent
 * with the claim, and the message that answers it closes the box.
 */
#include "app/common/ConfigManager.h"
#include "app/common/Hero.h"
#include "app/common/helpers/animations.h"
#include "app/common/helpers/richText.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/offersRead.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/common/ui/boxShape.h"
#include "app/common/ui/msgTip.h"
#include "app/common/ui/scrollColumn.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/CommonItemBase.h"
#include "app/game/commonView/items/heroQualityItem.h"
#include "app/game/commonView/items/resItemFactory.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/events/FirstChargeCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/SourceMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "app/game/gameFlow/mgr/ResMgr.h"
#include "app/game/gameFlow/sdk/SDKMgr.h"
#include "app/game/gameFlow/sdk/ZVKLogEventEnum.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/art/Recipes.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/media/FigurePages.h"
#include "engine/node/Actions.h"
#include "engine/node/Director.h"
#include "engine/text/Label.h"
#include "server/ServerEnum.h"

namespace game {

namespace {

// A thing that comes with the first purchase; it glows while it waits to be claimed.
class firstChargeRewardItem : public CommonItemBase {
public:
	using CommonItemBase::CommonItemBase;
	void init(const ItemInfo &thing)
	{
		refreshData({.tItemInfo = thing});
		updataStatus();
	}
	void updataStatus()
	{
		// Neither before the purchase nor after the claim is there a glow. The mark is set once
		// per cell, and showThings() makes new cells when the status changes.
		bool waits = ctrl<FirstChargeCtrl>().getRewardStatus() == FirstChargeStatusEnum::HAVE_REWARD;
		resItemFactory::markItem(Ref<Node>(&node), waits ? resItemFactory::Mark::glows : resItemFactory::Mark::none);
	}
};

// What both forms of the offer have: the present's two looks, a way to the market, and after the first purchase a button that
// claims it.
class FirstChargeBox : public touchPanel {
protected:
	// Both strings are kept as bare pointers, one in a member and one in a callback, so they must
	// outlive the box; the two screens pass constants.
	FirstChargeBox(Node &layout, const char *shopButton, const char *shopEvent) : touchPanel(layout), shopButton_(shopButton)
	{
		node.as<BoxShape>()->keepHeight(); // for the figures
		// The label has to be turned to html before the derived classes put rich text into it,
		// which they do after this constructor.
		ZadaDChangeTextToHtml(child<Label>("labInfo"));
		child("nodeMask")->addChild(videoMgr->newVideo(*this, {.name = {"recruit_pool_nature"}, .isLoop = true}));
		for (const char *button : {shopButton, "btnGet"})
			child<Button>(button)->enableClickAction(false);
		child<Button>(shopButton)->setClickCallback([shopEvent] {
			gSDKMgr->logEvent(shopEvent);
			// The source is noted before the jump, so that it is already set when the other screen
			// opens.
			ctrl<SourceMgr>().setSource(SourceMgr::SourceType::GiftPack);
			ctrl<SystemJumpCtrl>().JumpTo(FirstChargeRead::getJump());
		});
		child<Button>("btnGet")->setClickCallback([this] { claim(); });
		child<Button>("btnClose")->setClickCallback([this] { closePanel(); });
		// Swaps the two looks: 3 - 1 is 2 and 3 - 2 is 1.
		child<Button>("btnChangeGender")->setClickCallback([this] { select(3 - selectedIndex_); });
	}
	void onMessageListener() override
	{
		listen("MESSAGE_FIRSTCHARGE_GETREWARD", [this] { closePanel(); });
		// A new status changes more than the buttons: updateButtons() also builds the row again,
		// and with it the glow.
		listen("MESSAGE_FIRSTCHARGE_REFRESHSTATUS", [this] { updateButtons(); });
	}
	void onRestore() override { updateButtons(); }
	void onShow(bool) override
	{
		if (gResMgr->isLowDevice())
			gResMgr->call("freeRes_firstCharge", gResMgr->tabFreeRes(true));
	}
	// Takes back what spared() has put in, by emptying the whole set and not by single names.
	void onExitPanel() override { director().pictures().figures().coarse.clear(); }
	// Hands the ID back unchanged, so that it can be wrapped around the argument of a call that
	// makes or updates a figure. The name is then in the set before the figure is drawn. On other
	// machines it does nothing else.
	static int spared(int avatarID) // a weak machine draws it half as sharp while the offer is open
	{
		if (gResMgr->isLowDevice())
			director().pictures().figures().coarse.insert(
				Recipes::whoIn(resourceRead::getAvatarConfig(avatarID)["palaceSpine"].toText()));
		return avatarID;
	}
	void updateButtons()
	{
		// Two of the cases share a button: a reward that waits and one already claimed both show
		// btnGet, and claim() tells them apart.
		bool hasPaid = ctrl<FirstChargeCtrl>().getRewardStatus() != FirstChargeStatusEnum::HAVE_NO_REWARD;
		child(shopButton_)->setVisible(!hasPaid);
		child("btnGet")->setVisible(hasPaid);
		showThings();
	}
	void showThings() // all but who comes himself
	{
		// The row is emptied first, as this runs at the opening, at each restore and at each
		// change of status.
		Ref<Node> row = child("rowThings");
		row->removeAllChildren();
		for (const ItemInfo &thing : resItemFactory::thingsOf(rewardOf(selectedIndex_))) {
			// Partners and heroes are left out of the row because the screens show them as
			// figures.
			if (thing.type == ResourceTypeEnum::PARTNER || thing.type == ResourceTypeEnum::HERO ||
				thing.type == ResourceTypeEnum::HERO_INSTANCE)
				continue;
			Ref<Node> cell = ZadaDCreateCreatorNode("firstChargeRewardItem");
			row->addChild(cell);
			cell->as<firstChargeRewardItem>()->init(thing);
		}
	}
	void claim()
	{
		ctrl<SourceMgr>().setSource(SourceMgr::SourceType::GiftPack);
		// Any other status gets a message instead of a request. The chosen look goes along, since
		// it decides which of the two rewards is meant.
		if (ctrl<FirstChargeCtrl>().getRewardStatus() == FirstChargeStatusEnum::HAVE_REWARD)
			ctrl<FirstChargeCtrl>().requestGetReward(selectedIndex_);
		else
			ZadaDShowMsgTip(i18nt(723306));
	}

	Value offer() const { return FirstChargeRead::getCfg(); }
	// Zero means that the offer has no partner; the same holds for the hero below. The two are
	// independent of each other.
	int64_t partnerID() const { return offer()["partnerID"].toWhole(); }
	int heroID() const { return offer()["heroID"].toInt(); }
	Value rewardOf(int index) const { return offer()[index == 1 ? "reward1" : "reward2"]; } // of a look, 1 or 2
	// Counted from 1: the fourth field of the first entry in the reward. So that entry has to be
	// the partner in both rewards.
	int sexOf(int index) const { return rewardOf(index).at(1).at(4).toInt(); }
	void chooseFirstLook() // as the player likes partners
	{
		// The second look is taken if there is a partner and its sex is the one the player chose,
		// otherwise the first. Without a partner the reward is not searched for a sex at all.
		selectedIndex_ = partnerID() && sexOf(2) == ctrl<BeautyCtrl>().getPartnerOriginalSex() ? 2 : 1;
	}
	void select(int index)
	{
		// A tap on the look already shown does nothing, nor does one during a change.
		if (!stopTouch_ && index != selectedIndex_) {
			selectedIndex_ = index;
			c().call("change", flow([this](Context &) -> Flow<> {
						 stopTouch_ = true;
						 showSelected();
						 // As long as the animations in both versions of showSelected(), which
						 // take 0.3 seconds too; if one of them is made longer, this has to grow
						 // with it.
						 co_await g_t::delay(0.3);
						 stopTouch_ = false;
					 }));
		}
	}
	// Called when selectedIndex_ already holds the new look.
	virtual void showSelected() = 0;

	int selectedIndex_ = 1;

private:
	const char *shopButton_;
	bool stopTouch_ = false; // while the looks change
};

// The partner as woman and as man, side by side: the chosen one stands before the other. Or a hero, or all three.
class FirstChargeMainViewNew : public FirstChargeBox {
public:
	explicit FirstChargeMainViewNew(Node &layout) : FirstChargeBox(layout, "btnJump", ZVKLogEventEnum::Click::MainFirstChargeGo)
	{
		setLocalString(child<Label>("labInfo"), i18nt_rich_html(160100));
		child<Button>("btnLeft")->setClickCallback([this] { select(1); });
		child<Button>("btnRight")->setClickCallback([this] { select(2); });
		// Both parts have a button of this name, so each is looked up within its own part.
		childOf<Button>(*child("nodePartner"), "btnDesc")->setClickCallback([this] {
			gUIMgr->showBox("PartnerHandbookDetail",
							Value::table({{"partnerID", partnerID()}, {"hideFavor", true}, {"sex", sexOf(selectedIndex_)}}));
		});
		childOf<Button>(*child("nodeHero"), "btnDesc")->setClickCallback([this] {
			gUIMgr->showBox("HeroHandbookDetail", Value::table({{"heroID", heroID()}}));
		});
	}
	void onInit()
	{
		child("btnChangeGender")->setVisible(partnerID() != 0);
		child("nodePartner")->setVisible(partnerID() != 0);
		child("nodeHero")->setVisible(heroID() != 0);
		// Partner and hero may both be there. Without a partner no look is chosen, and
		// selectedIndex_ stays at 1, which means reward1.
		if (partnerID())
			showPartner();
		if (heroID())
			showHero();
		// Has to follow showPartner(), because the row of rewards depends on the look chosen
		// there.
		updateButtons();
	}

private:
	void showPartner()
	{
		// The look comes first, since arrange() at the end needs it to know who stands in front.
		chooseFirstLook();
		Ref<Node> part = child("nodePartner");
		for (int index : {1, 2}) {
			int avatar = ctrl<BeautyCtrl>().getBeautyAvatarCfg(partnerID(), sexOf(index))["avatarID"].toInt();
			// Looks count from 1 and the array from 0. The views are kept so that showSelected()
			// can play the answer of the chosen one.
			seats_[index - 1] = gameUnitViewsUtils::createAvatarPalaceView(spared(avatar));
			part->find("seat" + std::to_string(index))->removeAllChildren();
			part->find("seat" + std::to_string(index))->addChild(seats_[index - 1]->getNode());
		}
		part->find("nodeHeroStar")
			->as<heroQualityItem>()
			->init({.rarity = beautyRead::getBeautyRarity(partnerID()), .forceDoLayout = true});
		part->find<Sprite>("iconClan")
			->setSpriteFrame(beautyRead::getClanCfg(beautyRead::getBeautyClan(partnerID()))["icon"].toText(), false);
		for (int index : {1, 2})
			setLocalString(part->find<Label>(index == 1 ? "labNameLeft" : "labNameRight"),
						   i18nt(beautyRead::getBeautyName(partnerID(), sexOf(index))));
		arrange();
	}
	void showHero()
	{
		// In the order of the factions 1 to 5, which is not the order of the file numbers: faction
		// 3 has bg_recruit_07.
		constexpr const char *grounds[] = {"bg_recruit_06.png", "bg_recruit_08.png", "bg_recruit_07.png", "bg_recruit_10.png",
										   "bg_recruit_09.png"};
		Value hero = heroRead::getTemplateCfg(heroID());
		Ref<Node> part = child("nodeHero");
		// Keeps the index into the five grounds valid: a faction of 0 counts as 1, one of 7 as 5.
		int faction = std::clamp(hero["faction"].toInt(), 1, 5);
		part->find("nodeHeroFigure")->removeAllChildren();
		part->find("nodeHeroFigure")
			->addChild(gameUnitViewsUtils::createAvatarPalaceView(spared(heroRead::getHeroAvatar(heroID())))->getNode());
		part->find("nodeHeroStar")->as<heroQualityItem>()->init({.rarity = hero["rarity"].toInt(), .forceDoLayout = true});
		part->find<Sprite>("iconCamp")->setSpriteFrame(gemRead::get_iconCamp(faction), false);
		part->find<Sprite>("bgTitle")->setSpriteFrame(grounds[faction - 1], false);
		setLocalString(part->find<Label>("labName"), i18nt(hero["name"]));
		setLocalString(part->find<Label>("labDesc"), i18nt(106138));
	}
	void showSelected() override
	{
		// The two move 20 apart and back again, 0.15 seconds each way, so that they end where they
		// began.
		constexpr double half = 0.15, shift = 20;
		for (int index : {1, 2}) {
			Ref<Node> seat = child("seat" + std::to_string(index));
			double way = index == 1 ? -shift : shift;
			seat->run(together({scaleTo(2 * half, scaleOf(index)), sequence({moveBy(half, {way, 0}), moveBy(half, {-way, 0})})}));
		}
		// At the widest point the order and the shade change, where it shows least. The scales are
		// left out because scaleTo() is still working on them.
		node.after(half, [this] { arrange(false); });
		node.after(2 * half, [this] { seats_[selectedIndex_ - 1]->playAnimClick(); });
	}
	double scaleOf(int index) const { return index == selectedIndex_ ? 1 : 0.97; }
	// Without scales just the order in depth, the shade and the grey of the nameplates are set,
	// for use in the middle of a change.
	void arrange(bool scales = true) // who was not chosen stands behind, in the shade
	{
		constexpr int shade = -60;
		for (int index : {1, 2}) {
			Ref<Node> seat = child("seat" + std::to_string(index));
			bool isChosen = index == selectedIndex_;
			seat->setLocalZOrder(isChosen ? 2 : 1);
			if (scales)
				seat->setScale(scaleOf(index));
			UIUtil::SetHSL(*seat, {0, 0, isChosen ? 0 : shade}, true);
			UIUtil::SetGray(*child(index == 1 ? "nodeLeft" : "nodeRight"), !isChosen);
		}
	}
	ViewRef<gameUnitBaseView> seats_[2];
};
const Screen<FirstChargeMainViewNew> firstChargeMainViewNewScreen{"FirstChargeMainViewNew"};

// The earlier form: one figure, with what is told of it.
class FirstChargeMainView : public FirstChargeBox {
public:
	explicit FirstChargeMainView(Node &layout) : FirstChargeBox(layout, "btnBuy", ZVKLogEventEnum::Pay::FirstChargeGo)
	{
		// The figure exists already, because members with an initializer are made before this body
		// runs.
		child("nodeFigure")->addChild(figure_->getNode());
		// showSelected() fades the parent node, and without this the figure inside would not fade
		// with it.
		child("nodeFigure")->setCascadeOpacityEnabledEx(true);
	}
	void onInit()
	{
		for (const char *part : {"btnChangeGender", "iconClan", "labClan"})
			child(part)->setVisible(partnerID() != 0);
		setLocalString(child<Label>("labInfo"), i18nt_rich_html(partnerID() ? 160100 : 723302));
		// Before the figure and the buttons, which both read the chosen look.
		chooseFirstLook();
		showFigure();
		updateButtons();
	}

private:
	void showFigure()
	{
		// The partner goes before the hero if the offer names both, as there is room for one
		// figure. It is updated in place and not made anew at each change.
		if (partnerID()) {
			auto &partners = ctrl<BeautyCtrl>();
			int sex = sexOf(selectedIndex_);
			int avatar = partners.getBeautyAvatarCfg(partnerID(), sex)["avatarID"].toInt();
			gameUnitViewsUtils::updateAvatarPalaceView(*figure_, spared(avatar));
			Value clan = beautyRead::getClanCfg(beautyRead::getBeautyClan(partnerID()));
			child<Sprite>("iconClan")->setSpriteFrame(clan["icon"].toText(), false);
			setLocalString(child<Label>("labClan"), i18nt(clan["name"]));
			describe(partners.getPartnerLookCfgData(partnerID(), "name", sex),
					 partners.getPartnerLookCfgData(partnerID(), "introduce", sex));
		} else if (heroID()) {
			Value hero = heroRead::getTemplateCfg(heroID());
			gameUnitViewsUtils::updateAvatarPalaceView(*figure_, spared(heroRead::getHeroAvatar(heroID())));
			describe(hero["name"], hero["story"]);
		}
	}
	void describe(const Value &title, const Value &story)
	{
		setLocalString(child<Label>("labTitle"), i18nt(title));
		setLocalString(child<Label>("labDescription"), i18nt(story));
		// Measured after both texts are in, as their height decides how far the column scrolls.
		// The jump then undoes a position left from the text of the other look.
		UIUtil::fitColumn(*child<ScrollView>("scrollView"), *child<Container>("columnDescription"));
		child<ScrollView>("scrollView")->jumpToTop();
	}
	void showSelected() override
	{
		// The figure is exchanged while it cannot be seen and then fades in, so the change itself
		// stays hidden.
		child("nodeFigure")->setOpacity(0);
		showFigure();
		child("nodeFigure")->run(fadeIn(0.3));
	}
	ViewRef<gameUnitBaseView> figure_ = gameUnitViewsUtils::createAvatarPalaceView();
};
const Screen<FirstChargeMainView> earlier{"FirstChargeMainView"};

} // namespace

} // namespace game
