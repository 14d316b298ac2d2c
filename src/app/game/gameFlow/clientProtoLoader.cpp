/*
 * Loads the client schema once and builds upon it the WireHost that writes requests and reads what
 * arrives.
 */
#include "app/game/gameFlow/clientProtoLoader.h"

namespace game {

namespace {

std::shared_ptr<const Schema> loaded(sprotoGetter &getter)
{
	getter.init("client", gSprotoRootPath);
	return getter.getSchema("client");
}

} // namespace

// sprotoGetter must stay declared before server, since members are built in that order and
// loaded() uses it.
clientProtoLoader::clientProtoLoader() : server(loaded(sprotoGetter), WireHost::Side::client) {}

std::string clientProtoLoader::clientRequest(std::string_view name, const Value &arguments, int64_t session)
{
	return server.message(name, arguments, session);
}

} // namespace game
