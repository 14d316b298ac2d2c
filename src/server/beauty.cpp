#include "server/Feature.h"
#include "server/ServerEnum.h"

// The player's partners.
namespace server {

namespace {

Value partnerOf(Player &player, int64_t partnerID) // shared with the state; a new one for whom the player didn't know
{
	Value partners = player.state("beautySync")["partners"];
	for (Value partner : partners.items())
		if (partner["partnerID"] == partnerID)
			return partner;
	int sex = player.lord().sex == SexEnum::MALE ? SexEnum::FEMALE : SexEnum::MALE;
	Value partner = Value::table({{"partnerID", partnerID}, {"isGet", false}, {"sex", sex}, {"intimateLv", 1}, {"lookID", 1}, {"senceID", 1}});
	partners.push(partner);
	return partner;
}

void givePartner(Player &player, const Item &item)
{
	if (!player.world().table("partner")[item.id])
		return;
	Value partner = partnerOf(player, item.id);
	partner.set("isGet", true);
	if (item.extra)
		partner.set("sex", *item.extra);
	player.push("beautyChange", Value::table({{"partners", Value::list({partner.clone()})}}));
}

const Register beauty{{.name = "beauty", .gives = {{ResourceTypeEnum::PARTNER, givePartner}}}};

} // namespace

} // namespace server
