/*
 * Each method returns a tab that finds the gems' nodes by gemId, plays effects at their board
 * cells and waits just long enough for the animations that matter. A gem without a node is
 * skipped. Nodes are given back through recycleGemNode() only after their animation has been seen,
 * so the waits and the action durations depend on each other.
 */
#include "app/common/read/gemRead.h"
#include "app/game/battleView/BattleDef.h"
#include "app/game/battleView/GemBoardView.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/node/Actions.h"

// How gems go: the board's booms, hits that a gem withstands, gems that change or end by themselves.
namespace game {

using namespace engine;
using BattleDef::zOrder;

// About 0.47 s; the 60.0 keeps the division from being done in integers, which would give 0.
constexpr double boomSeconds = 28 / 60.0;

// Special gems first light up what they take along.
Tab GemBoardView::tabBoomGems(const Value &, const std::vector<GemPtr> &boomList, const Value &triggerBoomSList)
{
	// Set when the tab is made, not when it plays, and also when no special gem is involved.
	boomGemCount = static_cast<int>(boomList.size());
	if (triggerBoomSList.empty())
		return {};
	return flow([=, this](Context &) -> Flow<> {
		for (const Value &special : triggerBoomSList.items()) {
			int faction = special["gemFactionType"].toInt();
			Point at = convRL2Pos(special["row"].toInt(), special["col"].toInt());
			effects.play("effect_gem_special_" + gemRead::getElementWord(faction), at, zOrder::Z_EFFECT_GEMATTACKER_MAX + 1);
		}
		soundAux->playName("sound_battle_gem_special4");
		co_await g_t::delay(0.2);
	});
}

// All at once: a flash, and the gem is gone.
Tab GemBoardView::tabNormalBoomList(const std::vector<GemPtr> &boomList)
{
	return flow([=, this](Context &) -> Flow<> {
		// The sound selector is kept within combo1 to combo8: a combo of 0 plays as 1, one of 12
		// as 8.
		int combo = std::clamp(gemBoard_->combo, 1, 8);
		soundAux->switchSelector("battle", "combo", "combo" + std::to_string(combo));
		for (auto &gem : boomList) {
			auto view = getGemNodeByGemId(gem->gemId);
			if (!view)
				continue;
			// Zero still counts as withstanding; only a negative value removes the gem. The shake
			// outlasts this flow, which ends after 0.24 s.
			if (gem->hitPoints >= 0) {
				view->playShakeAction(boomSeconds, 18);
				view->updateViewOfHitPoints();
				continue;
			}
			if (gem->needBoomEfx)
				effects.play(gemRead::get_efxConfig_GemNormalBoom(gem->gemFactionType), convRL2Pos(gem->row, gem->col), zOrder::Z_EFFECT_GEM);
			view->nodeContainer->run(together({scaleTo(0.12, 1.25), fadeOut(0.12)}));
		}
		// Longer than the 0.12 s fade, so no node is recycled while still visible.
		co_await g_t::delay(0.14);
		for (auto &gem : boomList)
			if (gem->hitPoints < 0)
				recycleGemNode(gem->gemId);
		co_await g_t::delay(0.1);
	});
}

Tab GemBoardView::tabChangeGems(const std::vector<GemPtr> &gems)
{
	return flow([=, this](Context &) -> Flow<> {
		for (auto &gem : gems)
			if (auto view = getGemNodeByGemId(gem->gemId)) {
				effects.play(gemRead::get_efxConfig_GemNormalBoom(gem->gemFactionType), convRL2Pos(gem->row, gem->col), zOrder::Z_EFFECT_GEM);
				view->init(gem);
				view->nodeContainer->setScale(0.4);
				view->nodeContainer->run(eased(scaleTo(0.3, 1), "outBack"));
			}
		// Leaves room for the 0.3 s growth; without gems there is no pause.
		co_await g_t::delay(gems.empty() ? 0 : 0.35);
	});
}

Tab GemBoardView::tabPlayGemSelfDestruct(const GemPtr &gem)
{
	return flow([=, this](Context &) -> Flow<> {
		auto view = getGemNodeByGemId(gem->gemId);
		if (!view)
			co_return;
		constexpr double shaking = 50 / 60.0;
		view->playShakeAction(shaking, 20);
		co_await g_t::delay(shaking);
		// The node goes first, then the larger flash plays at the cell, which needs only the gem's
		// row and column.
		recycleGemNode(gem->gemId);
		effects.play(gemRead::get_efxConfig_GemNormalBoom(gem->gemFactionType), convRL2Pos(gem->row, gem->col), zOrder::Z_EFFECT_GEM, 1.5);
		co_await g_t::delay(0.1);
	});
}

} // namespace game
