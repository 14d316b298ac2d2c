#include "app/game/battleChapterView/ChapterTroopSelectView.h"

#include "app/common/ConfigManager.h"
#include "app/common/helpers/numberTexts.h"
#include "app/common/helpers/power.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/ResourceHelper.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/mainSectionRead.h"
#include "app/common/read/resourceRead.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/msgTip.h"
#include "app/game/battleChapterView/ChapterTool.h"
#include "app/game/commonView/commonAutoScrollList.h"
#include "app/game/commonView/gameUnitViews.h"
#include "app/game/gameFlow/ctrl/ctrlModule/ChapterBattleCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/HeroPartyCtrl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ServerEnum.h"

#include <algorithm>

namespace game {


const Screen<ChapterTroopSelectView> screen{"ChapterTroopSelectView"};

constexpr size_t places = 5;

// A hero of the player's, to be sent into the party or home again.
class ChapterTroopSelectView::HeroCell : public View {
public:
	using Record = HeroPtr;
	explicit HeroCell(Node &row) : View(row) { button->setSwallowTouches(false); }

	void init(const HeroPtr &hero, int)
	{
		child<Sprite>("imgHero")->setSpriteFrame(heroRead::getHeroHeadL(hero->getHeroID()), false);
		child<Sprite>("colorHero")->setSpriteFrame(heroRead::getHeroFrameSColor(hero->getElement()), false);
		child<Sprite>("frameHero")->setSpriteFrame(heroRead::getHeroFrameS(hero->getElement()), false);
		setLocalString(child<Label>("labelHeroName"), i18nt(heroRead::getHeroName(hero->getHeroID())));
		setLocalString(child<Label>("labLevel"), i18nt(332003, {{"lv", hero->getLevel()}}));
	}

	Ref<Button> button = child<Button>("btnHero");
};

ChapterTroopSelectView::ChapterTroopSelectView(Node &layout) : topBarPanel(layout)
{
	setTopBarStyle(3, i18nt(132211));
	setTopBarResType({ResourceIDEnum::PVE_STA});
	child<Button>("btnChallenge")->setClickCallback([this] { fight(); }, "sound_common_confirmed");
	child<Button>("btnStrongest")->setClickCallback([this] { chooseStrongest(); });
	for (size_t i = 0; i < places; i++)
		child("place" + std::to_string(i + 1))->find<Button>("btnPlace")->setClickCallback([this, i] {
			if (chosen_[i])
				choose(chosen_[i]);
		});
}

void ChapterTroopSelectView::onInit(const Args &args)
{
	chapterData_ = args.chapterData;
	int sectionID = chapterData_["sectionID"].toInt();
	Value field = gConfig->getServerConfig("battle_section", sectionID, true)["waves"].at(1)["fieldID"];
	child<Sprite>("bgField")->setSpriteFrame(resourceRead::getIcon(gConfig->getServerConfig("field_state", field, true)["scene"].toWhole()), false);
	chosen_.assign(places, 0);
	for (const Value &place : ctrl<HeroPartyCtrl>().getParty()["heroInfos"].items())
		if (size_t at = size_t(place["posID"].toInt() - 1); at < places)
			chosen_[at] = place["heroID"].toInt();
	auto need = mainSectionRead::getChallengeNeed(sectionID);
	child("nodeCost")->setVisible(!need.empty());
	if (!need.empty()) {
		child<Sprite>("iconCost")->setSpriteFrame(ResourceHelper::GetResourceImg(need[0]), false);
		child<Label>("labCost")->setString(std::to_string(need[0].count));
	}
	showList();
	showParty();
}

void ChapterTroopSelectView::onNavigateBack()
{
	int sectionID = chapterData_["sectionID"].toInt();
	closePanel();
	ctrl<ChapterBattleCtrl>().showSectionInfoView(sectionID); // where the player came from
}

void ChapterTroopSelectView::showList()
{
	FillCell<HeroCell> fill = [this](HeroCell &cell, const HeroPtr &hero, int) {
		int heroID = hero->getHeroID();
		cell.child("nodeChosen")->setVisible(std::count(chosen_.begin(), chosen_.end(), heroID) > 0);
		cell.button->setClickCallback([this, heroID] { choose(heroID); });
	};
	child<ScrollView>("scrollViewHero")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<HeroCell>(child("_nodeHero"), ctrl<heroCtrl>().getStrongestHeroes(1000), fill),
						   {.columns = 5, .cellSize = Size{118, 158}, .paddingTop = 8});
}

void ChapterTroopSelectView::showParty()
{
	for (size_t i = 0; i < places; i++) {
		Ref<Node> figure = child("place" + std::to_string(i + 1))->find("nodeFigure");
		int avatar = chosen_[i] ? ctrl<heroCtrl>().getHeroAvatarID(chosen_[i]) : 0;
		if (figure->getTag() == avatar)
			continue;
		figure->setTag(avatar);
		figure->removeAllChildren();
		if (avatar)
			figure->addChild(gameUnitViewsUtils::createAvatarBattleView(avatar)->getNode());
	}
	double advised = mainSectionRead::getCfg(chapterData_["sectionID"].toInt())["powerSug"].toReal();
	int power = HeroPartyCtrl::getPower(party());
	setLocalString(child<Label>("labPower"), i18nt(132209, {{"power", ZadaDGetThousandsDivideStr(power)}, {"advised", ZadaDGetThousandsDivideStr(advised)}}));
}

Value ChapterTroopSelectView::party() const
{
	Value party = ctrl<HeroPartyCtrl>().getParty(), heroes = Value::list();
	for (size_t i = 0; i < places; i++)
		if (chosen_[i])
			heroes.push(Value::table({{"posID", i + 1}, {"heroID", chosen_[i]}}));
	party.set("heroInfos", heroes);
	return party;
}

void ChapterTroopSelectView::choose(int heroID)
{
	auto at = std::find(chosen_.begin(), chosen_.end(), heroID), free = std::find(chosen_.begin(), chosen_.end(), 0);
	if (at != chosen_.end())
		*at = 0;
	else if (free != chosen_.end())
		*free = heroID;
	else
		return ZadaDShowMsgTip(i18nt(132212));
	child<ScrollView>("scrollViewHero")->as<commonAutoScrollList>()->renderAgain();
	showParty();
}

void ChapterTroopSelectView::chooseStrongest()
{
	chosen_.assign(places, 0);
	size_t at = 0;
	for (auto &hero : ctrl<heroCtrl>().getStrongestHeroes(places))
		chosen_[at++] = hero->getHeroID();
	child<ScrollView>("scrollViewHero")->as<commonAutoScrollList>()->renderAgain();
	showParty();
}

void ChapterTroopSelectView::fight()
{
	Value chosen = party();
	if (chosen["heroInfos"].empty())
		return ZadaDShowMsgTip(i18nt(335014));
	if (chosen["heroInfos"] != ctrl<HeroPartyCtrl>().getParty()["heroInfos"])
		ctrl<HeroPartyCtrl>().reqHeroPartyReset(HeroPartyCtrl::PartyType::ACTIVE, 1, chosen);
	ChapterTool::fight(chapterData_, chosen, [self = ViewRef<ChapterTroopSelectView>(this)] {
		if (self)
			self->closePanel();
	});
}

} // namespace game
