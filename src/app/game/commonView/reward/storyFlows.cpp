/*
 * Builds the steps of a hero's or partner's story as tabs that other flows can call. Each public
 * function wraps its arguments in a flow, and the work is done by the coroutines above them.
 * tellStory() joins the steps: opening title, plot, then the reward if asked for. showHeroes()
 * runs that whole sequence for one hero after another. All of them share the one plot queue of
 * gGameGuide.
 */
#include "app/game/commonView/reward/storyFlows.h"

#include "app/common/read/characterPlotRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/commonView/reward/celebrations.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/characterPlotCtrl.h"
#include "server/PlayerEnum.h"

namespace game::gameUtil {

using Context = vandoContext;

namespace {

// The coroutines here take their values by copy, since they go on after the caller's references
// may have ended.
Flow<> tellPlot(Context &c, Value plot, int sex, Value pattern)
{
	// Only a male partner has the other chapter, chapterID1; a hero gets chapterID whatever the
	// sex.
	bool isMan = plot["type"] == int(PlotRoleTypeEnum::PARTNER) && sex == SexEnum::MALE;
	if (pattern)
		gGameGuide->setupPlotParams(Value::table({{"pattern", pattern}}));
	gGameGuide->startPlot(plot[isMan ? "chapterID1" : "chapterID"]);
	while (gGameGuide->hasPlot())
		co_await c.call("wait", g_t::delay(0.1));
}

Flow<> showTitle(Context &c, Value args)
{
	// When no view comes up there is nothing to wait for, and the sequence goes on.
	if (auto view = gUIMgr->showBase(UIType::Box, "StoryBeginView", true, args))
		co_await c.call("view", view->closed());
}

Tab tabTitle(bool isEnter, const Value &request)
{
	Value args = Value::table({{"isEnter", isEnter}, {"plotID", request["plotID"]}, {"sex", request["sex"]}});
	return flow([args](Context &c) { return showTitle(c, args); });
}

// The answer comes in a later frame: nobody misses it.
Flow<> fetchReward(Context &c, Value request)
{
	ctrl<characterPlotCtrl>().requestGetPlotReward(request);
	Value message = co_await c.call("answer", g_t::waitMessage("MESSAGE_STORY_GETREWARD"));
	// Nothing here waits for the popup, so this step may end while it is still open.
	showIfAny(message["rewardData"]["rewards"]);
}

Flow<> tellStory(Context &c, Value request)
{
	if (!request["plotID"])
		co_return;
	// hasPlot() doesn't tell whose plot is running. Without this wait the title would come up
	// during another story.
	while (gGameGuide->hasPlot()) // one after the other
		co_await c.call("wait", g_t::delay(0.1));
	co_await c.call("begin", tabStoryBeginAni(request));
	// The text is found by roleID and plotOrder, while the title goes by plotID, so the caller has
	// to give values that belong together.
	Value plot = characterPlotRead::getCfg(request["roleID"].toWhole(), request["plotOrder"].toInt());
	co_await c.call("plot", tabCharacterPlot(plot, request["sex"].toInt(), request["pattern"]));
	if (request["isGet"].toBool())
		co_await c.call("reward", tabRequestPlotReward(request));
}

Flow<> showHeroes(Context &c, Value heroes)
{
	for (const Value &one : heroes.items()) {
		Value heroID = one["heroID"], plot = characterPlotRead::getCfg(heroID.toWhole(), 1);
		HeroShowView::Args shown;
		shown.dataList.push_back({.recruitID = heroID.toWhole()});
		if (auto view = gUIMgr->show<HeroShowView>(shown))
			co_await c.call("hero", view->closed());
		// A hero whose row has no plotID is still shown; tellStory() then ends at once and the
		// next hero follows.
		Value request = Value::table(
			{{"roleID", heroID}, {"roleType", plot["type"]}, {"plotOrder", 1}, {"plotID", plot["plotID"]}, {"isGet", true}});
		co_await c.call("story", tabStoryAni(request));
	}
}

} // namespace

Tab tabCharacterPlot(const Value &plot, int sex, const Value &pattern)
{
	return flow([=](Context &c) { return tellPlot(c, plot, sex, pattern); });
}
Tab tabStoryAni(const Value &request)
{
	return flow([request](Context &c) { return tellStory(c, request); });
}
Tab tabStoryBeginAni(const Value &request)
{
	return tabTitle(true, request);
}
Tab tabStoryOverAni(const Value &request)
{
	return tabTitle(false, request);
}
Tab tabRequestPlotReward(const Value &request)
{
	return flow([request](Context &c) { return fetchReward(c, request); });
}
Tab tabHeroStoryListAni(const Value &request)
{
	return flow([heroes = request["heroShowList"]](Context &c) { return showHeroes(c, heroes); });
}

} // namespace game::gameUtil
