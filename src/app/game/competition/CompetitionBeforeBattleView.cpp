/*
 * Two figures slide in from opposite edges, a clash effect plays between them, and the box goes
 * away by a tap or after a set time. A flow comes in through tabAgainst, which shows the box at
 * once, sets the timer and hands back a Tab that ends with the box, so the caller waits on the
 * closing and not on the time.
 */
#include "app/game/competition/CompetitionBeforeBattleView.h"

#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/effects/lordEffects.h"
#include "app/game/commonView/teams/teamWidgets.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "engine/node/Actions.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"

namespace game {

const Screen<CompetitionBeforeBattleView> competitionBeforeBattleViewScreen{"CompetitionBeforeBattleView"};

CompetitionBeforeBattleView::CompetitionBeforeBattleView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setCantNavigateBack();
	child<Button>("btnConfirm")->setClickCallback([this] { closePanel(); });
}

void CompetitionBeforeBattleView::onInit(const Args &args)
{
	Ref<Node> own = child("nodeOwn"), opponent = child("nodeOpponent");
	childOf<Label>(*own, "labName")->setString(args.selfNickName);
	childOf<Label>(*opponent, "labName")->setString(args.opponentNickName);
	showLordFigure(*childOf<Node>(*own, "imgHero"), {}, true);
	showLordFigure(*childOf<Node>(*opponent, "imgHero"), args.opponent, false);
	// Home is read before the side is moved, so the layout decides where it ends. With home at x
	// 300 the own side starts at -340 and slides back to 300 in a quarter of a second.
	for (auto [side, from] : {std::pair(own, -640.0), {opponent, 640.0}}) {
		Point home = side->getPosition();
		side->setPosition(home.x + from, home.y);
		side->run(eased(moveTo(0.25, home), "EaseSineOut"));
	}
	node.after(0.1, [this] { lordEffects::warStartVSEffect(child("iconVS")); });
}

void CompetitionBeforeBattleView::timingShow(double seconds)
{
	node.after(seconds, [this] { closePanel(); });
}

Tab CompetitionBeforeBattleView::tabAgainst(const Value &lord)
{
	constexpr double faceOff = 1.5;
	auto versus = gUIMgr->showBox<CompetitionBeforeBattleView>(
		{.selfNickName = ctrl<PlayerBaseCtr>().getPlayerName(), .opponentNickName = lord["nickname"].toText(), .opponent = lord});
	versus->timingShow(faceOff);
	return versus->closed();
}

} // namespace game
