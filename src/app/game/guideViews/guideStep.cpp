#include "app/common/read/guideConfig.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/guideViews/GuideView.h"
#include "engine/base/AtEnd.h"

namespace game {

namespace {

// A mild guide that a task has asked for ends when the player goes elsewhere.
bool isLeft(const Value &guide)
{
	if (guide["stands"] || guide["type"] != int(GuideDef::GuideType::Mild))
		return false;
	for (const Value &rule : guide["steps"].items())
		if (gUIMgr->getByName(rule["on"].toText()))
			return false;
	return true;
}

// Shows the rules until the player has followed them to their end. On trial also to who has been there long ago.
Flow<> point(Context &c, Value guide, bool isMild, int64_t guideID, bool isTrial)
{
	auto isOver = [&] { return !isTrial && guideCtrl::isReached(guide); };
	if (guide["steps"].empty() || isOver())
		co_return;
	auto view = gUIMgr->show<GuideView>({guide["steps"], isMild, guide["fromCity"].toBool(), guideID}, UIType::Guide);
	AtEnd close{[view] { gUIMgr->close(view, true); }}; // UIMgr may have forgotten its name by then
	while (view && !view->isDone() && !isOver() && !(isMild && isLeft(guide)))
		co_await c.call("wait", g_t::delay(0.1));
}

Tab tabPoint(const Value &guide, bool isMild, int64_t guideID = 0, bool isTrial = false)
{
	return flow([=](Context &c) { return point(c, guide, isMild, guideID, isTrial); });
}

// A small game that belongs to the guide's story: {sectionID, jumpID: where it leads, jumpParam}.
Flow<> playGame(Context &c, Value game)
{
	gGamePlay->startTinyGame_TinyGemMatch(game);
	while (gGamePlay->getPlay("TinyGemMatch"))
		co_await c.call("wait", g_t::delay(0.1));
}

// The main guides follow one another; the others are alone, and so is one that a developer tries. One that only reminds has told
// its story before.
Flow<> guideStep(Context &c, int64_t guideID, int type, bool isTrial)
{
	for (std::optional<int64_t> id = guideID; id;) {
		Value guide = guideConfig::getGuide(*id);
		gGameGuide->setPlayGuideID(*id);
		bool isMild = type == GuideDef::GuideType::Mild;
		// before a restart
		bool isTold = !isTrial && type == GuideDef::GuideType::Main && !gGameGuide->checkCanPlayPlot(guide["plot"]);
		if (guide["first"] && !isTrial && !isMild && !guideCtrl::isReached(guide))
			co_await c.call("first", GuidePlayer::of(guide["first"].toText(), {}));
		if (guide["plot"] && !isTold && !isMild)
			co_await c.call("plot", gGameGuide->tabPlot(guide["plot"]));
		if (guide["game"] && !isMild)
			co_await c.call("game", playGame(c, guide["game"]));
		co_await c.call("point", tabPoint(guide, isMild, *id, isTrial));
		gGameGuide->finishTriggersGuide();
		id = type == GuideDef::GuideType::Main && !isTrial ? gGameGuide->getMainNextID() : std::nullopt;
	}
}

const GuidePlayer guides{"guideStep", [](const ValueList &args) {
							 bool isTrial = args.size() > 2 && args[2].toBool();
							 return Tab(flow([id = args[0].toWhole(), type = args[1].toInt(), isTrial](Context &c) {
								 return guideStep(c, id, type, isTrial);
							 }));
						 }};

// A feature's own: a guide's row, which nobody keeps in mind.
const GuidePlayer ownGuides{"guideStep_auxiliary", [](const ValueList &args) { return tabPoint(args[0], false); }};

} // namespace

} // namespace game
