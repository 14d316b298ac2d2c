/*
 * Wires the buttons around the battle, switches parts of the screen on and off, and flies the
 * explain button to its place. The constructor looks up the three blocking layers once and hides
 * them, so input is open until one is enabled. Other widgets are looked up by name in the view at
 * each call. The flight is a flow whose steps are timed in frames and which puts the button back
 * in its place however it ends.
 */
#include "app/game/battleView/BattleControls.h"

#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/UIUtil.h"
#include "app/game/battleView/BattleCasting.h"
#include "app/game/battleView/BattleScene.h"
#include "app/game/battleView/BattleView.h"
#include "app/game/battleView/boxes/StopBattleView.h"
#include "app/game/commonView/effects/colorFlash.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/layout/Layouts.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

// The click callbacks keep this object's address, so it has to outlive any click on these buttons.
// Casting is reached through the view at the moment of the click, so it need not exist yet when
// the controls are built.
BattleControls::BattleControls(BattleView &view)
	: view_(view), inputBlockGemBoard_(view.child("inputBlockGemBoard")),
	  inputBlockAutoBattle_(view.child("inputBlockAutoBattle")), inputBlockGame_(view.child("inputBlockGame"))
{
	for (auto &block : {inputBlockGemBoard_, inputBlockAutoBattle_, inputBlockGame_})
		block->setVisible(false);
	view.child<Button>("Button_close")->setClickCallback([this] { showStopBattleView(); });
	view.child<Button>("btnCancelSelect")->setClickCallback([this] { view_.casting->clearEnemySelected(); });
	view.child<Button>("btnExplain")->setClickCallback([] { gUIMgr->showBox("RestrainView"); });
	view.child<Button>("btnHelp")->setClickCallback([this] { onClickHelpCallback_.call(); });
}

void BattleControls::setHudVisible(bool visible)
{
	view_.child("nodeHud")->setVisible(visible);
}

void BattleControls::showStopBattleView()
{
	// Once the game is over there is nothing left to give up, so the click does nothing.
	if (!gBattleMgr->getIsGameOver())
		gUIMgr->showBox<StopBattleView>();
}

void BattleControls::setupButtonHelp(const Value &data)
{
	// Anything but a table leaves the button, its picture and its callback as they were.
	if (!data.isTable())
		return;
	auto button = view_.child<Button>("btnHelp");
	button->setVisible(data["btnHelpVisible"].toBool());
	// Without a picture the button keeps the one it has.
	if (const Value &picture = data["iconButtonHelpSpriteFrame"])
		button->loadTextures(picture.toText());
	onClickHelpCallback_ = data["onClickHelpCallback"];
}

void BattleControls::showOpponentPlayerInfo(const Value &opponentInfo)
{
	if (!opponentInfo)
		return;
	Ref<Node> card = loadLayout("BattleOpponentPlayerInfoNode");
	view_.child("centerTop")->addChild(card);
	card->setAnchorPoint({0.5, 0.5});
	card->setPosition(22, -46); // between the limits and the buttons
	UIUtil::updateHeadNode(*View::childOf<Node>(*card, "nodePlayerHead"), opponentInfo);
	View::childOf<Label>(*card, "labName")->setString(opponentInfo["nickname"].toText());
	std::string alliance = opponentInfo["allianceName"].toText();
	// A player without an alliance gets a localised text in brackets instead of an empty line.
	View::childOf<Label>(*card, "labAlliance")->setString(alliance.empty() ? "[" + i18n(332859) + "]" : alliance);
}

void BattleControls::hideCloseButton()
{
	view_.child("Button_close")->setVisible(false);
}

void BattleControls::hideBtnSpeedUp()
{
	view_.child("btnSpeedUpBattle")->setVisible(false);
}
void BattleControls::hideBtnAutoBattle()
{
	view_.child("btnAutoBattle")->setVisible(false);
}
void BattleControls::hideUseItem()
{
	view_.child("battleItemContainer")->setVisible(false);
}
void BattleControls::hideExplainBtn()
{
	view_.child("btnExplain")->setVisible(false);
}

Tab BattleControls::tabShowExplainBtn(Point worldPos)
{
	return flow(this, &BattleControls::showExplainBtn, worldPos);
}

// Large at first, then along a curve to its place, where it flashes.
Flow<> BattleControls::showExplainBtn(Context &c, Point worldPos)
{
	// Durations below are counted in frames of 1/30 second.
	constexpr double frame = 1 / 30.0;
	gUIMgr->closeByName("RestrainView");
	auto button = view_.child("btnExplain");
	// The place is read before the button is moved, because Rest needs it to bring the button
	// back.
	Point at = button->getPosition();
	struct Rest { // also when it is stopped on the way
		Ref<Node> button;
		Point place;
		~Rest()
		{
			// Actions are stopped first; a flight still running would move the button away from
			// its place again.
			button->stopAllActions();
			button->setPosition(place);
			button->setScale(1);
		}
	} rest{button, at};
	c.call("black", view_.scene->tabPlayBlack(0, 40 * frame, 8 * frame, 0.6));
	button->setVisible(true);
	button->setScale(3);
	// The given point is brought into the space of the button's parent, where positions are set.
	// side is the way turned by a right angle at 8% of its length: a way of (100, 0) gives (0, 8).
	Point from = button->getParent()->toNode(worldPos), way = at - from, side = {-way.y * 0.08, way.x * 0.08};
	button->setPosition(from);
	// The echo is a copy that grows from 3 to 3.9 while fading, and removes itself. It takes 17
	// frames, the time the button itself waits before flying.
	auto echo = button->clone();
	button->getParent()->addChild(echo, button->getLocalZOrder());
	echo->setOpacity(204);
	echo->run(sequence({together({scaleTo(17 * frame, 3.9), fadeOut(17 * frame)}), removeSelf()}));
	// Both control points are shifted by the same side, so the path bows one way: from (0, 0) to
	// (100, 0) they are (20, -8) and (78, -8).
	auto fly = eased(bezierTo(16 * frame, from + way * 0.2 - side, at - way * 0.22 - side, at), "EaseSineIn");
	button->run(sequence({delay(17 * frame), together({scaleTo(16 * frame, 1), fly})}));
	// 17 frames of waiting and 16 of flight; a shorter delay would start the flash before the
	// button has landed.
	co_await g_t::delay(33 * frame);
	playColorFlash(*button, {}, 7 * frame, 4 * frame);
	// Covers the 7 and 4 frames given to the flash, before leaving the flow lets Rest stop the
	// button's actions.
	co_await g_t::delay(11 * frame);
}

} // namespace game
