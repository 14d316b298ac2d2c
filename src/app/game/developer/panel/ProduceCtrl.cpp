#include "app/game/developer/panel/ProduceCtrl.h"

#include "app/game/developer/panel/PlayerCheatCtr.h"
#include "app/game/gameFlow/ctrl/ctrlModule/systems/TimeCtrl.h"
#include "app/game/gameFlow/sdk/NotifyMgr.h"

namespace game {

const Controller<ProduceCtrl> produceCtrlEntry{"ProduceCtrl", Stage::EARLY};

const ReminderRule made{LocalNotifyDefine::NOTIFICATION_MAKING_FULL, [] {
							int64_t end = ctrl<ProduceCtrl>().getOverTime();
							return end ? double(end - ctrl<TimeCtrl>().getServerTime()) : 0;
						}};

void ProduceCtrl::onMessageRegister()
{
	push("produceSync", [this](const Value &content) {
		data_ = content;
		send("MESSAGE_SERVER_PRODUCE_DATACHANGE");
		send("MESSAGE_LOCAL_NOTIFY_UPDATE", {{"notifyName", "NOTIFICATION_MAKING_FULL"}});
	});
	push("produceCollect",
		 [](const Value &content) { send("MESSAGE_SERVER_PRODUCE_COLLECT", {{"rewards", content["rewards"]}}); });
}

void ProduceCtrl::order(const char *command)
{
	ctrl<PlayerCheatCtr>().reqCmd(command);
}

} // namespace game
