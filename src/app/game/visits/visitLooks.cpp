/*
 * Gives the screens of visits their shared texts, bars and follow-up scenes. Progress is read from
 * VisitCtrl and drawn on nodes found by name; growArea works back to the state before a gain and
 * runs the bar from there. Stories are chosen from a visit's result, preloaded, played and freed
 * again, one at a time. Popups run as named tasks of gUIContext: starting one stops the former of
 * the same name, and the task for closer partners waits until the one for risen areas is gone.
 */
#include "app/game/visits/visitLooks.h"

#include "app/common/helpers/numberTexts.h"
#include "app/common/localized/LocalizedLabel.h"
#include "app/common/localized/i18n.h"
#include "app/common/read/peopleRead.h"
#include "app/common/read/plotRead.h"
#include "app/common/read/visitRead.h"
#include "app/common/tabMachine/Flow.h"
#include "app/common/ui/UIMgr.h"
#include "app/common/ui/valueAnimations.h"
#include "app/game/commonView/items/CommonItemUseView.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/UIContext.h"
#include "app/game/gameFlow/ctrl/ctrlModule/beauty/BeautyFamilyCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/items/InsufficientTipsCtrl.h"
#include "app/game/visits/VisitBuildUpView.h"
#include "app/game/visits/levelProgress.h"
#include "engine/text/Label.h"
#include "engine/widget/ProgressBar.h"

namespace game::visits {

Value nameWithLevel(int areaID, int level)
{
	return i18nt(449018, {{"build", i18nt(visitRead::getAreaCfg(areaID)["nameID"])}, {"num", level}});
}

void showProgress(const View &on, const char *bar, const char *label, int64_t value, int64_t need, bool isLast)
{
	// 30 of 120 gives 25 percent. At the last level, or with a need of 0, the bar is full and a
	// fixed text stands in place of the numbers.
	on.child<ProgressBar>(bar)->setPercent(isLast || need <= 0 ? 100 : std::min(100.0, 100.0 * double(value) / double(need)));
	if (isLast || need <= 0)
		setLocalString(on.child<Label>(label), i18nt(831009));
	else
		on.child<Label>(label)->setString(groupThousands(value) + "/" + groupThousands(need));
}

void showAreaProgress(const View &on, int areaID)
{
	int level = ctrl<VisitCtrl>().getBuildingLevel(areaID);
	bool isLast = level >= visitRead::getAreaCfg(areaID)["lvLimit"].toInt();
	on.child<ProgressBar>("progressBuild")
		->loadTexture(isLast ? "progressbar_line_public_02.png" : "progressbar_line_public_03.png");
	showProgress(on, "progressBuild", "labProgress", ctrl<VisitCtrl>().getBuildingExp(areaID),
				 visitRead::getProsperityNeed(areaID, level), isLast);
}

// The view is held by reference, by the running bar and by what ends it, so it must live until
// arrived() has been called.
void growArea(const View &on, int areaID, int64_t gain, const std::string &task, std::function<void()> arrived, double wait)
{
	constexpr double leastOfLevel = 0.3;
	int last = visitRead::getAreaCfg(areaID)["lvLimit"].toInt();
	auto needOf = [areaID](int level) { return visitRead::getProsperityNeed(areaID, level); };
	LevelProgress now{ctrl<VisitCtrl>().getBuildingLevel(areaID), ctrl<VisitCtrl>().getBuildingExp(areaID)};
	// At the last level nothing is taken back, so the bar has no way and finish() comes at once.
	// Below it, level 5 with 30 after a gain of 80, where level 4 asks for 200, began at level 4
	// with 150.
	LevelProgress before = now.level >= last ? now : progressBefore(now, gain, needOf);
	auto finish = [&on, areaID, arrived = std::move(arrived)] {
		// While it runs, the bar is drawn as if no level were the last. This reads the controller
		// again and so sets the right picture and text, also for an area that has just reached its
		// limit.
		showAreaProgress(on, areaID);
		if (arrived)
			arrived();
	};
	if (before.level == now.level && before.value == now.value) // a bar that has no way tells of no arrival
		return finish();
	auto grow = [=, &on] {
		UIUtil::playBarChangeAction(
			{.bar = on.child<ProgressBar>("progressBuild"),
			 .startLevel = before.level,
			 .startValue = double(before.value),
			 .toLevel = now.level,
			 .toValue = double(now.value),
			 .levelValue = [needOf](int level) { return double(needOf(level)); },
			 .maxLevel = last,
			 .minTime = leastOfLevel},
			[&on](double value, double full, int) {
				showProgress(on, "progressBuild", "labProgress", int64_t(std::ceil(value)), int64_t(full), false);
			},
			finish, task);
	};
	if (!wait)
		return grow();
	// The old state has to be drawn before the wait, or the present one could be seen first and
	// the bar would then jump back.
	showProgress(on, "progressBuild", "labProgress", before.value, needOf(before.level), false);
	on.node.after(wait, grow);
}

Value partnerName(int64_t partnerID, int sex)
{
	return i18nt(ctrl<BeautyCtrl>().getPartnerLookCfgData(partnerID, "name", sex));
}

Affection affectionOf(int64_t partnerID)
{
	auto &all = ctrl<VisitCtrl>().getPartnerList();
	// There may be no list yet. The empty iterator only gives found a value then; the test of all
	// in the next line comes first, so it is never compared.
	auto found = all ? all->find(partnerID) : decltype(all->end()){};
	Beauty beauty = all && found != all->end() ? found->second : Beauty{.partnerID = partnerID};
	// For favour the level keeps its default of 1 and has no meaning.
	if (!beauty.isGet)
		return {.value = beauty.curFavor, .need = visitRead::getPartnerFavorabilityNeed(partnerID)};
	int rarity = beautyRead::getBeautyRarity(partnerID);
	return {.isGet = true,
			.level = beauty.intimateLv,
			.value = beauty.intimateExp,
			.need = beautyRead::getInitialExpNeed(rarity, beauty.intimateLv)};
}

// The event's own story is the start; if favour was gained, the story for the first partner's
// present favour replaces it, even by none. The partner, or the first one who came closer, decides
// by sex which version is told. An empty value means that there is nothing to tell, and
// tellStory() relies on that.
static Value storyOf(const VisitResult &result)
{
	int64_t partnerID = 0, story = visitRead::getEventPlotID(result.eventID);
	if (!result.visitReward.favorList.empty()) {
		const VisitReward::Favor &favor = result.visitReward.favorList.front();
		partnerID = favor.partnerID;
		story = visitRead::getEventFavorPlot(result.eventID, favor.curFavor);
	}
	if (!result.visitReward.haremIntimateList.empty())
		partnerID = result.visitReward.haremIntimateList.front().partnerID;
	if (!story)
		return {};
	return partnerID ? plotRead::gender_getPlotIDWithSex(story, ctrl<BeautyCtrl>().getPartnerSex(partnerID))
					 : plotRead::gender_getPlotID(story);
}

static Flow<> tabTellStory(Context &c, Value story)
{
	co_await c.call("preload", gGameGuide->tabPreloadPlotRes(story));
	// The flag is shared with the callback, which could still be called after this flow has been
	// stopped and its own variables are gone.
	auto isTold = std::make_shared<bool>(false);
	gGameGuide->startPlot(c, story, [isTold](const Value &) { *isTold = true; });
	// Looks again after each delay of 0, so the pictures are freed only once the story has been
	// told.
	while (!*isTold)
		co_await g_t::delay(0);
	gGameGuide->freedPlotRes(story);
}

Tab tellStory(const VisitResult &result)
{
	Value story = storyOf(result);
	return story ? Tab(flow([story](Context &c) { return tabTellStory(c, story); })) : Tab();
}

Tab paintStory(const VisitResult &result)
{
	return gGameGuide->tabPreloadPlotRes(storyOf(result));
}

// Several visits may have gone past a story's points, and a partner be met in more than one area.
static Flow<> tabTellStories(Context &c, VisitBatch visits)
{
	std::map<int64_t, VisitReward::Favor> all;
	for (const VisitReward &area : visits.visitRewardList)
		for (const VisitReward::Favor &one : area.favorList) {
			// Gains add up while the highest favour counts as the latest: 2 gained up to 9 in one
			// area and 3 up to 12 in another make 5 gained, now at 12.
			all[one.partnerID].addFavor += one.addFavor;
			all[one.partnerID].curFavor = std::max(all[one.partnerID].curFavor, one.curFavor);
		}
	for (auto &[partnerID, favor] : all) {
		Value plots = visitRead::getEventCfg(visitRead::getPartnerAreaEvent(partnerID).at(1).at(2).toWhole())["favorPlot"];
		// Goes through each point that was newly reached: at 12 after a gain of 5 these are 8 to
		// 12. A point without a story gives 0 and is passed over.
		for (int64_t points = favor.curFavor - favor.addFavor + 1; points <= favor.curFavor; points++)
			if (int64_t plot = plots[std::to_string(points)].toWhole()) {
				Value story = plotRead::gender_getPlotIDWithSex(plot, ctrl<BeautyCtrl>().getPartnerSex(partnerID));
				co_await c.call("story", flow([story](Context &told) { return tabTellStory(told, story); }));
			}
	}
}

Tab tellStories(const VisitBatch &visits)
{
	// The batch is copied into the lambda and again into the coroutine, which takes it by value:
	// it goes on long after the caller's batch may be gone.
	return flow([visits](Context &c) { return tabTellStories(c, visits); });
}

std::vector<ItemInfo> judgementOf(const std::vector<VisitSpecial> &special)
{
	Value all = Value::list();
	for (const VisitSpecial &one : special)
		for (const Value &thing : one.judgment.items())
			all.push(thing);
	return gameUtil::IntegrationItems(all);
}

void onVisitOrderAdd(const Owner &owner, bool isInArea)
{
	auto &tips = ctrl<InsufficientTipsCtrl>();
	constexpr int order = InsufficientTipsCtrl::TIPS_ID::ITEM_226010010;
	// Without a single order the player is told so, and neither way of using one opens.
	if (!tips.checkCount(order, 1))
		return tips.showInsufficientTips(order);
	if (isInArea) {
		gUIMgr->showBox("VisitOrderUseView", Value::table({{"itemCfgID", tips.getThingID(order)}}));
		return;
	}
	showItemUse(owner, {.itemCfgID = tips.getThingID(order),
						.btnUseCallback = [](int64_t count) { ctrl<VisitCtrl>().requestRecoverStaByItem(count); },
						.initSelectMaxNum = ctrl<VisitCtrl>().getStaminaMaxVal()});
}

ViewRef<basePanel> showStage(const VisitReward::Intimacy &closer)
{
	// Callers must expect an empty reference: it comes when the level hasn't risen or the new one
	// brings nothing.
	if (closer.intimateNowLv <= closer.intimateOldLv || closer.relationshipReward.empty())
		return {};
	return gUIMgr->showBox("LevelStageView", Value::table({{"haremIntimateLvData", toRecord(closer)}}));
}

static Flow<> tabLevelUps(Context &c, std::vector<VisitLevelUp> levelUps, double pause)
{
	co_await g_t::delay(pause);
	for (const VisitLevelUp &one : levelUps)
		if (auto popup = gUIMgr->show<VisitBuildUpView>({one}))
			co_await c.call("popup", popup->closed());
}
void showLevelUps(std::vector<VisitLevelUp> levelUps, double pause, std::function<void()> finished)
{
	// With nothing to show, finished() is called right here, before this function returns, and
	// popups that are already running are left alone.
	if (levelUps.empty()) {
		if (finished)
			finished();
		return;
	}
	Tab popups = flow([levelUps, pause](Context &c) { return tabLevelUps(c, levelUps, pause); });
	gUIContext->stop(levelUpTask);
	gUIContext->call(levelUpTask, Tab{{"s1", [popups](Context &c) { c.call("popups", popups); }}, {"final", [finished] {
																									   if (finished)
																										   finished();
																								   }}});
}

static Flow<> tabCloser(Context &c, std::vector<VisitReward::Intimacy> met, bool isStageSeen)
{
	// Waits at least once, then until the popups for areas are through, so that the two kinds
	// don't lie over each other.
	do
		co_await g_t::delay(0.3); // what has told of the visit closes
	while (gUIContext->hasSub(levelUpTask));
	if (!isStageSeen)
		for (const VisitReward::Intimacy &one : met)
			if (auto popup = showStage(one))
				co_await c.call("stage", popup->closed());
	// A second loop, so that the stages of all partners come before the first family.
	for (const VisitReward::Intimacy &one : met) {
		int64_t partnerID = one.partnerID;
		int clan = beautyRead::getBeautyClan(partnerID);
		auto level = ctrl<BeautyFamilyCtrl>().hasNewUnlockForShowTip(clan);
		if (!level)
			continue;
		// Recorded before the popup is awaited, so it is kept even if this flow is stopped while
		// the popup is open, or if none opens.
		ctrl<BeautyFamilyCtrl>().setShowTipFamilyLevelRecord(clan, *level);
		if (auto popup = gUIMgr->showBox("PartnerTipBackgroundView", Value::table({{"partnerID", partnerID}})))
			co_await c.call("popup", popup->closed());
	}
}
void showCloser(std::vector<VisitReward::Intimacy> met, bool isStageSeen)
{
	// Unlike showLevelUps(), this stops the former task even when there is nobody to tell of.
	gUIContext->stop(closerTask);
	if (!met.empty())
		gUIContext->call(closerTask, flow([met, isStageSeen](Context &c) { return tabCloser(c, met, isStageSeen); }));
}

} // namespace game::visits
