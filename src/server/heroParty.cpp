#include "server/Errors.h"
#include "server/Feature.h"

#include <set>

// The player's formations.
namespace server {

namespace {

Answer heroPartyReset(Player &player, const Value &asked)
{
	constexpr size_t places = 5;
	const Value &party = asked["party"];
	std::set<int> heroes;
	for (const Value &place : party["heroInfos"].items())
		if (!player.lord().hero(place["heroID"].toInt()) || !heroes.insert(place["heroID"].toInt()).second)
			return Answer::refused(WRONG_PARAMETER);
	if (heroes.size() > places)
		return Answer::refused(WRONG_PARAMETER);
	for (const Value &kind : player.state("heroPartySync")["partys"].items())
		if (kind["partyType"] == asked["partyType"])
			for (Value known : kind["group"].items())
				if (known["index"] == asked["index"]) {
					known.set("heroInfos", party["heroInfos"].clone());
					return Value::table({{"party", known.clone()}});
				}
	return Answer::refused(WRONG_PARAMETER);
}

const Register heroParty{{.name = "heroParty", .requests = {{"heroPartyReset", heroPartyReset}}}};

} // namespace

} // namespace server
