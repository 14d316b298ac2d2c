#include "app/game/academy/AcademyHeroView.h"

#include "app/common/helpers/settings.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/JumpDef.h"
#include "app/game/commonView/heads/knowledge.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/SummonCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/CouncilCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DiplomacyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemJumpCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<AcademyHeroView> academyHeroViewScreen{"AcademyHeroView"};
using Study = AcademyCtrl::studyState;

// What keeps a hero from the place that is to be filled. Who travels with a carriage can't go on tour, too.
static int busyWith(int heroID, int seatType)
{
	bool isAway = seatType == AcademyCtrl::seatType::tour && ctrl<DiplomacyCtrl>().isTravelling(heroID);
	return isAway ? int(Study::tour) : ctrl<AcademyCtrl>().getHeroStudyState(heroID);
}

// A hero to choose from: who it is, what it knows, and whether it is busy.
class AcademyHeroView::Cell : public View {
public:
	using Record = HeroPtr;
	explicit Cell(Node &row) : View(row) { btnHero->setSwallowTouches(false); }

	void init(const HeroPtr &hero, int)
	{
		int heroID = hero->getHeroID();
		child<Sprite>("imgHero")->setSpriteFrame(resourceRead::getAvatarMinisterAvatar(hero->getAvatarID()));
		child<Sprite>("colorHero")->setSpriteFrame(heroRead::getHeroFrameSColor(hero->getElement()), false);
		setLocalString(child<Label>("labelHeroName"), i18nt(heroRead::getHeroName(heroID)));
		academy::showPost(*this, heroID);
		academy::showKnowledge(*this, heroID);
	}
	void showState(int state)
	{
		child("nodeDispatch")->setVisible(state != Study::none);
		btnHero->setTouchEnabled(state == Study::none);
		if (state != Study::none)
			setLocalString(child<Label>("txtHeroSit"), i18nt(state == Study::reading ? 770002 : 770126));
	}

	Ref<Button> btnHero = child<Button>("btnHero01");
	Ref<Node> frameChoose = child("frameChoose");
};

AcademyHeroView::Args AcademyHeroView::Args::from(const Value &data)
{
	return {.pos = data["pos"].toInt(), .seatType = data["seatType"].toInt(AcademyCtrl::seatType::normal)};
}

AcademyHeroView::AcademyHeroView(Node &layout) : touchPanel(layout)
{
	child<Button>("btnConfirm")->setClickCallback([this] { btnConfirm_onClick(); });
	child<Button>("btnGo")->setClickCallback([this] {
		ctrl<SystemJumpCtrl>().JumpTo(JumpDef::JumpID::RECRUIT);
		closePanel();
	});
}

// The one who was last on tour stands first, then those who are free, and of these who knows most.
static std::vector<HeroPtr> candidates(int seatType)
{
	const CouncilCtrl &council = ctrl<CouncilCtrl>();
	std::vector<HeroPtr> heroes = ctrl<heroCtrl>().getHeroArray();
	std::erase_if(heroes, [&](const HeroPtr &hero) { return council.isReachingMax(hero->getHeroID()); });
	int favourite = ZadaDConfigGet("Game:Academy:saveDefaultSeatHeros-table", {.byUID = true}).toInt();
	if (busyWith(favourite, seatType) != Study::none)
		favourite = 0;
	auto order = [&](const HeroPtr &hero) {
		int id = hero->getHeroID();
		return std::tuple(id != favourite, busyWith(id, seatType), -council.getMinisterLevel(id), -hero->getLevel(),
						  -hero->getRarity(), id);
	};
	std::sort(heroes.begin(), heroes.end(), [&](auto &a, auto &b) { return order(a) < order(b); });
	return heroes;
}

void AcademyHeroView::onInit(const Args &args)
{
	args_ = args;
	listData = candidates(args.seatType);
	selectedIdx = 1;
	child("nodeGo")->setVisible(listData.empty());
	child("btnGo")->setVisible(ctrl<SummonCtrl>().hasHeroesToFind());
	setLocalString(child<Label>("txtGo"), academy::whyNobodyLearns());

	constexpr double whole = 709, besideTour = 640;
	bool isTour = args.seatType == AcademyCtrl::seatType::tour;
	Ref<Node> ground = child("bgButtom");
	ground->setContentSize(ground->getContentSize().width, isTour ? besideTour : whole);
	child("nodeTour")->setVisible(isTour);
	if (isTour) {
		int most = ctrl<AcademyCtrl>().getTourCountMax(), left = most - ctrl<AcademyCtrl>().getCurTourCount();
		setLocalString(child<Label>("labTourHeroNum"), i18nt(770151, {{"num1", left}, {"num2", most}}));
	}
	auto fill = [this](Cell &cell, const HeroPtr &, int index) { fillCell(cell, index); };
	list.updateScrollView(cellsOf<Cell>(child("_nodeHero"), listData, fill),
						  {.columns = 3, .cellSize = Size{182, 265}, .paddingTop = 15, .paddingBottom = 15});
}

void AcademyHeroView::fillCell(Cell &cell, int index)
{
	cell.showState(busyWith(listData[size_t(index) - 1]->getHeroID(), args_.seatType));
	cell.frameChoose->setVisible(index == selectedIdx);
	cell.btnHero->setCheckScroll(child<ScrollView>("scrollViewHero"));
	cell.btnHero->setMovableClickDisabled(true);
	cell.btnHero->setClickCallback([this, index] { onHeroSelectChoose(index); });
}

void AcademyHeroView::onHeroSelectChoose(int index)
{
	if (Cell *former = list.getChildByIndex<Cell>(selectedIdx))
		former->frameChoose->setVisible(false);
	selectedIdx = index;
	if (Cell *chosen = list.getChildByIndex<Cell>(index))
		chosen->frameChoose->setVisible(true);
}

void AcademyHeroView::btnConfirm_onClick()
{
	AcademyCtrl &academy = ctrl<AcademyCtrl>();
	size_t place = static_cast<size_t>(selectedIdx) - 1;
	int heroID = place < listData.size() ? listData[place]->getHeroID() : 0;
	if (!heroID || busyWith(heroID, args_.seatType) != Study::none)
		ZadaDShowMsgTip(academy::whyNobodyLearns());
	else if (args_.seatType == AcademyCtrl::seatType::tour)
		academy.reqAcademyAbroad(heroID);
	else
		academy.reqAcademyStartReadBook(args_.pos, heroID);
	closePanel();
}

// --- for the tutorial

int AcademyHeroView::getListInexByHeroID(int heroID) const
{
	auto found = std::find_if(listData.begin(), listData.end(), [&](auto &hero) { return hero->getHeroID() == heroID; });
	return found == listData.end() ? -1 : static_cast<int>(found - listData.begin()) + 1;
}

void AcademyHeroView::jumpToHero(int heroID)
{
	if (int index = getListInexByHeroID(heroID); index > 0)
		list._jumpIndexToTop(index);
}

Ref<Button> AcademyHeroView::getListNodeBtnByHeroID(int heroID) const
{
	Cell *cell = list.getChildByIndex<Cell>(getListInexByHeroID(heroID));
	return cell ? cell->btnHero : nullptr;
}

} // namespace game
