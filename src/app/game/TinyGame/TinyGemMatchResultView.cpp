/*
 * Two boxes tell how the gem game ended, with the same banner of a film and a falling word. The
 * first closes itself after 2.5 seconds, or by a tap once the first second is over. The second
 * slides in and stays until its button is pressed; the button notes where to go and sets
 * isChosen_, which tabWaitSelectJump looks at again and again.
 */
#include "app/game/TinyGame/TinyGemMatchResultView.h"

#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/constdef/JumpDef.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "app/game/gameFlow/sdk/videoMgr.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<TinyGemMatchResultView> resultScreen{"TinyGemMatchResultView"};
const Screen<TinyGemMatchRewardView> rewardScreen{"TinyGemMatchRewardView"};

// The word falls onto a film that goes on and on.
static void showResultBanner(const Owner &owner, Node &on, bool isWin)
{
	// A second call replaces the banner instead of laying another one over it.
	on.removeAllChildren();
	auto film = videoMgr->newVideo(owner, {.name = {"vfx_battle_victory_01", "vfx_battle_victory_02"}, .isLoop = true});
	on.addChild(film, 100, "vfx_battle_victory");
	Ref<Node> word = loadLayout(isWin ? "gemMatchWon" : "gemMatchOver");
	on.addChild(word, 200);
	word->setOpacity(0);
	word->setScale(1.5);
	// Unseen for 0.45 seconds, then opaque at once and down from 1.5 to its own size within 0.1.
	word->run(sequence({delay(0.45), fadeTo(0, 255), scaleTo(0.1, 1)}));
}

TinyGemMatchResultView::TinyGemMatchResultView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setCantNavigateBack();
	child<Button>("btnMaskView")->setClickCallback([this] {
		if (canClose_)
			closePanel();
	});
}

void TinyGemMatchResultView::onInit(const Args &args)
{
	canClose_ = false;
	showResultBanner(*this, *child("nodeVfxContainer"), args.isWin);
	node.after(1, [this] { canClose_ = true; });
	node.after(2.5, [this] { closePanel(); });
}

TinyGemMatchRewardView::TinyGemMatchRewardView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setCantNavigateBack();
	auto button = child<Button>("btnBackToMap");
	button->setLocalTitleText(i18nt(812042));
	button->setClickCallback([this] { onClick_btnBackToMap(); });
}

void TinyGemMatchRewardView::onInit(const Args &args)
{
	constexpr double above = 50, seconds = 0.42;
	isChosen_ = false;
	soundAux->playName("sound_battle_success");
	showResultBanner(*this, *child("nodeVictoryContainer"), args.isWin);
	// Stays up until the panel has come to rest, after 0.5 + 0.42 = 0.92 seconds.
	mask_->setVisible(true);
	nodeState_->setCascadeOpacityEnabledEx(true);
	nodeState_->setOpacity(0);
	double rest = nodeState_->getPositionY();
	// Starts 50 above its place, and moveBy takes it down by the same 50, so it ends where it was.
	nodeState_->setPositionY(rest + above);
	nodeState_->run(sequence(
		{delay(0.5), together({moveBy(seconds, {0, -above}), fadeIn(seconds)}), call([this] { mask_->setVisible(false); })}));
}

void TinyGemMatchRewardView::onClick_btnBackToMap()
{
	// The jump is noted before isChosen_ ends the wait, so whoever goes on finds it set.
	gBattleMgr->setBattleEndJumpData(JumpDef::JumpID::BATTLE, Value::table({{"focusAllianceBoss", true}}));
	mask_->setVisible(true);
	isChosen_ = true;
}

Tab TinyGemMatchRewardView::tabWaitSelectJump()
{
	return flow([view = ViewRef<TinyGemMatchRewardView>(this)](Context &) -> Flow<> {
		// A view that has gone ends the wait, too, and has to be tested before its flag is read.
		while (view && !view->isChosen_)
			co_await g_t::delay(0);
	});
}

} // namespace game
