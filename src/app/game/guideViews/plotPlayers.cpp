#include "app/common/read/plotRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/overlays.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/guideViews/gamePlotView.h"
#include "engine/base/AtEnd.h"
#include "engine/draw/Pictures.h"
#include "engine/node/Director.h"

// What GameGuide calls to tell a story.
namespace game {

namespace {

using Places = std::vector<Ref<SpriteFrame>>;

// A place takes a third of a second and more to paint. So all of them are asked for before the first tap, and kept to the end.
Places placesOf(const Value &steps)
{
	Places places;
	for (const Value &step : steps.items())
		if (const Value &picture = step["backgroundPicture"])
			places.push_back(director().pictures().frameSoon(picture.toText()));
	return places;
}

// Puts out "seen", and whether the player had enough of it. Either way the story counts as told.
Flow<> playPlot(Context &c, int64_t plotID, Value steps, Value params)
{
	Places places = placesOf(steps);
	auto view = gUIMgr->show<gamePlotView>({}, UIType::Plot);
	AtEnd close{[view] { gUIMgr->close(view, true); }};
	bool isFirst = true;
	for (Value step : steps.items()) {
		if (!view || view->isJumpedOut())
			break;
		if (step["answer"] && step["answer"] != view->getAnswer()) // a reply to what he hasn't said
			continue;
		if (std::exchange(isFirst, false) && params["isEnterUE"]) {
			step = step.clone();
			step.set("transition", int(GuideDef::PlotTransitionType::FadeInOut));
		}
		co_await c.call("step", view->tabContentEnter(plotID, step));
	}
	ctrl<guideCtrl>().requireSavePlotData(Value::list({Value::table({{"plotID", plotID}, {"isPlayed", true}})}));
	c.output(Value("seen"), Value(view && view->isJumpedOut()));
}

const GuidePlayer plots{"PlotPlayer", [](const ValueList &args) {
							return Tab(flow([id = args[0].toWhole(), steps = args[1], params = args[2]](Context &c) {
								return playPlot(c, id, steps, params);
							}));
						}};

// Puts out whether the player had enough of it.
Flow<> playVideo(Context &c, std::string file)
{
	struct State {
		bool isOver = false, isSkipped = false;
	};
	auto state = std::make_shared<State>();
	AtEnd close{[] { ZadaDCloseVideoPlayer(); }};
	FullScreenVideo video{.file = file, .canSkip = true};
	video.onComplete = video.onStop = [state] { state->isOver = true; };
	video.onSkip = [state] { state->isSkipped = true; };
	ZadaDCreateVideoPlayer(c, video);
	while (!state->isOver)
		co_await c.call("wait", g_t::delay(0));
	c.output(Value(state->isSkipped));
}

const GuidePlayer videos{"VideoPlotPlayer", [](const ValueList &args) {
							 return Tab(flow([file = args[0].toText()](Context &c) { return playVideo(c, file); }));
						 }};

// Whoever knows that a story will follow asks for its pictures meanwhile. They go by themselves once nobody shows them.
Flow<> preloadPlot(Context &, int64_t plotID)
{
	placesOf(plotRead::getPlotChapterStepList(plotID, ctrl<PlayerBaseCtr>().getSex()));
	co_return;
}

const GuidePlayer preload{"preloadPlotRes", [](const ValueList &args) {
							  return Tab(flow([id = args[0].toWhole()](Context &c) { return preloadPlot(c, id); }));
						  }};
const GuidePlayer freed{"freedPlotRes", [](const ValueList &) { return g_t::delay(); }};

} // namespace

} // namespace game
