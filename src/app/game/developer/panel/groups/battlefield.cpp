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
#include "engine/node/Director.h"
#include "engine/node/Touch.h"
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

// Its figure, and in red where blows reach it and where its buffs' icons begin.
void drawFigures(BattleView &view, DrawNode &on)
{
	for (auto &unit : view.getLivingUnits()) {
		Rect figure = unit->getCharacterRect();
		Point foot = unit->node.getPosition();
		double scale = unit->node.getScale();
		on.rectangle({foot.x + figure.x * scale, foot.y + figure.y * scale, figure.width * scale, figure.height * scale},
					 {30, 132, 185, 60}, {30, 132, 185, 255}, 1);
		on.dot(unit->getHitPoint(), 6, {255, 0, 0, 255});
		on.point(on.toNode(unit->buffGroup->node.toWorld({})), 10, {255, 0, 0, 255});
	}
}

// Where the texts of each unit begin: numbers, notices, and what is laid on it.
void drawTextAreas(BattleView &view, DrawNode &on)
{
	using Area = BattleDef::FloatTextCurveType;
	constexpr std::pair<int, Color> areas[] = {{Area::CURVE_EFFECT_VALUE, {196, 129, 44, 153}},
											   {Area::CURVE_EFFECT_NOTICE, {105, 193, 194, 153}},
											   {Area::CURVE_DEBUFF_ALERT, {157, 6, 26, 153}},
											   {Area::CURVE_BUFF_ALERT, {30, 132, 185, 153}}};
	for (auto &unit : view.getLivingUnits())
		for (auto [kind, colour] : areas) {
			Rect area = unit->floatTextArea(kind);
			Point foot = unit->node.getPosition();
			on.rectangle({foot.x + area.x, foot.y + area.y, area.width, area.height}, colour, {0, 0, 0, 255}, 1);
		}
}

void tellDatabase(BattleView &)
{
	constexpr int depth = 8;
	log("battle " + gBattleMgr->getBattleDatabase().dump(depth));
}

void forEachGem(BattleView &view, const std::function<void(GemNode &gem)> &act)
{
	for (int row = 1; row <= BattleDef::GemRowNum; row++)
		for (int column = 1; column <= BattleDef::GemColNum; column++)
			if (auto gem = view.gemBoardView->getGemNodeByRC(row, column); gem && gem->gem)
				act(*gem);
}

std::string describe(const ClientGem &gem)
{
	return "[" + std::to_string(gem.gemId) + "] (" + std::to_string(gem.row) + "," + std::to_string(gem.col) + ") [" +
		   std::to_string(gem.gemFactionType) + "," + std::to_string(gem.gemKindType) + "]";
}

// Its id, row and column, element and kind; a second press takes the names away.
void nameGems(BattleView &view)
{
	constexpr const char *name = "labelUIRC";
	forEachGem(view, [](GemNode &shown) {
		if (auto former = shown.node.childByName(name))
			return former->removeFromParent();
		auto label = make<Label>(describe(*shown.gem), 18.0);
		label->setDimensions(shown.node.getContentSize().width, 0);
		label->enableOutline({0, 0, 0, 255}, 2);
		Size cell = shown.node.getContentSize();
		label->setPosition(cell.width / 2, cell.height / 2);
		shown.node.addChild(label, 20, name);
	});
}

void hideGems(BattleView &view)
{
	bool areHidden = true; // those that have come since the last press are seen
	forEachGem(view, [&](GemNode &gem) { areHidden = areHidden && !gem.node.isVisible(); });
	forEachGem(view, [&](GemNode &gem) { gem.node.setVisible(areHidden); });
}

// The board takes no moves: a tap tells what the gem is. A second press gives it back.
void askGems(BattleView &view)
{
	constexpr const char *name = "gemQuestions";
	if (auto former = view.contentNode->childByName(name))
		return former->removeFromParent();
	auto catcher = make<Node>();
	Rect area = view.gemBoardView->getAreaRect(), cell = view.gemBoardView->convRL2Rect(1, 1);
	catcher->setPosition(area.x, area.y);
	catcher->setContentSize(area.width, area.height);
	view.contentNode->addChild(catcher, 1000, name);
	TouchDispatcher::Listener listener;
	listener.swallow = true;
	listener.began = [on = catcher.get(), cell, battle = ViewRef<BattleView>(&view)](const Touch &touch) {
		if (!on->hits(touch.current))
			return false;
		Point at = on->toNode(touch.current);
		auto gem = battle->gemBoardView->getGemNodeByRC(int(at.y / cell.height) + 1, int(at.x / cell.width) + 1);
		if (gem && gem->gem)
			ZadaDShowMsgTip(describe(*gem->gem) + " hp " + std::to_string(gem->gem->hitPoints));
		return true;
	};
	director().touches().listen(*catcher, listener);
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
						   return std::vector<CheatButton>{
							   {"敌人站位网格", draws("debugNode", drawGrid)},
							   {"单位受击点", draws("debugHitPoints", drawFigures)},
							   {"飘字区域", draws("floatTextAreas", drawTextAreas)},
							   {"打印战斗数据", inBattle(tellDatabase)},
							   {"技能特效名单", opensTip("testSkillScripts")},
							   {"宝石编号", inBattle(nameGems)},
							   {"点击查看宝石", inBattle(askGems)},
							   {"隐藏/显示宝石", inBattle(hideGems)},
							   {"能量轨迹", flips(ofCheatFlag("showEnergyPath"), "能量轨迹已开启", "能量轨迹已关闭")},
							   {"所有列光效", inBattle(lightColumns)},
							   {"全体添加buff", inBattle(addBuffs)}};
					   }};

} // namespace

} // namespace game::developer
