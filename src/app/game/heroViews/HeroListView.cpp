/*
 * Fills a scrolling list with the player's heroes and opens a hero's page or stories from each
 * card. showHeroes() does all the drawing: it takes the heroes from heroCtrl, puts them in the
 * order kept in order_, filters them by the chosen element and hands them to the cells. Messages
 * and returning to the screen call it again with order_ kept, while choosing a tab empties order_
 * first and so ranks everybody afresh.
 */
#include "app/game/heroViews/HeroListView.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/gemRead.h"
#include "app/common/read/heroRead.h"
#include "app/common/read/resourceRead.h"
#include "app/constdef/gameDefines.h"
#include "app/constdef/heroDef.h"
#include "app/game/commonView/lists/commonAutoScrollList.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/heroViews/HeroHandbookDetail.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "server/ResourceEnum.h"

#include <algorithm>

namespace game {

const Screen<HeroListView> heroListViewScreen{"HeroListView"};

// One hero's card. The button callbacks are set once and read hero_ when tapped, so they follow
// whatever init() stored last.
class HeroListView::Cell : public View {
public:
	using Record = HeroPtr;
	explicit Cell(Node &row) : View(row)
	{
		auto button = child<Button>("btnHero");
		// Lets a drag that begins on the card reach the list behind it as well.
		button->setSwallowTouches(false);
		button->setClickCallback([this] { gUIMgr->showBox<HeroHandbookDetail>({hero_}); });
		child<Button>("btnStory")->setClickCallback([this] {
			gUIMgr->showBox("StoryListView", Value::table({{"roleID", hero_->heroID}}));
		});
	}

	void init(const HeroPtr &hero, int)
	{
		hero_ = hero;
		int element = hero->getElement();
		child<Sprite>("imgHero")->setSpriteFrame(resourceRead::getAvatarMinisterAvatar(hero->getAvatarID()));
		child<Sprite>("colorHero")->setSpriteFrame(heroRead::getHeroFrameSColor(element), false);
		child<Sprite>("rimHero")->setSpriteFrame("frame_herohead_" + std::to_string(hero->quality), false);
		child<Sprite>("iconElement")->setSpriteFrame(gemRead::get_iconCamp(element), false);
		setLocalString(child<Label>("labName"), i18nt(heroRead::getHeroName(hero->getHeroID())));
		setLocalString(child<Label>("labLevel"), i18nt(332003, {{"lv", hero->getLevel()}}));
		child<Label>("labPower")->setString(ZadaDGetThousandsDivideStr(heroCtrl::getHeroPower(*hero)));
		child("nodeHint")->setVisible(ctrl<HintCtrl>().hasHint(gHintType::HERO, hero->heroID));
		child("btnStory")->setVisible(ctrl<HintCtrl>().hasHint(gHintType::HERO_STORY, hero->heroID)); // one waits to be heard
	}

	bool isNext() const { return ctrl<heroCtrl>().isNextToGrow(*hero_); }
	bool canGrow() const { return ctrl<HintCtrl>().hasHint(gHintType::HERO, hero_->heroID); }

private:
	HeroPtr hero_;
};

HeroListView::HeroListView(Node &layout) : topBottomBarPanel(layout)
{
	setTopBarStyle(3, i18nt("hero_list"));
	setTopBarResType({ResourceIDEnum::GOLD, ResourceIDEnum::FOOD, ResourceIDEnum::FEAT});
	setBottomBarSelect(gMainMenuBottomTab::HERO);
}

void HeroListView::onInit()
{
	elements_.init(
		{.parent = child("nodeElements"), .selectedIndex = gHeroCampFilterType::All, .tableChangleCallback = [this](int, auto) {
			 // With order_ empty, showHeroes() ranks by present strength again. It reads the tab
			 // from elements_, not from the argument ignored here.
			 order_.clear();
			 showHeroes();
			 child<ScrollView>("scrollViewHero")->jumpToTop();
		 }});
}

void HeroListView::onMessageListener()
{
	// HintCtrl names the messages that can change a hero's dot, so the cards are drawn again on
	// the same ones.
	for (const char *changed : ctrl<HintCtrl>().getMessages(gHintType::HERO))
		listen(changed, [this] { showHeroes(); });
	listen("MESSAGE_STORY_GETREWARD", [this] { showHeroes(); });
}

void HeroListView::showHeroes()
{
	std::vector<HeroPtr> heroes = ctrl<heroCtrl>().getStrongestHeroes(1000);
	// A different number of heroes makes the remembered places useless, so they are dealt out anew
	// from 0, the strongest first. With an equal number the old places stay, even if somebody has
	// become stronger.
	if (order_.size() != heroes.size()) {
		order_.clear();
		for (auto &hero : heroes)
			order_.emplace(hero->getHeroID(), int(order_.size()));
	}
	std::sort(heroes.begin(), heroes.end(), [this](auto &a, auto &b) { return order_[a->getHeroID()] < order_[b->getHeroID()]; });
	// The All tab gives 0 here, which skips the filter; the other tabs give the element to keep.
	if (int element = elements_.getSelectedIndex().value_or(1) - gHeroCampFilterType::All)
		std::erase_if(heroes, [&](auto &hero) { return hero->getElement() != element; });
	// Must be asked before the list is moved into the cells below.
	child("txtNobody")->setVisible(heroes.empty());
	child<ScrollView>("scrollViewHero")
		->as<commonAutoScrollList>()
		->updateScrollView(cellsOf<Cell>(child("_nodeHero"), std::move(heroes)),
						   {.columns = 3, .cellSize = Size{190, 272}, .paddingTop = 8});
}

Ref<Node> HeroListView::gameGuide_getTarget(const std::string &item)
{
	if (item != "grow")
		return topBottomBarPanel::gameGuide_getTarget(item);
	// Two rounds over the cards in use: a hero that is next to grow wins over an earlier card that
	// merely has a dot.
	for (bool isLevel : {true, false}) // else a skill, or whatever makes somebody's dot shine
		for (const Ref<Node> &card : child<ScrollView>("scrollViewHero")->as<commonAutoScrollList>()->getChildrenByUse())
			if (auto cell = card->as<Cell>(); isLevel ? cell->isNext() : cell->canGrow())
				return card->find("btnHero");
	return {};
}

} // namespace game
