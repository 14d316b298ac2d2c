#include "server/Feature.h"

// What a player is told of alliances.
namespace server {

namespace {

Answer allianceGetInfo(Player &player, const Value &)
{
	const Alliance *alliance = player.world().alliance(player.lord().allianceID);
	if (!alliance)
		return {};
	Value info = engine::toRecord(*alliance);
	info.set("members", {}); // their number is enough
	info.set("memberNum", alliance->members.size());
	return Value::table({{"allianceInfo", info}});
}

const Register alliance{{.name = "alliance", .requests = {{"allianceGetInfo", allianceGetInfo}}}};

} // namespace

} // namespace server
