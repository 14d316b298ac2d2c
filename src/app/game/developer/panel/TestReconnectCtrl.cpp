#include "app/game/developer/panel/TestReconnectCtrl.h"

#include "app/game/developer/panel/PlayerCheatCtr.h"

namespace game {

const Controller<TestReconnectCtrl> testReconnectCtrlEntry{"TestReconnectCtrl", Stage::EARLY};

void TestReconnectCtrl::onMessageRegister()
{
	push("testValueSync", [this](const Value &content) {
		users_ = content["value"].toWhole();
		send("MESSAGE_TEST_USER_VALUE");
	});
}

void TestReconnectCtrl::reqAddUserValue()
{
	ctrl<PlayerCheatCtr>().reqCmd("addTestValue");
}

} // namespace game
