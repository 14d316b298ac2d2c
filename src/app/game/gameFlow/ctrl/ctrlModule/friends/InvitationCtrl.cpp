#include "app/game/gameFlow/ctrl/ctrlModule/friends/InvitationCtrl.h"

#include "app/common/read/invitationRead.h"
#include "app/game/commonView/reward/gameUtil.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "server/ServerEnum.h"

#include <algorithm>

namespace game {

const Controller<InvitationCtrl> invitationCtrlEntry{"InvitationCtrl", Stage::EARLY};

int InvitationCtrl::getRewardNum() const
{
	return int(std::count_if(data_.tasks.begin(), data_.tasks.end(),
							 [](const Task &task) { return task.state == QuestStateEnum::COMPLETE; }));
}

bool InvitationCtrl::canBind() const
{
	int64_t passed = ctrl<TimeCtrl>().getServerTime() - data_.regTime;
	return data_.bindID <= 0 && (!data_.regTime || passed < invitationRead::getBaseCfg()["timeLimit"].toWhole());
}

void InvitationCtrl::onMessageRegister()
{
	push("invitationSync", [this](const Value &content) {
		data_ = fromRecord<Data>(content["invitation"]);
		send("MESSAGE_INVITATION_DATA_SYNC");
	});
	push("invitationUpdate", [this](const Value &content) {
		data_ = fromRecord<Data>(content["invitation"]);
		send("MESSAGE_INVITATION_TASK_UPDATE", {{"data", Value::table({{"questList", content["invitation"]["tasks"]}})}});
		send("MESSAGE_INVITATION_LOTTERY_UPDATE");
	});
}

void InvitationCtrl::showReward(const Value &reward)
{
	gameUtil::commonShowReward({.rewards = reward});
}

void InvitationCtrl::reqTaskRewrd(int taskID)
{
	request("invitationTaskReward", Value::table({{"questID", taskID}}), [this, taskID](const Value &content) {
		auto next = fromRecord<Task>(content["nextQuest"]);
		for (Task &task : data_.tasks)
			if (task.questID == taskID)
				task = next;
		send("MESSAGE_INVITATION_TASK_RECEIVE", {{"data", Value::table({{"nextQuest", content["nextQuest"]}})}});
		showReward(content["reward"]);
	});
}

void InvitationCtrl::reqCodeInfo(const std::string &code)
{
	request("invitationCodeInfo", Value::table({{"code", code}}),
			[](const Value &content) { send("MESSAGE_INVITATION_CODE_INFO", {{"data", content}}); });
}

void InvitationCtrl::reqBindCode(const std::string &code)
{
	request(
		"invitationBindCode", Value::table({{"code", code}}),
		[this](const Value &content) {
			data_.bindID = content["bindID"].toWhole();
			send("MESSAGE_INVITATION_BIND_CODE", {{"isSuc", true}});
			showReward(content["reward"]);
		},
		[](int) { send("MESSAGE_INVITATION_BIND_CODE", {{"isSuc", false}}); });
}

void InvitationCtrl::reqLottery(int times)
{
	request("invitationLottery", Value::table({{"times", times}}), [this](const Value &content) {
		data_.lotteryTimes = content["lotteryTimes"].toInt();
		send("MESSAGE_INVITATION_LOTTERY_UPDATE");
		showReward(content["reward"]);
	});
}

} // namespace game
