#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DiplomacyCtrl.h"

#include "app/common/Cd/CdMgr.h"
#include "app/common/read/diplomacyRead.h"
#include "app/game/gameFlow/ctrl/ctrlModule/kingdom/DispatchCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/HintCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/SystemUnlockCtrl.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "server/DiplomacyEnum.h"

namespace game {

const Controller<DiplomacyCtrl> diplomacyCtrlEntry{"DiplomacyCtrl", Stage::EARLY};

Value DiplomacyCtrl::Queue::getCfg() const
{
	return diplomacyRead::getTrbuteCfg(tributeID);
}

int DiplomacyCtrl::getPost(int queueIndex)
{
	return DiplomacyPostEnum::DIPLOMACY_ONE + queueIndex - 1;
}

std::optional<DiplomacyCtrl::Queue> DiplomacyCtrl::getDiplomacyQueue(int queueIndex) const
{
	auto found = queues_.find(queueIndex);
	return found == queues_.end() ? std::nullopt : std::optional(found->second);
}

int DiplomacyCtrl::getDiplomacyQueueStatus(int queueIndex) const
{
	auto queue = getDiplomacyQueue(queueIndex);
	if (!queue || !ctrl<SystemUnlockCtrl>().isUnlock(getPost(queueIndex)))
		return DiplomacyStatus::LOCK;
	bool isOver = queue->endTimeStamp <= ctrl<TimeCtrl>().getServerTime();
	if (queue->heroID)
		return isOver ? DiplomacyStatus::BACK : DiplomacyStatus::DISPATCH;
	return isOver ? DiplomacyStatus::READY : DiplomacyStatus::IDLE;
}

bool DiplomacyCtrl::isTravelling(int heroID) const
{
	return std::ranges::any_of(queues_, [&](auto &one) { return heroID && one.second.heroID == heroID; });
}

int DiplomacyCtrl::getWaiting() const
{
	int count = 0;
	for (auto &[index, queue] : queues_) {
		int status = getDiplomacyQueueStatus(index);
		count += status == DiplomacyStatus::READY || status == DiplomacyStatus::BACK;
	}
	return count;
}

const Hint envoysWait{gHintType::DIPLOMACY,
					  [](const Value &) { return ctrl<DiplomacyCtrl>().getWaiting(); },
					  {"MESSAGE_DIPLOMACY_NEW_SYNC", "MESSAGE_DIPLOMACY_DISPATCH_RET", "MESSAGE_DIPLOMACY_OPEN_RET",
					   "MESSAGE_DIPLOMACY_QUICK_FINISH_RET"}};

static void tellChange(int index)
{
	send("MESSAGE_DIPLOMACY_NEW_SYNC", {{"queeuData", Value::table({{"index", index}})}});
}

// Keeps a carriage as the server tells of it, and says so again when its time has come.
void DiplomacyCtrl::take(const Value &record)
{
	auto queue = fromRecord<Queue>(record);
	if (queue.index < 1 || queue.index > carriages)
		return;
	queues_[queue.index] = queue;
	std::string cd = "diplomacy" + std::to_string(queue.index);
	gCdMgr->stopCd(cd);
	if (queue.endTimeStamp > ctrl<TimeCtrl>().getServerTime())
		gCdMgr->startCd(*this, cd, double(queue.endTimeStamp), [index = queue.index] { tellChange(index); });
}

void DiplomacyCtrl::ask(const char *name, int queueIndex, int heroID, const char *answer)
{
	Value message = Value::table({{"queueIndex", queueIndex}});
	if (heroID)
		message.set("heroID", heroID);
	auto tell = [answer, queueIndex](bool isDone, const Value &resources) {
		send(answer, {{"result", isDone},
					  {"queueIndex", queueIndex},
					  {"msgContent", Value::table({{"queueIndex", queueIndex}})},
					  {"resources", resources}});
	};
	request(
		name, message,
		[this, tell](const Value &content) {
			take(content["queue"]);
			if (content["dispatchs"])
				ctrl<DispatchCtrl>().take(content["dispatchs"]);
			tell(true, content["resources"]);
		},
		[tell](int) { tell(false, {}); });
}

void DiplomacyCtrl::requestDispatchHero(int heroID, int queueIndex)
{
	ask("diplomacyDispatch", queueIndex, heroID, "MESSAGE_DIPLOMACY_DISPATCH_RET");
}
void DiplomacyCtrl::requestQuickFinish(int queueIndex)
{
	ask("diplomacyQuickFinish", queueIndex, 0, "MESSAGE_DIPLOMACY_QUICK_FINISH_RET");
}
void DiplomacyCtrl::requestQueueOpen(int queueIndex)
{
	ask("diplomacyOpen", queueIndex, 0, "MESSAGE_DIPLOMACY_OPEN_RET");
}

void DiplomacyCtrl::onMessageRegister()
{
	push("diplomacySync", [this](const Value &content) {
		for (const Value &record : content["queues"].items()) {
			take(record);
			tellChange(record["index"].toInt());
		}
	});
}

void DiplomacyCtrl::resetData(bool)
{
	for (auto &[index, queue] : queues_)
		gCdMgr->stopCd("diplomacy" + std::to_string(index));
	queues_.clear();
}

} // namespace game
