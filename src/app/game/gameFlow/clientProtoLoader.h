#pragma once

#include "app/game/gameFlow/sprotoGetter.h"
#include "engine/net/Wire.h"

namespace game {

// The protocol as the client speaks it: encodes its requests, decodes answers and pushes.
class clientProtoLoader {
public:
	clientProtoLoader();
	// The bytes of a request; its answer will be read as that request's. Nothing for an unknown name.
	std::string clientRequest(std::string_view name, const Value &arguments, int64_t session);
	WireHost::Incoming read(std::string_view package) { return server.read(package); }
	void clean(const std::vector<int64_t> &kept) { server.clear(kept); } // no other answers come any more

	game::sprotoGetter sprotoGetter;

private:
	WireHost server;
};

} // namespace game
