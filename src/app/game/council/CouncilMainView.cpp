/*
 * Lists the built houses with up to three places each for heroes, and leads on to the choice of a
 * hero or to the overview of ministers. update() refills the list from getHouses(). A House hands
 * the place types from its config to its HousePlace views, which look up who is there and whether
 * the place is open. Messages trigger another update(), and once a hero has been dispatched the
 * list also moves to the first place still free. That move counts positions in getHouses(), so the
 * list must be filled from the same function in the same order.
 */
#include "app/game/council/CouncilMainView.h"

#include "app/common/button/HintButton.h"
#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/dispatchRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/mainUIRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/HintDef.h"
#include "app/constdef/introduceDef.h"
#include "app/game/commonView/heads/knowledge.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/council/ChooseMinister.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "server/ResourceEnum.h"

namespace game {

const Screen<CouncilMainView> councilMainViewScreen{"CouncilMainView"};

constexpr int places = 3;

namespace {

// A place in a house: who is there, a plus while it is free, a lock until it opens.
class HousePlace : public View {
public:
	explicit HousePlace(Node &slot) : View(slot)
	{
		auto button = child<Button>("btnPlace");
		button->setActionTarget(Ref<Node>(&node));
		button->passDrags();
		button->enableClickSound(false); // an open place and a closed one sound different
		button->setClickCallback([this] { choose(); });
		HintButton::extend(button, gHintType::COUNCIL_DISPATCH);
	}
	void setData(int dispatchType, bool isShow)
	{
		// Kept for later: the click handler and isFree() go by this type, so setData has to come
		// before either is of use.
		type_ = dispatchType;
		auto [isOpen, missing] = dispatchRead::getPosUnlock(dispatchType);
		int heroID = ctrl<DispatchCtrl>().getDispatchHero(dispatchType);
		child("nodeHero")->setVisible(heroID);
		child("iconPlus")->setVisible(isOpen && !heroID);
		child("nodeLock")->setVisible(!isOpen);
		setLocalString(child<Label>("labLock"), missing ? missing : Value(""));
		child<Button>("btnPlace")->as<HintButton>()->setHintConditionParam(dispatchType);
		// A free or locked place has no portrait, name or post to fill in, and nodeHero is already
		// hidden.
		if (!heroID)
			return;
		child<Sprite>("imgHero")->setSpriteFrame(resourceRead::getAvatarMinisterAvatar(ctrl<heroCtrl>().getHeroAvatarID(heroID)));
		setLocalString(child<Label>("labName"), i18nt(heroRead::getHeroName(heroID)));
		child<Sprite>("iconShown")->setSpriteFrame(isShow ? "icon_eye" : "icon_eye_shut", false);
		academy::showPost(*this, heroID);
		academy::showPostPlate(*this, heroID);
	}
	void setScroll(const Ref<ScrollView> &list) { child<Button>("btnPlace")->setCheckScroll(list); }
	// Asks the controllers afresh, so the answer is right even if something has changed since the
	// place was last drawn.
	bool isFree() const { return dispatchRead::getPosUnlock(type_).isOpen && !ctrl<DispatchCtrl>().getDispatchHero(type_); }

private:
	void choose()
	{
		// The lock is looked up again at the click, since it may have opened after setData drew
		// it.
		auto [isOpen, missing] = dispatchRead::getPosUnlock(type_);
		if (isOpen) {
			soundAux->playClick();
			gUIMgr->show<ChooseMinister>({type_});
		} else {
			soundAux->playClickError();
			playLock(*child("nodeLock"));
			ZadaDShowMsgTip(missing);
		}
	}
	int type_ = 0;
};

// Those in which there is something to do.
std::vector<Value> getHouses()
{
	// Unlocks are checked on each call, so a house built in the meantime joins the list at the
	// next update().
	std::vector<Value> houses = dispatchDefaultConfigRead::getCfgs();
	std::erase_if(houses, [](const Value &house) { return !SystemUnlockCtrl::isBuilt(house["systemID"].toInt()); });
	return houses;
}

} // namespace

class CouncilMainView::House : public View {
public:
	using Record = Value;
	using View::View;
	void init(const Value &row, int)
	{
		int systemID = row["systemID"].toInt();
		setLocalString(child<Label>("labHouse"), mainUIRead::getBtnName(systemID));
		child<Sprite>("iconHouse")->setSpriteFrame(row["systemIcon"].toText(), false);
		child<Sprite>("imgScene")->setSpriteFrame(row["baseScene"].toText(), false);
		int shown = ctrl<DispatchCtrl>().getRepresentDispatchType(systemID);
		for (int i = 1; i <= places; i++) {
			Ref<Node> slot = child("nodeChooseHero0" + std::to_string(i));
			// Positions in the config count from 1, as the slot names do. Type 0 means that the
			// house has no such place; the slot is hidden, and its view isn't given new data.
			int type = row["dispatchPos"].at(i).toInt();
			slot->setVisible(type);
			if (type)
				slot->as<HousePlace>()->setData(type, type == shown);
		}
	}
	void setScroll(const Ref<ScrollView> &list)
	{
		for (int i = 1; i <= places; i++)
			child("nodeChooseHero0" + std::to_string(i))->as<HousePlace>()->setScroll(list);
	}
	Ref<Node> getFreePlace() const
	{
		// The test for visibility is needed: init() doesn't call setData for a hidden slot, so its
		// type_ may still belong to an earlier house and could pass for free.
		for (int i = 1; i <= places; i++)
			if (Ref<Node> slot = child("nodeChooseHero0" + std::to_string(i));
				slot->isVisible() && slot->as<HousePlace>()->isFree())
				return slot->find("btnPlace");
		return {};
	}
};

CouncilMainView::CouncilMainView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(4, 981006);
	setTopBarDetail(introduceDef::SystemIntroduceType::COUNCIL);
	setTopBarResType({ResourceIDEnum::PVE_STA, ResourceIDEnum::PVE_COIN, ResourceIDEnum::CRYSTAL});
	auto overview = child<Button>("btnOverview");
	overview->setClickCallback([] { gUIMgr->show("CouncilOverviewView"); });
	HintButton::extend(overview, gHintType::COUNCIL_MINISTERS);
}

void CouncilMainView::goOn(const Args &args)
{
	if (args.isOpenOverView)
		node.after(0, [] { gUIMgr->show("CouncilOverviewView"); }); // when this page lies below it
}

void CouncilMainView::onInit(const Args &args)
{
	goOn(args);
	// The list has to be filled before it can be scrolled to a house.
	update();
	goToFreePlace();
	ZadaDPlayCreatorAnim(*this, {.layout = "effect_ui_council_crown", .addToObj = child("nodeCrown"), .isAutoRemove = true});
}

void CouncilMainView::onMessageListener()
{
	// A place has just been taken, so the list goes on to the next gap. The messages further down
	// redraw the houses without looking for one, which leaves the player where he was reading.
	listen("MESSAGE_HERO_OCCUPATION_DISPATCHHERO", [this] {
		update();
		goToFreePlace();
	});
	for (const char *changed : {"MESSAGE_HERO_OCCUPATION_UNDISPATCH", "MESSAGE_COUNCIL_HINT", "MESSAGE_COUNCIL_DATA_UPDATE_ONE",
								"MESSAGE_SYSTEM_UNLOCK"})
		listen(changed, [this] { update(); });
}

void CouncilMainView::update()
{
	auto scroll = child<ScrollView>("scrollView");
	// Hands the scroll view to a House as its cell is filled, because the place buttons inside
	// must check against that list.
	FillCell<House> fill = [scroll](House &house, const Value &, int) { house.setScroll(scroll); };
	scroll->as<commonAutoScrollList>()->updateScrollView(cellsOf<House>(child("_houseItem"), getHouses(), fill));
}

Ref<Node> CouncilMainView::gameGuide_getTarget(const std::string &item)
{
	if (item != "place")
		return topBarPanel::gameGuide_getTarget(item);
	// Searches the cells that the list has in use, not the configs, and gives back an empty
	// reference if none has a gap. goToFreePlace() helps by scrolling to the first house with one.
	for (const Ref<Node> &house : child<ScrollView>("scrollView")->as<commonAutoScrollList>()->getChildrenByUse())
		if (Ref<Node> place = house->as<House>()->getFreePlace())
			return place;
	return {};
}

void CouncilMainView::goToFreePlace()
{
	// List positions count from 1, hence the increment before the test: a gap in the first house
	// scrolls to 1. If there is no gap, the list stays where it is.
	int index = 0;
	for (const Value &house : getHouses()) {
		index++;
		for (const Value &place : house["dispatchPos"].items())
			if (!ctrl<DispatchCtrl>().getDispatchHero(place.toInt()) && dispatchRead::getPosUnlock(place.toInt()).isOpen)
				return child<ScrollView>("scrollView")->as<commonAutoScrollList>()->scrollIndexToContent(index, 0.5);
	}
}

} // namespace game
