#pragma once

#include "app/game/battleView/BattleHero.h"

namespace game {

// The player's row: a card for each hero of the team, in the middle below the board. They stay for the whole battle.
class BattleHeroView {
public:
	explicit BattleHeroView(BattleView &view);

	void setTeamData(const Value &teamConfig) { heros_ = teamConfig; }
	void loadHeros(); // hidden
	void showHeros();

	const std::vector<engine::ViewRef<BattleHero>> &getUnitsList() const { return heroNodes; }
	engine::ViewRef<BattleHero> getHero(int index) const; // by place, from 1; null: nobody
	engine::ViewRef<BattleHero> getHeroByUniqueID(int uniqueID) const;
	std::vector<engine::ViewRef<BattleHero>> getLivingUnits() const;
	std::vector<engine::ViewRef<BattleHero>> getHerosByAttrType(int factionType) const; // alive
	engine::ViewRef<BattleHero> getCanPlaySkillHero() const; // the first
	engine::Rect getAreaRect() const { return areaRect_; }
	Tab tabChangeCharacterPosition(const Value &changeList); // from, to, from, to...

private:
	BattleView &view_;
	engine::Ref<engine::Node> container_, template_;
	Value heros_;
	std::vector<engine::ViewRef<BattleHero>> heroNodes;
	std::vector<engine::Point> places_;
	engine::Rect areaRect_;
};

} // namespace game
