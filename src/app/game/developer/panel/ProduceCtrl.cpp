#include "app/game/developer/panel/ProduceCtrl.h"

#include "app/game/developer/panel/PlayerCheatCtr.h"

namespace game {

const Controller<ProduceCtrl> entry{"ProduceCtrl", Stage::EARLY};

void ProduceCtrl::onMessageRegister()
{
	push("produceSync", [this](const Value &content) {
		data_ = content;
		send("MESSAGE_SERVER_PRODUCE_DATACHANGE");
	});
	push("produceCollect", [](const Value &content) {
		send("MESSAGE_SERVER_PRODUCE_COLLECT", {{"rewards", content["rewards"]}});
	});
}

void ProduceCtrl::order(const char *command)
{
	ctrl<PlayerCheatCtr>().reqCmd(command);
}

} // namespace game
