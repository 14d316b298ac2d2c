#include "app/common/read/gemRead.h"
#include "app/common/ui/msgTip.h"
#include "app/constdef/GlobalVal.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/battleView/units/BattleEnemyView.h"
#include "app/game/battleView/units/BattleHeroView.h"
#include "app/game/developer/panel/cheatButtons.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/base/Log.h"
#include "engine/draw/DrawNode.h"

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
		return BattleEnemyView::getPosByEnemyCooord(column + 0.5, row + 1) - Point{0, rise};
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

void hideGems(BattleView &view)
{
	bool areHidden = true; // those that have come since the last press are seen
	forEachGem(view, [&](GemNode &gem) { areHidden = areHidden && !gem.node.isVisible(); });
	forEachGem(view, [&](GemNode &gem) { gem.node.setVisible(areHidden); });
}

// The board takes no moves: a tap tells what the gem is. A second press gives it back.
void askGems(BattleView &view)
{
	using Test = GemBoardView::TestType;
	GemBoardView &board = *view.gemBoardView;
	if (board.getTestType() != Test::NONE)
		return board.setTestInfo(Test::NONE);
	board.setTestInfo(Test::TEST_SAME_GEM, [](GemNode &touched) {
		ZadaDShowMsgTip(touched.getUIRCString() + " hp " + std::to_string(touched.gem->hitPoints));
	});
}

void markBuffs(BattleView &view)
{
	for (auto &unit : view.getLivingUnits())
		unit->buffGroup->setIsDebug(!unit->buffGroup->getIsDebug());
}

// The element's sign flies with a burst gem, in place of a guard's troops, whoever stands there.
void showElements()
{
	Value pictures = Value::table({});
	for (int element = 1; element <= 5; element++)
		pictures.set(element, gemRead::get_iconCamp(element));
	Value &flags = gGlobalVal->gCheatFlag;
	bool isShown = bool(flags["guardPictures"]);
	flags.set("guardPictures", isShown ? Value() : pictures);
	ZadaDShowMsgTip(isShown ? "宝石攻击元素图标已关闭" : "宝石攻击元素图标已开启");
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
							   {"战斗日志", inBattle([](BattleView &) { gUIMgr->show("BattleLogView"); })},
							   {"技能特效名单", opensTip("testSkillScripts")},
							   {"宝石编号", inBattle([](BattleView &view) { view.gemBoardView->toggleInfo(); })},
							   {"点击查看宝石", inBattle(askGems)},
							   {"隐藏/显示宝石", inBattle(hideGems)},
							   {"能量轨迹", flips(ofCheatFlag("showEnergyPath"), "能量轨迹已开启", "能量轨迹已关闭")},
							   {"宝石攻击元素图标", does(showElements)},
							   {"buff起点", inBattle(markBuffs)},
							   {"所有列光效", inBattle(lightColumns)},
							   {"全体添加buff", inBattle(addBuffs)}};
					   }};

} // namespace

} // namespace game::developer
