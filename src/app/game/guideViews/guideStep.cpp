#include "app/common/UnlockLogic.h"
#include "app/common/read/guideConfig.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/guideViews/GuideView.h"
#include "engine/base/AtEnd.h"

namespace game {

namespace {

Value configOf(int64_t guideID, int type)
{
	return type == GuideDef::GuideType::Main      ? guideConfig::getMainConfig(guideID)
		   : type == GuideDef::GuideType::Trigger ? guideConfig::getTriggerConfig(guideID)
												  : guideConfig::getMildGuide(guideID);
}

// What the guide leads to has been reached, by whatever way; or it makes no sense now.
bool isReached(const Value &guide)
{
	if (guide["hint"] && !ctrl<HintCtrl>().hasHint(guide["hint"].toInt()))
		return true;
	if (guide["untilGrown"])
		return std::ranges::any_of(ctrl<heroCtrl>().getHeroArray(), [](const HeroPtr &hero) { return hero->level > 1; });
	return guide["until"] && UnlockLogic::isUnlock(guide["until"]);
}

// A mild guide that a task has asked for ends when the player goes elsewhere.
bool isLeft(const Value &guide)
{
	if (guide["stands"])
		return false;
	for (const Value &rule : guide["steps"].items())
		if (gUIMgr->getByName(rule["on"].toText()))
			return false;
	return true;
}

// Shows the rules until the player has followed them to their end. On trial also to who has been there long ago.
Flow<> point(Context &c, Value guide, bool isMild, int64_t guideID, bool isTrial)
{
	auto isOver = [&] { return !isTrial && isReached(guide); };
	if (guide["steps"].empty() || isOver())
		co_return;
	auto view =
		gUIMgr->show<GuideView>({guide["steps"], isMild, guide["fromCity"].toBool(), isTrial ? 0 : guideID}, UIType::Guide);
	AtEnd close{[] { gUIMgr->closeByName("GuideView", true); }};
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

// The main guides follow one another; the others are alone, and so is one that a developer tries.
Flow<> guideStep(Context &c, int64_t guideID, int type, bool isTrial)
{
	for (std::optional<int64_t> id = guideID; id;) {
		Value guide = configOf(*id, type);
		gGameGuide->setPlayGuideID(*id);
		// before a restart
		bool isTold = !isTrial && type == GuideDef::GuideType::Main && !gGameGuide->checkCanPlayPlot(guide["plot"]);
		if (guide["plot"] && !isTold)
			co_await c.call("plot", gGameGuide->tabPlot(guide["plot"]));
		if (guide["game"])
			co_await c.call("game", playGame(c, guide["game"]));
		co_await c.call("point", tabPoint(guide, type == GuideDef::GuideType::Mild, *id, isTrial));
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
