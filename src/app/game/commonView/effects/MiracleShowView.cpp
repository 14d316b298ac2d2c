/*
 * Shows the miracle banner one or more times and then closes itself. playAniArray runs playAll as
 * a named sequence on the UI context, and playAll calls playOnce at each interval. Each playOnce
 * restarts the animation and puts off the closing.
 */
#include "app/game/commonView/effects/MiracleShowView.h"

#include "app/common/helpers/animations.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/tabMachine/g_t.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/sdk/soundAux.h"
#include "engine/text/Label.h"

namespace game {

const Screen<MiracleShowView> miracleShowViewScreen{"MiracleShowView"};

constexpr int degreeTexts = 530018; // and its number
constexpr double shows = 2.2;       // the layout's timeline

MiracleShowView::MiracleShowView(Node &layout) : basePanel(layout)
{
	setIsHidePrePanel(false);
	setSwallowTouches(false);
	setAutoClose(false);
}

void MiracleShowView::playAniArray(int miracle, int count, double time)
{
	// The former series has to end first, or both would restart the same banner in turns.
	gUIContext->stop(sequence);
	gUIContext->call(sequence, flow(this, &MiracleShowView::playAll, miracle, count, time));
}

Flow<> MiracleShowView::playAll(vandoContext &, int miracle, int count, double time)
{
	for (int i = 0; i < count; i++) {
		playOnce(miracle);
		co_await g_t::delay(time);
	}
}

void MiracleShowView::playOnce(int miracle)
{
	setLocalString(child<Label>("labDegree"), i18nt(degreeTexts + miracle));
	child("nodeAni")->stopAllActions();
	ZadaDPlayCreatorAnim(*this, {.target = Ref<Node>(&node)});
	soundAux->playName("sound_common_Randomrewards");
	// Three plays 1.2 seconds apart start at 0, 1.2 and 2.4; each drops the timer before it, so
	// the panel closes at 4.6.
	node.unschedule(end_);
	end_ = node.after(shows, [this] { closePanel(); });
}

} // namespace game
