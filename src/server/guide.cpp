#include "server/Feature.h"

// What the player has been taught and told.
namespace server {

namespace {

// Adds an id to a list of the player's, or takes it out.
void keep(Value list, const Value &id, bool isThere)
{
	int at = 0;
	for (int i = 1; i <= static_cast<int>(list.size()); i++)
		if (list.at(i) == id)
			at = i;
	if (isThere && !at)
		list.push(id);
	else if (!isThere && at)
		list.remove(at);
}

Answer guideFinish(Player &player, const Value &asked)
{
	keep(player.state("guideSync")["guideIDs"], asked["guideID"], true);
	return {};
}

Answer savePlotData(Player &player, const Value &asked)
{
	for (const Value &plot : asked["plots"].items())
		keep(player.state("guideSync")["plotIDs"], plot["plotID"], plot["isPlayed"].toBool());
	return {};
}

const Register guide{{.name = "guide", .requests = {{"guideFinish", guideFinish}, {"savePlotData", savePlotData}}}};

} // namespace

} // namespace server
