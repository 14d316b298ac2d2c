/*
 * Puts the enemies of a wave on the field and finds, moves and brings them in. A wave's entries
 * become clones of one hidden layout node, each with a place computed from its columns and row.
 * enemyNodes and places_ are filled and emptied together; places stay fixed while enemies may
 * later change between them. Loading leaves the enemies hidden, so the entrance has to run
 * afterwards.
 */
#include "app/game/battleView/units/BattleEnemyView.h"

#include "app/common/read/monsterStateRead.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/units/BattleBoss.h"
#include "app/game/battleView/units/units.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "battle/BattleUnitUtils.h"

namespace game {

BattleEnemyView::BattleEnemyView(BattleView &view) : view_(view), container_(view.contentNode->find("battleEnemyContainer"))
{
	// The template itself stays hidden; loadEnemys() clones it for each enemy.
	view.contentNode->find("heroBase_01")->setVisible(false);
}

Point BattleEnemyView::getPosByEnemyCooord(double x, double y)
{
	// Seven columns share 604 from x = 18, and x - 0.5 is a column's middle: column 4 lies at 320.
	// Halves are allowed, 1.5 being the border of the first two. Row 1 is at 755 and each further
	// row 12 higher.
	constexpr double width = 604 / 7.0, height = 12;
	return {18 + width * (x - 0.5), 710 + height * (y - 1) + 45};
}

void BattleEnemyView::cleanEnemyNodes()
{
	for (auto &enemy : enemyNodes)
		enemy->node.removeFromParent();
	enemyNodes.clear();
	places_.clear();
}

// Who is wider than his columns steps aside, so that the narrowest screen shows all of him.
static double wholeOnScreen(const BattleEnemy &enemy, double x)
{
	constexpr double left = 4, right = 636;
	Rect figure = enemy.avatarView()->getViewBoundingBox();
	// A box from -100 with width 200 asks for x between 104 and 536, so column 1 at 61 moves to
	// 104. One wider than the screen keeps its x, because clamp needs its lower bound not to
	// exceed the upper.
	return figure.width > right - left ? x : std::clamp(x, left - figure.x, right - figure.x - figure.width);
}

void BattleEnemyView::put(BattleEnemy &enemy, const Place &place)
{
	// The enemy keeps its place in columns and rows, even where the node is moved aside to fit the
	// screen.
	enemy.enemyPosX = place.enemyPosX;
	enemy.enemyPosY = place.enemyPosY;
	enemy.setHitRangeX(place.xMin, place.xMax);
	Point at = getPosByEnemyCooord(place.enemyPosX, place.enemyPosY);
	enemy.node.setPosition(wholeOnScreen(enemy, at.x), at.y);
	// Nearer rows are drawn over farther ones: row 1 gets 19, row 3 gets 17.
	enemy.node.setLocalZOrder(20 - place.enemyPosY);
}

void BattleEnemyView::loadEnemys(int waveRound)
{
	curWaveRound_ = waveRound;
	cleanEnemyNodes();
	// Waves count from 1. For a number outside the list the field is left empty.
	if (waveRound < 1 || waveRound > static_cast<int>(defenderTeams_.size()))
		return;
	for (const Value &entry : defenderTeams_[static_cast<size_t>(waveRound) - 1].items()) {
		int index = static_cast<int>(enemyNodes.size()) + 1;
		auto node = view_.contentNode->find("heroBase_01")->clone();
		container_->addChild(node, 0, "enemy" + std::to_string(index));
		Value monster = monsterStateRead::getCfg(entry["heroID"].toInt());
		// Titans get the boss's view too, whatever type their entry gives.
		bool isBoss = entry["unitDataType"] == int(BattleDef::UnitDataType::Boss) ||
					  battle::BattleCfgUtils::checkIsMonsterTitan(monster) ||
					  battle::BattleCfgUtils::checkIsMonsterMythTitan(monster);
		ViewRef<BattleEnemy> enemy;
		if (isBoss)
			enemy = node->as<BattleBoss>();
		else
			enemy = node->as<BattleEnemy>();
		enemy->setBattleView(view_);
		// Before put(), which measures the figure to keep it on screen.
		enemy->init(unitDataOf(entry, BattleDef::BattleSide::DEFENDER, index, waveRound));
		int xMin = entry["xMin"].toInt(1), xMax = entry["xMax"].toInt(7);
		// The middle of its columns: 1 to 2 gives 1.5, and an entry without columns spans 1 to 7
		// and stands at 4.
		places_.push_back({(xMin + xMax) / 2.0, entry["y"].toInt(1), xMin, xMax});
		put(*enemy, places_.back());
		node->setVisible(false); // until it joins in
		enemyNodes.push_back(enemy);
	}
}

// All together, or row after row from the front.
Tab BattleEnemyView::tabShowEnemysJoinIn(int enterType)
{
	return flow([this, enterType](Context &c) -> Flow<> {
		// The map sorts by row, so the front comes first; with other enter types all share group
		// 0.
		std::map<int, Units<BattleEnemy>> groups;
		for (auto &enemy : enemyNodes)
			groups[enterType == BattleDef::DefenderEnterType::BranchGroupByY ? static_cast<int>(enemy->enemyPosY) : 0].push_back(
				enemy);
		double wait = 0;
		for (auto &[row, members] : groups) {
			co_await g_t::delay(wait);
			// The first group comes at once, the second after 0.4, each later one after 0.3.
			wait = wait == 0 ? 0.4 : 0.3;
			soundAux->playName("sound_battle_enemycome");
			// Not awaited, so a row enters together and the next may start before it has finished.
			// Row and number keep the names apart.
			for (size_t i = 0; i < members.size(); i++)
				c.call("enemyJoinIn_" + std::to_string(row) + "_" + std::to_string(i + 1), members[i]->tabShowJoinIn());
		}
	});
}

void BattleEnemyView::updateWeakPointPosOfTarget(const Value &target, int column)
{
	auto enemy =
		target["battleSide"] == BattleDef::BattleSide::DEFENDER ? getHeroByUniqueID(target["uniqueID"].toInt()) : nullptr;
	if (enemy)
		enemy->updateWeakPointPos(getPosByEnemyCooord(column, 1).x, column);
}

ViewRef<BattleEnemy> BattleEnemyView::getHero(int index) const
{
	return unitAt(enemyNodes, index);
}
ViewRef<BattleEnemy> BattleEnemyView::getHeroByUniqueID(int uniqueID) const
{
	return unitByID(enemyNodes, uniqueID);
}
std::vector<ViewRef<BattleEnemy>> BattleEnemyView::getLivingUnits() const
{
	return livingOf(enemyNodes);
}

Tab BattleEnemyView::tabChangeCharacterPosition(const Value &changeList)
{
	// Positions count from 1, places_ from 0. put() also renews the columns in which the enemy is
	// reached and its drawing order.
	return tabChangePlaces<BattleEnemy>(enemyNodes, changeList,
										[this](BattleEnemy &enemy, int to) { put(enemy, places_[static_cast<size_t>(to) - 1]); });
}

} // namespace game
