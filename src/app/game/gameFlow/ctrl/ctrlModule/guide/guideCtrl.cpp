#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/guideConfig.h"
#include "app/common/ui/UIMgr.h"
#include "app/game/gameFlow/GameGuide.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"

namespace game {

const Controller<guideCtrl> entry{"guideCtrl", Stage::EARLY};

void guideCtrl::onMessageRegister()
{
	listen("MESSAGE_SYSTEM_UNLOCK", [this](const Value &message) { // its row may name a guide that leads there
		setWaitingTriggerGuide(gConfig->getServerConfig("unlock_config", message["systemID"], true)["guide"].toWhole());
		giveTurn();
	});
	listen("MESSAGE_PVE_END_RET", [this](const Value &) { giveTurn(); });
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

void guideCtrl::giveTurn()
{
	collectOpen();
	data_.isTurn = !gGameGuide->hasGuide() && !GameGuide::hasUnwonBattle(); // a defeat gives none, also later
	runCanPlayTriggerGuide();
}

void guideCtrl::runCanPlayTriggerGuide()
{
	checkTriggersCompleteStatus();
	if (GameGuide::isGuideClosed() || !data_.isTurn || gGameGuide->hasPlot() ||
		GameGuide::hasUnwonBattle()) // a story's end asks again
		return;
	if (gGameGuide->isExistMainGuide()) { // it has made way for the battle
		data_.isTurn = false;
		return gGameGuide->startMain();
	}
	auto &waiting = data_.waitingTriggers;
	if (waiting.empty() || !canLeadFromHere(waiting.front()) || !gGameGuide->startTriggerGuide(waiting.front()))
		return;
	waiting.erase(waiting.begin());
	data_.isTurn = false;
}

void guideCtrl::checkTriggersCompleteStatus()
{
	std::erase_if(data_.waitingTriggers, [this](int64_t id) { return isGuideFinished(id); });
}

// Those that he hasn't followed before he left the game.
void guideCtrl::collectOpen()
{
	for (auto [system, row] : gConfig->getServerTable("unlock_config").entries())
		if (row["guide"] && ctrl<SystemUnlockCtrl>().isUnlock(system.toInt()))
			setWaitingTriggerGuide(row["guide"].toWhole());
}

// Without one of its own the first hint that stands for itself and isn't finished.
void guideCtrl::checkCurrentMildGuide()
{
	if (GameGuide::isGuideClosed())
		return;
	if (!data_.mild || isGuideFinished(data_.mild)) {
		data_.mild = 0;
		for (int64_t id : guideConfig::getStandingMildIDList())
			if (!data_.mild && !isGuideFinished(id))
				data_.mild = id;
	}
	if (data_.mild && !gGameGuide->isExistMainGuide())
		gGameGuide->startMildGuide(data_.mild);
}

void guideCtrl::mainGuideEnd()
{
	giveTurn();
	if (!gGameGuide->hasGuide())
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
