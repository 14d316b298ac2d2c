/*
 * Plays the chain of special gems as a tree of flows. tabBoomSpecialAct grows the trees,
 * tabBoomGemTrees starts the active ones side by side, and tabBoomGemTree picks the show by the
 * gem's effect type. Each show swells its gem, plays its effects and then awaits the trees of the
 * gems it has reached, so the whole ends when the longest chain has ended. Nodes stay on the board
 * here; they are only moved, scaled and shaken.
 */
#include "app/common/read/gemRead.h"
#include "app/game/battleView/BattleDef.h"
#include "app/game/battleView/BattleLogs.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "battle/gem/GemMatchUtils.h"
#include "engine/base/Format.h"
#include "engine/node/Actions.h"

#include <numbers>

// What special gems set off before the board bursts: a blast that pushes the neighbours away, a star over the corners,
// lightning to all gems of one element, beams along both diagonals. Each takes along the special gems that it reaches.
namespace game {

using battle::GemEffectTypeEnum;
using BattleDef::zOrder;

namespace {

constexpr int tag_push = 10001;
constexpr double boltLength = 550; // of its picture
constexpr double beamLength = 600;
constexpr uint8_t blastShine = 115; // at least, as nothing else tells how far the blast reaches

// As nodes turn: clockwise.
double degreesOf(Point way)
{
	// The angle of atan2 runs counterclockwise, hence the minus: (1, 1) gives -45 and (0, -1)
	// gives 90.
	return -std::atan2(way.y, way.x) * 180 / std::numbers::pi;
}

} // namespace

// One line for each gem with row, column and angle, a parent before those it reached; every level
// down adds four dashes.
static std::string textOf(const GemBoomTree &tree, const std::string &prefix = "")
{
	std::string text = prefix + format("%d %d %.2f", {tree.gem->row, tree.gem->col, tree.angle});
	for (auto &reached : tree.reached)
		text += "\n" + textOf(reached, prefix + "----");
	return text;
}

Tab GemBoardView::tabBoomSpecialAct(const std::vector<GemPtr> &boomList, const Value &triggerBoomSList)
{
	auto trees = GemBoomTree::grow(*gemBoard_, boomList, triggerBoomSList);
	if (!trees.empty())
		BattleLogs::tell([&] { return textOf(trees.front()); });
	// The trees end with this call, so the shows take theirs by value.
	return tabBoomGemTrees(trees);
}

Tab GemBoardView::tabBoomGemTrees(const std::vector<GemBoomTree> &trees)
{
	std::vector<Tab> booms;
	for (auto &tree : trees)
		if (tree.isActive)
			booms.push_back(tabBoomGemTree(tree));
	return g_t::joinWithArray(booms);
}

Tab GemBoardView::tabBoomGemTree(const GemBoomTree &tree)
{
	// Expects a special gem: whatever isn't one of the three named types gets the show with the
	// diagonal beams.
	switch (tree.gem->gemEffectType) {
	case GemEffectTypeEnum::QUAD: return flow(this, &GemBoardView::boomOneSGemQuad, tree);
	case GemEffectTypeEnum::QUAD_DIAGONAL: return flow(this, &GemBoardView::boomOneSGemQuadDiagonal, tree);
	case GemEffectTypeEnum::PENTA: return flow(this, &GemBoardView::boomOneSGemPenta, tree);
	default: return flow(this, &GemBoardView::boomOneSGemPentaDiagonal, tree);
	}
}

// The gem that goes off swells, and stays so until it bursts with the others.
void GemBoardView::swell(const ClientGem &gem, double seconds)
{
	if (auto view = getGemNodeByGemId(gem.gemId)) {
		// Raised above the other gems, which it overlaps at 1.22 times its size.
		view->node.setLocalZOrder(maxGemZOrder + 1);
		view->nodeContainer->run(eased(scaleTo(seconds, 1.22), "outBack"));
	}
}

void GemBoardView::shakeGems(const std::vector<GemBoomTree> &trees, double seconds, int count, double low, double high)
{
	for (auto &tree : trees)
		if (auto view = getGemNodeByGemId(tree.gem->gemId))
			view->playShakeAction(seconds, count, low, high);
}

Flow<> GemBoardView::boomOneSGemQuad(Context &c, GemBoomTree tree)
{
	soundAux->playName("sound_battle_gem_special4");
	swell(*tree.gem, 0.1);
	effects.play(gemRead::get_efxConfig_GemSpecialBoom(tree.gem->gemFactionType, GemEffectTypeEnum::QUAD).efxName_cast,
				 convRL2Pos(tree.gem->row, tree.gem->col), zOrder::Z_EFFECT_GEM, blastShine);
	playGemQuadBoomPhysicEffect(*tree.gem);
	host_.playShakerEffect(0.167, 6);
	// The next gems start while the push is still swinging out: its last ring needs 0.05 + 0.0625
	// + 2 * 0.125 = 0.3625 s.
	co_await g_t::delay(0.35);
	co_await c.call("reached", tabBoomGemTrees(tree.reached));
}

// The gems around it are pushed outwards and swing back, the nearest first.
void GemBoardView::playGemQuadBoomPhysicEffect(const ClientGem &gem)
{
	struct Ring {
		battle::GemCoord cells[4];
		double delay, out, scale;
	};
	// Offsets are row and column. Direct neighbours go at once, those two cells away 0.035 s
	// later, and the diagonal ones last and only half as far.
	static constexpr Ring rings[] = {{{{0, 1}, {0, -1}, {-1, 0}, {1, 0}}, 0, 20, 1.15},
									 {{{0, 2}, {0, -2}, {-2, 0}, {2, 0}}, 0.035, 20, 1.15},
									 {{{1, 1}, {1, -1}, {-1, -1}, {-1, 1}}, 0.05, 10, 1.1}};
	constexpr double step = 0.125, back = -5;
	Point middle = convRL2Pos(gem.row, gem.col);
	for (const Ring &ring : rings)
		for (auto [row, col] : battle::GetGemCoordListByDirectionList(gem.row, gem.col, ring.cells))
			if (auto view = getGemNodeByRC(row, col)) {
				// No ring contains the gem's own cell, so the length by which this divides isn't
				// 0.
				Point at = convRL2Pos(row, col), away = (at - middle) * (1 / (at - middle).length());
				// Two blasts may push the same gem. The former push is stopped and the new one
				// aims at places reckoned from the cell, so shifts don't add up and the gem ends
				// where it belongs.
				view->node.stopActionByTag(tag_push);
				auto push = sequence({delay(ring.delay), moveTo(step / 2, at + away * ring.out), moveTo(step, at + away * back),
									  moveTo(step, at)});
				auto grow = sequence({delay(ring.delay), scaleTo(step / 2, ring.scale), scaleTo(step, 1)});
				// This moves and scales the outer node, while swelling and shaking use the inner
				// container, so a gem can do both at once.
				view->node.run(together({push, grow}), tag_push);
			}
}

Flow<> GemBoardView::boomOneSGemQuadDiagonal(Context &c, GemBoomTree tree)
{
	soundAux->playName("sound_skill_cast");
	swell(*tree.gem, 0.2);
	effects.play(gemRead::get_efxConfig_GemSpecialBoom(tree.gem->gemFactionType, GemEffectTypeEnum::QUAD_DIAGONAL).efxName_cast,
				 convRL2Pos(tree.gem->row, tree.gem->col), zOrder::Z_EFFECT_GEM, blastShine);
	co_await g_t::delay(0.2);
	// The shake lasts 0.63 s but the reached gems go off after 0.3 s, so they are still shaking
	// when they start to swell.
	shakeGems(tree.reached, 38 / 60.0, 23, 3.5, 4.5);
	co_await g_t::delay(0.3);
	co_await c.call("reached", tabBoomGemTrees(tree.reached));
}

// One gem of the element after another is struck, clockwise.
Flow<> GemBoardView::boomOneSGemPenta(Context &c, GemBoomTree tree)
{
	gemRead::SpecialBoom look = gemRead::get_efxConfig_GemSpecialBoom(tree.gem->gemFactionType, GemEffectTypeEnum::PENTA);
	soundAux->playName("sound_battle_gem_special5process");
	swell(*tree.gem, look.castSeconds);
	effects.play(look.efxName_cast, convRL2Pos(tree.gem->row, tree.gem->col), zOrder::Z_EFFECT_GEM);
	co_await g_t::delay(look.castSeconds);
	// Of several such gems of one element a single one throws the lightning; the others have
	// swollen and are done.
	if (!tree.throwsLightning)
		co_return;
	std::vector<Tab> struck;
	// Up to 8 targets follow each other by 0.08 s; with more the gap shrinks so that all are
	// struck within 0.64 s, as 16 targets at 0.04 s. The 1 keeps an empty list from dividing by 0.
	double step = std::min(0.08, 0.64 / std::max<double>(1, double(tree.reached.size())));
	for (auto &target : tree.reached)
		struck.push_back(flow(this, &GemBoardView::strikeByLightning, tree.gem, target, step * double(struck.size())));
	co_await c.call("struck", g_t::joinWithArray(struck));
}

Flow<> GemBoardView::strikeByLightning(Context &c, GemPtr from, GemBoomTree target, double after)
{
	co_await g_t::delay(after);
	gemRead::SpecialBoom look = gemRead::get_efxConfig_GemSpecialBoom(from->gemFactionType, GemEffectTypeEnum::PENTA);
	Point start = convRL2Pos(from->row, from->col), end = convRL2Pos(target.gem->row, target.gem->col), way = end - start;
	// The bolt starts at the throwing gem and is turned and stretched to the target: a distance of
	// 275 scales its picture of 550 to 0.5.
	if (auto bolt = effects.play(look.efxName_attack, start, zOrder::Z_EFFECT_LABEL, GemEffects::fullShine)) {
		bolt->setRotation(degreesOf(way));
		bolt->setScaleX(way.length() / boltLength);
	}
	effects.play(look.efxName_hit, end, zOrder::Z_EFFECT_GEM);
	if (auto view = getGemNodeByGemId(target.gem->gemId))
		view->playShakeAction(0.6, 22, 2.5, 4);
	// The target goes off a third of a second after the strike, in the middle of its 0.6 s shake.
	// One that isn't active is struck and shaken, but sets nothing off.
	co_await g_t::delay(1 / 3.0);
	if (target.isActive)
		co_await c.call("next", tabBoomGemTree(target));
}

Flow<> GemBoardView::boomOneSGemPentaDiagonal(Context &c, GemBoomTree tree)
{
	gemRead::SpecialBoom look =
		gemRead::get_efxConfig_GemSpecialBoom(tree.gem->gemFactionType, GemEffectTypeEnum::PENTA_DIAGONAL);
	soundAux->playName("sound_battleItem_222020003");
	swell(*tree.gem, 0.5);
	effects.play(look.efxName_cast, convRL2Pos(tree.gem->row, tree.gem->col), zOrder::Z_EFFECT_GEM + 1);
	co_await g_t::delay(0.6);
	soundAux->playName("effect_attack_30012_point");
	playDiagonalBeams(*tree.gem, look.efxName_attack);
	host_.playShakerEffect(0.3, 10);
	co_await g_t::delay(0.2);
	// The hits show 0.2 s after the beams, and the reached gems go off 0.3 s later, 1.1 s after
	// the start.
	for (auto &target : tree.reached)
		effects.play(look.efxName_hit, convRL2Pos(target.gem->row, target.gem->col), zOrder::Z_EFFECT_GEM);
	shakeGems(tree.reached, 0.8, 28, 3.5, 5.5);
	co_await g_t::delay(0.3);
	co_await c.call("reached", tabBoomGemTrees(tree.reached));
}

// Each beam reaches from edge to edge of the board. In a corner there is only one.
void GemBoardView::playDiagonalBeams(const ClientGem &gem, const std::string &effect)
{
	for (int slope : {1, -1}) {
		auto reach = [&](int side) { // cells on that side
			// With slope 1 the beam rises to the right, with -1 to the left. The nearer edge ends
			// it: from row 2, column 4 with slope 1, the left side has 1 row and 3 columns, so it
			// goes 1 cell, to row 1, column 3.
			int up = slope * side > 0 ? BattleDef::GemRowNum - gem.row : gem.row - 1;
			return std::min(up, side > 0 ? BattleDef::GemColNum - gem.col : gem.col - 1);
		};
		int left = reach(-1), right = reach(1);
		if (left + right == 0)
			continue;
		Point from = convRL2Pos(gem.row - slope * left, gem.col - left),
			  to = convRL2Pos(gem.row + slope * right, gem.col + right);
		// Placed halfway between the end cells, not at the gem. The cell's width covers the outer
		// halves of both: 500 between the centres and cells of 100 give 600 / 600 = 1.
		if (auto beam = effects.play(effect, (from + to) * 0.5, zOrder::Z_EFFECT_GEM - 1, GemEffects::fullShine)) {
			beam->setRotation(degreesOf(to - from));
			beam->setScaleX(((to - from).length() + cell_.width) / beamLength);
		}
	}
}

} // namespace game
