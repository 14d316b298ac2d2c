/*
 * Lets others put steps into a named moment of the battle by two messages: the battle's side
 * announces the moment and runs the steps it gets in answer, while the other side waits for the
 * announcement and answers with its steps.
 */
#include "app/game/battleView/BattleUtil.h"

#include "app/common/gameMessageManager.h"
#include "app/common/tabMachine/g_t.h"

namespace game::BattleUtil {

Tab tabFlowControlWait(const std::string &flowKey, const Value &data)
{
	return flow([flowKey, data](Context &c) -> Flow<> {
		auto appended = std::make_shared<Tab>();
		c.registerMsg("MESSAGE_BATTLE_FLOW_CONTROL_APPEND", [=](const Value &message) {
			const Tab *tab = message["tab_appended"].as<Tab>();
			if (tab && message["flowKey"] == flowKey)
				*appended = *tab;
		});
		// The listener is registered first, since the answer may come while this is being sent.
		send("MESSAGE_BATTLE_FLOW_CONTROL_WAIT", {{"flowKey", flowKey}});
		// Answers count during this frame only, and of several the last one replaces the others.
		// If none came, an empty Tab runs.
		co_await g_t::delay(0);
		gMessage->remove(c);
		Call played = c.call("s4", *appended, Names(), data);
		co_await played;
	});
}

Tab tabFlowControlAppend(const std::string &flowKey, const Tab &tab)
{
	return flow([flowKey, tab](Context &) -> Flow<> {
		Tab moment = g_t::waitMessageWithFilter("MESSAGE_BATTLE_FLOW_CONTROL_WAIT",
												[flowKey](const Value &message) { return message["flowKey"] == flowKey; });
		co_await moment;
		send("MESSAGE_BATTLE_FLOW_CONTROL_APPEND", {{"flowKey", flowKey}, {"tab_appended", Value::handle(tab)}});
	});
}

} // namespace game::BattleUtil
