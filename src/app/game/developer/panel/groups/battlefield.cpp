#include "app/common/ui/msgTip.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/battleView/units/BattleEnemyView.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Log.h"
#include "engine/draw/DrawNode.h"
#include "engine/text/Label.h"

// Over the battle that runs: where units may stand and where blows reach them, what the board's gems are called, and buffs
// for everybody.
namespace game::developer {

namespace {

BattleView *battle() // says so when there is none
{
	if (BattleView *view = gBattleMgr->battleView().get(); view && view->gemBoardView)
		return view;
	ZadaDShowMsgTip("没有战斗");
	return nullptr;
}

Press inBattle(std::function<void(BattleView &view)> act)
{
	return does([act = std::move(act)] {
		if (BattleView *view = battle())
			act(*view);
	});
}

// A drawing of that name over the battlefield; a second press takes it away.
Press draws(const char *name, std::function<void(BattleView &view, DrawNode &on)> draw)
{
	return inBattle([name, draw = std::move(draw)](BattleView &view) {
		if (auto former = view.contentNode->childByName(name))
			return former->removeFromParent();
		auto drawn = make<DrawNode>();
		view.contentNode->addChild(drawn, 1000, name);
		draw(view, *drawn);
	});
}

// Enemies stand on 20 rows and over the board's 7 columns.
void drawGrid(BattleView &view, DrawNode &on)
{
	constexpr Color green{0, 255, 0, 255};
	constexpr int rows = 20, columns = BattleDef::GemColNum;
	constexpr double boardBottom = 270, rise = 45; // a unit's feet over the lower edge of its row
	auto corner = [](int row, int column) {
		return BattleEnemyView::getPosByEnemyCooord(column + 0.5, row + 1) - Point(0, rise);
	};
	for (int row = 0; row <= rows; row++)
		on.line(corner(row, 0), corner(row, columns), green);
	for (int column = 0; column <= columns; column++)
		on.line({corner(0, column).x, boardBottom}, corner(rows, column), green);
	for (auto &enemy : view.enemyView->getUnitsList())
		log(enemy->node.getName() + " z " + std::to_string(enemy->node.getLocalZOrder()));
}

// Its figure, and in red where blows reach it.
void drawFigures(BattleView &view, DrawNode &on)
{
	for (auto &unit : view.getLivingUnits()) {
		Rect figure = unit->getCharacterRect();
		Point foot = unit->node.getPosition();
		double scale = unit->node.getScale();
		on.rectangle({foot.x + figure.x * scale, foot.y + figure.y * scale, figure.width * scale, figure.height * scale},
					 {30, 132, 185, 60}, {30, 132, 185, 255}, 1);
		on.dot(unit->getHitPoint(), 6, {255, 0, 0, 255});
	}
}

void forEachGem(BattleView &view, const std::function<void(GemNode &gem)> &act)
{
	for (int row = 1; row <= BattleDef::GemRowNum; row++)
		for (int column = 1; column <= BattleDef::GemColNum; column++)
			if (auto gem = view.gemBoardView->getGemNodeByRC(row, column); gem && gem->gem)
				act(*gem);
}

// Its id, row and column, element and kind; a second press takes the names away.
void nameGems(BattleView &view)
{
	constexpr const char *name = "labelUIRC";
	forEachGem(view, [](GemNode &shown) {
		if (auto former = shown.node.childByName(name))
			return former->removeFromParent();
		const ClientGem &gem = *shown.gem;
		auto label =
			make<Label>("[" + std::to_string(gem.gemId) + "] (" + std::to_string(gem.row) + "," + std::to_string(gem.col) +
							")\n[" + std::to_string(gem.gemFactionType) + "," + std::to_string(gem.gemKindType) + "]",
						18.0);
		label->enableOutline({0, 0, 0, 255}, 2);
		Size cell = shown.node.getContentSize();
		label->setPosition(cell.width / 2, cell.height / 2);
		shown.node.addChild(label, 20, name);
	});
}

void hideGems(BattleView &view)
{
	forEachGem(view, [](GemNode &gem) { gem.node.setVisible(!gem.node.isVisible()); });
}

void lightColumns(BattleView &view)
{
	soundAux->playName("sound_battle_aisle");
	for (int column = 1; column <= BattleDef::GemColNum; column++)
		view.gemBoardView->playColAuxiliary(column);
}

// One of each kind, only to be looked at: the rules know nothing of them.
void addBuffs(BattleView &view)
{
	static constexpr std::pair<int, int> buffs[] = {
		{1200121001, 3}, {1200222001, 3}, {1200322001, 3}, {1200522001, 3}, {1200622001, 2}, {1200721001, 1}, {1200821001, 1},
		{1200922001, 1}, {1201022001, 1}, {1201821001, 1}, {1201921001, 1}, {1202021001, 1}, {1202122001, 1}};
	for (auto &unit : view.getLivingUnits())
		for (auto [id, life] : buffs) {
			Value buff = Value::table({{"buffID", id}, {"lifeCurrent", life}, {"lifeCfg", life}, {"target", unit->getIDInfo()}});
			gBattleMgr->battleState.logicalAddBuff(unit->getBattleSide(), unit->getUnitUniqueID(), buff);
			unit->buffGroup->addBuff(buff);
		}
}

const CheatGroup group{CheatGroup::programmers, 47, "战场", [] {
						   return std::vector<CheatButton>{{"敌人站位网格", draws("debugNode", drawGrid)},
														   {"单位受击点", draws("debugHitPoints", drawFigures)},
														   {"宝石编号", inBattle(nameGems)},
														   {"隐藏/显示宝石", inBattle(hideGems)},
														   {"所有列光效", inBattle(lightColumns)},
														   {"全体添加buff", inBattle(addBuffs)}};
					   }};

} // namespace

} // namespace game::developer
