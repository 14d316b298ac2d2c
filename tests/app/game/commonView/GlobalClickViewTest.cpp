/*
 * Taps a free spot and a button and checks when the global click effect appears: after its flag is
 * set, but not on a button, and not once the panel's own effect is switched on.
 */
#include "app/game/commonView/effects/GlobalClickView.h"

#include "app/common/ui/ClickEffectMgr.h"
#include "app/common/ui/touchPanel.h"
#include "app/constdef/GlobalVal.h"
#include "support/Screens.h"

using namespace game;

namespace {

struct ProbeTapped : basePanel {
	using basePanel::basePanel;
};
const Screen<ProbeTapped> tapped{"ProbeTapped"};

struct GlobalClickViewTest : test::Screens {};

} // namespace

TEST_F(GlobalClickViewTest, ATapGlowsWhereNoButtonIs)
{
	engine::layouts().define("ProbeTapped", "ProbeTapped\n  Button btnGo center 200x80\n");
	gUIMgr->show("ProbeTapped");
	// Looks shortly after the tap and then waits until the glow has gone, so that no call sees the
	// glow of the one before.
	auto glows = [&](engine::Point at) {
		tap(at);
		wait(0.05);
		bool shown = isShown("nodeGlobalClick");
		wait(1);
		EXPECT_FALSE(isShown("nodeGlobalClick"));
		return shown;
	};
	engine::Point free{100, 100}, button = engine::director().screen().centre();
	EXPECT_FALSE(glows(free)) << "off, as at first";
	gGlobalVal->gIsGlobalClickEffect = true;
	EXPECT_TRUE(glows(free));
	EXPECT_FALSE(glows(button));
	gClickEffectMgr->setIsPanelClickEffect(true);
	EXPECT_FALSE(glows(free)) << "the screen has its own";
}
