#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/UnlockLogic.h"
#include "app/common/read/guideConfig.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/hero/heroCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/gameFlow.h"

namespace game {

const Controller<guideCtrl> guideCtrlEntry{"guideCtrl", Stage::EARLY};

void guideCtrl::onMessageRegister()
{
	listen("MESSAGE_SYSTEM_UNLOCK", [](const Value &) { gGameGuide->checkAllGuide(); });
	listen("MESSAGE_PVE_END_RET", [this](const Value &) { onBattleEnd(); });
	push("guideSync", [this](const Value &content) {
		data_.guides.clear();
		data_.plots.clear();
		for (const Value &id : content["guideIDs"].items())
			data_.guides.insert(id.toWhole());
		for (const Value &id : content["plotIDs"].items())
			data_.plots.insert(id.toWhole());
	});
}

void guideCtrl::resetData(bool backToLogin)
{
	data_ = {};
	if (backToLogin)
		reminders_.clear();
}

void guideCtrl::finishGuide(int64_t id)
{
	if (id == 0 || !data_.guides.insert(id).second)
		return;
	request("guideFinish", Value::table({{"guideID", id}}));
	send("MESSAGE_GUIDE_COMPLETE_FINISH", {{"guideID", id}});
}

void guideCtrl::finishAllMainGuide()
{
	for (int64_t id : guideConfig::getMainIDList())
		finishGuide(id);
}

bool guideCtrl::isReached(const Value &guide)
{
	bool isKnown = !g_gameFlow->isOnDisconnect; // else his heroes are still to come, and no dot stands
	if (guide["hint"] && isKnown && !ctrl<HintCtrl>().hasHint(guide["hint"].toInt()))
		return true;
	if (guide["untilGrown"])
		return std::ranges::any_of(ctrl<heroCtrl>().getHeroArray(), [](const HeroPtr &hero) { return hero->level > 1; });
	return guide["until"] && UnlockLogic::isUnlock(guide["until"]);
}

// Nobody is led away who is busy with something that the guide doesn't know.
static bool canLeadFromHere(int64_t guideID)
{
	auto top = gUIMgr->getStackTop();
	if (!top || top->_name == "BattleView") // which has been won: the way begins at the reward
		return true;
	Value steps = guideConfig::getTriggerConfig(guideID)["steps"];
	for (const Value &rule : steps.items())
		if (rule["on"].text() == top->_name)
			return true;
	return steps.empty();
}

void guideCtrl::setWaitingTriggerGuide(int64_t id)
{
	if (guideConfig::getTriggerConfig(id) && !isGuideFinished(id) && !std::ranges::count(data_.waitingTriggers, id))
		data_.waitingTriggers.push_back(id);
}

// Whoever has lost is given advice, and takes which he likes: nothing leads him elsewhere before the next victory.
void guideCtrl::onBattleEnd()
{
	bool isLost = GameGuide::hasUnwonBattle();
	if (isLost)
		gGameGuide->letGo();
	data_.isTurnOver = isLost || gGameGuide->hasGuide();
	gGameGuide->checkAllGuide();
}

void guideCtrl::runCanPlayTriggerGuide()
{
	checkTriggersCompleteStatus();
	if (GameGuide::isGuideClosed() || data_.isTurnOver)
		return;
	for (int64_t id : data_.waitingTriggers)
		if (gGameGuide->mayGuide(id) == GameGuide::Say::lead && canLeadFromHere(id) && gGameGuide->startTriggerGuide(id)) {
			data_.isTurnOver = true;
			return;
		}
}

void guideCtrl::checkTriggersCompleteStatus()
{
	for (int64_t id : reminders_)
		if (isReached(guideConfig::getGuide(id)))
			finishGuide(id);
	std::erase_if(data_.waitingTriggers, [this](int64_t id) { return isGuideFinished(id); });
}

// Those that he hasn't followed before he left the game.
void guideCtrl::collectOpen()
{
	for (auto [system, row] : gConfig->getServerTable("unlock_config").entries())
		if (row["guide"] && ctrl<SystemUnlockCtrl>().isUnlock(system.toInt()))
			setWaitingTriggerGuide(row["guide"].toWhole());
}

void guideCtrl::onlyRemind(int64_t id)
{
	std::erase(reminders_, id);
	reminders_.insert(reminders_.begin(), id);
}

// What he has let go, else the first hint that stands for itself. That one begins when the main guides are over.
void guideCtrl::checkCurrentMildGuide()
{
	if (GameGuide::isGuideClosed())
		return;
	std::vector<int64_t> hints = reminders_;
	if (!gGameGuide->isExistMainGuide())
		std::ranges::copy(guideConfig::getStandingMildIDList(), std::back_inserter(hints));
	auto next = std::ranges::find_if(hints, [this](int64_t id) { return !isGuideFinished(id); });
	if (next != hints.end())
		gGameGuide->startMildGuide(*next);
}

void guideCtrl::mainGuideEnd()
{
	collectOpen();
	runCanPlayTriggerGuide();
	if (!gGameGuide->hasGuide() && !gGameGuide->hasMildGuide())
		checkCurrentMildGuide();
}

Value guideCtrl::getAllPlayedPlotIDList() const
{
	Value list = Value::list();
	for (int64_t id : data_.plots)
		list.push(Value::table({{"plotID", id}}));
	return list;
}

void guideCtrl::requireSavePlotData(const Value &plots)
{
	for (const Value &plot : plots.items())
		if (plot["isPlayed"])
			data_.plots.insert(plot["plotID"].toWhole());
		else
			data_.plots.erase(plot["plotID"].toWhole());
	request("savePlotData", Value::table({{"plots", plots}}));
}

} // namespace game
