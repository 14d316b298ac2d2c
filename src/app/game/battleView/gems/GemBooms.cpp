/*
 * Shows gems leaving the board or changing on it, each time as a flow to be awaited. tabBoomGems
 * comes first, with the special gems and the extra effects of some kinds. tabNormalBoomList then
 * bursts the gems that are gone and shakes those that have hit points left, both over the same 28
 * frames. A gem's node is looked up by its id, and a gem without one is passed over. The effects
 * are nodes of their own, so a burst plays on after its gem's node has been recycled.
 */
#include "app/common/helpers/animations.h"
#include "app/common/read/gemRead.h"
#include "app/game/battleView/BattleDef.h"
#include "app/game/battleView/gems/GemBoardView.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/draw/Sprite.h"
#include "engine/node/Actions.h"

// How gems go: the booms of a list, hits that a gem withstands, gems that change or end by themselves.
namespace game {

using BattleDef::zOrder;

namespace {

constexpr double frame = 1 / 60.0;
constexpr double boomSeconds = 28 * frame, frontAt = 16 * frame, disappearAt = 34 * frame, disappearSeconds = 10 * frame;
constexpr int tag_skin = 310;
constexpr int zFront = zOrder::Z_EFFECT_GEMATTACKER_MAX + 1;

void playSound(const std::string &cue)
{
	if (!cue.empty())
		soundAux->playName(cue);
}

} // namespace

// What comes before the board bursts: what special gems take along, then what some kinds add of their own.
Tab GemBoardView::tabBoomGems(const Value &, const std::vector<GemPtr> &boomList, const Value &triggerBoomSList)
{
	// Set at the call itself, outside the flow. The flow works on copies of the lists, as it may
	// run on after this call has returned.
	boomGemCount = static_cast<int>(boomList.size());
	isShotHeard_ = false;
	return flow([=, this](Context &c) -> Flow<> {
		if (std::any_of(boomList.begin(), boomList.end(), [](auto &gem) { return gem->isSpecial(); }))
			co_await c.call("s2", tabBoomSpecialAct(boomList, triggerBoomSList));
		std::vector<Tab> extras;
		for (auto &gem : boomList)
			if (gemRead::BoomEffect extra =
					gemRead::get_efxConfig_GemExtraElimate(gem->gemFactionType, gem->gemKindType, gem->gemEffectType);
				!extra.efxName.empty())
				extras.push_back(tabExtraElimateEffect(gem, extra));
		co_await c.call("s4", g_t::joinWithArray(extras));
	});
}

Tab GemBoardView::tabExtraElimateEffect(const GemPtr &gem, const gemRead::BoomEffect &extra)
{
	return flow([=, this](Context &) -> Flow<> {
		if (auto view = getGemNodeByGemId(gem->gemId)) {
			effects.play(extra.efxName, view->node.getPosition(), zOrder::Z_EFFECT_GEM - 1);
			playSound(extra.sfxName);
		}
		// The wait passes even when the gem has no node. Frames are stretched by 1.2: 30 of them
		// take 36 frames of 1/60 s, which is 0.6 s.
		co_await g_t::delay(extra.frames * 1.2 * frame);
	});
}

// All at once: the gems that are gone burst, those that withstand shake.
Tab GemBoardView::tabNormalBoomList(const std::vector<GemPtr> &boomList)
{
	return flow([=, this](Context &c) -> Flow<> {
		endChoice(); // the board has changed below it
		std::vector<Tab> booms;
		bool isBurst = false;
		for (auto &gem : boomList) {
			// Below 0 the gem is gone; at 0 it is still on the board, with nothing left around it.
			if (gem->hitPoints >= 0) {
				booms.push_back(tabNormalBoom_HPChange(gem));
				continue;
			}
			// A gem without a burst waits for the same 28 frames. The burst gets cell and element
			// instead of the node, which is recycled right after.
			booms.push_back(gem->needBoomEfx ? tabNormalBoom(gem->row, gem->col, gem->gemFactionType) : g_t::delay(boomSeconds));
			isBurst |= gem->needBoomEfx;
			recycleGemNode(gem->gemId);
		}
		// One combo sound serves the whole list, and there is none when no gem in it shows a
		// burst.
		if (isBurst)
			playSound_elimiateCombo(gemBoard_->combo);
		co_await c.call("booms", g_t::joinWithArray(booms));
	});
}

// The front effect comes at frame 16 and the burst ends at frame 28. If the disappearing effect is
// wanted too, it starts at frame 34 and the tab ends at 28 + 10 = 38.
Tab GemBoardView::tabNormalBoom(int row, int col, int faction)
{
	return flow([=, this](Context &) -> Flow<> {
		gemRead::BoomLook look = gemRead::get_efxConfig_GemNormalBoom(faction);
		Point at = convRL2Pos(row, col);
		auto burst = effects.play(look.efxName_bg, at, zOrder::Z_EFFECT_GEM);
		if (Ref<Sprite> gem = burst ? burst->find<Sprite>("gem") : nullptr)
			gem->setSpriteFrame(gemRead::getGemIcon(faction, 0, 0), false); // in the skin of the others
		co_await g_t::delay(frontAt);
		effects.play(look.efxName_fg, at, zFront, GemEffects::fullShine);
		co_await g_t::delay(boomSeconds - frontAt);
		// Read at frame 28 and not at the start, so a change made during the burst still counts.
		if (!flag_isNeedPlayEffectGemDisappear)
			co_return;
		co_await g_t::delay(disappearAt - boomSeconds);
		if (!look.efxName_bg.empty())
			effects.play("effect_ui_special_elim_" + gemRead::getElementWord(faction), at, zOrder::Z_EFFECT_GEM);
		co_await g_t::delay(boomSeconds + disappearSeconds - disappearAt);
	});
}

// It has been hit, and is one hit weaker.
Tab GemBoardView::tabNormalBoom_HPChange(const GemPtr &gem)
{
	return flow([=, this](Context &) -> Flow<> {
		auto view = getGemNodeByGemId(gem->gemId);
		if (!view)
			co_return;
		view->playShakeAction(boomSeconds, 18);
		co_await g_t::delay(boomSeconds);
		// The record already holds the count after the hit, so + 1 gives the look that was just
		// broken. From 2 to 1 it plays the hit of look 2, then updateViewOfHitPoints surrounds the
		// gem with look 1.
		gemRead::HitLook look =
			gemRead::getGemHPExtraFx(gem->gemFactionType, gem->gemKindType, gem->gemEffectType, gem->hitPoints + 1);
		if (!look.efxName_bg.empty()) {
			Ref<Node> behind =
				ZadaDPlayCreatorAnim(*this, {.layout = look.efxName_bg, .addToObj = view->nodeContainer, .isAutoRemove = true})
					.node;
			if (behind)
				behind->setLocalZOrder(-10);
		}
		effects.play(look.efxName_hit, view->node.getPosition(), zOrder::Z_EFFECT_GEM - 1);
		playSound(look.sfxName);
		view->updateViewOfHitPoints();
	});
}

void GemBoardView::playSound_elimiateCombo(int count)
{
	// A count of 0 sounds as combo1, one of 12 as combo8.
	soundAux->switchSelector("battle", "combo", "combo" + std::to_string(std::clamp(count, 1, 8)));
}

// Line after line from the upper left corner each gem goes, and comes back in the new look.
Tab GemBoardView::tabChangeGemSkinShow()
{
	return flow([this](Context &) -> Flow<> {
		constexpr double apart = 0.04, goes = 0.4, comes = 0.3;
		struct Show { // whole again also when it is stopped
			NodeList gems, former;
			~Show()
			{
				for (auto &gem : gems) {
					gem->stopActionByTag(tag_skin);
					gem->setScale(1);
				}
				for (auto &gem : former)
					gem->removeFromParent();
			}
		} show;
		for (auto &[id, view] : useGemNodes_) {
			if (!view || !view->gem)
				continue;
			// Rows count from the bottom: the gem in row GemRowNum, column 1 starts at 0, and each
			// step to the right or down adds 0.04 s.
			double after = (view->gem->col + BattleDef::GemRowNum - view->gem->row - 1) * apart;
			show.gems.emplace_back(&view->node);
			// Cloned before init, because the copy has to shrink in the old look while the gem
			// itself waits at scale 0 in the new one.
			show.former.push_back(view->node.clone());
			gemsContainer_->addChild(show.former.back());
			show.former.back()->run(sequence({delay(after), scaleTo(goes, 0)}));
			view->init(view->gem);
			view->node.setScale(0);
			view->node.run(sequence({delay(after + goes), scaleTo(comes, 1)}), tag_skin);
		}
		// Shrinking and growing take 0.7 s together, which leaves 0.8 s for the wave, or 20 steps
		// of 0.04 s.
		co_await g_t::delay(1.5);
	});
}

// Gems that an effect has changed are shown anew, in a flash.
Tab GemBoardView::tabChangeGems(const std::vector<GemPtr> &gems)
{
	return flow([=, this](Context &) -> Flow<> {
		for (auto &gem : gems)
			if (auto view = getGemNodeByGemId(gem->gemId)) {
				effects.play(gemRead::get_efxConfig_GemNormalBoom(gem->gemFactionType).efxName_bg, convRL2Pos(gem->row, gem->col),
							 zOrder::Z_EFFECT_GEM);
				view->init(gem);
				// The inner container springs up, so the scale and the moves of the node itself
				// stay as they are.
				view->nodeContainer->setScale(0.4);
				view->nodeContainer->run(eased(scaleTo(0.3, 1), "outBack"));
			}
		co_await g_t::delay(gems.empty() ? 0 : 0.35);
	});
}

Tab GemBoardView::tabPlayGemSelfDestruct(const GemPtr &gem)
{
	return flow([=, this](Context &) -> Flow<> {
		auto view = getGemNodeByGemId(gem->gemId);
		if (!view)
			co_return;
		view->playShakeAction(50 * frame, 20);
		co_await g_t::delay(50 * frame);
		// The place is read before the node is recycled; the final effect plays there without it.
		Point at = view->node.getPosition();
		recycleGemNode(gem->gemId);
		gemRead::BoomEffect end =
			gemRead::get_efxConfig_GemSelfDestruct(gem->gemFactionType, gem->gemKindType, gem->gemEffectType);
		effects.play(end.efxName, at, zFront);
		playSound(end.sfxName);
		co_await g_t::delay(0.1);
	});
}

} // namespace game
