#include "server/Feature.h"

#include <map>
#include <set>

// What the player has been taught and told.
namespace server {

namespace {

constexpr size_t mostIDs = 5000; // many times as many as there are guides or stories

// Adds ids to a list of the player's, or takes them out.
Answer keep(Player &player, const char *list, const std::map<int64_t, bool> &wanted)
{
	Value state = player.state("guideSync");
	std::set<int64_t> ids;
	for (const Value &id : state[list].items())
		ids.insert(id.toWhole());
	for (auto [id, isThere] : wanted)
		isThere ? void(ids.insert(id)) : void(ids.erase(id));
	if (wanted.contains(0) || ids.size() > mostIDs)
		return Answer::refused("WRONG_PARAMETER");
	Value kept = Value::list();
	for (int64_t id : ids)
		kept.push(id);
	state.set(list, kept);
	return {};
}

Answer guideFinish(Player &player, const Value &asked)
{
	int64_t guideID = asked["guideID"].toWhole();
	return guideID > 0 ? keep(player, "guideIDs", {{guideID, true}}) : Answer::refused("WRONG_PARAMETER");
}

Answer savePlotData(Player &player, const Value &asked)
{
	std::map<int64_t, bool> wanted;
	for (const Value &plot : asked["plots"].items())
		if (plot["plotID"].toWhole() > 0)
			wanted[plot["plotID"].toWhole()] = plot["isPlayed"].toBool();
	return keep(player, "plotIDs", wanted);
}

const Register guide{{.name = "guide", .requests = {{"guideFinish", guideFinish}, {"savePlotData", savePlotData}}}};

} // namespace

} // namespace server
