#pragma once

#include "app/game/battleView/units/BattleEnemy.h"

namespace game {

// The enemies of the wave, on a grid of 7 columns, those of the gem board, and 20 rows. Each wave brings new ones.
class BattleEnemyView {
public:
	explicit BattleEnemyView(BattleView &view);

	void setTeamData(const std::vector<Value> &teams) { defenderTeams_ = teams; } // by wave
	void loadEnemys(int waveRound);                                               // in place of the former ones, hidden
	Tab tabShowEnemysJoinIn(int enterType);
	void cleanEnemyNodes();

	static Point getPosByEnemyCooord(double x, double y); // a place of the grid, in the content node's space
	const std::vector<ViewRef<BattleEnemy>> &getUnitsList() const { return enemyNodes; }
	ViewRef<BattleEnemy> getHero(int index) const; // by place, from 1; null: nobody
	ViewRef<BattleEnemy> getHeroByUniqueID(int uniqueID) const;
	std::vector<ViewRef<BattleEnemy>> getLivingUnits() const;
	int getCurWaveRound() const { return curWaveRound_; }
	Rect getAreaRect() const { return {0, 710, 604, 240}; }
	void updateWeakPointPosOfTarget(const Value &target, int column); // {battleSide, uniqueID}
	Tab tabChangeCharacterPosition(const Value &changeList);

private:
	struct Place {
		double enemyPosX;
		int enemyPosY, xMin, xMax;
	};
	void put(BattleEnemy &enemy, const Place &place);

	BattleView &view_;
	Ref<Node> container_;
	std::vector<Value> defenderTeams_;
	std::vector<ViewRef<BattleEnemy>> enemyNodes;
	std::vector<Place> places_;
	int curWaveRound_ = 0;
};

} // namespace game
