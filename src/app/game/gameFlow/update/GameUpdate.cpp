#include "app/game/gameFlow/update/GameUpdate.h"

#include "app/game/gameFlow/Native.h"

namespace game {

GameUpdate *gGameUpdate = nullptr;

std::string GameUpdate::getVersion() { return native::version(); }

// A desktop is updated by whoever built it.
TabOf<VersionAnswer> GameUpdate::tabCheckUpdate()
{
	return flow([](Context &) -> Flow<VersionAnswer> { co_return VersionAnswer(); });
}

TabOf<Value> GameUpdate::tabHotUpdate(Value)
{
	return flow([](Context &) -> Flow<Value> { co_return Value(); });
}

} // namespace game
