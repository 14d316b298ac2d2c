#include "app/game/developer/panel/MailCtrl.h"

#include "app/common/ConfigManager.h"
#include "app/game/commonView/reward/gameUtil.h"

namespace game {

const Controller<MailCtrl> mailCtrlEntry{"MailCtrl", Stage::EARLY};

std::vector<Value> MailCtrl::getAllMailConfigRead()
{
	std::vector<Value> rows;
	for (const Value &row : gConfig->getServerTable("mail").items())
		rows.push_back(row);
	return rows;
}

void MailCtrl::reqRead(const std::string &id)
{
	request("mailRead", Value::table({{"id", id}}));
}

void MailCtrl::reqReward(const std::string &id)
{
	request("mailReward", Value::table({{"id", id}}),
			[](const Value &content) { gameUtil::commonShowReward({.rewards = content["reward"]}); });
}

void MailCtrl::onMessageRegister()
{
	push("mailSync", [this](const Value &content) {
		mails_ = fromRecord<std::vector<Mail>>(content["mails"]);
		send("MESSAGE_SERVER_MAIL_DATA");
	});
}

} // namespace game
