/*
 * Builds the row of hero cards from the team data and finds heroes in it by place, ID, element or
 * readiness to cast. The constructor hides the template card and fixes the area of the row. After
 * setTeamData, loadHeros clones the template once for each entry and notes where each card stands,
 * and showHeros then makes the cards visible.
 */
#include "app/game/battleView/units/BattleHeroView.h"

#include "app/common/gameMessageManager.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/units.h"

namespace game {

constexpr double HeroItemViewWidth = 125, HeroItemViewHeight = 170;

BattleHeroView::BattleHeroView(BattleView &view)
	: view_(view), container_(view.contentNode->find("battleAttackerContainer")), template_(view.contentNode->find("heroHeadPfb"))
{
	template_->setVisible(false);
	double width = 5 * HeroItemViewWidth;
	// Room for five cards, however many there are: on a content node 750 wide it runs from 62.5 to
	// 687.5.
	areaRect_ = {view.contentNode->getContentSize().width / 2 - width / 2, template_->getPositionY(), width, HeroItemViewHeight};
}

void BattleHeroView::loadHeros()
{
	double count = static_cast<double>(heros_.size()), centre = areaRect_.centre().x;
	for (const Value &entry : heros_.items()) {
		// Places count from 1, as in getHero. The sums below expect heroNodes to be empty when
		// loading starts.
		int index = static_cast<int>(heroNodes.size()) + 1;
		auto card = template_->clone();
		container_->addChild(card, 0, "hero" + std::to_string(index));
		auto hero = ViewRef<BattleHero>(card->as<BattleHero>());
		hero->setBattleView(view_);
		hero->init(unitDataOf(entry, BattleDef::BattleSide::ATTACKER, index));
		// Three heroes stand at -125, 0 and 125 from the centre, two at -62.5 and 62.5.
		places_.push_back({centre + HeroItemViewWidth * (index - 0.5 - count / 2), areaRect_.y});
		card->setPosition(places_.back());
		heroNodes.push_back(hero);
	}
	send("MESSAGE_BATTLE_ATTACKERHERO_LOADED");
}

void BattleHeroView::showHeros()
{
	for (auto &hero : heroNodes)
		hero->node.setVisible(true);
}

ViewRef<BattleHero> BattleHeroView::getHero(int index) const
{
	return unitAt(heroNodes, index);
}
ViewRef<BattleHero> BattleHeroView::getHeroByUniqueID(int uniqueID) const
{
	return unitByID(heroNodes, uniqueID);
}
std::vector<ViewRef<BattleHero>> BattleHeroView::getLivingUnits() const
{
	return livingOf(heroNodes);
}

std::vector<ViewRef<BattleHero>> BattleHeroView::getHerosByAttrType(int factionType) const
{
	auto list = getLivingUnits();
	std::erase_if(list, [&](auto &hero) { return hero->factionType != factionType; });
	return list;
}

ViewRef<BattleHero> BattleHeroView::getCanPlaySkillHero() const
{
	auto found = std::find_if(heroNodes.begin(), heroNodes.end(), [](auto &hero) { return hero->canPlaySkill(); });
	return found == heroNodes.end() ? nullptr : *found;
}

Tab BattleHeroView::tabChangeCharacterPosition(const Value &changeList)
{
	// places_ stays as loaded, and only the heroes move between its points.
	return tabChangePlaces<BattleHero>(
		heroNodes, changeList, [this](BattleHero &hero, int to) { hero.node.setPosition(places_[static_cast<size_t>(to) - 1]); });
}

} // namespace game
