#pragma once

#include "app/game/battleView/units/BattleHero.h"

namespace game {

// The player's row: a card for each hero of the team, in the middle below the board. They stay for the whole battle.
class BattleHeroView {
public:
	explicit BattleHeroView(BattleView &view);

	void setTeamData(const Value &teamConfig) { heros_ = teamConfig; }
	void loadHeros(); // hidden
	void showHeros();

	const std::vector<ViewRef<BattleHero>> &getUnitsList() const { return heroNodes; }
	ViewRef<BattleHero> getHero(int index) const; // by place, from 1; null: nobody
	ViewRef<BattleHero> getHeroByUniqueID(int uniqueID) const;
	std::vector<ViewRef<BattleHero>> getLivingUnits() const;
	std::vector<ViewRef<BattleHero>> getHerosByAttrType(int factionType) const; // alive
	ViewRef<BattleHero> getCanPlaySkillHero() const;                            // the first
	Rect getAreaRect() const { return areaRect_; }
	Tab tabChangeCharacterPosition(const Value &changeList); // from, to, from, to...

private:
	BattleView &view_;
	Ref<Node> container_, template_;
	Value heros_;
	std::vector<ViewRef<BattleHero>> heroNodes;
	std::vector<Point> places_;
	Rect areaRect_;
};

} // namespace game
