#include "app/game/council/ChooseMinister.h"

#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/msgTip.h"
#include "app/game/commonView/boxes/CommonMsgTip.h"
#include "app/game/commonView/heads/knowledge.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/AcademyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DiplomacyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/DiplomacyEnum.h"

#include <algorithm>
#include <tuple>

namespace game {

const Screen<ChooseMinister> chooseMinisterScreen{"ChooseMinister"};

static int placeOf(int heroID) // 0: he has time
{
	return ctrl<DispatchCtrl>().getDispatchDataForID(heroID)["dispatchType"].toInt();
}
// Nobody can be called back from a journey. Who is on the academy's tour may get a post meanwhile, but can't travel twice.
static bool isAbroad(int heroID, int occupation)
{
	bool isOnTour = ctrl<AcademyCtrl>().getHeroStudyState(heroID) == AcademyCtrl::studyState::tour;
	return ctrl<DiplomacyCtrl>().isTravelling(heroID) || (isOnTour && occupation >= DiplomacyPostEnum::DIPLOMACY_ONE);
}

// He sits in his carriage until somebody has opened the box that he has brought.
static bool isBack(int heroID)
{
	auto &diplomacy = ctrl<DiplomacyCtrl>();
	for (int carriage = 1; carriage <= DiplomacyCtrl::carriages; carriage++)
		if (auto queue = diplomacy.getDiplomacyQueue(carriage); queue && queue->heroID == heroID)
			return diplomacy.getDiplomacyQueueStatus(carriage) == DiplomacyCtrl::DiplomacyStatus::BACK;
	return false;
}

// A hero with its post, and whether it is busy somewhere else.
class ChooseMinister::Cell : public View {
public:
	using Record = int;
	explicit Cell(Node &row) : View(row) { button->setSwallowTouches(false); }
	void init(int heroID, int)
	{
		HeroPtr hero = ctrl<heroCtrl>().getHeroInfoByID(heroID);
		if (!hero)
			return;
		child<Sprite>("imgHero")->setSpriteFrame(resourceRead::getAvatarMinisterAvatar(hero->getAvatarID()));
		child<Sprite>("colorHero")->setSpriteFrame(heroRead::getHeroFrameSColor(hero->getElement()), false);
		setLocalString(child<Label>("labName"), i18nt(heroRead::getHeroName(heroID)));
		academy::showPost(*this, heroID);
	}
	void showPlace(int heroID, int place)
	{
		child("nodeBusy")->setVisible(placeOf(heroID) > 0 || isAbroad(heroID, place));
		Value added = DispatchCtrl::getDispatchEffectTxt(place, ctrl<CouncilCtrl>().getMinisterPositionLv(heroID));
		setLocalString(child<Label>("labEffect"), added ? added : Value(""));
	}
	Ref<Button> button = child<Button>("btnHero");
};

ChooseMinister::ChooseMinister(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt("dispatch_choose"));
	child<Button>("btnHome")->setClickCallback([this] { choose(0); });
}

// Those with time first, then those who can leave their place, and of each the highest posts.
void ChooseMinister::onInit(const Args &args)
{
	args_ = args;
	auto &dispatch = ctrl<DispatchCtrl>();
	int there = args.dispatchHero ? args.dispatchHero : dispatch.getDispatchHero(args.occupation);
	child("btnHome")->setVisible(there);
	std::vector<int> heroes;
	for (auto &hero : ctrl<heroCtrl>().getStrongestHeroes(1000))
		heroes.push_back(hero->heroID);
	auto order = [&](int heroID) {
		return std::tuple(isAbroad(heroID, args_.occupation), placeOf(heroID) > 0,
						  -ctrl<CouncilCtrl>().getMinisterPositionLv(heroID));
	};
	std::stable_sort(heroes.begin(), heroes.end(), [&](int a, int b) { return order(a) < order(b); });
	FillCell<Cell> fill = [this, there](Cell &cell, int heroID, int) {
		cell.child("frameChosen")->setVisible(heroID == there);
		cell.showPlace(heroID, args_.occupation);
		cell.button->setClickCallback([this, heroID] { choose(heroID); });
	};
	child<ScrollView>("scrollViewHero")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<Cell>(child("_nodeHero"), std::move(heroes), fill),
						   {.columns = 3, .cellSize = Size{190, 232}, .paddingTop = 8});
}

Ref<Node> ChooseMinister::gameGuide_getTarget(const std::string &item)
{
	if (item != "free")
		return topBarPanel::gameGuide_getTarget(item);
	if (!child("btnHome")->isVisible())
		for (const Ref<Node> &cell : child<ScrollView>("scrollViewHero")->as<commonAutoScrollList>()->getChildrenByUse())
			if (!cell->find("nodeBusy")->isVisible())
				return cell->find("btnHero");
	return {};
}

void ChooseMinister::choose(int heroID)
{
	if (isAbroad(heroID, args_.occupation))
		return ZadaDShowMsgTip(i18nt(isBack(heroID) ? "hero_back" : "hero_abroad"));
	if (args_.occupation >= DiplomacyPostEnum::DIPLOMACY_ONE)
		return sendAbroad(heroID, args_.occupation - DiplomacyPostEnum::DIPLOMACY_ONE + 1);
	auto appoint = [this, heroID] {
		ctrl<DispatchCtrl>().reqDispatch(heroID, args_.occupation);
		closePanel();
	};
	int place = placeOf(heroID);
	if (place && place != args_.occupation)
		showCommonMsgTip(*this, {.msg = i18nt("dispatch_moves"), .callBack = appoint});
	else
		appoint();
}

// Who serves elsewhere would leave that place.
void ChooseMinister::sendAbroad(int heroID, int carriage)
{
	auto send = [this, heroID, carriage] {
		ctrl<DiplomacyCtrl>().requestDispatchHero(heroID, carriage);
		closePanel();
	};
	if (placeOf(heroID))
		showCommonMsgTip(*this, {.msg = i18nt(220026), .callBack = send});
	else
		send();
}

} // namespace game
