#include "server/Feature.h"

// What a player has got, or become, and not been shown yet. It stands in his state "untold" under a name of the feature's, which
// tells it at each login, until his client says that he has seen it.
namespace server {

namespace {

Answer newsSeen(Player &player, const Value &asked)
{
	player.state("untold").set(asked["what"].toText(), {});
	return {};
}

const Register news{{.name = "news", .requests = {{"newsSeen", newsSeen}}}};

} // namespace

} // namespace server
