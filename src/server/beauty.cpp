#include "server/beauty.h"

#include "server/Commands.h"
#include "server/Feature.h"
#include "server/PlayerEnum.h"
#include "server/ResourceEnum.h"
#include "server/allianceDuel.h"
#include "server/attributes.h"
#include "server/families.h"
#include "server/kingdom.h"

// The player's partners.
namespace server {

namespace {

Value partnerOf(Player &player, int64_t partnerID) // shared with the state; a new one for whom the player didn't know
{
	Value partners = listIn(player.state("beautySync"), "partners");
	for (Value partner : partners.items())
		if (partner["partnerID"] == partnerID)
			return partner;
	Value partner = Value::table({{"partnerID", partnerID},
								  {"isGet", false},
								  {"sex", usualPartnerSex(player.lord())},
								  {"intimateLv", 1},
								  {"lookID", 1},
								  {"senceID", 1}});
	partners.push(partner);
	return partner;
}

void tell(Player &player, const Value &partner)
{
	player.push("beautyChange", Value::table({{"partners", Value::list({partner.clone()})}}));
	tellPower(player);
}

// What the families' levels add to the kingdom's income: of each its own level's gain.
void countFamilies(Player &player)
{
	std::map<int, int64_t> closeness, gains;
	for (const Value &partner : player.state("beautySync")["partners"].items())
		if (partner["isGet"].toBool())
			closeness[player.world().table("partner")[partner["partnerID"]]["clan"].toInt()] += partner["intimateLv"].toWhole(1);
	for (auto [clan, sum] : closeness) {
		const Value &family = player.world().table("partner_clan")[clan];
		if (const Value &gain = family["gains"].at(familyLevel(family, sum)))
			gains[gain.at(1).toInt()] += gain.at(2).toWhole();
	}
	setAttributes(player, familySource, gains);
}

void partnersGrew(Player &player) // one more has come, or one is closer: they strengthen incomes, and heroes in duels
{
	countFamilies(player);
	tellDuels(player);
}

void givePartner(Player &player, const Item &item)
{
	if (!player.world().table("partner")[item.id])
		return;
	Value partner = partnerOf(player, item.id);
	if (!partner["isGet"].toBool())
		player.happened({.what = DeedEnum::PARTNER_GOT, .which = item.id});
	partner.set("isGet", true);
	if (item.extra)
		partner.set("sex", *item.extra);
	tell(player, partner);
	partnersGrew(player);
}

// Each partner is a man or a woman, as the player likes; all else of him or her stays.
Answer partnerSexChoose(Player &player, const Value &asked)
{
	int64_t partnerID = asked["partnerID"].toWhole();
	int sex = asked["sex"].toInt();
	if (!player.world().table("partner")[partnerID] || (sex != SexEnum::MALE && sex != SexEnum::FEMALE))
		return Answer::refused("WRONG_PARAMETER");
	Value partner = partnerOf(player, partnerID);
	partner.set("sex", sex);
	tell(player, partner);
	return {};
}

// --- for developers

Answer addIntimacy(Player &player, const Value &args)
{
	int64_t partnerID = argument(args, 1, "partnerID").toWhole();
	if (!player.world().table("partner")[partnerID])
		return Answer::refused("WRONG_PARAMETER");
	meetPartner(player, partnerID, argument(args, 2, "exp").toWhole(100));
	return {};
}
Answer addLevels(Player &player, const Value &args)
{
	for (Value partner : player.state("beautySync")["partners"].items())
		if (partner["isGet"].toBool()) {
			auto most =
				int64_t(player.world()
							.table("partner_intimate")[player.world().table("partner")[partner["partnerID"]]["rarity"]]["expNeed"]
							.size()) +
				1;
			partner.set("intimateLv",
						std::clamp<int64_t>(partner["intimateLv"].toWhole(1) + argument(args, 1, "lv").toWhole(1), 1, most));
			tell(player, partner);
		}
	partnersGrew(player);
	return {};
}
const Command partnerCommands[] = {{"addHaremIntimateExp", "{partnerID = N, exp = N}", addIntimacy},
								   {"addAllHaremLv", "{lv = N}", addLevels}};

const Register beauty{{.name = "beauty",
					   .requests = {{"partnerSexChoose", partnerSexChoose}},
					   .load = countFamilies,
					   .gives = {{ResourceTypeEnum::PARTNER, givePartner}}}};

Favor win(Player &player, Value partner, int64_t partnerID, int64_t points)
{
	int64_t need = player.world().table("visit_partner")[partnerID]["favorabilityNeed"].toWhole(),
			before = partner["curFavor"].toWhole();
	Favor favor{.partnerID = partnerID, .addFavor = std::min(points, need - before), .curFavor = std::min(before + points, need)};
	partner.set("curFavor", favor.curFavor);
	return favor;
}

Intimacy grow(Player &player, Value partner, int64_t partnerID, int64_t points)
{
	const Value &steps = player.world().table("partner_intimate")[player.world().table("partner")[partnerID]["rarity"]];
	Intimacy grown{.partnerID = partnerID, .addIntimate = points, .intimateExp = partner["intimateExp"].toWhole() + points};
	grown.intimateOldLv = grown.intimateNowLv = partner["intimateLv"].toInt(1);
	for (int64_t need; (need = steps["expNeed"].at(grown.intimateNowLv).toWhole()) && grown.intimateExp >= need;
		 grown.intimateNowLv++) {
		grown.intimateExp -= need;
		for (const Item &thing : costs(steps["reward"]))
			grown.relationshipReward.push_back(thing);
	}
	if (!steps["expNeed"].at(grown.intimateNowLv).toWhole())
		grown.intimateExp = 0; // nobody can be closer
	partner.set("intimateLv", grown.intimateNowLv);
	partner.set("intimateExp", grown.intimateExp);
	player.give(grown.relationshipReward);
	if (grown.intimateNowLv > grown.intimateOldLv) {
		partnersGrew(player);
		player.happened({.what = DeedEnum::PARTNER_LEVEL, .count = grown.intimateNowLv, .which = partnerID, .isLevel = true});
	}
	return grown;
}

} // namespace

Meeting meetPartner(Player &player, int64_t partnerID, int64_t points)
{
	Meeting meeting;
	Value partner = partnerOf(player, partnerID);
	if (partner["isGet"].toBool()) {
		meeting.intimacy = grow(player, partner, partnerID, points);
		tell(player, partner);
	} else {
		meeting.favor = win(player, partner, partnerID, points);
		meeting.isMarried =
			meeting.favor->curFavor >= player.world().table("visit_partner")[partnerID]["favorabilityNeed"].toWhole();
		if (meeting.isMarried)
			player.give({{.type = ResourceTypeEnum::PARTNER, .id = partnerID, .count = 1}});
		else
			tell(player, partner);
	}
	player.happened({.what = DeedEnum::PARTNER_MET, .which = partnerID});
	return meeting;
}

int usualPartnerSex(const Lord &lord)
{
	return lord.sex == SexEnum::MALE ? SexEnum::FEMALE : SexEnum::MALE;
}

bool hasPartner(Player &player, int64_t partnerID)
{
	for (const Value &partner : player.state("beautySync")["partners"].items())
		if (partner["partnerID"] == partnerID)
			return partner["isGet"].toBool();
	return false;
}

int64_t partnersPower(Player &player)
{
	constexpr int64_t eachLevel = 40;
	int64_t levels = 0;
	for (const Value &partner : player.state("beautySync")["partners"].items())
		if (partner["isGet"].toBool())
			levels += partner["intimateLv"].toWhole(1);
	return levels * eachLevel;
}

} // namespace server
