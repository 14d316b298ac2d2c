#include "app/game/gameFlow/GameGuide.h"

#include "app/common/gameMessageManager.h"
#include "app/common/read/guideConfig.h"
#include "app/common/read/plotRead.h"
#include "app/common/tabMachine/g_t.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/campaign/BattleBaseCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/player/PlayerBaseCtr.h"
#include "app/game/gameFlow/gamePlay.h"
#include "app/game/gameFlow/mgr/BattleMgr.h"
#include "engine/base/Log.h"
#include "engine/files/localSettingRead.h"

namespace game {

using GuideDef::GuideType;

GameGuide *gGameGuide = nullptr;

namespace {

constexpr const char *closedSetting = "Game:Guide:SwitchGuide-bool", *jumpSetting = "Game:Guide:OpenGuideJump-bool";

std::vector<const GuidePlayer *> &players() // the latest of a name counts
{
	static std::vector<const GuidePlayer *> all;
	return all;
}

bool isTrue(const char *setting)
{
	return localSettings().getItem(setting) == Value(true);
}

bool speaksOn(int64_t guideID, std::string_view screen)
{
	Value steps = guideConfig::getGuide(guideID)["steps"];
	for (const Value &rule : steps.items())
		if (rule["on"].toText() == screen)
			return true;
	return false;
}

} // namespace

GuidePlayer::GuidePlayer(std::string name, Make make) : name_(std::move(name)), make_(std::move(make))
{
	players().push_back(this);
}
GuidePlayer::~GuidePlayer()
{
	std::erase(players(), this);
}

Tab GuidePlayer::of(const std::string &name, ValueList arguments)
{
	for (auto player = players().rbegin(); player != players().rend(); ++player)
		if ((*player)->name_ == name)
			return (*player)->make_(arguments);
	reportOnce(name, "GameGuide: there is no " + name);
	return g_t::delay();
}

void GameGuide::s1()
{
	registerMsg("MESSAGE_GUIDE_CHECK_PLOT", [this](const Value &message) { startPlot(message["plotID"]); });
	registerMsg("MESSAGE_GUIDE_CHECK_ALL_GUIDE", [this](auto &) { checkAllGuide(); });
	registerMsg("MESSAGE_GUIDE_CHECK_MODULE", [this](const Value &message) { startTriggerGuide(message["guideID"].toWhole()); });
	registerMsg("MESSAGE_GUIDE_STOP_CUR_GUIDE", [this](auto &) {
		stopMain();
		stopTriggerGuide();
	});
	registerMsg("MESSAGE_GUIDE_START_MILD_GUIDE", [this](const Value &message) { startMildGuide(message["guideID"].toWhole()); });
	registerMsg("MESSAGE_GUIDE_CLEAN_MILD_GUIDE", [this](auto &) { stopMildGuide(); });
}

// --- who may guide

GameGuide::Say GameGuide::mayGuide(int64_t guideID, std::string_view screen) const
{
	bool isAnotherLeading = hasGuide() && guideID != getPlayGuideID();
	if (isAnotherLeading || isStoryTold() || (hasUnwonBattle() && screen != "BattleView"))
		return Say::wait;
	return guideConfig::getMildGuide(guideID) || ctrl<guideCtrl>().isOnlyReminder(guideID) ? Say::remind : Say::lead;
}

bool GameGuide::isStoryTold() const
{
	return hasPlot() || gUIMgr->getByName("gamePlotView");
}

bool GameGuide::hasUnwonBattle()
{
	if (!gGamePlay || !gGamePlay->getPlay("battle"))
		return false;
	return !gBattleMgr->getIsGameOver() || !ctrl<BattleBaseCtrl>().battleInfo["isWin"].toBool();
}

void GameGuide::letGo()
{
	if (!hasGuide())
		return;
	ctrl<guideCtrl>().onlyRemind(getPlayGuideID());
	stopMain(); // its end lets the reminder begin
	stopTriggerGuide();
}

void GameGuide::checkAllGuide()
{
	if (hasGuide())
		return;
	ctrl<guideCtrl>().checkTriggersCompleteStatus();
	if (isGuideClosed() || !startMain())
		ctrl<guideCtrl>().mainGuideEnd();
}

// --- the main guides

std::optional<int64_t> GameGuide::firstUnfinished(std::vector<int64_t> ids) const
{
	for (int64_t id : ids)
		if (!ctrl<guideCtrl>().isGuideFinished(id) && guideConfig::getMainConfig(id))
			return id;
	return {};
}

bool GameGuide::hasGuideOn(std::string_view screen) const
{
	int64_t id = getPlayGuideID();
	if ((!hasGuide() && !hasMildGuide()) || guideConfig::getMildGuide(id)) // which only points where a task is done
		return false;
	return speaksOn(id, screen);
}

std::optional<int64_t> GameGuide::getCurMainGuideID() const
{
	std::vector<int64_t> ids = guideConfig::getMainIDList();
	if (ids.empty() || ctrl<guideCtrl>().isGuideFinished(ids.back()))
		return {};
	return firstUnfinished(ids);
}

std::optional<int64_t> GameGuide::getMainNextID() const
{
	std::vector<int64_t> ids = guideConfig::getMainIDList();
	auto current = std::find(ids.begin(), ids.end(), guideRecordInfo.curPlayID);
	return current == ids.end() ? std::nullopt : firstUnfinished({current + 1, ids.end()});
}

bool GameGuide::startMain()
{
	auto id = getCurMainGuideID();
	if (hasGuide() || !id || mayGuide(*id) != Say::lead)
		return false;
	stopMildGuide();
	call("main_step", GuidePlayer::of("guideStep", {*id, int(GuideType::Main)}));
	return true;
}

void GameGuide::finishAllMainGuide()
{
	ctrl<guideCtrl>().finishAllMainGuide();
	for (const char *message : {"MESSAGE_GUIDE_STOP_CUR_GUIDE", "MESSAGE_GUIDE_CHECK_ALL_GUIDE", "MESSAGE_GUIDE_MAIN_OVER"})
		send(message);
}

// --- the others

Flow<> GameGuide::playGuide(Context &c, int64_t guideID, int type)
{
	ValueList arguments{guideID, type};
	co_await c.call("guideStep", GuidePlayer::of("guideStep", arguments));
	if (type != GuideType::Mild)
		co_return;
	checkAllGuide(); // what comes after it may lead again
	if (!hasGuide())
		ctrl<guideCtrl>().checkCurrentMildGuide();
}

bool GameGuide::startTriggerGuide(int64_t guideID)
{
	if (hasGuide() || hasCustomizeGuide() || !guideConfig::getTriggerConfig(guideID))
		return false;
	if (ctrl<guideCtrl>().isOnlyReminder(guideID)) {
		startMildGuide(guideID);
		return false;
	}
	constexpr std::string_view battle = "BattleView"; // some are about a battle, and begin there
	if (mayGuide(guideID, speaksOn(guideID, battle) ? battle : "") != Say::lead)
		return false;
	stopMildGuide();
	call("module_step", flow(this, &GameGuide::playGuide, guideID, int(GuideType::Trigger)));
	return true;
}

void GameGuide::finishTriggersGuide()
{
	ctrl<guideCtrl>().finishGuide(guideRecordInfo.curPlayID);
	ctrl<guideCtrl>().checkTriggersCompleteStatus();
}

void GameGuide::startMildGuide(int64_t guideID)
{
	if (hasGuide() || !(guideConfig::getMildGuide(guideID) || ctrl<guideCtrl>().isOnlyReminder(guideID)))
		return;
	stopMildGuide();
	call("module_mild", flow(this, &GameGuide::playGuide, guideID, int(GuideType::Mild)));
}

void GameGuide::startCustomizeGuide(const Value &tab)
{
	stopCustomizeGuide();
	call("module_customize", GuidePlayer::of("guideStep_auxiliary", {tab}));
}

// --- as things happen

void GameGuide::onBattleBegin()
{
	if (hasGuideOn("BattleView"))
		return;
	stopMain();
	stopTriggerGuide();
}

void GameGuide::stopGuide()
{
	stopMain();
	stopTriggerGuide();
	stopMildGuide();
	stopCustomizeGuide();
	for (const char *screen : {"ImageSelectView", "NamingView", "GetHeroView"})
		gUIMgr->closeByName(screen);
}

void GameGuide::checkStopGuide()
{
	if (gGamePlay && gGamePlay->getIsGameplayBattle())
		return;
	bool wasLed = hasTriggerGuide() && !guideConfig::getGuide(getPlayGuideID())["steps"].empty(); // others only tell a story
	stopGuide();
	if (auto city = gUIMgr->getSceneView(); wasLed && city && !isFighting()) // what it had opened means nothing alone
		gUIMgr->closeAllExcept(city->_name);
}

bool GameGuide::isLocalBattleSection(int64_t sectionID) const
{
	return guideConfig::isLocalBattleSection(sectionID);
}
bool GameGuide::isGuideClosed()
{
	return isTrue(closedSetting);
}
void GameGuide::setGuideClosed(bool isClosed)
{
	localSettings().setItem(closedSetting, isClosed);
}
bool GameGuide::isOpenGuideJump()
{
	return isTrue(jumpSetting);
}
void GameGuide::setGuideJump(bool isOpen)
{
	localSettings().setItem(jumpSetting, isOpen);
}

// --- stories

void GameGuide::startPlot(const Owner &owner, const Value &plotID, PlotDone finishHandle)
{
	Handler handler{owner.life(), std::move(finishHandle)};
	if (isStoryTold()) { // a guide or a battle may be telling its own
		handler({});
		return;
	}
	plotHandler_ = std::move(handler);
	call("play_plot", flow(this, &GameGuide::playPlot, plotID));
}

void GameGuide::stopPlot()
{
	plotHandler_ = {};
	stop("play_plot");
}

// Only then: the handler may start the next story.
void GameGuide::onSubStopped(vandoContext &sub)
{
	if ((sub._name == "main_step" || sub._name == "module_step") && hasCtrl<guideCtrl>())
		ctrl<guideCtrl>().checkCurrentMildGuide(); // which had to give way
	if (sub._name != "play_plot")
		return;
	std::exchange(plotHandler_, {})(sub.getOutputs().at(1));
	if (hasCtrl<guideCtrl>())
		checkAllGuide(); // which has waited for the story's end
}

// The one that this player hears; 0: none.
static int64_t ownPlot(const Value &plotID)
{
	if (!plotID.isList())
		return plotID.toWhole();
	bool isHers = plotID.at(1).toWhole() > 0 && plotID.at(2) && !ctrl<PlayerBaseCtr>().getSexIsMale();
	return plotID.at(isHers ? 2 : 1).toWhole();
}

Flow<Value> GameGuide::playPlot(Context &c, Value plotID)
{
	Value params = std::exchange(plotParams_, {}); // of this one alone
	int64_t id = ownPlot(plotID);
	if (id <= 0)
		co_return {};
	Value steps = plotRead::getPlotChapterStepList(id, ctrl<PlayerBaseCtr>().getSex());
	if (steps.empty())
		co_return {};
	ValueList arguments{id, steps, params};
	ValueList outputs = co_await c.call("player", GuidePlayer::of("PlotPlayer", arguments));
	co_return outputs.empty() ? Value() : outputs.front();
}

void GameGuide::startGenderPlot(const Owner &owner, int64_t id, PlotDone finishHandle)
{
	startPlot(owner, plotRead::gender_getPlotID(id), std::move(finishHandle));
}

Flow<> GameGuide::playOwnPlot(Context &c, Value plotID, Handler handler)
{
	Value result = co_await c.call("plot", flow(this, &GameGuide::playPlot, plotID));
	handler(result);
	checkAllGuide();
}

Tab GameGuide::tabGenderPlot(const Owner &owner, int64_t id, PlotDone finishHandle)
{
	return flow(this, &GameGuide::playOwnPlot, plotRead::gender_getPlotID(id), Handler{owner.life(), std::move(finishHandle)});
}

Tab GameGuide::tabPreloadPlotRes(const Value &plot)
{
	return GuidePlayer::of("preloadPlotRes", {ownPlot(plot)});
}

Tab GameGuide::tabStartVideoPlot(const std::string &videoName, const Value &guideStep)
{
	return GuidePlayer::of("VideoPlotPlayer", {videoName, guideStep});
}

bool GameGuide::checkCanPlayPlot(const Value &plotID) const
{
	int64_t id = (plotID.isList() ? plotID.at(1) : plotID).toWhole();
	return id > 0 && checkCanPlayPlotChapter(id);
}

bool GameGuide::checkCanPlayPlotChapter(int64_t plotID) const
{
	return plotRead::getPlotChaper_repeat(plotID) == 1 || !ctrl<guideCtrl>().isPlotPlayed(plotID);
}

} // namespace game
