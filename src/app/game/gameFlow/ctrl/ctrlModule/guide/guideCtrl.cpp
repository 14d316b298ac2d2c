#include "app/game/gameFlow/ctrl/ctrlModule/guide/guideCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/common/read/guideConfig.h"
#include "app/game/gameFlow/GameGuide.h"

namespace game {

const Controller<guideCtrl> entry{"guideCtrl", Stage::EARLY};

void guideCtrl::onMessageRegister()
{
	listen("MESSAGE_SYSTEM_UNLOCK", [this](const Value &message) { // its row may name a guide that leads there
		if (int64_t id = gConfig->getServerConfig("unlock_config", message["systemID"], true)["guide"].toWhole();
			id && !isGuideFinished(id)) {
			setWaitingTriggerGuide(id);
			runCanPlayTriggerGuide();
		}
	});
	push("guideSync", [this](const Value &content) {
		data_.guides.clear();
		data_.plots.clear();
		for (const Value &id : content["guideIDs"].items())
			data_.guides.insert(id.toWhole());
		for (const Value &id : content["plotIDs"].items())
			data_.plots.insert(id.toWhole());
	});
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

void guideCtrl::runCanPlayTriggerGuide()
{
	checkTriggersCompleteStatus();
	if (int64_t id = std::exchange(data_.waitingTrigger, 0); id && !gGameGuide->startTriggerGuide(id))
		data_.waitingTrigger = id;
}

void guideCtrl::checkTriggersCompleteStatus()
{
	if (isGuideFinished(data_.waitingTrigger))
		data_.waitingTrigger = 0;
}

// Without one of its own the first hint that stands for itself and isn't finished.
void guideCtrl::checkCurrentMildGuide()
{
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
	runCanPlayTriggerGuide();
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
