/*
 * Remembers when the last input came and, in a child flow called watch, compares that with the
 * director's clock at intervals; when the idle time is reached it tells the flow above once and
 * ends.
 */
#include "app/game/gameFlow/mgr/InputMgr.h"

#include "app/common/tabMachine/Flow.h"
#include "app/common/tabMachine/g_t.h"
#include "app/constdef/InputDef.h"
#include "app/constdef/constValue.h"
#include "engine/node/Director.h"

namespace game {

InputMgr *gInputMgr = nullptr;

const Manager<InputMgr> inputMgrEntry{"InputMgr", Stage::BEFORE};

void InputMgr::updateInputTime()
{
	lastInput_ = director().scheduler().now();
}

void InputMgr::watchInputIdle()
{
	updateInputTime();
	// A second call replaces the running watch.
	stop("watch");
	call("watch", [this](Context &) -> Flow<> {
		while (director().scheduler().now() - lastInput_ < InputDef::MAX_IDLE_TIME)
			co_await g_t::delay(InputDef::WATCH_INPUT_IDLE_INTERVAL);
		upwardNotify(Value::table({{"name", "SERVER_DISCONNECTED"}, {"disconnectType", gDisconnectType::INPUT_IDLE_TIME_OUT}}));
	});
}

} // namespace game
