#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/lord/lordHall.h"
#include "engine/base/AtEnd.h"

namespace game {

namespace {

bool isAsked()
{
	return ctrl<PlayerBaseCtr>().isNew() && (gUIMgr->getByName("ImageSelectView") || gUIMgr->getByName("NamingView"));
}

// Asks a new lord who he is, from where he was when something came between; whoever looks at something else is asked at his next
// login.
Flow<> choose(Context &c)
{
	if (!ctrl<PlayerBaseCtr>().isNew() || gUIMgr->getStackTop() != gUIMgr->getSceneView())
		co_return;
	AtEnd close{[] {
		for (const char *screen : {"NamingView", "ImageSelectView"})
			if (isAsked())
				gUIMgr->closeByName(screen, true);
	}};
	gUIMgr->showBox("ImageSelectView");
	if (ProfileCtrl::getChoice().isNaming)
		gUIMgr->showBox("NamingView");
	while (isAsked())
		co_await c.call("wait", g_t::delay(0.1));
	co_await c.call("fade", g_t::delay(lord::fadeSeconds));
}

const GuidePlayer asks{"lordChoice", [](const ValueList &) { return Tab(flow([](Context &c) { return choose(c); })); }};

} // namespace

} // namespace game
