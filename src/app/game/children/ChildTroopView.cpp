/*
 * Opens two boxes from a child passed as a record. The gift box copies the child, and a tap on a
 * talent sends the gift request and closes the box. Its info button passes the same child on, by
 * screen name, to the troop box, which sorts the troops and fills one cell for each. Both boxes
 * work from the child as it was on opening, so later changes to it do not show.
 */
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/childRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/scrollColumn.h"
#include "app/common/ui/touchPanel.h"
#include "app/game/children/childLooks.h"
#include "app/game/commonView/boxes/nodeTips.h"
#include "app/game/commonView/figures/gameUnitViews.h"
#include "app/game/commonView/items/itemRows.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/Container.h"
#include "engine/widget/ScrollView.h"

// The plain ways to a child's present and to its troops: the talents' buttons, and a list of all troops with what each one asks
// for.
namespace game {

namespace {

// The order matters: index i also picks child.talent[i], and gear is i + 1, so the second name
// goes with talent[1] and gear 2.
constexpr const char *talentNames[] = {"nodePhysique", "nodeWisdom", "nodeCommand"};

// The counterpart of toRecord in the gift box's info button: the whole child travels, not just its
// ID.
struct ChildArgs {
	Child child;
	static ChildArgs from(const Value &data) { return {fromRecord<Child>(data)}; }
};

// fill reads the row that init has stored, so init has to come first.
class TroopCell : public View {
public:
	using View::View;
	void init(const Value &troop) { troop_ = troop; }
	void fill(const Child &child, const Ref<ScrollView> &list)
	{
		Value base = ChildCtrl::getTroopBase(child, troop_["troopsType"].toInt());
		bool isReady = ChildCtrl::isTroopCanCommand(child, troop_);
		setLocalString(View::child<Label>("labTroopName"), i18nt(base["troopName"]));
		View::child<Sprite>("imgGuardSoldier")->setSpriteFrame(base["troopImage"].toText(), false);
		View::child("labTroopLockState")->setVisible(isReady);
		View::child("bgShade")->setVisible(!isReady);
		View::child("nodeChildAttribute")->setVisible(!isReady);
		for (size_t i = 0; i < std::size(talentNames); i++) {
			constexpr Color met{255, 255, 255}, missing{255, 130, 110};
			// Lists in the data count from 1 and talent[] from 0. Limits of 30, 0 and 50 show the
			// first and third talents and hide the second; a talent that equals its limit counts
			// as met.
			int least = troop_["talentAttributeLimitClient"].at(int64_t(i) + 1).toInt();
			Ref<Node> talent = View::child(talentNames[i]);
			talent->setVisible(least > 0);
			childOf<Label>(*talent, "labValue")->setString(std::to_string(least));
			childOf<Label>(*talent, "labValue")->setTextColor(child.talent[i] >= least ? met : missing);
		}
		// Has to follow the loop, which decides what is visible and how wide the numbers are.
		forceDoLayout(*View::child("nodeChildAttribute"));
		auto button = View::child<Button>("btnTouch");
		// The button covers part of a scrolling list, so a drag that starts on it must still move
		// the list.
		button->passDrags();
		button->setCheckScroll(list);
		// The child is copied into the callback, because the reference is good only during fill
		// and the tap comes later.
		button->setClickCallback([child, id = base["index"].toInt()] { children::showTroopDetail(child, id, true); });
	}

private:
	Value troop_;
};

class ChildTroopView : public touchPanel {
public:
	using touchPanel::touchPanel;
	using Args = ChildArgs;
	void onInit(const Args &args)
	{
		const Child &who = args.child;
		children::showStars(*this, who.rarity);
		for (size_t i = 0; i < std::size(talentNames); i++)
			childOf<Label>(*childOf<Node>(*child("rowTalents"), talentNames[i]), "labValue")
				->setString(std::to_string(who.talent[i]));
		std::vector<Value> troops = childRead::getCommandTroops(who.rarity);
		// false sorts before true, so negating readiness puts the ready troops first, and the
		// index orders the troops within both groups: a ready troop 7 stands before a locked troop
		// 2.
		std::sort(troops.begin(), troops.end(), [&](const Value &a, const Value &b) {
			return std::pair(!ChildCtrl::isTroopCanCommand(who, a), a["index"].toInt()) <
				   std::pair(!ChildCtrl::isTroopCanCommand(who, b), b["index"].toInt());
		});
		Ref<ScrollView> scroll = child<ScrollView>("nodeScrollView");
		auto row = child<Container>("rowTroops");
		// The lambda borrows who and scroll, so it may run only while onInit does.
		showRows<TroopCell>(child("_nodeTroopInfo"), troops, [&](TroopCell &cell) { cell.fill(who, scroll); });
		UIUtil::fitRow(*scroll, *row);
	}
};
const Screen<ChildTroopView> troops{"ChildTroopView"};

// One tap gives the present.
class ChildChooseGiftViewOld : public touchPanel {
public:
	// The callbacks are set while child_ is still empty. They read it through this when tapped, by
	// which time onInit has filled it.
	explicit ChildChooseGiftViewOld(Node &layout) : touchPanel(layout)
	{
		child<Button>("btnTroopInfo")->setClickCallback([this] { gUIMgr->showBox("ChildTroopView", toRecord(child_)); });
		for (size_t i = 0; i < std::size(talentNames); i++)
			childOf<Button>(*child(talentNames[i]), "btnGive")
				->setClickCallback(
					[this, gear = int(i) + 1] {
						// The test is whether this phase has a gift for the gear; the index is
						// merely what the request carries. The box closes either way.
						if (int formerGift = ChildCtrl::getGiftIndex(child_, gear); childRead::getGift(child_.phase, gear))
							ctrl<ChildCtrl>().reqPhaseGift(child_.uniqueID, formerGift);
						closePanel();
					},
					"sound_quarters_heirs_growthgift");
	}
	using Args = ChildArgs;
	void onInit(const Args &args)
	{
		child_ = args.child;
		// Without a look for this image and phase the figure is left out, and the talents below
		// are still filled.
		if (Value look = childRead::getChildImage(child_.imageID, child_.phase)) {
			auto figure = gameUnitViewsUtils::createAvatarPalaceView(look["image"].toInt());
			figure->setExtraScale(0.46);
			figure->playAnimFullGrow();
			child("nodeImage")->addChild(figure->getNode());
		}
		for (size_t i = 0; i < std::size(talentNames); i++) {
			int gear = int(i) + 1;
			Ref<Node> on = child(talentNames[i]);
			childOf<Sprite>(*on, "iconGift")->setSpriteFrame(childRead::getGift(child_.phase, gear)["giftIcon"].toText(), false);
			childOf<Label>(*on, "labValue")->setString("+" + std::to_string(childRead::getGiftBonus(child_.phase, gear)));
			children::explainTalent(childOf<Node>(*on, "icon"), gear);
		}
	}

private:
	Child child_;
};
const Screen<ChildChooseGiftViewOld> formerGift{"ChildChooseGiftViewOld", "ChildChooseGiftView_001"};

} // namespace

} // namespace game
